/*
 * Sets up the form for a ReferenceType and decides whether its inverse name agrees with its flags.
 * The constructor turns off what the form has for children and references, and obstacle reports a
 * contradiction before the general obstacles of the base class.
 */
#include "abstractreferencedocument.h"

#include "documents/formfields.h"

AbstractReferenceDocument::AbstractReferenceDocument(QWidget *parent)
    : AbstractNodeDocument(parent)
{
    form()->nodeId->setIdentifierTypeEnabled(false);
    NodeForm::setRoots(form()->referenceType, BaseNodeId::HasSubtype);
    form()->childrenTable->setEnabled(false);
    form()->referencesTable->setEnabled(false);
    setNodeClass(ZuVideNode::ReferenceType);
    selectDefaultNamespace();
    form()->okButton->setEnabled(true); // nothing was entered yet that could contradict
}

QString AbstractReferenceDocument::obstacle() const
{
    const bool hasInverseName = !form()->inverseName->text().isEmpty();
    // The flags agree when exactly one of symmetric and inverse name is given. Both or neither
    // leads to a message below, unless the type is abstract.
    if (form()->isAbstract->isChecked() || form()->symmetric->isChecked() != hasInverseName)
        return AbstractNodeDocument::obstacle();
    return hasInverseName
        ? tr("A symmetric ReferenceType has no InverseName.")
        : tr("A ReferenceType needs an InverseName unless it is symmetric or abstract.");
}

bool AbstractReferenceDocument::checkBeforeAccept()
{
    return checkName() && checkTypeName() && checkExistingNodeId();
}

#include "moc_abstractreferencedocument.cpp"
