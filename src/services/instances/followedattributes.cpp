/*
 * Gathers the attributes that a node shares with its declaration, together with the type of its
 * holding reference, its type definition and its modelling rule, in one value that can be
 * compared, merged and written back. A declaration's set is first adapted to one node by
 * withoutOwnAttributes(), which puts back what that node may decide itself. The result can then be
 * compared with the node or written to it. The three added fields take part in reading, taking and
 * comparing, but writeTo() leaves them alone.
 */
#include "followedattributes.h"

#include "nodes/supertypes.h"
#include "services/edits/historyconfiguration.h"
#include "services/instances/holdingreference.h"
#include "services/values/attributechanges.h"
#include "services/values/variableshape.h"

static UaNodeId holdingTypeOf(const ZuVideNode *node)
{
    // Asked first because holdingReference() returns some reference even for a node without a
    // model parent. A null id thus means that there is no model parent or that nothing holds the
    // node.
    const UaReference *holder = node->hasModelParent() ? holdingReference(node) : nullptr;
    return holder ? holder->referenceType() : UaNodeId();
}

/// Inside a type. Instances would lack what the declaration demands or offers.
static bool isLooserRule(const UaNodeId &rule, const UaNodeId &declared)
{
    // With Mandatory declared, a node's own Mandatory counts as looser too, which does no harm:
    // the declared rule that then stays is the same one. With Optional declared, a node without a
    // rule is looser, while one with Mandatory is not and keeps that.
    return declared == BaseNodeId::Mandatory
        || (!declared.isNull() && (rule.isNull() || rule == BaseNodeId::OptionalPlaceholder));
}

/// What the node has, but for what the declaration forbids: in a locked model nothing was fitted to
/// that before. What its value needs stays.
static ValueShape ownShape(const ZuVideNode *node, const FollowedAttributes &declared)
{
    const ValueShape bound = ValueShape::of(declared);
    const ValueShape own = ValueShape::of(node);
    ValueShape shape = own.within(bound.asBound(declared.modellingRule));
    if (!ZuVideNode::findNode(own.dataType)) // a lower model has another one now
        shape.dataType = bound.dataType;
    // All or nothing: if the value does not survive the fitted shape, the node's own shape is
    // returned whole, even where it goes beyond the bound.
    return losesValue(node, shape) ? own : shape;
}

FollowedAttributes FollowedAttributes::of(const ZuVideNode *node)
{
    return {
        NodeAttributes::of(node),
        holdingTypeOf(node),
        node->typeDefinitionId(),
        node->modellingRule(),
    };
}

FollowedAttributes FollowedAttributes::withoutOwnAttributes(const ZuVideNode *node) const
{
    const FollowedAttributes own = of(node);
    // Starts with all that is declared, so whatever is not put back below counts as the
    // declaration's.
    FollowedAttributes declared = *this;
    declared.referenceType = own.referenceType;
    declared.typeDefinition = own.typeDefinition;
    // What is narrower than declared was chosen.
    if (!standsInType(node) || !isLooserRule(own.modellingRule, modellingRule))
        declared.modellingRule = own.modellingRule;
    // For arguments the data type, rank, dimensions and value all stay as declared.
    if (declared.dataTypeId != BaseNodeId::Argument) {
        const ValueShape shape = ownShape(node, *this);
        declared.dataTypeId = shape.dataType;
        declared.valueRank = shape.valueRank;
        declared.value = own.value;
        // Here valueRank is the declared one; that of the copy was overwritten just before. The
        // declared dimensions stand unless the rank differs from it or the node's own dimensions
        // merely tell the length of its value.
        if (shape.valueRank != valueRank || ValueShape::of(own).isLengthOf(own.value))
            declared.arrayDimensions = shape.arrayDimensions;
    }
    if (HistoryConfiguration::isConfigured(node)) {
        // Adds only the bits for reading history. Those that the declaration sets stay set even if
        // the node lacks them, and its other bits are not looked at.
        declared.accessLevel |= own.accessLevel & HistoryConfiguration::historyRead;
        declared.userAccessLevel |= own.userAccessLevel & HistoryConfiguration::historyRead;
    }
    return declared;
}

AttributeMask FollowedAttributes::all()
{
    static const AttributeMask s_all = AttributeInfo::followed() | Attribute::ReferenceType
        | Attribute::TypeDefinition | Attribute::ModellingRule;
    return s_all;
}

void FollowedAttributes::take(AttributeMask attributes, const FollowedAttributes &from)
{
    NodeAttributes::take(attributes, from);
    if (attributes & Attribute::ReferenceType)
        referenceType = from.referenceType;
    if (attributes & Attribute::TypeDefinition)
        typeDefinition = from.typeDefinition;
    if (attributes & Attribute::ModellingRule)
        modellingRule = from.modellingRule;
}

void FollowedAttributes::writeTo(ZuVideNode *node) const
{
    // Compares with what the node has now, so that attributes which are already right are not
    // written again.
    applyChanges(node, *this, changesSince(NodeAttributes::of(node)) & AttributeInfo::followed());
}

void FollowedAttributes::setShape(const ValueShape &shape)
{
    dataTypeId = shape.dataType;
    valueRank = shape.valueRank;
    arrayDimensions = shape.arrayDimensions;
}

AttributeMask FollowedAttributes::differencesTo(const FollowedAttributes &other) const
{
    AttributeMask differences = changesSince(other) & AttributeInfo::followed();
    differences.setFlag(Attribute::ReferenceType, referenceType != other.referenceType);
    differences.setFlag(Attribute::TypeDefinition, typeDefinition != other.typeDefinition);
    differences.setFlag(Attribute::ModellingRule, modellingRule != other.modellingRule);
    return differences;
}

AttributeMask FollowedAttributes::differencesIn(const ZuVideNode *node) const
{
    AttributeMask differences;
    const ZuVideNode::NodeClass nodeClass = node->nodeClass();
    for (const AttributeInfo &info : AttributeInfo::all()) {
        // An attribute that this class of node does not have is no difference, whatever the
        // declaration holds there.
        if (info.following != AttributeInfo::Never && (info.nodeClasses & nodeClass)
            && !info.access.isSameIn(node, *this))
            differences |= info.attribute;
    }
    differences.setFlag(Attribute::ReferenceType, holdingTypeOf(node) != referenceType);
    differences.setFlag(Attribute::TypeDefinition, node->typeDefinitionId() != typeDefinition);
    differences.setFlag(Attribute::ModellingRule, node->modellingRule() != modellingRule);
    return differences;
}
