/*
 * Finds what speaks against an edit of a structure: a field name that would occur twice, or a
 * value in a locked model that holds the structure. Names are counted over the inherited and own
 * fields, before and after the edit, so that repetitions that were there already do not block it.
 */
#include "structurechecks.h"

#include "core/elementnames.h"
#include "core/symbolicnamevalidator.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/structures.h"
#include "services/models/editablemodel.h"

#include <QHash>

#include <algorithm>

/// With the symbolic names by which values call the fields whose names XML does not allow. OK sees
/// to it that no two of these are alike.
static QStringList elementAndFieldNames(const QList<FieldEntry> &fields)
{
    QStringList names;
    QSet<QString> symbolicNames;
    for (const FieldEntry &field : fields) {
        names.append(field.name);
        const QString symbolicName = SymbolicNameValidator::toStoredName(field.symbolicName());
        // A name that XML allows is used as it is. For others the stored symbolic name is added,
        // but not when it equals the name, which would then count twice.
        if (!ElementNames::isAllowed(field.name) && symbolicName != field.name)
            symbolicNames.insert(symbolicName);
    }
    return names + symbolicNames.values();
}

static QStringList symbolicFieldNames(const QList<FieldEntry> &fields)
{
    QStringList names;
    for (const FieldEntry &field : fields)
        names.append(field.symbolicName());
    return names;
}

static QHash<QString, int> countNames(const QStringList &names)
{
    QHash<QString, int> counts;
    for (const QString &name : names)
        ++counts[name];
    return counts;
}

QString StructureChecks::repeatedField(const UaDataType *type, const ZuVideNode *supertype,
                                       const QList<FieldEntry> &newFields)
{
    const QList<FieldEntry> now = Structures::withInherited(supertype, newFields);
    QList<FieldEntry> before;
    QList<FieldEntry> below;
    // For a new type both lists stay empty, so any name that occurs twice is reported.
    if (type) {
        before = Structures::withInherited(type->superType(), Structures::fields(type));
        below = Structures::fieldsBelow(type);
    }
    // The two kinds of names are counted in separate passes, so that a symbolic name does not add
    // to the count of a like field name.
    for (const auto namesOf : { &elementAndFieldNames, &symbolicFieldNames }) {
        const QHash<QString, int> formerCounts = countNames(namesOf(before));
        const QHash<QString, int> counts = countNames(namesOf(now));
        const QHash<QString, int> countsBelow = countNames(namesOf(below));
        for (auto it = counts.cbegin(); it != counts.cend(); ++it) {
            // A name that occurred twice before may do so again, but not three times. A name that
            // is new here is refused at its first occurrence when a subtype has it already.
            const int former = formerCounts.value(it.key());
            if (*it > qMax(former, 1) || (former == 0 && countsBelow.contains(it.key())))
                return it.key();
        }
    }
    return {};
}

/// Only models from its own on can use the type, and mostly none of them is locked.
static bool isAnyUserLocked(const UaDataType *type)
{
    // For a type in namespace 2 of 5 this asks about the models 2, 3 and 4.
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
