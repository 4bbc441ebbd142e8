#include "abstractreferencedocument.h"

#include "documents/formfields.h"

AbstractReferenceDocument::AbstractReferenceDocument(QWidget *parent)
    : AbstractNodeDocument(parent)
{
    initReferenceLayout();
}

void AbstractReferenceDocument::initReferenceLayout()
{
    form()->nodeId->setIdentifierTypeEnabled(false);
    form()->referenceType->setRootNode(ZuVideNode::findNode(BaseNodeId::HasSubtype));
    form()->childrenTable->setEnabled(false);
    form()->referencesTable->setEnabled(false);
    setNodeClass(ZuVideNode::ReferenceType);
    selectDefaultNamespace();
    form()->okButton->setEnabled(true); // nothing was entered yet that could contradict
}

void AbstractReferenceDocument::sltModified()
{
    AbstractNodeDocument::sltModified();
    const bool hasInverseName = !form()->inverseName->text().isEmpty();
    if (!form()->isAbstract->isChecked() && form()->symmetric->isChecked() == hasInverseName)
        form()->okButton->setEnabled(false);
}

bool AbstractReferenceDocument::checkBeforeAccept()
{
    return checkName() && checkTypeName() && checkExistingNodeId();
}

#include "moc_abstractreferencedocument.cpp"
