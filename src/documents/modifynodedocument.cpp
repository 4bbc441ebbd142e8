/*
 * Loads a type into the form, limits the fields to what the locks allow, and writes the changes
 * back. The reference chooser gets its roots from the node's class before setType() fills the
 * form. Derived documents reuse applyAndReport(), which finishes an edit and sends the signals in
 * a fixed order: former parent, changed nodes, then a move to another namespace.
 */
#include "modifynodedocument.h"

#include "documents/childrows.h"
#include "documents/formfields.h"
#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "services/edits/nodeedit.h"

ModifyNodeDocument::ModifyNodeDocument(QWidget *parent)
    : AbstractNodeDocument(parent)
{
    form()->nodeId->setIdentifierTypeEnabled(false);
}

ModifyNodeDocument::ModifyNodeDocument(ZuVideNode *node, QWidget *parent)
    : ModifyNodeDocument(parent)
{
    // Virtual calls made during this load() end at this class. A derived class therefore takes the
    // other constructor and calls load() itself.
    load(node);
}

void ModifyNodeDocument::reset()
{
    rootReferenceChooser();
    setType();
    showTables();

    const ModelLocking *locking = ModelLocking::createInstace();
    const bool editable = locking->canEditNode(node());
    setTypeEnabled(editable);
    form()->setParentEnabled(editable);
    if (nodeClass() & NodeClasses::Values)
        checkValueRankForVariables();
    // A node can be editable itself while a locked model depends on it; then the fields stay open
    // and just the tables close.
    if (locking->hasDependeciesToLockedModels(node())) {
        form()->childrenTable->setEnabled(false);
        form()->referencesTable->setEnabled(false);
    }
    const UaNodeId id = node()->nodeId();
    if (id == BaseNodeId::PropertyType || id == BaseNodeId::BaseVariableType)
        form()->addSubtypeButton->setEnabled(false);
}

void ModifyNodeDocument::rootReferenceChooser()
{
    DialogWidgetTypeDoubleItalic *chooser = form()->referenceType;
    switch (node()->nodeClass()) {
    case ZuVideNode::Object:
        return NodeForm::setRoots(chooser, BaseNodeId::HasComponent, BaseNodeId::Organizes);
    case ZuVideNode::Variable:
        return NodeForm::setRoots(chooser, BaseNodeId::Aggregates, BaseNodeId::Organizes);
    case ZuVideNode::ObjectType:
    case ZuVideNode::VariableType:
        return NodeForm::setRoots(chooser, BaseNodeId::HasSubtype);
    default:
        return NodeForm::setRoots(chooser, BaseNodeId::HierarchicalReferences);
    }
}

bool ModifyNodeDocument::checkBeforeAccept()
{
    return checkName() && checkTypeName() && checkExistingNodeId();
}

ZuVideNode *ModifyNodeDocument::create()
{
    NodeEdit edit;
    applyParent(edit);
    return applyAndReport(edit, nullptr);
}

ZuVideNode *ModifyNodeDocument::applyAndReport(NodeEdit &edit, ZuVideNode *formerParent)
{
    const QPointer edited = node();
    // Taken before the edit, which may give the node another namespace.
    const quint16 oldNamespace = edited->nodeId().namespaceIndex();
    QPointer untold = formerParent;
    finishModification(edit, [&](ZuVideNode *changed) {
        // A slot that reacts to the former parent's signal may delete nodes, so the changed one is
        // tested again before its own signal.
        const QPointer guarded = changed;
        // The exchange empties the pointer, so the former parent is told once. With former parent
        // P and changes to A and B, the signals go out for P, A, B.
        if (ZuVideNode *parent = std::exchange(untold, nullptr))
            emit typeModified(parent);
        if (guarded)
            emit typeModified(guarded);
    });
    // The last signals may have led to the node's deletion, in which case null is returned.
    if (edited && edited->nodeId().namespaceIndex() != oldNamespace)
        emit typeMoved(oldNamespace, edited);
    return edited;
}

#include "moc_modifynodedocument.cpp"
