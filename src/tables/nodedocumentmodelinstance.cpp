#include "nodedocumentmodelinstance.h"

#include "tables/modelnodeinstance.h"

NodeDocumentModelInstance::NodeDocumentModelInstance(ZuVideNode::NodeClass parentClass,
                                                     quint16 namespaceIndex,
                                                     quint16 minNamespaceIndex, QObject *parent)
    : NodeDocumentModel(parent)
{
    startWith(std::make_unique<ModelNodeInstance>(parentClass, namespaceIndex, true),
              minNamespaceIndex);
}

QVariant NodeDocumentModelInstance::data(const QModelIndex &index, int role) const
{
    if (role == Qt::WhatsThisRole && index.column() == ModelNode::ModellingRuleColumn
        && AbstractModelNode::of<ModelNode>(index))
        return tr("ModellingRule of the child's similar node.");
    return NodeDocumentModel::data(index, role);
}

#include "moc_nodedocumentmodelinstance.cpp"
