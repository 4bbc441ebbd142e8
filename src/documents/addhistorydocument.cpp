/*
 * Builds a history configuration below a node and keeps the form in line with that node. The
 * constructor sets parent, reference type and namespace before it fills the tables, which start
 * from the namespace. followConfiguredNode runs again when the parent changes, because the fixed
 * name and the modelling rule depend on it. create gathers the changes in one NodeEdit and
 * announces the node after finishEdit.
 */
#include "addhistorydocument.h"

#include "documents/childrows.h"
#include "documents/formfields.h"
#include "project/modellocking.h"
#include "services/checks/modelrefusals.h"
#include "services/edits/historyconfiguration.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "tables/referencesmodel.h"

AddHistoryDocument::AddHistoryDocument(ZuVideNode *configuredNode, QWidget *parent)
    : AbstractHistoryDocument(parent)
{
    setParentNode(configuredNode);
    updateWidgets();
    form()->referenceType->setNodeId(BaseNodeId::HasHistoricalConfiguration);
    form()->modellingRule->setModellingRule(BaseNodeId::Mandatory);

    const quint16 own = configuredNode ? configuredNode->nodeId().namespaceIndex() : 0;
    const bool editable = ModelLocking::createInstace()->canEditModel(own);
    // The configuration goes beside its node if that model can be edited. disableNamespaces comes
    // after this, since it checks the choice made here.
    selectNamespace(editable ? own : defaultUnlockedNamespace());
    disableNamespaces();
    showChildrenForType(BaseNodeId::HistoricalDataConfigurationType);
    form()->referencesTable->setReferencesModel(new ReferencesModel(currentNamespace()));
    followConfiguredNode();
    // The presets above must not count as input of the user.
    clearModified();
}

void AddHistoryDocument::followConfiguredNode()
{
    form()->setRowVisible(form()->modellingRule, Instantiator::isInstanceDeclaration(parentNode()));
    // The first configuration must bear the standard name, so the field is locked and no longer
    // follows the name. A further one gives that name up, but a name the user entered is kept.
    const bool isFirst = parentNode() && !HistoryConfiguration::isConfigured(parentNode());
    form()->browseName->setEnabled(!isFirst);
    if (isFirst) {
        form()->browseName->setQualifiedName(HistoryConfiguration::standardName());
        unlinkBrowseName();
    } else if (form()->browseName->qualifiedName() == HistoryConfiguration::standardName()) {
        form()->browseName->setQualifiedName({ form()->name->text(), currentNamespace() });
        connectNames();
    }
}

void AddHistoryDocument::newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent)
{
    AbstractHistoryDocument::newParentNode(oldParent, newParent);
    followConfiguredNode();
}

QString AddHistoryDocument::refusal() const
{
    // A mandatory part of a declaration also reaches the instances, so a locked one among them
    // refuses the whole addition.
    const bool instancesGetIt = Instantiator::isInstanceDeclaration(parentNode())
        && form()->modellingRule->modellingRuleId() == BaseNodeId::Mandatory;
    const QString reason
        = instancesGetIt ? ModelRefusals::lockedInstance(parentNode(), parentNode()) : QString();
    return reason.isEmpty() ? AbstractHistoryDocument::refusal() : reason;
}

ZuVideNode *AddHistoryDocument::create()
{
    NodeEdit edit;
    // The QPointer turns null should the node be deleted before the signal is sent.
    const QPointer configuration = createNode(edit);
    if (Instantiator::isInstanceDeclaration(parentNode()))
        edit.setModellingRule(configuration, form()->modellingRule->modellingRuleId());
    configuration->setModelParent(parentNode());
    HistoryConfiguration::allowHistoryRead(configuration, edit);
    edit.touchInstances(configuration);
    applyTables(configuration, edit);
    edit.addAdditionalForwardReferences(configuration);
    finishEdit(edit);
    emit nodeAdded(parentNode(), configuration);
    return configuration;
}

#include "moc_addhistorydocument.cpp"
