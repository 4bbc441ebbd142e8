#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "tables/argumentsnode.h"
#include "tables/modelnode.h"

static const UaNodeId serverType(2004, 0);

QString ModelNode::nextName() const
{
    const QString text = m_attributes.displayName.text();
    return text.isEmpty() ? QString() : freeName(incName(text), takenNames() << name());
}

ModelNode *ModelNode::createRow() const
{
    return new ModelNode(false);
}

AbstractModelNode *ModelNode::nextNode(const QString &name)
{
    ModelNode *copy = createRow();
    copy->setNodeClass(m_attributes.nodeClass);
    setNextNode(copy, name);
    copy->m_pCopiedChild = m_pBaseNode ? m_pBaseNode : m_pCopiedChild;

    using enum Attribute;
    copy->m_attributes.take(~(DisplayName | BrowseName | Description | DataType | Value),
                            m_attributes);

    for (const InputOutput direction : { Input, Output })
        copy->setArguments(direction, arguments(direction));
    return copy;
}

void ModelNode::setNextNode(ModelNode *target, const QString &name) const
{
    ChildAttributes &to = target->m_attributes;
    to.namespaceIndex = namespaceForCopies();
    to.browseName.setNamespaceIndex(to.namespaceIndex);
    target->setName(name);
    target->m_bNamesSet = false;

    to.typeDefinitionId = m_attributes.typeDefinitionId;
    to.referenceTypeId = m_attributes.referenceTypeId;
    target->m_otherReferenceTypeId = m_otherReferenceTypeId;
    to.modellingRuleId = m_attributes.modellingRuleId;
    to.writeMask = m_attributes.writeMask;
    to.userWriteMask = m_attributes.userWriteMask;
    target->setDataType(m_attributes.dataTypeId);

    // There is only one server.
    target->m_lastObjectTypeId
        = m_lastObjectTypeId == serverType ? UaNodeId(BaseNodeId::FolderType) : m_lastObjectTypeId;
    target->m_lastVariableTypeId = m_lastVariableTypeId;
    target->m_iMinNamespaceIndex = m_iMinNamespaceIndex;
    if (target->m_eParentClass == ZuVideNode::NoClass)
        target->m_eParentClass = m_eParentClass;
}

quint16 ModelNode::namespaceForCopies() const
{
    const ModelLocking *locking = ModelLocking::createInstace();
    if (locking->canEditModel(m_attributes.namespaceIndex))
        return m_attributes.namespaceIndex;
    for (int index = UaNodeId::namespaceNumber() - 1; index >= 0; --index) {
        if (locking->canEditModel(quint16(index)))
            return quint16(index);
    }
    return m_attributes.namespaceIndex;
}

void ModelNode::takeTypesOf(const ZuVideNode *node)
{
    const ChildAttributes other = ChildAttributes::of(node);
    if (isOfClass(NodeClasses::Instances))
        chooseTypeDefinition(other.typeDefinitionId);
    if (!m_attributes.modellingRuleId.isNull() && !other.modellingRuleId.isNull())
        setModellingRule(other.modellingRuleId);
    if (isOfClass(NodeClasses::Values))
        chooseDataType(other.dataTypeId);
}

void ModelNode::takeEntered(const ModelNode &newRow)
{
    const ChildAttributes &before = newRow.m_filled.attributes;
    const ChildAttributes &now = newRow.m_attributes;
    takeEnteredTypes(newRow);
    if (now.namespaceIndex != before.namespaceIndex)
        setNamespaceIndex(now.namespaceIndex);
    if (now.displayName.text() != now.browseName.name()) // else it only follows the name
        m_attributes.displayName = now.displayName;
    using enum Attribute;
    const AttributeMask changed = now.changesSince(before);
    m_attributes.take(
        changed & ~(DisplayName | BrowseName | DataType | ValueRank | ArrayDimensions | Value),
        now);
    if (changed & Value)
        setValue(now.value);
    for (const InputOutput direction : { Input, Output }) {
        const State &filled = newRow.m_filled;
        const QList<UaArgument> entered = newRow.arguments(direction);
        if (entered != (direction == Input ? filled.inputs : filled.outputs))
            setArguments(direction, entered);
    }
}

void ModelNode::takeEnteredTypes(const ModelNode &newRow)
{
    const ChildAttributes &filled = newRow.m_filled.attributes;
    const ChildAttributes &now = newRow.m_attributes;
    const ChildAttributes declared
        = newRow.m_pTypeNode ? ChildAttributes::of(newRow.m_pTypeNode) : ChildAttributes();
    const auto isShown = [&](auto member) {
        return now.*member != m_attributes.*member
            && (!newRow.m_pTypeNode || now.*member != declared.*member);
    };
    if (isOfClass(NodeClasses::Instances) && isShown(&ChildAttributes::typeDefinitionId))
        setTypeDefinitionId(now.typeDefinitionId);
    if (now.referenceTypeId != filled.referenceTypeId
        && now.referenceTypeId != BaseNodeId::HasProperty
        && filled.referenceTypeId != BaseNodeId::HasProperty) // that one follows the type
        setReferenceType(now.referenceTypeId);
    const bool isRuleEntered
        = !m_attributes.modellingRuleId.isNull() || now.modellingRuleId != filled.modellingRuleId;
    if (!now.modellingRuleId.isNull() && isRuleEntered
        && isShown(&ChildAttributes::modellingRuleId))
        setModellingRule(now.modellingRuleId);
    if (!isOfClass(NodeClasses::Values))
        return;
    if (isShown(&ChildAttributes::dataTypeId))
        setDataType(now.dataTypeId);
    if (now.valueRank != filled.valueRank)
        setValueRank(now.valueRank);
    if (now.arrayDimensions != filled.arrayDimensions)
        setArrayDimensions(now.arrayDimensions);
}
