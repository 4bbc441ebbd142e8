/*
 * Sets the shared form up for an Object that its parent reaches by HasHistoricalConfiguration,
 * with types offered from HistoricalDataConfigurationType down and children that follow the chosen
 * type.
 */
#include "abstracthistorydocument.h"

#include "documents/formfields.h"
#include "services/instances/instantiator.h"

AbstractHistoryDocument::AbstractHistoryDocument(QWidget *parent)
    : AbstractNodeDocument(parent)
{
    setNodeClass(ZuVideNode::Object);
    form()->setRowsVisible({ form()->overrideButton, form()->addSubtypeButton }, false);
    form()->optionalButton->show();
    NodeForm::setRoots(form()->referenceType, BaseNodeId::HasHistoricalConfiguration);
    form()->parentNode->sltSetReferenceType(BaseNodeId::HasHistoricalConfiguration);
}

bool AbstractHistoryDocument::isTypeMode() const
{
    // A new configuration has no node yet, so its parent tells whether it will belong to a type.
    return Instantiator::isInstanceDeclaration(node() ? node() : parentNode());
}

void AbstractHistoryDocument::updateWidgets()
{
    const UaNodeId root = BaseNodeId::HistoricalDataConfigurationType;
    NodeForm::setRoots(form()->typeDefinition, root);
    // An existing node shows the type it has; a new one starts with the root type itself.
    form()->typeDefinition->setNodeId(node() ? node()->typeDefinitionId() : root);
}

void AbstractHistoryDocument::sltTypeDefinitionChanged(const UaNodeId &typeId)
{
    showChildrenForType(typeId);
    AbstractNodeDocument::sltTypeDefinitionChanged(typeId);
}

bool AbstractHistoryDocument::checkBeforeAccept()
{
    return checkName() && checkExistingNodeId();
}

#include "moc_abstracthistorydocument.cpp"
