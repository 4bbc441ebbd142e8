#include "moveddeclarations.h"

#include "nodes/leaders.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instanceupdate.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/editablemodel.h"
#include "services/values/valuefit.h"
#include "services/values/variableshape.h"

#include <algorithm>

namespace {

struct Move
{
    QPointer<ZuVideNode> part;
    QPointer<ZuVideNode> holder; ///< the instance of the type, or a subtype that overrides parts
    ZuVideNode *declaration;
};

/// Whether the declaration can be the one that the node was made from, though it has another name
/// and another place: another one may have got its NodeId.
bool isOfSameKind(const ZuVideNode *node, const ZuVideNode *declaration)
{
    const auto isAlike = [declaration](const ZuVideNode *child) {
        const ZuVideNode *leader = child->instanceDeclarationNode();
        return !leader || (declaration->isParentOf(leader) && isOfSameKind(child, leader));
    };
    return node->nodeClass() == declaration->nodeClass()
        && node->typeDefinitionId() == declaration->typeDefinitionId()
        && ValueShape::of(node) == ValueShape::of(declaration)
        && std::ranges::all_of(node->modelChildren(), isAlike);
}

bool standsInPlaceholder(const ZuVideNode *declaration)
{
    while (declaration && !Placeholders::isRule(declaration->modellingRule()))
        declaration = declaration->modelParent();
    return declaration;
}

/// What the node follows, if that still has its class, and names lead to it. The type of what fills
/// a placeholder tells more than that.
ZuVideNode *sameDeclaration(const ZuVideNode *node)
{
    ZuVideNode *declaration = node->instanceDeclarationNode();
    while (declaration && standsInPlaceholder(declaration))
        declaration = declaration->instanceDeclarationNode();
    return declaration && declaration->nodeClass() == node->nodeClass()
            && declaration->hasModellingRule() && holdingReference(declaration)
        ? declaration
        : nullptr;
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

/// Whether the node still has a place where it stands: then it stays.
bool isDeclaredInPlace(const ZuVideNode *node, DeclaredPlaces &places)
{
    return places.placeOf(node->modelParent()).part(node->browseName());
}

/// The child that stands for the declaration. It may have the former name of that.
ZuVideNode *childFor(const ZuVideNode *parent, const ZuVideNode *declaration)
{
    const QList<QPointer<ZuVideNode>> children = parent->modelChildren();
    auto part = std::ranges::find(children, declaration->browseName(), &ZuVideNode::browseName);
    if (part == children.end()) {
        part = std::ranges::find_if(children, [declaration](const ZuVideNode *child) {
            return Instantiator::isMadeFrom(child, declaration);
        });
    }
    return part == children.end() ? nullptr : part->data();
}

/// What stands in the holder where the declaration stands in its type. Null when nothing does.
ZuVideNode *nodeInPlaceOf(ZuVideNode *holder, const ZuVideNode *declaration)
{
    if (declaration->nodeClass() & NodeClasses::Types)
        return holder;
    const ZuVideNode *parent = nodeInPlaceOf(holder, declaration->modelParent());
    return parent ? childFor(parent, declaration) : nullptr;
}

/// Copies in which nobody had entered anything before the first move. Once a part of their own type
/// has moved, they differ from what that declares, and would seem entered.
using EmptyCopies = QSet<const ZuVideNode *>;

/// Whether it only repeats the declaration: an OK before may have made it anew. What overrides that
/// stays.
bool isEmptyCopy(ZuVideNode *node, const ZuVideNode *declaration, const EmptyCopies &known)
{
    return (sameDeclaration(node) == declaration
            || leadersOf(declaration).contains(node->instanceDeclarationNode()))
        && (known.contains(node) || !EnteredWork::isIn(node));
}

void addEmptyCopies(const QList<Move> &moves, EmptyCopies &known)
{
    for (const Move &move : moves) {
        if (!standsInType(move.part))
            continue;
        for (const QPointer<ZuVideNode> &copy : directFollowersOf(move.declaration)) {
            if (!standsInType(copy) && isInEditableModel(copy) && !EnteredWork::isIn(copy))
                known.insert(copy);
        }
    }
}

/// Whether the node, or one below it, would lose a value that somebody entered: the declaration has
/// another data type now, too. Where a type still declares the variable, the user was asked.
bool losesEnteredValue(const ZuVideNode *node, DeclaredPlaces &places)
{
    const auto isLost = [&places](const ZuVideNode *each) {
        return places.waitsForMove(each) && !isDefaultValue(each->value())
            && losesValue(
                   each,
                   ValueShape::of(each).within(ValueShape::of(each->instanceDeclarationNode())))
            && !(NodeMemory::attributesOf(each, FollowedAttributes::of(each)).inherited
                 & Attribute::Value);
    };
    return isLost(node) || std::ranges::any_of(node->modelChildrenAll(), isLost);
}

QList<Move> findMoves(const EmptyCopies &emptyCopies)
{
    QList<Move> moves;
    DeclaredPlaces places;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        ZuVideNode *declaration
            = node->hasModelParent() && isInEditableModel(node) ? sameDeclaration(node) : nullptr;
        const ZuVideNode *type = declaration ? Instantiator::findType(declaration) : nullptr;
        if (!type || standsBelowSame(node, declaration) || isDeclaredInPlace(node, places)
            || (node->browseName() != declaration->browseName()
                && !isOfSameKind(node, declaration)))
            continue;
        ZuVideNode *holder = node->modelParent();
        while (holder && !DeclarationLinks::holdsPartsOf(holder, type))
            holder = holder->modelParent();
        ZuVideNode *present = holder ? nodeInPlaceOf(holder, declaration) : nullptr;
        if (holder && present != node
            && (!present || isEmptyCopy(present, declaration, emptyCopies))
            && (holder == node->modelParent() || hasLeader(node->modelParent()))
            && !losesEnteredValue(node, places))
            moves.append({ node, holder, declaration });
    }
    return moves;
}

/// A subtype does not copy what it inherits, but overrides it.
void linkAsOverride(ZuVideNode *node)
{
    if (!(node->modelParent()->nodeClass() & NodeClasses::Types))
        return;
    node->setInstanceDeclarationNode(nullptr);
    DeclarationLinks::renewOverride(node);
}

/// The node of the holder that stands for the declaration. Null only when it can't be made.
ZuVideNode *findOrMake(ZuVideNode *holder, ZuVideNode *declaration)
{
    if (ZuVideNode *present = nodeInPlaceOf(holder, declaration))
        return present;
    ZuVideNode *parent = findOrMake(holder, declaration->modelParent());
    if (!parent)
        return nullptr;
    const UaReference *reference = holdingReference(declaration);
    Instantiator::createComponentsRecursive(
        parent, declaration, reference ? reference->referenceType() : BaseNodeId::HasComponent,
        standsInType(holder), false);
    ZuVideNode *made = childFor(parent, declaration);
    if (made)
        linkAsOverride(made);
    return made;
}

void carryOut(const Move &move, const EmptyCopies &emptyCopies)
{
    ZuVideNode *parent = move.part && move.holder
        ? findOrMake(move.holder, move.declaration->modelParent())
        : nullptr;
    if (!parent || parent == move.part || move.part->isParentOf(parent))
        return;
    ZuVideNode *other = childFor(parent, move.declaration); // it came with the new parent
    if (other == move.part || (other && !isEmptyCopy(other, move.declaration, emptyCopies)))
        return; // another one went there meanwhile
    if (other)
        NodeDeletion::deleteWithChildren(other);
    if (!move.part)
        return;
    delete holdingReference(move.part);
    move.part->setModelParent(parent);
    Instantiator::addReference(parent, move.part,
                               holdingReference(move.declaration)->referenceType());
    InstanceUpdate::followName(parent, move.part, move.declaration);
    linkAsOverride(move.part);
}

} // namespace

void followMovedDeclarations()
{
    // What moves inside a type has copies that follow it then. Odd files may have no end of that.
    constexpr int most = 10;
    EmptyCopies emptyCopies;
    for (int round = 0; round < most; ++round) {
        const QList<Move> moves = findMoves(emptyCopies);
        if (moves.isEmpty())
            return;
        addEmptyCopies(moves, emptyCopies);
        for (const Move &move : moves)
            carryOut(move, emptyCopies);
    }
}
