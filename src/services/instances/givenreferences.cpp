/*
 * Remembers which references nodes have because of types and declarations, and puts them right
 * after these have changed. The constructor or note() has to run before the change and update()
 * after it. In between only ids are held, as nodes may be deleted or read anew; update() looks
 * them up again and passes over what it does not find.
 */
#include "givenreferences.h"

#include "nodes/leaders.h"
#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/instantiator.h"

#include <algorithm>

static bool followsDeclaration(const ZuVideNode *node)
{
    return node->hasInstanceDeclarationNode() || node->overridedNode();
}

/// Whether the node still has its giver. Another declaration will do: what that gives is asked
/// later.
static bool hasGiver(const ZuVideNode *node, const UaNodeId &giver)
{
    // The declaration may have been replaced by another in the meantime; it is enough that the
    // node follows one.
    if (giver.isNull())
        return followsDeclaration(node);
    // If the giver itself is gone, the answer is no. The reference is then not offered for
    // removal, and the node keeps it.
    const ZuVideNode *typeOrDeclaration = ZuVideNode::findNode(giver);
    return typeOrDeclaration
        && (ZuVideNode::isTypeOrSubtype(node->typeDefinitionId(), giver)
            || Instantiator::isMadeFrom(node, typeOrDeclaration));
}

GivenReferences::GivenReferences(quint16 namespaceIndex)
{
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        for (const auto &[source, target, type] : AdditionalReferences::copiesOf(node)) {
            // Only references that start in other models are noted, with the node of this model as
            // their giver.
            if (source->nodeId().namespaceIndex() != namespaceIndex)
                m_lstReferences.append(
                    { source->nodeId(), target->nodeId(), type, node->nodeId() });
        }
    }
}

void GivenReferences::note(ZuVideNode *node)
{
    for (const auto &[source, target, type] : AdditionalReferences::givenTo(node))
        m_lstReferences.append({ source->nodeId(), target->nodeId(), type, {} });
}

void GivenReferences::note(const UaReference *reference)
{
    const ZuVideNode *source = reference->source();
    m_lstReferences.append(
        { source->nodeId(), reference->targetNodeId(), reference->referenceType(),
          followsDeclaration(source) ? UaNodeId() : source->typeDefinitionId() });
}

void GivenReferences::update(ModifiedNamespaceList &changed) const
{
    QList<AdditionalReferences::Reference> references;
    for (const auto &[sourceId, targetId, type, giver] : m_lstReferences) {
        ZuVideNode *source = ZuVideNode::findNode(sourceId);
        ZuVideNode *target = ZuVideNode::findNode(targetId);
        if (source && target && hasGiver(source, giver))
            references.append({ source, target, type });
    }
    QList<AdditionalReferences::Reference> removed
        = AdditionalReferences::removeLost(references, changed);
    // Copies get theirs from their declarations, which come first.
    std::ranges::stable_sort(
        removed, {}, [](const auto &reference) { return leadersOf(reference.source).size(); });
    for (const auto &[source, target, type] : std::as_const(removed))
        AdditionalReferences::restoreOfType(source, type);
}
