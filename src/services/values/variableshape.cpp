/*
 * Compares the data type, value rank and array dimensions of variables and VariableTypes with what
 * bounds them, and changes nodes that break a bound. A ValueShape holds these three and can be
 * narrowed to another one; a VariableShape adds the type definition and the declaration and words
 * what they forbid. Both are copies of what the node had when they were made, so later edits do
 * not show in them. reshape() and fitToDeclaration() write to nodes, and there the order matters:
 * old value before new type, type definition before shape.
 */
#include "variableshape.h"

#include "nodes/awaitedreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeattributes.h"
#include "nodes/nodechanges.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/rankanddimensions.h"
#include "services/datatypes/structurevariabletype.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"
#include "services/values/valuefit.h"

#include <set>

static QString nameOf(const UaNodeId &typeId)
{
    // The type must be loaded. Callers get here only after typeFits() has failed, which it does
    // only when both of its types are found.
    return ZuVideNode::findNode(typeId)->displayName().text();
}

/// One that is not loaded stays, but a node without any gets that of the bound.
static bool isWithin(const UaNodeId &typeId, const UaNodeId &bound)
{
    // A null id is told apart first, because typeFits() lets pass whatever findNode() does not
    // find.
    return typeId.isNull() ? !ZuVideNode::findNode(bound) : typeFits(typeId, bound);
}

static QString needsDataType(const QString &name, const ZuVideNode *bound)
{
    return VariableShape::tr("%1 needs the DataType %2 or a subtype of it, because %3 has that.")
        .arg(name, nameOf(bound->dataTypeId()), bound->displayName().text());
}

ValueShape ValueShape::of(const ZuVideNode *variable)
{
    return { variable->dataTypeId(), variable->valueRank(), variable->arrayDimensions() };
}

ValueShape ValueShape::of(const NodeAttributes &attributes)
{
    return { attributes.dataTypeId, attributes.valueRank, attributes.arrayDimensions };
}

ValueShape ValueShape::asBound(const UaNodeId &modellingRule) const
{
    constexpr int any = -2;
    const bool isForAnyValue = dataType == BaseNodeId::BaseDataType && valueRank == -1;
    // The dimensions are dropped along with the rank, as -2 does not say how many there are.
    return isForAnyValue && Placeholders::isRule(modellingRule) ? ValueShape{ dataType, any, {} }
                                                                : *this;
}

bool ValueShape::fits(const ValueShape &bound) const
{
    return isWithin(dataType, bound.dataType) && rankFits(valueRank, bound.valueRank);
}

bool ValueShape::isLengthOf(const UaValue &value) const
{
    bool isArray = false;
    const int length = value.arrayLength(&isArray);
    // Only a single dimension can match: {5} is that of a list of five elements. A scalar never
    // matches, not even with empty dimensions.
    return isArray && arrayDimensions == QList{ quint32(length) };
}

ValueShape ValueShape::within(const ValueShape &bound) const
{
    // Rank and dimensions are taken from the same side, so that they still agree; the data type is
    // chosen on its own. Rank 1 with {3} inside a scalar bound becomes -1 with the dimensions of
    // the bound.
    ValueShape shape = rankFits(valueRank, bound.valueRank) ? *this : bound;
    shape.dataType = isWithin(dataType, bound.dataType) ? dataType : bound.dataType;
    return shape;
}

bool forbidsChange(const UaNodeId &typeId, const ValueShape &present, const ValueShape &other)
{
    const ZuVideNode *type = ZuVideNode::findNode(typeId);
    // A present shape that breaks the type already yields false, so an old contradiction does not
    // block a change.
    return type && present.fits(ValueShape::of(type)) && !other.fits(ValueShape::of(type));
}

static const ZuVideNode *declarationAt(DeclaredPlaces &places, const ZuVideNode *node)
{
    if (!node || !node->hasModelParent())
        return nullptr;
    const DeclaredPlace::Part *part = places.placeOf(node->modelParent()).partFor(node);
    // With more than one bound for this part, the last one goes before the node that the variable
    // was made from.
    if (part && part->bounds().size() > 1)
        return part->bounds().last();
    const ZuVideNode *declaration = node->instanceDeclarationNode();
    return declaration ? declaration : places.placeOf(node).nearest();
}

static VariableShape shapeAt(DeclaredPlaces &places, const ZuVideNode *node)
{
    const ValueShape shape = ValueShape::of(node);
    // The supertype takes the place of the declaration, and the empty type definition makes
    // variableType() null, so bounds() holds at most the supertype.
    return node->nodeClass() == ZuVideNode::VariableType
        ? VariableShape{ shape, {}, node->superType() }
        : VariableShape{ shape, node->typeDefinitionId(), declarationAt(places, node) };
}

