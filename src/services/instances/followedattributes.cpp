#include "followedattributes.h"

#include "nodes/supertypes.h"
#include "services/edits/historyconfiguration.h"
#include "services/instances/holdingreference.h"
#include "services/values/attributechanges.h"
#include "services/values/variableshape.h"

static UaNodeId holdingTypeOf(const ZuVideNode *node)
{
    const UaReference *holder = node->hasModelParent() ? holdingReference(node) : nullptr;
    return holder ? holder->referenceType() : UaNodeId();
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
    FollowedAttributes declared = *this;
    declared.referenceType = own.referenceType;
    declared.typeDefinition = own.typeDefinition;
    if (!standsInType(node))
        declared.modellingRule = own.modellingRule;
    if (declared.dataTypeId != BaseNodeId::Argument) {
        declared.value = own.value;
        if (ValueShape::of(own).isLengthOf(own.value))
            declared.arrayDimensions = own.arrayDimensions;
    }
    if (HistoryConfiguration::isConfigured(node)) {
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
        if (info.following != AttributeInfo::Never && (info.nodeClasses & nodeClass)
            && !info.access.isSameIn(node, *this))
            differences |= info.attribute;
    }
    differences.setFlag(Attribute::ReferenceType, holdingTypeOf(node) != referenceType);
    differences.setFlag(Attribute::TypeDefinition, node->typeDefinitionId() != typeDefinition);
    differences.setFlag(Attribute::ModellingRule, node->modellingRule() != modellingRule);
    return differences;
}
