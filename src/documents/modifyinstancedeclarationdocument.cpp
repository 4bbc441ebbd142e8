/*
 * Narrows the general type document to one node that sits below a type. The constructor hides two
 * buttons before load(); reset() first lets the base class fill the form and then takes rights
 * back. A new type definition renews the children and the part buttons. Saving follows the base
 * class unless the parent changed, when the link to the old parent is cut in the same NodeEdit.
 */
#include "modifyinstancedeclarationdocument.h"

#include "documents/formfields.h"
#include "nodes/forwardreferences.h"
#include "project/modellocking.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"

ModifyInstanceDeclarationDocument::ModifyInstanceDeclarationDocument(ZuVideNode *node,
                                                                     QWidget *parent)
    : ModifyNodeDocument(parent)
{
    form()->setRowsVisible({ form()->addSubtypeButton, form()->overrideButton }, false);
    setNodeLabel(tr("Object"));
    load(node);
}

void ModifyInstanceDeclarationDocument::reset()
{
    ModifyNodeDocument::reset();
    enableFields();
    setupTypeDefinition(node()->typeDefinitionId());
    followDeclarations();
}

void ModifyInstanceDeclarationDocument::enableFields()
{
    // The properties of data types and methods are edited with those.
    const ZuVideNode *owner = node()->modelParent();
    if (owner && (owner->nodeClass() & (ZuVideNode::DataType | ZuVideNode::Method))) {
        setTypeEnabled(false);
        // Has to follow setTypeEnabled(), so that the NodeId ends up with its own rule and not
        // with that of the other fields.
        form()->nodeId->setEnabled(ModelLocking::createInstace()->canEditNode(node())
                                   && NodeForm::isNodeIdEditable());
    }
}

void ModifyInstanceDeclarationDocument::setupTypeDefinition(const UaNodeId &typeId)
{
    const bool editable = ModelLocking::createInstace()->canEditNode(node());
    showPartButtons(editable ? declarationOr(ZuVideNode::findNode(typeId)) : nullptr);
}

void ModifyInstanceDeclarationDocument::sltTypeDefinitionChanged(const UaNodeId &typeId)
{
    // setupTypeDefinition() asks for the rights on node(), so there must be one.
    if (!node())
        return;
    showChildrenForType(typeId);
    ModifyNodeDocument::sltTypeDefinitionChanged(typeId);
    setupTypeDefinition(typeId);
}

bool ModifyInstanceDeclarationDocument::checkBeforeAccept()
{
    return checkName() && checkExistingNodeId();
}

ZuVideNode *ModifyInstanceDeclarationDocument::create()
{
    ZuVideNode *oldParent = node()->modelParent();
    // With no former parent, no new one or no change of the field, there is no old link to cut.
    if (!oldParent || !parentNode() || !changes().has(&FormValues::parent))
        return ModifyNodeDocument::create();

    NodeEdit edit;
    applyParent(edit);
    for (const auto &reference : forwardReferences(oldParent, BaseNodeId::HierarchicalReferences)) {
        // Compares with the new parent too: choosing another parent and then the old one again
        // must not delete the link that is kept.
        if (reference->target() == node() && oldParent != parentNode())
            edit.deleteReference(reference);
    }
    return applyAndReport(edit, oldParent);
}

#include "moc_modifyinstancedeclarationdocument.cpp"
