/*
 * Adjusts the entries in place after an id is gone: without 2, users 1, 2, 3 become 1, 0, 2.
 */
#include "assignedpermissions.h"

bool AssignedPermissions::removeId(QList<AssignedPermissions> &entries, quint16 id)
{
    bool changed = false;
    for (AssignedPermissions &entry : entries) {
        if (id == 0 || entry.user() < id)
            continue;
        entry.setUser(entry.user() == id ? 0 : quint16(entry.user() - 1));
        changed = true;
    }
    return changed;
}
