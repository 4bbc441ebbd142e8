/*
 * Loads an existing history configuration into a form and writes the edits back to the same node.
 * reset() shows the node and settles what can be edited. create() makes no new node here: it
 * changes the loaded one, under another parent if one was chosen, and returns it.
 */
#include "modifyhistorydocument.h"

#include "documents/formfields.h"
#include "project/modellocking.h"
#include "services/edits/historyconfiguration.h"
#include "services/edits/nodeedit.h"
#include "services/instances/childreferences.h"
#include "services/instances/instantiator.h"

ModifyHistoryDocument::ModifyHistoryDocument(ZuVideNode *configuration, QWidget *parent)
    : AbstractHistoryDocument(parent)
{
    load(configuration);
}

void ModifyHistoryDocument::reset()
{
    setType();
    updateWidgets();
    showTables();
    const bool editable = ModelLocking::createInstace()->canEditNode(node());
    setTypeEnabled(editable);
    form()->setParentEnabled(editable);
    form()->setRowVisible(form()->modellingRule, Instantiator::isInstanceDeclaration(node()));
    if (node()->browseName() == HistoryConfiguration::standardName())
        form()->browseName->setEnabled(false);
}

ZuVideNode *ModifyHistoryDocument::create()
{
    // Read before applyParent(), which may replace the reference that leads to the former parent.
    const UaReference *oldReference = parentReference(node());
    ZuVideNode *oldParent = oldReference ? oldReference->source() : nullptr;
    NodeEdit edit;
    applyParent(edit);
    if (parentNode() && changes().has(&FormValues::parent)) {
        node()->setModelParent(parentNode());
        // The former parent keeps HistoryRead while it still counts as configured without this
        // node.
        if (oldParent && !HistoryConfiguration::isConfigured(oldParent))
            HistoryConfiguration::setHistoryRead(oldParent, false, edit);
        HistoryConfiguration::allowHistoryRead(node(), edit);
    }

    const QPointer configuration = node();
    finishModification(edit, [this](ZuVideNode *changed) { emit instanceModified(changed); });
    return configuration;
}

#include "moc_modifyhistorydocument.cpp"
