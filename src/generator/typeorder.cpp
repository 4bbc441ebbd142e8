#include "typeorder.h"

#include "core/dafield.h"
#include "core/dastructure.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"

namespace {

/// None for nodes that are no structure or union.
QList<const DaField *> ownFields(const ZuVideNode *node)
{
    const auto *dataType = dynamic_cast<const UaDataType *>(node);
    const auto *structure
        = dataType ? dynamic_cast<const DaStructure *>(dataType->definition()) : nullptr;
    QList<const DaField *> fields;
    for (int i = 0; structure && i < structure->numChildren(); ++i)
        fields.append(structure->child(i));
    return fields;
}

/// The types of its own model that a type derives from or has fields of. The models that it builds
/// on know nothing of its types.
QList<const ZuVideNode *> neededTypes(const ZuVideNode *type)
{
    QList<const ZuVideNode *> types{ type->superType() };
    for (const DaField *field : ownFields(type))
        types.append(ZuVideNode::findNode(field->dataTypeId()));
    types.removeIf([type](const ZuVideNode *needed) {
        return !needed || needed->nodeId().namespaceIndex() != type->nodeId().namespaceIndex();
    });
    return types;
}

} // namespace

TypeOrder::TypeOrder(quint16 namespaceIndex, int nodeClasses)
    : m_iNamespaceIndex(namespaceIndex)
    , m_iNodeClasses(nodeClasses)
    , m_circles(neededTypes)
{}

void TypeOrder::add(ZuVideNode *node)
{
    // The flag is set once all that the node needs has been taken from this list.
    QList<std::pair<ZuVideNode *, bool>> waiting{ { node, false } };
    while (!waiting.isEmpty()) {
        const auto [next, isReady] = waiting.takeLast();
        if (isReady)
            m_lstNodes.append(next);
        if (!next || next->nodeId().namespaceIndex() != m_iNamespaceIndex
            || !(next->nodeClass() & m_iNodeClasses) || m_setSeen.contains(next))
            continue;
        m_setSeen.insert(next);
        waiting.append({ next, true });
        const QList<const DaField *> fields = ownFields(next);
        for (auto field = fields.crbegin(); field != fields.crend(); ++field) {
            if (!isRecursive(*field, next))
                waiting.append({ ZuVideNode::findNode((*field)->dataTypeId()), false });
        }
        if (next->nodeClass() & NodeClasses::Types)
            waiting.append({ next->superType(), false });
    }
}

bool TypeOrder::isRecursive(const DaField *field, const ZuVideNode *structure)
{
    const ZuVideNode *type = ZuVideNode::findNode(field->dataTypeId());
    return type && m_circles.leadToEachOther(type, structure);
}
