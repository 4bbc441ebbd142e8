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

} // namespace

TypeOrder::TypeOrder(quint16 namespaceIndex, int nodeClasses)
    : m_iNamespaceIndex(namespaceIndex)
    , m_iNodeClasses(nodeClasses)
{}

void TypeOrder::add(ZuVideNode *node)
{
    if (!node || node->nodeId().namespaceIndex() != m_iNamespaceIndex
        || !(node->nodeClass() & m_iNodeClasses) || m_setSeen.contains(node))
        return;
    m_setSeen.insert(node);
    if (node->nodeClass() & NodeClasses::Types)
        add(node->superType());
    for (const DaField *field : ownFields(node)) {
        if (!isRecursive(field, node))
            add(ZuVideNode::findNode(field->dataTypeId()));
    }
    m_lstNodes.append(node);
}

bool TypeOrder::isRecursive(const DaField *field, const ZuVideNode *structure)
{
    const quint16 model = structure->nodeId().namespaceIndex();
    QSet<const ZuVideNode *> seen;
    QList<const ZuVideNode *> waiting{ ZuVideNode::findNode(field->dataTypeId()) };
    while (!waiting.isEmpty()) {
        const ZuVideNode *type = waiting.takeLast();
        if (type == structure)
            return true;
        // The models that this one builds on know nothing of its types.
        if (!type || type->nodeId().namespaceIndex() != model || seen.contains(type))
            continue;
        seen.insert(type);
        waiting.append(type->superType());
        for (const DaField *inner : ownFields(type))
            waiting.append(ZuVideNode::findNode(inner->dataTypeId()));
    }
    return false;
}
