#include "moveddeclarations.h"

#include "nodes/awaitedreferences.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/editablemodel.h"
#include "services/holdingreference.h"
#include "services/instantiator.h"
#include "services/nodedeletion.h"

#include <algorithm>

namespace {

struct Move
{
    QPointer<ZuVideNode> part;
    QPointer<ZuVideNode> holder; ///< the instance of the type
    ZuVideNode *declaration;
};

/// What the node follows, if that still has its name and class, and names lead to it.
ZuVideNode *sameDeclaration(const ZuVideNode *node)
{
    ZuVideNode *declaration = node->instanceDeclarationNode();
    if (!declaration || declaration->browseName() != node->browseName()
        || declaration->nodeClass() != node->nodeClass() || !declaration->hasModellingRule()
        || !holdingReference(declaration))
        return nullptr;
    for (const ZuVideNode *step = declaration; step; step = step->modelParent()) {
        if (Placeholders::isRule(step->modellingRule()))
            return nullptr;
    }
    return declaration;
}

/// Whether the node's parent stands for that of the declaration, whatever its name.
bool standsBelowSame(const ZuVideNode *node, const ZuVideNode *declaration)
{
    const ZuVideNode *parent = node->modelParent();
    const ZuVideNode *declared = declaration->modelParent();
    return declared->nodeClass() & NodeClasses::Types
        ? ZuVideNode::isTypeOrSubtype(parent->typeDefinitionId(), declared->nodeId())
        : Instantiator::isMadeFrom(parent, declared);
}

/// Whether the node follows a declaration, be that loaded or not. What stands below one that the
/// user made has not moved.
bool isDeclared(const ZuVideNode *node)
{
    return !AwaitedReferences::linkedNodeId(node, InternalReference::InstanceDeclaration).isNull()
        || !AwaitedReferences::linkedNodeId(node, InternalReference::OverridedNode).isNull();
}

QList<Move> findMoves()
{
    QList<Move> moves;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        ZuVideNode *declaration
            = node->hasModelParent() && isInEditableModel(node) ? sameDeclaration(node) : nullptr;
        const ZuVideNode *type = declaration ? Instantiator::findType(declaration) : nullptr;
        if (!type || standsBelowSame(node, declaration))
            continue;
        QList<UaQualifiedName> present{ node->browseName() };
        ZuVideNode *holder = node->modelParent();
        while (holder && !ZuVideNode::isTypeOrSubtype(holder->typeDefinitionId(), type->nodeId())) {
            present.prepend(holder->browseName());
            holder = holder->modelParent();
        }
        const QList<UaQualifiedName> path = Instantiator::browsePathToRoot(declaration);
        if (holder && path != present && !Instantiator::nodeWithPath(holder, path)
            && (holder == node->modelParent() || isDeclared(node->modelParent())))
            moves.append({ node, holder, declaration });
    }
    return moves;
}

/// What stands in the instance where the declaration stands in its type. Null when it can't be
/// made.
ZuVideNode *findOrMake(ZuVideNode *holder, ZuVideNode *declaration)
{
    if (declaration->nodeClass() & NodeClasses::Types)
        return holder;
    ZuVideNode *parent = findOrMake(holder, declaration->modelParent());
    if (!parent)
        return nullptr;
    const QList<UaQualifiedName> name{ declaration->browseName() };
    if (ZuVideNode *there = Instantiator::nodeWithPath(parent, name))
        return there;
    const UaReference *reference = holdingReference(declaration);
    Instantiator::createComponentsRecursive(
        parent, declaration, reference ? reference->referenceType() : BaseNodeId::HasComponent,
        standsInType(holder), false);
    return Instantiator::nodeWithPath(parent, name);
}

void carryOut(const Move &move)
{
    // Another one may have gone there meanwhile.
    const bool isFree = move.holder
        && !Instantiator::nodeWithPath(move.holder,
                                       Instantiator::browsePathToRoot(move.declaration));
    ZuVideNode *parent
        = move.part && isFree ? findOrMake(move.holder, move.declaration->modelParent()) : nullptr;
    if (!parent || parent == move.part || move.part->isParentOf(parent))
        return;
    // It came with the new parent.
    if (ZuVideNode *other = Instantiator::nodeWithPath(parent, { move.part->browseName() }))
        NodeDeletion::deleteWithChildren(other);
    if (!move.part)
        return;
    delete holdingReference(move.part);
    move.part->setModelParent(parent);
    Instantiator::addReference(parent, move.part,
                               holdingReference(move.declaration)->referenceType());
}

} // namespace

void followMovedDeclarations()
{
    // What moves inside a type has copies that follow it then. Odd files may have no end of that.
    constexpr int most = 10;
    for (int round = 0; round < most; ++round) {
        const QList<Move> moves = findMoves();
        if (moves.isEmpty())
            return;
        std::ranges::for_each(moves, carryOut);
    }
}
