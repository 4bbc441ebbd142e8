/*
 * Gathers what a node is expected to share with its declaration, so that the two can be compared
 * and differences written. of() reads a node as it is; declaredFor() starts from the declaration
 * and puts back what the node may have of its own.
 */
#include "followedattributes.h"

#include "nodes/supertypes.h"
#include "services/attributechanges.h"
#include "services/historyconfiguration.h"
#include "services/holdingreference.h"
#include "services/variableshape.h"

FollowedAttributes FollowedAttributes::of(const ZuVideNode *node)
{
    const UaReference *holder = node->hasModelParent() ? holdingReference(node) : nullptr;
    return {
        NodeAttributes::of(node),
        holder ? holder->referenceType() : UaNodeId(),
        node->typeDefinitionId(),
        node->modellingRule(),
    };
}

FollowedAttributes FollowedAttributes::declaredFor(const ZuVideNode *node)
{
    const ZuVideNode *declaration = node->instanceDeclarationNode();
    const FollowedAttributes own = of(node);
    // Without a declaration the node is its own measure, so a comparison with it finds no
    // difference.
    if (!declaration)
        return own;
    FollowedAttributes declared = of(declaration);
    declared.referenceType = own.referenceType;
    declared.typeDefinition = own.typeDefinition;
    if (!standsInType(node))
        declared.modellingRule = own.modellingRule;
    // Arguments take the declared value; any other node keeps its own, and its array dimensions
    // where they just state the length of that value.
    if (declared.dataTypeId != BaseNodeId::Argument) {
        declared.value = own.value;
        if (ValueShape::of(own).isLengthOf(own.value))
            declared.arrayDimensions = own.arrayDimensions;
    }
    // The type of the node around it may narrow what its declaration says.
    const bool isOther = ValueShape::of(declared) != ValueShape::of(own);
    if (const ZuVideNode *bound = isOther ? VariableShape::declarationOf(node) : nullptr) {
        declared.setShape(ValueShape::of(declared).within(ValueShape::of(bound)));
    }
    // Only the history bits are added from the node; the other access bits stay as declared.
    if (HistoryConfiguration::isConfigured(node)) {
        declared.accessLevel |= own.accessLevel & HistoryConfiguration::historyRead;
        declared.userAccessLevel |= own.userAccessLevel & HistoryConfiguration::historyRead;
    }
    return declared;
}

void FollowedAttributes::writeTo(ZuVideNode *node) const
{
    // Reference type, type definition and modelling rule are not written here, since only the
    // NodeAttributes are compared.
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
    // Set after the mask is applied, so that it cannot drop these three.
    differences.setFlag(Attribute::ReferenceType, referenceType != other.referenceType);
    differences.setFlag(Attribute::TypeDefinition, typeDefinition != other.typeDefinition);
    differences.setFlag(Attribute::ModellingRule, modellingRule != other.modellingRule);
    return differences;
}
