#include "structurelayouts.h"

#include "core/trace.h"
#include "nodes/complexdatautils.h"
#include "nodes/modelnodes.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "services/modifiednamespaces.h"
#include "services/structures.h"
#include "services/typeusers.h"
#include "services/valuefit.h"

#include <algorithm>

using namespace Qt::StringLiterals;

StructureLayouts::StructureLayouts(quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
{
    for (const ZuVideNode *node : modelNodes(namespaceIndex)) {
        const auto *type = dynamic_cast<const UaDataType *>(node);
        if (type && type->isStructure())
            m_mapLayouts.insert(type->nodeId(), layoutOf(type));
    }
}

StructureLayouts::Layout StructureLayouts::layoutOf(const UaDataType *type)
{
    Layout layout{ .isUnion = Structures::isUnion(type), .fields = {} };
    for (const FieldEntry &entry :
         Structures::withInherited(type->superType(), Structures::fields(type)))
        layout.fields.append({ entry, ComplexDataUtils::valueTypeFromDataType(entry.dataTypeId) });
    return layout;
}

bool StructureLayouts::keepsValues(const Layout &former, const Layout &current)
{
    const auto isSameField = [&former](const Field &a, const Field &b) {
        const bool wasElsewhere = a.entry.name != b.entry.name
            && std::ranges::any_of(former.fields, [&b](const Field &field) {
                                      return field.entry.name == b.entry.name;
                                  });
        return !wasElsewhere && a.type == b.type && a.entry.dataTypeId == b.entry.dataTypeId
            && a.entry.valueRank == b.entry.valueRank && a.entry.isOptional == b.entry.isOptional;
    };
    return former.isUnion == current.isUnion
        && std::ranges::equal(former.fields, current.fields, isSameField);
}

void StructureLayouts::clearOutdatedValues(ModifiedNamespaceList &changed) const
{
    std::set<UaNodeId> types;
    for (auto it = m_mapLayouts.cbegin(); it != m_mapLayouts.cend(); ++it) {
        const UaDataType *type = UaDataType::findDataType(it.key());
        if (type && !keepsValues(*it, layoutOf(type))) {
            const QList<UaNodeId> withSubtypes = ZuVideNode::allSubTypesOf(it.key(), true);
            types.insert(withSubtypes.cbegin(), withSubtypes.cend());
        }
    }
    if (types.empty())
        return;

    const std::set<UaNodeId> outdated = TypeUsers::withHolders(types);
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        if (!(node->nodeClass() & NodeClasses::Values)
            || node->nodeId().namespaceIndex() == m_iNamespaceIndex
            || !holdsStructureOf(node->value(), outdated))
            continue;
        node->setValue(UaValue());
        Trace::writeLine(u"Value of node %1 (%2) is cleared."_s.arg(node->browseName().name(),
                                                                    node->nodeId().toString()),
                         Trace::Info);
        changed.addNamespace(node->nodeId().namespaceIndex());
    }
}
