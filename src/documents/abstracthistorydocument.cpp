#include "abstracthistorydocument.h"

#include "documents/formfields.h"

AbstractHistoryDocument::AbstractHistoryDocument(QWidget *parent)
    : AbstractNodeDocument(parent)
{
    setNodeClass(ZuVideNode::Object);
    form()->setRowsVisible({ form()->overrideButton, form()->addSubtypeButton }, false);
    form()->optionalButton->show();
    form()->referenceType->setRootNode(
        ZuVideNode::findNode(BaseNodeId::HasHistoricalConfiguration));
    form()->parentNode->sltSetReferenceType(BaseNodeId::HasHistoricalConfiguration);
}

void AbstractHistoryDocument::updateWidgets()
{
    const UaNodeId root = BaseNodeId::HistoricalDataConfigurationType;
    form()->typeDefinition->setRootNode(ZuVideNode::findNode(root));
    form()->typeDefinition->setNodeId(node() ? node()->typeDefinitionId() : root);
}

bool AbstractHistoryDocument::checkBeforeAccept()
{
    return checkName() && checkExistingNodeId();
}

#include "moc_abstracthistorydocument.cpp"
