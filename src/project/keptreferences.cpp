/*
 * Carries references and internal links over the replacement of models. remember() has to run
 * while the old nodes exist: it walks the nodes of the models to be replaced and notes both ends
 * of a connection as node ids. restore() runs once the new nodes are there, looks the ends up by
 * id and connects them, or reports the loss. Connections that a replaced model stores itself are
 * not noted.
 */
#include "keptreferences.h"

#include "core/trace.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"
#include "services/storingmodel.h"

#include <QPointer>

using namespace Qt::StringLiterals;

/// Whether the higher end's model keeps the connection in its file and stays.
static bool isKept(const UaNodeId &source, const UaNodeId &target, const QList<quint16> &replaced)
{
    // With models 2 and 4 replaced, a connection between 2 and 3 is stored by 3 and kept, while
    // those between 1 and 2 or 3 and 4 belong to a replaced model.
    return !replaced.contains(storingModel(source, target));
}

void KeptReferences::remember(const QList<quint16> &replaced)
{
    for (const quint16 index : replaced) {
        for (const ZuVideNode *node : modelNodes(index)) {
            for (const QPointer<UaReference> &reference : node->references()) {
                if (!reference)
                    continue;
                // Ids rather than pointers, as the nodes may be deleted before restore().
                const UaNodeId source = reference->sourceNodeId();
                const UaNodeId target = reference->targetNodeId();
                if (isKept(source, target, replaced))
                    m_lstReferences.append({ source, target, reference->referenceType() });
            }
            for (const QPointer<InternalReference> &link : node->internalReferences()) {
                if (!link)
                    continue;
                const UaNodeId source = link->sourceNodeId();
                const UaNodeId target = link->targetNodeId();
                if (isKept(source, target, replaced))
                    m_lstLinks.append({ source, target, link->referenceType() });
            }
        }
    }
}

void KeptReferences::restore(ModifiedNamespaceList &losers) const
{
    const auto connect = [&losers](const auto &kept, auto add) {
        ZuVideNode *source = ZuVideNode::findNode(kept.source);
        ZuVideNode *target = ZuVideNode::findNode(kept.target);
        if (source && target) {
            add(source, target);
            return;
        }
        Trace::writeLine(u"The reference from %1 to %2 is lost: one of them is gone."_s.arg(
                             kept.source.toString(), kept.target.toString()),
                         Trace::Info);
        // The loser is the model that stored the connection, whichever end is gone.
        losers.addNamespace(storingModel(kept.source, kept.target));
    };
    for (const Reference &kept : m_lstReferences) {
        connect(kept, [&kept](ZuVideNode *source, ZuVideNode *target) {
            source->addReference(target, kept.type);
        });
    }
    for (const Link &kept : m_lstLinks) {
        connect(kept, [&kept](ZuVideNode *source, ZuVideNode *target) {
            // Whatever is neither of the first two kinds is taken for a link to an overridden
            // node.
            if (kept.type == InternalReference::ModelParent)
                source->setModelParent(target);
            else if (kept.type == InternalReference::InstanceDeclaration)
                source->setInstanceDeclarationNode(target);
            else
                source->setOverridedNode(target);
        });
    }
}
