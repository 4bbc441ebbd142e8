#include "structurechecks.h"

#include "nodes/uadatatype.h"
#include "services/editablemodel.h"
#include "services/structures.h"

#include <QHash>

#include <algorithm>

/// Values may bear either name of a field, so that no other field may have it.
static QHash<QString, int> countNames(const QList<FieldEntry> &fields)
{
    QHash<QString, int> counts;
    for (const FieldEntry &field : fields) {
        ++counts[field.name];
        if (field.symbolicName() != field.name)
            ++counts[field.symbolicName()];
    }
    return counts;
}

QString StructureChecks::repeatedField(const UaDataType *type, const ZuVideNode *supertype,
                                       const QList<FieldEntry> &newFields)
{
    const QList<FieldEntry> now = Structures::withInherited(supertype, newFields);
    QList<FieldEntry> before;
    QList<FieldEntry> below;
    if (type) {
        before = Structures::withInherited(type->superType(), Structures::fields(type));
        below = Structures::fieldsBelow(type);
    }
    const QHash<QString, int> formerCounts = countNames(before);
    const QHash<QString, int> counts = countNames(now);
    const QHash<QString, int> countsBelow = countNames(below);
    for (auto it = counts.cbegin(); it != counts.cend(); ++it) {
        const int former = formerCounts.value(it.key());
        if (*it > qMax(former, 1) || (former == 0 && countsBelow.contains(it.key())))
            return it.key();
    }
    return {};
}

/// Only models from its own on can use the type, and mostly none of them is locked.
static bool isAnyUserLocked(const UaDataType *type)
{
    for (int model = type->nodeId().namespaceIndex(); model < UaNodeId::namespaceNumber();
         ++model) {
        if (!ModelLocking::createInstace()->canEditModel(quint16(model)))
            return true;
    }
    return false;
}

const ZuVideNode *StructureChecks::lockedValue(const UaDataType *type)
{
    if (!isAnyUserLocked(type))
        return nullptr; // without a walk through all nodes
    const QList<ZuVideNode *> holders = Structures::holders(type);
    const auto locked = std::ranges::find_if_not(holders, isInEditableModel);
    return locked == holders.end() ? nullptr : *locked;
}
