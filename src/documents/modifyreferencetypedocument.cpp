#include "modifyreferencetypedocument.h"

#include "documents/formfields.h"
#include "project/modellocking.h"
#include "services/nodeedit.h"

ModifyReferenceTypeDocument::ModifyReferenceTypeDocument(ZuVideNode *referenceType, QWidget *parent)
    : AbstractReferenceDocument(parent)
{
    load(referenceType);
}

void ModifyReferenceTypeDocument::reset()
{
    setType();
    const bool editable = ModelLocking::createInstace()->canEditNode(node());
    setTypeEnabled(editable);
    form()->setParentEnabled(editable);
}

ZuVideNode *ModifyReferenceTypeDocument::create()
{
    const quint16 oldNamespace = node()->nodeId().namespaceIndex();
    NodeEdit edit;
    if (changes().has(&FormValues::parent))
        applyParent(edit);
    readType(edit);
    finishEdit(edit);

    const QPointer type = node();
    emit typeModified(type);
    if (type && type->nodeId().namespaceIndex() != oldNamespace)
        emit typeMoved(oldNamespace, type);
    return type;
}

#include "moc_modifyreferencetypedocument.cpp"
