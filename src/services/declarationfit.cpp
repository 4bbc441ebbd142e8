/*
 * Makes a node comply with the declaration or type it follows while keeping as much of its own as
 * is allowed. fitToDeclaration() checks type definition, shape and modelling rule in turn; for the
 * shape it compares two ValueShapes and hands the narrowed one to reshape(), which changes the
 * variable and carries its value over.
 */
#include "declarationfit.h"

#include "nodes/nodeclasses.h"
#include "nodes/valueshape.h"
#include "services/instantiator.h"
#include "services/valuefit.h"

ValueShape ValueShape::of(const ZuVideNode *variable)
{
    return { variable->dataTypeId(), variable->valueRank(), variable->arrayDimensions() };
}

/// One that is not loaded stays, but a node without any gets that of the bound.
static bool isWithin(const UaNodeId &typeId, const UaNodeId &bound)
{
    return typeId.isNull() ? !ZuVideNode::findNode(bound) : typeFits(typeId, bound);
}

bool ValueShape::fits(const ValueShape &bound) const
{
    // The array dimensions are not compared, so a difference in them alone never leads to a
    // reshape.
    return isWithin(dataType, bound.dataType) && rankFits(valueRank, bound.valueRank);
}

ValueShape ValueShape::within(const ValueShape &bound) const
{
    // Rank and dimensions are taken together from one side, the data type on its own. With Int32
    // and rank 1 under a bound of Number and rank -1, the rank and dimensions become those of the
    // bound, while Int32 stays as a subtype of Number.
    ValueShape shape = rankFits(valueRank, bound.valueRank) ? *this : bound;
    shape.dataType = isWithin(dataType, bound.dataType) ? dataType : bound.dataType;
    return shape;
}

void reshape(ZuVideNode *variable, const ValueShape &shape, const UaValue &otherwise)
{
    const UaValue value = variable->value(); // an abstract data type clears it
    // Both are read before the setters run, as carryValue() needs the former type to interpret the
    // former value.
    const UaNodeId formerType = variable->dataTypeId();
    variable->setDataTypeId(shape.dataType);
    setValueShape(variable, shape.valueRank, shape.arrayDimensions);
    carryValue(variable, value, formerType, otherwise);
}

void fitToDeclaration(ZuVideNode *node, const ZuVideNode *declaration)
{
    const UaNodeId typeId = declaration->typeDefinitionId();
    if (!isWithin(node->typeDefinitionId(), typeId))
        node->setTypeDefinitionId(typeId);
    if (node->nodeClass() == ZuVideNode::Variable) {
        const ValueShape bound = ValueShape::of(declaration);
        if (const ValueShape own = ValueShape::of(node); !own.fits(bound))
            reshape(node, own.within(bound), declaration->value());
    }

    const UaNodeId rule = node->modellingRule();
    // The rule is only ever tightened, from none or Optional to Mandatory; a placeholder rule, for
    // example, stays as it is.
    if (declaration->modellingRule() == BaseNodeId::Mandatory
        && (rule.isNull() || rule == BaseNodeId::Optional)
        && Instantiator::isInstanceDeclaration(node))
        node->setModellingRule(BaseNodeId::Mandatory);
}
