#include "modelnode.h"

#include "nodes/nodeclasses.h"
#include "services/holdingreference.h"
#include "services/instantiator.h"
#include "services/valuefit.h"
#include "tables/argumentsnode.h"
#include "tables/propertynode.h"

#include <algorithm>

using namespace Qt::StringLiterals;

ModelNode::ModelNode(bool isOverride)
    : m_bOverride(isOverride)
{}

ModelNode::ModelNode(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex, bool isOverride)
    : m_eParentClass(parentClass)
    , m_iMinNamespaceIndex(namespaceIndex)
    , m_bOverride(isOverride)
{
    m_attributes.namespaceIndex = namespaceIndex;
    m_attributes.browseName.setNamespaceIndex(namespaceIndex);
}

ModelNode::ModelNode(ZuVideNode *node, bool isOverride)
    : m_pBaseNode(node)
    , m_bOverride(isOverride)
{
    copyFromBaseNode(node);
    markUnchanged();
}

void ModelNode::copyFromBaseNode(ZuVideNode *node)
{
    m_attributes = ChildAttributes::of(node);
    m_uncarriedValue.reset();
    m_lstEnteredDimensions = m_attributes.arrayDimensions;
    m_bNamesSet = true;
    rememberTypeDefinition();

    ZuVideNode *declaration = node->instanceDeclarationNode();
    m_pTypeNode = declaration ? declaration : node;
    const ZuVideNode *origin = declaration && node->hasModelParent() ? declaration : node;
    m_initialTypeDefinitionId = origin->typeDefinitionId();

    const UaReference *holder = holdingReference(node);
    if (holder)
        m_attributes.referenceTypeId = holder->referenceType();
    else if (isProperty())
        m_attributes.referenceTypeId = BaseNodeId::HasProperty;
    m_otherReferenceTypeId = isProperty() ? BaseNodeId::HasComponent : BaseNodeId::HasProperty;
    if (holder && holder->source()) {
        m_eParentClass = holder->source()->nodeClass();
        m_iMinNamespaceIndex = holder->sourceNodeId().namespaceIndex();
    }
    rebuildRows(node);
}

void ModelNode::rebuildRows(const ZuVideNode *method)
{
    deleteNodes(0, rows());
    if (isOfClass(ZuVideNode::Method)) {
        addNode(new ArgumentsNode(u"InputArguments"_s, method));
        addNode(new ArgumentsNode(u"OutputArguments"_s, method));
    }
    for (const PropertyNode::PropertyType type : PropertyNode::typesOf(m_attributes.nodeClass))
        addNode(new PropertyNode(type));
}

bool ModelNode::isOfClass(int nodeClasses) const
{
    return m_attributes.nodeClass & nodeClasses;
}

ArgumentsNode *ModelNode::argumentGroup(InputOutput direction) const
{
    return dynamic_cast<ArgumentsNode *>(at(direction));
}

QList<UaArgument> ModelNode::arguments(InputOutput direction) const
{
    const ArgumentsNode *group = argumentGroup(direction);
    return group ? group->arguments() : QList<UaArgument>();
}

void ModelNode::setArguments(InputOutput direction, const QList<UaArgument> &arguments)
{
    ArgumentsNode *group = argumentGroup(direction);
    if (!group)
        return;
    group->deleteNodes(0, group->rows() - 1);
    for (const UaArgument &argument : arguments)
        group->addUaArgument(argument);
}

bool ModelNode::isChanged() const
{
    return !m_unchanged || !m_attributes.isSameAs(m_unchanged->attributes)
        || arguments(Input) != m_unchanged->inputs || arguments(Output) != m_unchanged->outputs;
}

void ModelNode::markUnchanged()
{
    m_unchanged = state();
}

void ModelNode::markFilled()
{
    m_filled = state();
}

ModelNode::State ModelNode::state() const
{
    return { m_attributes, arguments(Input), arguments(Output) };
}

