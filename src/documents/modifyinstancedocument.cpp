/*
 * Edits a node that stands on its own or belongs to an instance. reset() sets the reference roots,
 * fills the form, and lets enableFields() decide last what may be changed. create() gathers all
 * changes in one NodeEdit and reports each changed node through instanceModified().
 */
#include "modifyinstancedocument.h"

#include "documents/formfields.h"
#include "project/modellocking.h"
#include "services/checks/parentcheck.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"

/// The folders whose content the standard fixes.
static bool isStandardFolder(const UaNodeId &id)
{
    static const QList<UaNodeId> folders{
        BaseNodeId::RootFolder,           BaseNodeId::TypesFolder,
        BaseNodeId::ViewsFolder,          BaseNodeId::ObjectTypesFolder,
        BaseNodeId::VariableTypesFolder,  BaseNodeId::DataTypesFolder,
        BaseNodeId::ReferenceTypesFolder, UaNodeId(3048, 0), // EventTypes
    };
    return folders.contains(id);
}

ModifyInstanceDocument::ModifyInstanceDocument(ZuVideNode *node, QWidget *parent)
    : AbstractInstanceDocument(parent)
{
    load(node);
}

void ModifyInstanceDocument::reset()
{
    const bool isObject = node()->nodeClass() == ZuVideNode::Object;
    // Aggregates also covers HasProperty, which may lead to a Variable but not to an Object.
    NodeForm::setRoots(form()->referenceType, BaseNodeId::Organizes,
                       isObject ? BaseNodeId::HasComponent : BaseNodeId::Aggregates);
    setType();
    showTables();
    showButtonsFor(ZuVideNode::findNode(node()->typeDefinitionId()));
    enableFields();
}

void ModifyInstanceDocument::enableFields()
{
    const bool editable = ModelLocking::createInstace()->canEditModel(currentNamespace());
    const ZuVideNode *owner = node()->modelParent();
    // A part has an owner and lies outside the types folder; its parent and names are then fixed.
    const bool isPart = owner && !belongsToTypesFolder(node());
    setTypeEnabled(editable && !(owner && owner->nodeClass() == ZuVideNode::Method));
    form()->nodeId->setEnabled(editable && NodeForm::isNodeIdEditable());
    form()->setParentEnabled(editable && !isPart);
    form()->modellingRule->setEnabled(false);
    if (nodeClass() == ZuVideNode::Variable)
        checkValueRankForVariables();

    // Runs for locked and editable models alike, so these folders keep both tables disabled.
    if (isStandardFolder(node()->nodeId())) {
        form()->childrenTable->setEnabled(false);
        form()->referencesTable->setEnabled(false);
    }
    if (node()->typeDefinitionId() == BaseNodeId::DataTypeDictionaryType) {
        disableAll();
        // Gives the names back after disableAll(), so the order of the two calls counts.
        form()->setNameEnabled(editable);
    }
    // Stays last, because setTypeEnabled() and the dictionary case above may have enabled the
    // names.
    if (isPart || Instantiator::isMandatory(node()) || Instantiator::isOptional(node()))
        form()->setNameEnabled(false);
}

bool ModifyInstanceDocument::checkBeforeAccept()
{
    return checkName() && checkExistingNodeId() && checkDataTypesAndTypeDefinitions();
}

ZuVideNode *ModifyInstanceDocument::create()
{
    NodeEdit edit;
    edit.completeParts(node());
    applyParent(edit);
    // The QPointer turns null if the node is deleted while the edit is carried out or reported,
    // and the caller then gets null.
    const QPointer instance = node();
    finishModification(edit, [this](ZuVideNode *changed) { emit instanceModified(changed); });
    return instance;
}

#include "moc_modifyinstancedocument.cpp"