VariableShape VariableShape::of(const ZuVideNode *node)
{
    DeclaredPlaces places;
    return shapeAt(places, node);
}

const ZuVideNode *VariableShape::declarationOf(const ZuVideNode *node)
{
    DeclaredPlaces places;
    return declarationAt(places, node);
}

const ZuVideNode *VariableShape::variableType() const
{
    const ZuVideNode *type = ZuVideNode::findNode(typeDefinition);
    return type && type->nodeClass() == ZuVideNode::VariableType ? type : nullptr;
}

QList<const ZuVideNode *> VariableShape::bounds() const
{
    // The declaration comes first, so its fault is the one reported when the VariableType forbids
    // the same.
    QList<const ZuVideNode *> bounds{ declaration, variableType() };
    bounds.removeAll(nullptr);
    return bounds;
}

UaNodeId VariableShape::dataTypeBound() const
{
    UaNodeId bound = BaseNodeId::BaseDataType;
    for (const ZuVideNode *node : bounds()) {
        // A bound replaces the former one only if it is the same or narrower, and only if the
        // variable keeps to it. For an Int32 variable, Number and then Int32 give Int32; a bound
        // of String is passed over.
        if (typeFits(dataType, node->dataTypeId())
            && ZuVideNode::isTypeOrSubtype(node->dataTypeId(), bound))
            bound = node->dataTypeId();
    }
    return bound;
}

int VariableShape::valueRankBound() const
{
    constexpr int any = -2;
    int bound = any;
    for (const ZuVideNode *node : bounds()) {
        // Each rank is taken only if it narrows the bound so far: -3 followed by 1 gives 1, and 1
        // followed by -3 stays 1.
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
    const ValueShape wanted = within(ValueShape::of(type));
    // Data type and rank are decided separately, so a declaration that refuses one of them does
    // not hold back the other. The array dimensions stay as they are.
    if (!declaration || typeFits(wanted.dataType, declaration->dataTypeId()))
        fitted.dataType = wanted.dataType;
    if (!declaration || rankFits(wanted.valueRank, declaration->valueRank()))
        fitted.valueRank = wanted.valueRank;
    return fitted;
}

QList<quint32> dimensionsForRank(int valueRank, const QList<quint32> &present,
                                 const QList<quint32> &entered)
{
    // Negative ranks and 0 have no fixed number of dimensions and give an empty list. For rank 2,
    // entered {4} has the wrong count, so present {3, 5, 6} is cut to {3, 5}.
    const int count = qMax(valueRank, 0);
    return entered.size() == count ? entered : present.mid(0, count);
}

VariableShape ShapeChoice::fitted(VariableShape shown)
{
    // What still equals the last fitted shape was not touched by the user, so the earlier wish is
    // tried again. If Int32 was wanted and a type forced Double, a shown Double turns back into
    // Int32 before the next type is asked. At the first call both members hold equal defaults, so
    // this changes nothing.
    if (shown.dataType == m_fitted.dataType)
        shown.dataType = m_wanted.dataType;
    if (shown.valueRank == m_fitted.valueRank)
        shown.valueRank = m_wanted.valueRank;
    // The wish is stored before fitting, and the result separately; otherwise a type that forbids
    // the wish would erase it.
    m_wanted = shown;
    const VariableShape fitted = shown.fittedToType();
    m_fitted = fitted;
    return fitted;
}

QString VariableShape::obstacle(const QString &name, const ZuVideNode *former) const
{
    for (const auto faultOf : { &VariableShape::typeFault, &VariableShape::dataTypeFault,
                                &VariableShape::valueRankFault }) {
        const QString fault = (this->*faultOf)(name);
        // A fault that the former node has as well is passed over, and the next kind is tried.
        // Without a former node, the first fault counts.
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
            return needsDataType(name, bound);
    }
    return {};
}

QString VariableShape::obstacleToSupertype(const ZuVideNode *dataType, const ZuVideNode *supertype)
{
    const QList<UaNodeId> subtypes = ZuVideNode::allSubTypesOf(dataType->nodeId(), true);
    const std::set<UaNodeId> moving(subtypes.cbegin(), subtypes.cend());
    const auto isLeft = [&](const UaNodeId &bound) {
        // A bound that moves along stays above its subtypes and cannot be left. Of the others,
        // those count that hold now and would not under the new supertype: moving a type from
        // Int32 to Double leaves a bound of Int32, but not one of Number.
        return !moving.contains(bound) && typeFits(dataType->nodeId(), bound)
            && !typeFits(supertype->nodeId(), bound);
    };
    DeclaredPlaces places;
    const ZuVideNode *follower = StructureVariableType::find(dataType); // to another supertype
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // These checks come before shapeAt(), which has to look up the declaration of the node.
        if (!(node->nodeClass() & NodeClasses::Values) || !moving.contains(node->dataTypeId())
            || node == follower)
            continue;
        for (const ZuVideNode *bound : shapeAt(places, node).bounds()) {
            if (isLeft(bound->dataTypeId()))
                return needsDataType(node->displayName().text(), bound);
        }
    }
    return {};
}