ZuVideNode *ModelNode::declaration() const
{
    return m_pBaseNode ? m_pBaseNode->instanceDeclarationNode() : nullptr;
}

UaNodeId ModelNode::declaredRule() const
{
    return declaration() ? declaration()->modellingRule() : UaNodeId();
}

void ModelNode::setOverridedNode(ZuVideNode *node)
{
    m_pOverridedNode = node;
    m_bOverride = node != nullptr;
}

VariableShape ModelNode::shape() const
{
    return { { m_attributes.dataTypeId, m_attributes.valueRank, m_attributes.arrayDimensions },
             m_attributes.typeDefinitionId,
             narrowedNode() };
}

QString ModelNode::shapeObstacle() const
{
    if (!isOfClass(ZuVideNode::Variable) || !isChanged())
        return {};
    const VariableShape wanted = shape();
    return wanted.obstacle(m_attributes.displayName.text(),
                           m_pBaseNode ? m_pBaseNode.data() : wanted.declaration);
}

const ZuVideNode *ModelNode::narrowedNode() const
{
    if (!m_bOverride)
        return VariableShape::declarationOf(m_pBaseNode);
    const ZuVideNode *overridden = overridedNode();
    return overridden ? overridden : m_pTypeNode.data();
}

UaNodeId ModelNode::typeForCreation() const
{
    const ZuVideNode *overridden = overridedNode();
    return overridden ? overridden->nodeId() : m_attributes.typeDefinitionId;
}

quint16 ModelNode::minNamespaceIndex() const
{
    quint16 lowest = m_iMinNamespaceIndex;
    const auto include
        = [&lowest](const UaNodeId &type) { lowest = std::max(lowest, type.namespaceIndex()); };
    include(m_attributes.referenceTypeId);
    if (isOfClass(NodeClasses::Instances))
        include(m_attributes.typeDefinitionId);
    if (isOfClass(ZuVideNode::Variable))
        include(m_attributes.dataTypeId);
    for (const UaArgument &argument : arguments(Input) + arguments(Output))
        include(argument.dataTypeId());
    return lowest;
}

void ModelNode::setNodeClass(ZuVideNode::NodeClass nodeClass)
{
    // Views may still ask the rows of the old class while these go.
    deleteNodes(0, rows());

    m_attributes.nodeClass = nodeClass;
    const UaNodeId beforeMethod = std::exchange(m_referenceTypeBeforeMethod, {});
    const bool isChosen = m_attributes.referenceTypeId != BaseNodeId::HasComponent;
    if (!beforeMethod.isNull() && (isProperty() || !isChosen))
        m_attributes.referenceTypeId = beforeMethod;
    if (nodeClass == ZuVideNode::Object)
        setTypeDefinitionId(m_lastObjectTypeId);
    else if (nodeClass == ZuVideNode::Variable)
        setTypeDefinitionId(m_lastVariableTypeId);
    else if (nodeClass == ZuVideNode::Method
             && !ZuVideNode::isTypeOrSubtype(m_attributes.referenceTypeId,
                                             BaseNodeId::HasComponent))
        m_referenceTypeBeforeMethod
            = std::exchange(m_attributes.referenceTypeId, BaseNodeId::HasComponent);
    rebuildRows(m_pBaseNode);
}

void ModelNode::rememberTypeDefinition()
{
    if (isOfClass(ZuVideNode::Object))
        m_lastObjectTypeId = m_attributes.typeDefinitionId;
    else if (isOfClass(ZuVideNode::Variable))
        m_lastVariableTypeId = m_attributes.typeDefinitionId;
}

bool ModelNode::isProperty() const
{
    return m_attributes.typeDefinitionId == BaseNodeId::PropertyType;
}

