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

    ChildAttributes &to = copy->m_attributes;
    to.valueRank = m_attributes.valueRank;
    to.arrayDimensions = m_attributes.arrayDimensions;
    to.accessLevel = m_attributes.accessLevel;
    to.userAccessLevel = m_attributes.userAccessLevel;
    to.minimumSamplingInterval = m_attributes.minimumSamplingInterval;
    to.historizing = m_attributes.historizing;
    to.eventNotifier = m_attributes.eventNotifier;
    to.executable = m_attributes.executable;
    to.userExecutable = m_attributes.userExecutable;
    to.isAbstract = m_attributes.isAbstract;
    to.symmetric = m_attributes.symmetric;
    to.inverseName = m_attributes.inverseName;
    to.containsNoLoops = m_attributes.containsNoLoops;

    for (const InputOutput direction : { Input, Output }) {
        for (const UaArgument &argument : arguments(direction))
            copy->argumentGroup(direction)->addUaArgument(argument);
    }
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
