/*
 * Passes a change of one node on to the nodes that follow it. A follower takes over an attribute
 * where it still agreed with the leader's former state, and keeps what it has of its own. handOn()
 * and follow() call each other, so the change runs down until a node stays as it was or can't be
 * edited. Changed nodes are reported to m_edit, and nodes that lose their type are gathered in
 * lists along with what the former type gave them.
 */
#include "attributefollowing.h"

#include "core/samevalue.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/placeholders.h"
#include "services/attributechanges.h"
#include "services/declarationlinks.h"
#include "services/editablemodel.h"
#include "services/historyconfiguration.h"
#include "services/holdingreference.h"
#include "services/instantiator.h"
#include "services/nodeedit.h"
#include "services/valuefit.h"

namespace {

/// A bit that stands for the node's own history configuration is no part of what it follows.
quint8 followLevel(const ZuVideNode *node, quint8 own, quint8 before, quint8 now)
{
    // The history bit is left out of the comparison and then put back. With a configuration, own 1
    // | historyRead, before 1 and now 3 give 3 | historyRead. If the other bits differ from
    // before, the own level stays whole.
    const quint8 configured
        = HistoryConfiguration::isConfigured(node) ? HistoryConfiguration::historyRead : 0;
    return (own & ~configured) == (before & ~configured) ? now | (own & configured) : own;
}

/// What its declaration became is a placeholder, but the node's own rule makes it none.
void keepNameWithoutBrackets(ZuVideNode *node)
{
    const UaQualifiedName name = node->browseName();
    const QString text = Placeholders::withoutBrackets(name.name());
    if (Placeholders::isRule(node->modellingRule()) || text == name.name())
        return;
    node->setBrowseName({ text, name.namespaceIndex() });
    // A display name that differs from the browse name was chosen separately and stays.
    if (node->displayName().text() == name.name())
        node->setDisplayName({ text, node->displayName().locale() });
    if (node->overridedNode())
        DeclarationLinks::renewOverride(node);
}

void followValue(ZuVideNode *node, const FollowedAttributes &before, const FollowedAttributes &now)
{
    const ValueShape own = ValueShape::of(node);
    const ValueShape shapeBefore = ValueShape::of(before);
    const ValueShape shapeNow = ValueShape::of(now);
    // When the leader's shape did not change, the node's own is left alone, even if it differs.
    ValueShape shape = shapeNow == shapeBefore
        ? own
        : AttributeFollowing::shapeOfFollower(node, node->typeDefinitionId(), shapeBefore,
                                              shapeNow);
    // Measured against the shape the node ends up with, not the leader's; a null value fits any.
    const bool isNewValueFit
        = now.value.isNull() || valueFits(now.value, shape.dataType, shape.valueRank);
    const bool follows = isNewValueFit && isSameValue(node->value(), before.value);
    if (follows)
        node->setValue({}); // it is not carried over, and no line tells of it
    else if (shape.valueRank == own.valueRank && own.isLengthOf(node->value()))
        shape.arrayDimensions = own.arrayDimensions;
    if (shape != own)
        reshape(node, shape, isNewValueFit ? now.value : UaValue());
    // Comes after the reshaping, which could otherwise clear or convert the new value.
    if (follows)
        node->setValue(now.value);
}

} // namespace

QList<ZuVideNode *> AttributeFollowing::boundNodes(const ZuVideNode *variableType)
{
    QList<ZuVideNode *> users = forwardTargets(variableType, BaseNodeId::HasSubtype);
    // Instances are found from the type's side, as the sources of the type definition references
    // that lead to it.
    for (const QPointer<UaReference> &reference : variableType->references()) {
        if (reference->referenceType() == BaseNodeId::HasTypeDefinition && reference->source()
            && reference->source() != variableType)
            users.append(reference->source());
    }
    return users;
}

// With before A and now B, a node of type A gets B. One of type C keeps C if that fits B, and gets
// B if not. When the new type can't be found, the node keeps its own.
UaNodeId AttributeFollowing::typeOfFollower(const UaNodeId &own, const UaNodeId &before,
                                            const UaNodeId &now)
{
    const bool stays = !ZuVideNode::findNode(now) || (own != before && typeFits(own, now));
    return stays ? own : now;
}

ValueShape AttributeFollowing::shapeOfFollower(const ZuVideNode *node,
                                               const UaNodeId &typeDefinition,
                                               const ValueShape &before, const ValueShape &now)
{
    const ValueShape own = ValueShape::of(node);
    // Starts with the own shape brought within the new one. Data type and rank are then judged
    // apart: a node that shared only the data type takes the new data type, while its rank remains
    // what within() made of it. Rank and dimensions go together, as one has no meaning without the
    // other.
    ValueShape shape = own.within(now);
    if (own.dataType == before.dataType)
        shape.dataType = now.dataType;
    if (own.valueRank == before.valueRank && own.arrayDimensions == before.arrayDimensions) {
        shape.valueRank = now.valueRank;
        shape.arrayDimensions = now.arrayDimensions;
    }
    const ZuVideNode *type = ZuVideNode::findNode(typeDefinition);
    // The type definition has the last word, but only for a node that kept to it so far; one that
    // already broke it is not held back.
    const bool isForbidden
        = type && own.fits(ValueShape::of(type)) && !shape.fits(ValueShape::of(type));
    return isForbidden ? own : shape;
}