void ModelNode::setTypeDefinitionId(const UaNodeId &id)
{
    if ((id == BaseNodeId::PropertyType) != isProperty())
        std::swap(m_attributes.referenceTypeId, m_otherReferenceTypeId);
    const ZuVideNode *former
        = ZuVideNode::findNode(std::exchange(m_attributes.typeDefinitionId, id));

    const ZuVideNode *type = ZuVideNode::findNode(id);
    if (!type)
        return;
    if (type->nodeClass() == ZuVideNode::VariableType) {
        // The rank is out of sight: a new row does not stay an array for a type that it had.
        if (!m_pBaseNode && former && former->nodeClass() == ZuVideNode::VariableType
            && former->valueRank() >= 0 && type->valueRank() < 0)
            setValueRank(-1);
        const VariableShape fitted = m_shapeChoice.fitted(shape());
        if (fitted.dataType != m_attributes.dataTypeId)
            setDataType(fitted.dataType);
        if (fitted.valueRank != m_attributes.valueRank)
            setValueRank(fitted.valueRank);
    }
    if (!m_bNamesSet)
        nameAfterType(type->displayName().text());
}

void ModelNode::setReferenceType(const UaNodeId &id)
{
    if (id == m_attributes.referenceTypeId)
        return;
    const UaNodeId former = std::exchange(m_attributes.referenceTypeId, id);
    if (!isOfClass(ZuVideNode::Variable) || (id == BaseNodeId::HasProperty) == isProperty())
        return;
    m_otherReferenceTypeId = former;
    if (id == BaseNodeId::HasProperty)
        m_attributes.typeDefinitionId = BaseNodeId::PropertyType;
    else if (m_lastVariableTypeId != BaseNodeId::PropertyType)
        m_attributes.typeDefinitionId = m_lastVariableTypeId;
    else
        m_attributes.typeDefinitionId = BaseNodeId::BaseDataVariableType;
}

void ModelNode::setValue(const UaValue &value)
{
    m_attributes.value = value;
    m_uncarriedValue.reset();
}

void ModelNode::carryValue(const UaNodeId &formerDataTypeId)
{
    if (!m_uncarriedValue)
        m_uncarriedValue = { m_attributes.value, formerDataTypeId };
    m_attributes.value = carriedValue(m_uncarriedValue->value, m_uncarriedValue->dataTypeId,
                                      m_attributes.dataTypeId, m_attributes.valueRank);
}

bool ModelNode::isValueLost() const
{
    return m_uncarriedValue && !m_uncarriedValue->value.isNull() && m_attributes.value.isNull();
}

bool ModelNode::hadNoValue() const
{
    const State &before = m_unchanged ? *m_unchanged : m_filled;
    return before.attributes.value.type() == UaValue::Null;
}

void ModelNode::setDataType(const UaNodeId &id)
{
    carryValue(std::exchange(m_attributes.dataTypeId, id));
}

void ModelNode::setValueRank(int valueRank)
{
    QList<quint32> &dimensions = m_attributes.arrayDimensions;
    if (valueRank == 1 && !dimensions.isEmpty())
        valueRank = int(dimensions.size());
    m_attributes.valueRank = valueRank;
    dimensions = dimensionsForRank(valueRank, dimensions, m_lstEnteredDimensions);
    carryValue(m_attributes.dataTypeId);
}

void ModelNode::setArrayDimensions(const QList<quint32> &dimensions)
{
    m_attributes.arrayDimensions = dimensions;
    m_lstEnteredDimensions = dimensions;
    if (!dimensions.isEmpty())
        setValueRank(int(dimensions.size()));
}

void ModelNode::setWriteMask(quint32 mask)
{
    m_attributes.writeMask = mask;
    m_attributes.userWriteMask &= mask;
}

void ModelNode::setAccessLevel(quint8 level)
{
    const bool userFollows = m_attributes.userAccessLevel == m_attributes.accessLevel;
    m_attributes.accessLevel = level;
    setUserAccessLevel(userFollows ? level : m_attributes.userAccessLevel);
}

void ModelNode::setUserAccessLevel(quint8 level)
{
    m_attributes.userAccessLevel = level & m_attributes.accessLevel;
}
