/*
 * Builds an Object or Variable under a parent and offers the node classes that the parent allows.
 * A change of class passes through sltNodeClassChanged, which picks the reference type and shows
 * the parts of the type definition. create makes the node, completes its parts, applies the tables
 * and sends the signal once the edit is finished.
 */
#include "addinstancedocument.h"

#include "documents/childrows.h"
#include "documents/formfields.h"
#include "nodes/nodeclasses.h"
#include "services/edits/nodeedit.h"

AddInstanceDocument::AddInstanceDocument(ZuVideNode *parentNode, QWidget *parent)
    : AbstractInstanceDocument(parent)
{
    setParentNode(parentNode);
    selectDefaultNamespace();
    form()->setRowVisible(form()->modellingRule, false);

    const bool isInObject = parentNode && parentNode->nodeClass() == ZuVideNode::Object;
    form()->nodeClass->setNodeClasses(isInObject ? NodeClasses::Instances : ZuVideNode::Variable);
    form()->nodeClass->setEnabled(true);
    // Called by hand before the signal is connected, so that the first class is set up exactly
    // once.
    sltNodeClassChanged(isInObject ? ZuVideNode::Object : ZuVideNode::Variable);
    connect(form()->nodeClass, &DialogWidgetNodeClass::nodeClassChanged, this,
            &AddInstanceDocument::sltNodeClassChanged);
    clearModified();
}

void AddInstanceDocument::sltNodeClassChanged(ZuVideNode::NodeClass nodeClass)
{
    AbstractInstanceDocument::sltNodeClassChanged(nodeClass);
    const bool isInObject = parentNode() && parentNode()->nodeClass() == ZuVideNode::Object;
    // Read after the base class has handled the new class, because the reference type depends on
    // the type definition.
    const UaNodeId type = form()->typeDefinition->nodeId();
    disconnectNames();
    // A property gets HasProperty under whatever parent. Otherwise an Object organizes the new
    // node, and a Variable has it as a component.
    form()->referenceType->setNodeId(type == BaseNodeId::PropertyType ? BaseNodeId::HasProperty
                                         : isInObject                 ? BaseNodeId::Organizes
                                                                      : BaseNodeId::HasComponent);
    connectNames(); // the fields start from these
    showType(type);
}

bool AddInstanceDocument::checkBeforeAccept()
{
    // Stops at the first check that fails, so the later ones do not run.
    return checkName() && checkDataTypesAndTypeDefinitions() && checkExistingNodeId();
}

ZuVideNode *AddInstanceDocument::create()
{
    NodeEdit edit;
    const QPointer instance = createNode(edit);
    edit.completeParts(instance); // of narrower types that rows have
    applyTables(instance, edit);
    edit.addAdditionalForwardReferences(instance);
    finishEdit(edit);
    emit instanceAdded(parentNode(), instance);
    return instance;
}

#include "moc_addinstancedocument.cpp"
