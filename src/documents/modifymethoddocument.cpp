/*
 * Edits a method both inside a type and on an instance. Arguments stay read only here, so the
 * children table is disabled once in the constructor, before load(). create() puts parent, fields
 * and the namespace of the argument properties into one NodeEdit, and then tells the former and
 * the current type's documents.
 */
#include "modifymethoddocument.h"

#include "documents/formfields.h"
#include "project/modellocking.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"

using namespace Qt::StringLiterals;

ModifyMethodDocument::ModifyMethodDocument(ZuVideNode *method, QWidget *parent)
    : AbstractNodeDocument(parent)
{
    form()->setRowsVisible({ form()->overrideButton, form()->addSubtypeButton }, false);
    form()->childrenTable->setEnabled(false);
    form()->childrenTable->setToolTip(
        tr("To modify the method's arguments you have to edit the parent"));
    form()->referencesTable->setEnabled(false);
    NodeForm::setRoots(form()->referenceType, BaseNodeId::HasComponent);
    load(method);
}

void ModifyMethodDocument::reset()
{
    setType();
    // A parent that is already set is kept.
    if (!parentNode())
        setParentNode(node()->modelParent());
    enableFields();
}

void ModifyMethodDocument::enableFields()
{
    const bool editable = ModelLocking::createInstace()->canEditNode(node());
    const bool isInType = Instantiator::isInstanceDeclaration(node());
    setTypeEnabled(editable);
    form()->nodeId->setIdentifierTypeEnabled(!isInType);
    // Inside a type the method may move to another parent. Elsewhere a parent can be chosen just
    // for a method that has none yet.
    form()->setParentEnabled(editable && (isInType || !node()->hasModelParent()));
    followDeclarations();
    // Comes after followDeclarations(), so that the rule stays disabled outside of types whatever
    // that call did.
    if (!isInType)
        form()->modellingRule->setEnabled(false);
}

bool ModifyMethodDocument::checkBeforeAccept()
{
    return checkName() && checkExistingNodeId();
}

ZuVideNode *ModifyMethodDocument::create()
{
    const QPointer method = node();
    // Has to be read before finishEdit(), since afterwards findType() answers for the new parent.
    const QPointer formerType = Instantiator::findType(method);
    const bool isNewNamespace = changes().has(&FormValues::namespaceIndex);
    NodeEdit edit;
    applyParent(edit);
    readType(edit);
    if (isNewNamespace) {
        for (const QString &name : { u"InputArguments"_s, u"OutputArguments"_s }) {
            // The argument properties have their BrowseNames in namespace 0, even when their
            // NodeIds move. A method without inputs or outputs lacks the property and skips the
            // step.
            if (ZuVideNode *arguments = method->getProperty({ name, 0 }))
                edit.moveToNamespace(arguments, currentNamespace());
        }
    }
    finishEdit(edit);
    // A move within the same type gives one signal, a move from type A to type B one for A and one
    // for the method.
    if (formerType && formerType != Instantiator::findType(method))
        emit typeModified(formerType);
    emit typeModified(method);
    return method;
}

#include "moc_modifymethoddocument.cpp"
