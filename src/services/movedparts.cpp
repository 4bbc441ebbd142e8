/*
 * Moves parts of instances to where their declarations now stand in the type. The constructor
 * notes them by NodeId before the types are applied, and move() looks them up again afterwards,
 * skipping those that are gone.
 */
#include "movedparts.h"

#include "nodes/placeholders.h"
#include "nodes/zuvidenode.h"
#include "services/editablemodel.h"
#include "services/holdingreference.h"
#include "services/instantiator.h"
#include "services/nodedeletion.h"

/// What the node follows, if that still has its name and class.
static ZuVideNode *sameDeclaration(const ZuVideNode *node)
{
    // A placeholder's declaration is ruled out, as is one whose name, class or modelling rule no
    // longer fits.
    ZuVideNode *declaration = node->instanceDeclarationNode();
    return declaration && declaration->browseName() == node->browseName()
            && declaration->nodeClass() == node->nodeClass() && declaration->hasModellingRule()
            && !Placeholders::isRule(declaration->modellingRule())
        ? declaration
        : nullptr;
}

MovedParts::MovedParts()
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        ZuVideNode *declaration
            = node->hasModelParent() && isInEditableModel(node) ? sameDeclaration(node) : nullptr;
        const ZuVideNode *type = declaration ? Instantiator::findType(declaration) : nullptr;
        if (!type)
            continue;
        QList<UaQualifiedName> present{ node->browseName() };
        ZuVideNode *holder = node->modelParent();
        // Climbs to the instance of the declaring type and collects the names on the way, so a
        // part C below B in that instance gives B, C, to be compared with the declaration's path.
        while (holder && !ZuVideNode::isTypeOrSubtype(holder->typeDefinitionId(), type->nodeId())) {
            present.prepend(holder->browseName());
            holder = holder->modelParent();
        }
        const QList<UaQualifiedName> path = Instantiator::browsePathToRoot(declaration);
        // A node already at the new place keeps the part from being noted.
        if (holder && path != present && !Instantiator::nodeWithPath(holder, path))
            m_lstMoved.append({ node->nodeId(), holder->nodeId(), path });
    }
}

void MovedParts::move() const
{
    for (const auto &[partId, holderId, path] : m_lstMoved) {
        ZuVideNode *part = ZuVideNode::findNode(partId);
        ZuVideNode *holder = ZuVideNode::findNode(holderId);
        ZuVideNode *parent = part && holder
            ? Instantiator::nodeWithPath(holder, path.first(path.size() - 1))
            : nullptr;
        // Hanging a part below itself or its own child would close a loop.
        if (!parent || parent == part || part->isParentOf(parent))
            continue;
        const UaReference *declared = holdingReference(part->instanceDeclarationNode());
        const UaNodeId type = declared ? declared->referenceType() : BaseNodeId::HasComponent;
        // The place was free when the part was noted, so what stands there now came later and
        // gives way.
        if (ZuVideNode *madeAnew = Instantiator::nodeWithPath(holder, path))
            NodeDeletion::deleteWithChildren(madeAnew);
        // The old holding reference goes first, or the part would hang in two places.
        delete holdingReference(part);
        part->setModelParent(parent);
        Instantiator::addReference(parent, part, type);
    }
}
