/*
 * Notes as NodeIds which references come from a model's types and declarations, so that the record
 * outlasts the nodes, and later removes those that have lost their giver. Either constructor must
 * run while the former state still stands; update() looks the ids up again after the change.
 */
#include "givenreferences.h"

#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"
#include "services/additionalreferences.h"
#include "services/instantiator.h"

// A giver that is gone arrives here as null and yields false, which takes its reference off the
// list of candidates for removal.
static bool isStillMadeFrom(const ZuVideNode *node, const ZuVideNode *typeOrDeclaration)
{
    return typeOrDeclaration
        && (ZuVideNode::isTypeOrSubtype(node->typeDefinitionId(), typeOrDeclaration->nodeId())
            || Instantiator::isMadeFrom(node, typeOrDeclaration));
}

GivenReferences::GivenReferences(quint16 namespaceIndex)
{
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        for (const auto &[source, target, type] : AdditionalReferences::copiesOf(node)) {
            if (source->nodeId().namespaceIndex() != namespaceIndex)
                m_lstReferences.append(
                    { source->nodeId(), target->nodeId(), type, node->nodeId() });
        }
    }
}

GivenReferences::GivenReferences(ZuVideNode *instance, const UaNodeId &formerType)
{
    // No giver is noted, so update() tests these without asking what the source is made from.
    for (const auto &[source, target, type] :
         AdditionalReferences::givenToParts(instance, ZuVideNode::findNode(formerType)))
        m_lstReferences.append({ source->nodeId(), target->nodeId(), type, {} });
}

void GivenReferences::update(ModifiedNamespaceList &changed) const
{
    QList<AdditionalReferences::Reference> references;
    for (const auto &[sourceId, targetId, type, giver] : m_lstReferences) {
        ZuVideNode *source = ZuVideNode::findNode(sourceId);
        ZuVideNode *target = ZuVideNode::findNode(targetId);
        if (source && target
            && (giver.isNull() || isStillMadeFrom(source, ZuVideNode::findNode(giver))))
            references.append({ source, target, type });
    }
    // What was removed tells at which node and for which type the present givers are asked again.
    for (const auto &removed : AdditionalReferences::removeLost(references, changed))
        AdditionalReferences::addOfType(removed.source, removed.type);
}
