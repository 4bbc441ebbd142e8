#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "services/instances/attributefollowing.h"
#include "services/models/editablemodel.h"
#include "services/values/valuefit.h"
#include "tables/argumentsnode.h"
#include "tables/modelnode.h"

using namespace Qt::StringLiterals;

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
    target->m_linkedFields.hangLike(m_linkedFields);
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
    const quint16 own = m_attributes.namespaceIndex;
    if (ModelLocking::createInstace()->canEditModel(own))
        return own;
    return highestEditableModel().value_or(own);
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

AttributeMask ModelNode::changedAttributes() const
{
    if (!m_unchanged)
        return {};
    const ChildAttributes &before = m_unchanged->attributes;
    AttributeMask changed = m_attributes.changesSince(before);
    changed.setFlag(Attribute::TypeDefinition,
                    m_attributes.typeDefinitionId != before.typeDefinitionId);
    return changed;
}

void ModelNode::takeChanges(const ModelNode &formerRow, const ModelNode *unedited)
{
    const State unchanged
        = unedited ? unedited->state() : formerRow.m_unchanged.value_or(formerRow.m_filled);
    const ChildAttributes &before = unchanged.attributes;
    const ChildAttributes &now = formerRow.m_attributes;
    using enum Attribute;
    const AttributeMask changed = now.changesSince(before);
    if (now.typeDefinitionId != before.typeDefinitionId
        && typeFits(now.typeDefinitionId, m_attributes.typeDefinitionId))
        setTypeDefinitionId(now.typeDefinitionId);
    if (now.modellingRuleId != before.modellingRuleId)
        setModellingRule(now.modellingRuleId);
    if ((changed & DataType) && typeFits(now.dataTypeId, m_attributes.dataTypeId))
        setDataType(now.dataTypeId);
    if ((changed & ValueRank) && rankFits(now.valueRank, m_attributes.valueRank))
        setValueRank(now.valueRank);
    if ((changed & ArrayDimensions) && m_attributes.valueRank == now.valueRank)
        setArrayDimensions(now.arrayDimensions);
    m_attributes.take(changed & ~(DataType | ValueRank | ArrayDimensions | Value), now);
    const UaValue value
        = carriedValue(now.value, now.dataTypeId, m_attributes.dataTypeId, m_attributes.valueRank);
    if ((changed & Value) && (!value.isNull() || now.value.isNull()))
        setValue(value);
    for (const InputOutput direction : { Input, Output }) {
        const QList<UaArgument> entered = formerRow.arguments(direction);
        if (entered != (direction == Input ? unchanged.inputs : unchanged.outputs))
            setArguments(direction, entered);
    }
}

void ModelNode::showAsPart(const DeclaredPlace::Part &present, const DeclaredPlace::Part &other,
                           DeclaredPlaces &places)
{
    const FollowedAttributes own = FollowedAttributes::of(m_pBaseNode);
    const FollowedAttributes before = *places.given(present);
    const FollowedAttributes becomes
        = AttributeFollowing::following(m_pBaseNode, own, before, *places.given(other),
                                        AttributeFollowing::enteredIn(m_pBaseNode, own, before));
    m_attributes.take(AttributeInfo::followed(), becomes);
    m_attributes.typeDefinitionId = becomes.typeDefinition;
    m_attributes.referenceTypeId = becomes.referenceType;
    m_linkedFields.restart();
    rememberTypeDefinition();
    for (const InputOutput direction : { Input, Output }) {
        const QString group = direction == Input ? u"InputArguments"_s : u"OutputArguments"_s;
        if (arguments(direction) == ArgumentsNode(group, present.declaration).arguments())
            setArguments(direction, ArgumentsNode(group, other.declaration).arguments());
    }
}
