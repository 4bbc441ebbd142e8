/*
 * Carries references and internal links across the replacement of models. remember() has to run
 * while the old nodes exist, and restore() once the new ones are there. In between, connections
 * are held by NodeIds instead of pointers, because the nodes they joined are exchanged.
 */
#include "keptreferences.h"

#include "core/trace.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"
#include "services/modifiednamespaces.h"

#include <QPointer>

using namespace Qt::StringLiterals;

/// Whether the higher end's model keeps the connection in its file and stays.
static bool isKept(const UaNodeId &source, const UaNodeId &target, const QList<quint16> &replaced)
{
    const quint16 higher = qMax(source.namespaceIndex(), target.namespaceIndex());
    return !replaced.contains(higher);
}

static void reportLost(const UaNodeId &source, const UaNodeId &target)
{
    // The model of the higher end is marked as modified below, because its file still has the
    // reference that is now gone.
    Trace::writeLine(u"Reference from %1 to %2 is lost: the new model has no such node"_s.arg(
                         source.toString(), target.toString()),
                     Trace::Info);
    ModifiedNamespaces::createInstance()->namespaceMofified(
        qMax(source.namespaceIndex(), target.namespaceIndex()));
}

void KeptReferences::remember(const QList<quint16> &replaced)
{
    for (const quint16 index : replaced) {
        for (const ZuVideNode *node : modelNodes(index)) {
            for (const QPointer<UaReference> &reference : node->references()) {
                if (!reference)
                    continue;
                const UaNodeId source = reference->sourceNodeId();
                const UaNodeId target = reference->targetNodeId();
                // A kept connection has one end in a replaced model and its higher end outside
                // them, so it is met from one side and not stored twice.
                if (isKept(source, target, replaced))
                    m_lstReferences.append({ source, target, reference->referenceType() });
            }
            for (const QPointer<InternalReference> &link : node->internalReferences()) {
                if (!link)
                    continue;
                const UaNodeId source = link->sourceNodeId();
                const UaNodeId target = link->targetNodeId();
                if (!isKept(source, target, replaced))
                    continue;
                m_lstLinks.append({ source, target, link->referenceType() });
                // Links are removed as well as remembered, unlike the references above. Their ends
                // and type are stored before that.
                delete link;
            }
        }
    }
}

void KeptReferences::restore() const
{
    for (const Reference &kept : m_lstReferences) {
        ZuVideNode *source = ZuVideNode::findNode(kept.source);
        ZuVideNode *target = ZuVideNode::findNode(kept.target);
        // Both ends have to exist in the new state. If one is gone, the connection is reported and
        // dropped.
        if (source && target)
            source->addReference(target, kept.type);
        else
            reportLost(kept.source, kept.target);
    }
    for (const Link &kept : m_lstLinks) {
        ZuVideNode *source = ZuVideNode::findNode(kept.source);
        ZuVideNode *target = ZuVideNode::findNode(kept.target);
        if (!source || !target) {
            reportLost(kept.source, kept.target);
            continue;
        }
        // The source is the node that owns the link, so for ModelParent it is the child and the
        // target its parent.
        switch (kept.type) {
        case InternalReference::ModelParent:
            source->setModelParent(target);
            break;
        case InternalReference::InstanceDeclaration:
            source->setInstanceDeclarationNode(target);
            break;
        case InternalReference::OverridedNode:
            source->setOverridedNode(target);
            break;
        }
    }
}
