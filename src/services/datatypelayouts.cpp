/*
 * Remembers how the data types of one model are laid out and later brings the values in other
 * models into line with what has become of them. The constructor takes the snapshot, so it has to
 * run before the types change, and updateValues afterwards. In between, types and variables are
 * known by node id alone. valueChanges compares each remembered layout with the current one and
 * turns the differences into changes that ValueUpdate applies.
 */
#include "datatypelayouts.h"

#include "core/uaextensionobject.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "services/enumerations.h"
#include "services/structures.h"
#include "services/typeusers.h"

#include <algorithm>

namespace {

bool isDecoded(const UaExtensionObject &object)
{
    return object.encoding() == UaExtensionObject::Decoded;
}

// A single decoded object is enough for the value to count as decoded. An empty list of extension
// objects counts as undecoded, since none_of holds for it.
bool isUndecoded(const UaValue &value)
{
    return value.type() == UaValue::ExtensionObject
        && std::ranges::none_of(value.listOfExtensionObjects(), isDecoded);
}

/// For values that would be read as something else.
ValueUpdate::Change clearedStructures(const std::set<UaNodeId> &outdated)
{
    // The set is captured by copy, because the change outlives the temporary it is made from. One
    // outdated object clears the whole value, including the other elements of an array.
    return [outdated](const UaValue &value, const UaNodeId & /*dataTypeId*/) {
        const bool isOutdated = value.type() == UaValue::ExtensionObject
            && std::ranges::any_of(value.listOfExtensionObjects(),
                                   [&outdated](const UaExtensionObject &object) {
                                       return isDecoded(object)
                                           && outdated.contains(object.identifier());
                                   });
        return isOutdated ? ValueUpdate::Cleared : ValueUpdate::None;
    };
}

} // namespace

DataTypeLayouts::DataTypeLayouts(quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (node && isUndecoded(node->value()))
            m_setUndecoded.insert(node->nodeId());
    }
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        if (const auto *type = dynamic_cast<const UaDataType *>(node))
            m_mapLayouts.insert(type->nodeId(), layoutOf(type));
    }
}

DataTypeLayouts::Layout DataTypeLayouts::layoutOf(const UaDataType *type)
{
    Layout layout{ .type = ComplexDataUtils::valueTypeFromDataType(type->nodeId()),
                   .isUnion = Structures::isUnion(type),
                   .fields = {},
                   .entries = Enumerations::entries(type) };
    // Inherited fields are part of the layout, so a changed supertype shows up in its subtypes as
    // well. Each field also gets its value type, which can change while the id of its data type
    // stays the same.
    if (!type->isStructure())
        return layout;
    for (const FieldEntry &entry :
         Structures::withInherited(type->superType(), Structures::fields(type)))
        layout.fields.append({ entry, ComplexDataUtils::valueTypeFromDataType(entry.dataTypeId) });
    return layout;
}

bool DataTypeLayouts::keepsFields(const Layout &former, const Layout &current)
{
    // Fields are compared by position, and a new name alone is harmless. Going from x, y to x, z
    // keeps the fields if the types agree. Going from x, y to y, x does not, even with equal
    // types: y was elsewhere before, and old values would land in the wrong field. A different
    // number of fields fails in any case.
    const auto isSameField = [&former](const Field &a, const Field &b) {
        const bool wasElsewhere = a.entry.name != b.entry.name
            && std::ranges::any_of(former.fields, [&b](const Field &field) {
                                      return field.entry.name == b.entry.name;
                                  });
        return !wasElsewhere && a.type == b.type && a.entry.holdsSame(b.entry);
    };
    return former.isUnion == current.isUnion
        && std::ranges::equal(former.fields, current.fields, isSameField);
}

QList<ValueUpdate::Change> DataTypeLayouts::valueChanges() const
{
    std::set<UaNodeId> outdated;
    QList<ValueUpdate::Change> changes;
    for (auto it = m_mapLayouts.cbegin(); it != m_mapLayouts.cend(); ++it) {
        // A type that no longer exists has no layout to compare with and adds no change.
        const UaDataType *type = UaDataType::findDataType(it.key());
        if (!type)
            continue;
        const Layout current = layoutOf(type);
        if (current.type != it->type || !keepsFields(*it, current)) {
            // Subtypes inherit the fields, so their values are just as outdated.
            const QList<UaNodeId> withSubtypes = ZuVideNode::allSubTypesOf(it.key(), true);
            outdated.insert(withSubtypes.cbegin(), withSubtypes.cend());
        }
        if (current.type != it->type && type->superType())
            changes.append(carriedBelow(type->superType()->nodeId(), it.key()));
        changes += Enumerations::followedEntriesSince(type, it->entries);
    }
    // Structures that hold an outdated one can't be read either, hence the wider set. Clearing is
    // put at the front of the list, ahead of the changes that adapt values.
    if (!outdated.empty())
        changes.prepend(clearedStructures(TypeUsers::withHolders(outdated)));
    return changes;
}

void DataTypeLayouts::updateValues(ModifiedNamespaceList &changed) const
{
    // Variables of the model itself are left alone. So are values that were already undecoded at
    // the time of the snapshot, as the remembered layouts never applied to them.
    const auto canFollow = [this](const ZuVideNode *variable) {
        return variable->nodeId().namespaceIndex() != m_iNamespaceIndex
            && !m_setUndecoded.contains(variable->nodeId());
    };
    ValueUpdate(valueChanges(), canFollow).write(changed);
}
