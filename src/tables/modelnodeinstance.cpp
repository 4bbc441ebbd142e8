#include "modelnodeinstance.h"

#include "nodes/nodeclasses.h"
#include "services/models/editablemodel.h"
#include "tables/nodedocumentmodel.h"

ModelNodeInstance::ModelNodeInstance(bool editable)
    : ModelNodeInstance(ZuVideNode::NoClass, 0, editable)
{}

ModelNodeInstance::ModelNodeInstance(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex,
                                     bool editable)
    : ModelNode(parentClass, namespaceIndex, false)
    , m_bEditable(editable)
    , m_bNameEditable(editable)
{
    setModellingRule({});
}

ModelNodeInstance::ModelNodeInstance(ZuVideNode *node, bool editable)
    : ModelNode(node, false)
    , m_bEditable(editable)
    , m_bNameEditable(editable)
{
    setModellingRule({});
    markUnchanged();
}

ModelNodeInstance *ModelNodeInstance::forPlaceholder(const Instantiator::Placeholder &placeholder,
                                                     ZuVideNode *type, const QString &name)
{
    auto *row = new ModelNodeInstance(false);
    row->copyFromType(placeholder.declaration);
    row->setTypeDefinitionId(type->nodeId());
    row->setModellingRule(placeholder.rule);
    row->setNameEditable(true);
    row->m_attributes.browseName.setNamespaceIndex(row->m_attributes.namespaceIndex);
    row->rename(name);
    return row;
}

void ModelNodeInstance::copyFromType(ZuVideNode *declaration)
{
    copyFromBaseNode(declaration);
    m_bEditable = false;
    setInitialTypeDefinition(declaration->typeDefinitionId());
    setTypeNode(declaration);
}

UaNodeId ModelNodeInstance::typeForCreation() const
{
    return typeNode() ? typeNode()->nodeId() : ModelNode::typeForCreation();
}

bool ModelNodeInstance::browseNameFollowsNamespace() const
{
    return m_bNameEditable && ModelNode::browseNameFollowsNamespace();
}

ModelNode *ModelNodeInstance::createRow() const
{
    return new ModelNodeInstance(true);
}

void ModelNodeInstance::setNextNode(ModelNode *target, const QString &name) const
{
    ModelNode::setNextNode(target, name);
    target->setModellingRule({});
}

Qt::ItemFlags ModelNodeInstance::flags(const QModelIndex &index) const
{
    const int column = index.column();
    if (column == ModellingRuleColumn)
        return m_bEditable ? ModelNode::flags(index) & ~Qt::ItemIsEnabled : Qt::NoItemFlags;
    if (m_bEditable)
        return ModelNode::flags(index);

    switch (column) {
    case NameColumn:
        return m_bNameEditable ? ModelNode::flags(index) : Qt::NoItemFlags;
    case TypeDefinitionColumn:
    case DataTypeColumn:
        return ModelNode::flags(index);
    case CopyColumn:
        return hasRoomAbove() ? Qt::ItemIsEnabled : Qt::NoItemFlags;
    case RemoveColumn:
        return isRemovable() ? Qt::ItemIsEnabled : Qt::NoItemFlags;
    default:
        return Qt::NoItemFlags;
    }
}

bool ModelNodeInstance::isRemovable() const
{
    const UaNodeId &rule = m_attributes.modellingRuleId;
    if (rule == BaseNodeId::Mandatory)
        return false;
    if (baseNode() && !isInEditableModel(baseNode()))
        return false;
    if (rule != BaseNodeId::MandatoryPlaceholder)
        return true;
    const auto *table = qobject_cast<NodeDocumentModel *>(model());
    return table
        && table->mandatoryPlaceholderChildren(ZuVideNode::findNode(typeForCreation())) > 1;
}

DialogWidgetType *ModelNodeInstance::typeDefinitionChooser(QWidget *parent) const
{
    return isOverride() || !m_bEditable ? subtypeChooser(m_initialTypeDefinitionId, parent)
                                        : anyTypeChooser(parent);
}

const ZuVideNode *ModelNodeInstance::narrowedNode() const
{
    return isOverride() || m_bEditable ? ModelNode::narrowedNode() : typeNode();
}
