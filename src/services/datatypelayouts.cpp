#include "datatypelayouts.h"

#include "nodes/complexdatautils.h"
#include "nodes/modelnodes.h"
#include "nodes/uadatatype.h"
#include "services/modifiednamespaces.h"
#include "services/structures.h"
#include "services/typeusers.h"
#include "services/valuefit.h"

#include <algorithm>

DataTypeLayouts::DataTypeLayouts(quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
{
    for (const ZuVideNode *node : modelNodes(namespaceIndex)) {
        if (const auto *type = dynamic_cast<const UaDataType *>(node))
            m_mapLayouts.insert(type->nodeId(), layoutOf(type));
    }
}

DataTypeLayouts::Layout DataTypeLayouts::layoutOf(const UaDataType *type)
{
    Layout layout{ .type = ComplexDataUtils::valueTypeFromDataType(type->nodeId()),
                   .isUnion = Structures::isUnion(type),
                   .fields = {} };
    if (!type->isStructure())
        return layout;
    for (const FieldEntry &entry :
         Structures::withInherited(type->superType(), Structures::fields(type)))
        layout.fields.append({ entry, ComplexDataUtils::valueTypeFromDataType(entry.dataTypeId) });
    return layout;
}

bool DataTypeLayouts::keepsFields(const Layout &former, const Layout &current)
{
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

void DataTypeLayouts::updateValues(ModifiedNamespaceList &changed) const
{
    std::set<UaNodeId> types;
    std::set<UaNodeId> retyped; // whose values have another built-in type now
    for (auto it = m_mapLayouts.cbegin(); it != m_mapLayouts.cend(); ++it) {
        const UaDataType *type = UaDataType::findDataType(it.key());
        const Layout current = type ? layoutOf(type) : *it;
        if (current.type == it->type && keepsFields(*it, current))
            continue;
        const QList<UaNodeId> withSubtypes = ZuVideNode::allSubTypesOf(it.key(), true);
        types.insert(withSubtypes.cbegin(), withSubtypes.cend());
        if (current.type != it->type)
            retyped.insert(withSubtypes.cbegin(), withSubtypes.cend());
    }
    if (types.empty())
        return;

    const std::set<UaNodeId> outdated = TypeUsers::withHolders(types);
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        const UaValue value = node->value();
        if (value.type() == UaValue::Null || node->nodeId().namespaceIndex() == m_iNamespaceIndex)
            continue;
        if (holdsStructureOf(value, outdated))
            clearValue(node);
        else if (retyped.contains(node->dataTypeId()))
            carryValue(node, value, node->dataTypeId());
        if (node->value().type() != value.type())
            changed.addNamespace(node->nodeId().namespaceIndex());
    }
}
