/*
 * Measures a variable's type definition, DataType and ValueRank against the two nodes that can
 * limit them: its declaration and its VariableType. A shape is a plain value that of() reads from
 * a node; obstacle() then runs three fault checks on its fields, each of which gives a sentence or
 * an empty string. The two bound methods and two of the fault checks walk the same list from
 * bounds(), while fittedToType() returns a changed copy.
 */
#include "variableshape.h"

#include "nodes/nodeclasses.h"
#include "services/instantiator.h"
#include "services/valuefit.h"

static QString nameOf(const UaNodeId &typeId)
{
    return ZuVideNode::findNode(typeId)->displayName().text();
}

VariableShape VariableShape::of(const ZuVideNode *node)
{
    // A VariableType gets a null type definition, and its supertype takes the place of the
    // declaration, so the same checks serve both kinds of node.
    const bool isType = node->nodeClass() == ZuVideNode::VariableType;
    return { .typeDefinition = isType ? UaNodeId() : node->typeDefinitionId(),
             .dataType = node->dataTypeId(),
             .valueRank = node->valueRank(),
             .declaration = isType ? node->superType() : declarationOf(node) };
}

const ZuVideNode *VariableShape::declarationOf(const ZuVideNode *node)
{
    // A null node and a node without a model parent both end here with null, which later means
    // that no declaration limits the variable.
    ZuVideNode *parent = node ? node->modelParent() : nullptr;
    if (!parent)
        return nullptr;
    if (const ZuVideNode *declaration = node->instanceDeclarationNode())
        return declaration;
    // The node class is tested as a bit against a mask. Only below a type can a variable override
    // one of the same browse name that a supertype has.
    return parent->nodeClass() & NodeClasses::InstanceTypes
        ? Instantiator::findComponentFromSuperType(parent, node->browseName())
        : nullptr;
}

const ZuVideNode *VariableShape::variableType() const
{
    const ZuVideNode *type = ZuVideNode::findNode(typeDefinition);
    return type && type->nodeClass() == ZuVideNode::VariableType ? type : nullptr;
}

QList<const ZuVideNode *> VariableShape::bounds() const
{
    // The declaration comes first, so the fault sentences name it when both nodes are violated.
    QList<const ZuVideNode *> bounds{ declaration, variableType() };
    bounds.removeAll(nullptr);
    return bounds;
}

UaNodeId VariableShape::dataTypeBound() const
{
    UaNodeId bound = BaseNodeId::BaseDataType;
    for (const ZuVideNode *node : bounds()) {
        // Starting from BaseDataType, a node narrows the bound only if the variable keeps to it
        // already. With a declaration of Number and a VariableType of Int32, an Int32 variable
        // gets Int32, but a Double variable gets Number.
        if (typeFits(dataType, node->dataTypeId())
            && ZuVideNode::isTypeOrSubtype(node->dataTypeId(), bound))
            bound = node->dataTypeId();
    }
    return bound;
}

int VariableShape::valueRankBound() const
{
    // In OPC UA, -2 admits every rank, so it is the widest start. A declaration with -2 and a
    // VariableType with 1 give 1.
    constexpr int any = -2;
    int bound = any;
    for (const ZuVideNode *node : bounds()) {
        if (rankFits(node->valueRank(), bound))
            bound = node->valueRank();
    }
    return bound;
}

VariableShape VariableShape::fittedToType() const
{
    VariableShape fitted = *this;
    const ZuVideNode *type = variableType() ? variableType() : declaration;
    if (!type)
        return fitted;
    // The declaration has precedence over the VariableType. A String becomes Int32 for an Int32
    // type if the declaration has Number, but stays String if the declaration has String.
    if (!ZuVideNode::isTypeOrSubtype(dataType, type->dataTypeId())
        && (!declaration || typeFits(type->dataTypeId(), declaration->dataTypeId())))
        fitted.dataType = type->dataTypeId();
    if (!rankFits(valueRank, type->valueRank())
        && (!declaration || rankFits(type->valueRank(), declaration->valueRank())))
        fitted.valueRank = type->valueRank();
    return fitted;
}

QString VariableShape::obstacle(const QString &name, const ZuVideNode *former) const
{
    for (const auto faultOf : { &VariableShape::typeFault, &VariableShape::dataTypeFault,
                                &VariableShape::valueRankFault }) {
        const QString fault = (this->*faultOf)(name);
        // A fault does not count if the former node fails the same check, even with another value.
        // A former node with a wrong DataType thus excuses a wrong DataType now, but not a new
        // ValueRank fault.
        if (!fault.isEmpty() && (!former || (of(former).*faultOf)(name).isEmpty()))
            return fault;
    }
    return {};
}

QString VariableShape::typeFault(const QString &name) const
{
    if (!declaration || typeFits(typeDefinition, declaration->typeDefinitionId()))
        return {};
    return tr("%1 needs the type %2 or a subtype of it, because its declaration has that.")
        .arg(name, nameOf(declaration->typeDefinitionId()));
}

QString VariableShape::dataTypeFault(const QString &name) const
{
    for (const ZuVideNode *bound : bounds()) {
        if (!typeFits(dataType, bound->dataTypeId()))
            return tr("%1 needs the DataType %2 or a subtype of it, because %3 has that.")
                .arg(name, nameOf(bound->dataTypeId()), bound->displayName().text());
    }
    return {};
}

QString VariableShape::valueRankFault(const QString &name) const
{
    for (const ZuVideNode *bound : bounds()) {
        if (!rankFits(valueRank, bound->valueRank()))
            return tr("%1 needs the ValueRank %2, because %3 has that.")
                .arg(name, ZuVideNode::valueRankToString(bound->valueRank()),
                     bound->displayName().text());
    }
    return {};
}