// The node must already have its new attributes; before is a copy taken ahead of the change. Equal
// states end the descent.
void AttributeFollowing::handOn(const ZuVideNode *node, const FollowedAttributes &before)
{
    const FollowedAttributes now = FollowedAttributes::of(node);
    if (now.isSameAs(before))
        return;
    const ValueShape shapeBefore = ValueShape::of(before);
    const ValueShape shapeNow = ValueShape::of(now);
    // Subtypes and instances of a variable type need not follow it, but their shape has to stay
    // within its limits.
    if (node->nodeClass() == ZuVideNode::VariableType && shapeNow != shapeBefore) {
        for (ZuVideNode *user : boundNodes(node))
            followBound(user, shapeBefore, shapeNow);
    }
    for (const QPointer<ZuVideNode> &follower : directFollowersOf(node))
        follow(follower, before, now);
}

void AttributeFollowing::follow(ZuVideNode *node, const FollowedAttributes &before,
                                const FollowedAttributes &now)
{
    // Followers of a node that can't be edited are not reached through it either.
    if (!isInEditableModel(node))
        return;
    // Taken before the first change: it shows what the node had of its own, and is the former
    // state for its followers.
    const FollowedAttributes own = FollowedAttributes::of(node);
    // Attributes in which the node already differed from the leader's former state are masked out,
    // so its own settings survive.
    applyChanges(node, now,
                 AttributeInfo::followed(AttributeInfo::Plainly) & ~own.changesSince(before));
    if (now.referenceType != before.referenceType && own.referenceType == before.referenceType)
        followReference(node, now.referenceType);
    if (now.modellingRule != before.modellingRule) {
        // Only a declaration takes over the rule. For a part of an instance, the change matters
        // just for its link to the declaration.
        if (Instantiator::isInstanceDeclaration(node)) {
            if (own.modellingRule == before.modellingRule)
                node->setModellingRule(now.modellingRule);
            if (Placeholders::isRule(now.modellingRule))
                keepNameWithoutBrackets(node);
        } else {
            followRule(node, before.modellingRule);
        }
    }
    // Precedes the value, whose shape is checked against the type definition the node has by then.
    if (now.typeDefinition != before.typeDefinition)
        followType(node, before.typeDefinition, now.typeDefinition);
    if (node->nodeClass() == ZuVideNode::Variable) {
        followValue(node, before, now);
        node->setAccessLevel(
            followLevel(node, own.accessLevel, before.accessLevel, now.accessLevel));
        node->setUserAccessLevel(
            followLevel(node, own.userAccessLevel, before.userAccessLevel, now.userAccessLevel));
    }
    // Nothing taken over: the node is not marked as changed and its followers are not visited.
    if (FollowedAttributes::of(node).isSameAs(own))
        return;
    m_edit.touch(node);
    // The followers compare with this node's former state, not with that of the node where the
    // change began.
    handOn(node, own);
}

void AttributeFollowing::followReference(ZuVideNode *node, const UaNodeId &now)
{
    UaReference *holder = holdingReference(node);
    ZuVideNode *parent = holder ? holder->source() : nullptr;
    // A node without a parent, or a null type, leaves the holding reference as it is; deleting it
    // first would cut the node off.
    if (!parent || now.isNull())
        return;
    m_edit.deleteReference(holder);
    m_edit.addReference(parent, node, now);
}

// A part made from a placeholder has a name of its own. When the declaration was one, a part with
// another name loses its link; one with the same name keeps it.
void AttributeFollowing::followRule(ZuVideNode *part, const UaNodeId &before)
{
    const ZuVideNode *declaration = part->instanceDeclarationNode();
    if (Placeholders::isRule(before) && declaration
        && declaration->browseName() != part->browseName())
        part->setInstanceDeclarationNode(nullptr);
}

void AttributeFollowing::followType(ZuVideNode *node, const UaNodeId &before, const UaNodeId &now)
{
    const UaNodeId own = node->typeDefinitionId();
    const UaNodeId type = typeOfFollower(own, before, now);
    if (type == own)
        return;
    node->setTypeDefinitionId(type);
    leaveType(node, own);
}

void AttributeFollowing::leaveType(ZuVideNode *node, const UaNodeId &former)
{
    // One entry serves all nodes that leave the same type, and is made when the first of them
    // does.
    const auto given = m_mapFormerTypes.try_emplace(former, ZuVideNode::findNode(former)).first;
    given->second.removeFrom(node);
    m_lstFormer.append(GivenReferences(node, former));
    m_lstRetyped.append(node);
}

// Steps in only if the node fitted the type's former limits and breaks the new ones. A shape that
// fits both stays, and so does one that did not fit before.
void AttributeFollowing::followBound(ZuVideNode *node, const ValueShape &before,
                                     const ValueShape &now)
{
    const FollowedAttributes own = FollowedAttributes::of(node);
    const ValueShape shape = ValueShape::of(own);
    if (!shape.fits(before) || shape.fits(now) || !isInEditableModel(node))
        return;
    reshape(node, shape.within(now), {});
    m_edit.touch(node);
    handOn(node, own);
}
