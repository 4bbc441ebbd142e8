#pragma once

#include "nodes/permissions.h"

#include <QList>

/// The access rights of the user or group with an id; 0 is nobody.
class AssignedPermissions : public Permissions
{
public:
    AssignedPermissions() = default;
    AssignedPermissions(AccessRights rights, quint16 id)
        : Permissions(rights)
        , m_iUser(id)
    {}

    [[nodiscard]] quint16 user() const { return m_iUser; }
    void setUser(quint16 id) { m_iUser = id; }
    bool operator==(const AssignedPermissions &other) const = default;

    /// Follows the deletion of a user or group: its entries name nobody, higher ids move down.
    /// False when no entry changed.
    static bool removeId(QList<AssignedPermissions> &entries, quint16 id);

private:
    quint16 m_iUser = 0;
};