QString VariableShape::valueRankFault(const QString &name) const
{
    for (const ZuVideNode *bound : bounds()) {
        // The bound goes through asBound(), so a placeholder for any value does not hold its
        // followers to a scalar.
        if (!rankFits(valueRank, ValueShape::of(bound).asBound(bound->modellingRule()).valueRank))
            return tr("%1 needs the ValueRank %2, because %3 has that.")
                .arg(name, ZuVideNode::valueRankToString(bound->valueRank()),
                     bound->displayName().text());
    }
    return {};
}

void reshape(ZuVideNode *variable, const ValueShape &shape, const UaValue &otherwise)
{
    NodeChanges::note(variable->nodeId());
    const UaValue value = variable->value(); // an abstract data type clears it
    // The former type is needed to compare the names of enumeration entries, and is gone after the
    // next line.
    const UaNodeId formerType = variable->dataTypeId();
    variable->setDataTypeId(shape.dataType);
    setRankAndDimensions(variable, shape.valueRank, shape.arrayDimensions);
    // This comes last, because carryValue() reads the new data type and rank from the variable.
    carryValue(variable, value, formerType, otherwise);
}

bool losesValue(const ZuVideNode *variable, const ValueShape &shape)
{
    // Asks carriedValue() the same as reshape() will, but before anything is set. An equal shape
    // or a null value has nothing to lose.
    return shape != ValueShape::of(variable) && !variable->value().isNull()
        && carriedValue(variable->value(), variable->dataTypeId(), shape.dataType, shape.valueRank)
               .isNull();
}

void fitToDeclaration(ZuVideNode *node, const ZuVideNode *declaration)
{
    const UaNodeId typeId = declaration->typeDefinitionId();
    const bool mayChangeType = !AwaitedReferences::lacksTypeDefinition(node); // it may return
    if (mayChangeType && !isWithin(node->typeDefinitionId(), typeId))
        node->setTypeDefinitionId(typeId);
    if (node->nodeClass() == ZuVideNode::Variable) {
        const ValueShape own = ValueShape::of(node);
        const ValueShape bound = ValueShape::of(declaration).asBound(declaration->modellingRule());
        const ValueShape shape = own.within(bound);
        // If the node's own type allowed the old shape but refuses the new one, the node takes the
        // type of the declaration, unless that one refuses it in the same way.
        if (mayChangeType && forbidsChange(node->typeDefinitionId(), own, shape)
            && !forbidsChange(typeId, own, shape))
            node->setTypeDefinitionId(typeId);
        // Dimensions that merely differ do not count as a misfit and are left alone. If the value
        // cannot be carried over, that of the declaration replaces it.
        if (!own.fits(bound))
            reshape(node, shape, declaration->value());
    }

    keepMandatory(node, declaration);
}

void keepMandatory(ZuVideNode *node, const ZuVideNode *declaration)
{
    const UaNodeId rule = node->modellingRule();
    // Only a missing rule or Optional is raised to Mandatory; other rules, such as those of
    // placeholders, stay.
    if (declaration->modellingRule() == BaseNodeId::Mandatory
        && (rule.isNull() || rule == BaseNodeId::Optional)
        && Instantiator::isInstanceDeclaration(node))
        node->setModellingRule(BaseNodeId::Mandatory);
}

bool narrows(const ZuVideNode *other, const ZuVideNode *declaration)
{
    // The declarations are left out, since only types and shapes are compared.
    const auto shapeOf = [](const ZuVideNode *node) {
        return VariableShape{ ValueShape::of(node), node->typeDefinitionId() };
    };
    return other->nodeClass() == declaration->nodeClass()
        && narrows(shapeOf(other), shapeOf(declaration)) && !leadersOf(declaration).contains(other);
}

bool narrows(const VariableShape &other, const VariableShape &declaration)
{
    const UaNodeId declaredType = declaration.typeDefinition;
    // Takes the narrower of the two types, or the other one if they are unrelated; the last check
    // then turns that down.
    const UaNodeId type
        = typeFits(declaredType, other.typeDefinition) ? declaredType : other.typeDefinition;
    const ValueShape &declaredShape = declaration;
    // If Number is declared and the other one has Int32, this gives Int32, which differs and still
    // fits, so the other one narrows. The other way round Int32 stays, and nothing is narrowed. An
    // unrelated String would differ, but not fit Number.
    const ValueShape shape = declaredShape.within(other);
    return (type != declaredType || shape != declaredShape) && typeFits(type, declaredType)
        && shape.fits(declaredShape);
}
