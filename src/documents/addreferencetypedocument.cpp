/*
 * Adds a ReferenceType under a supertype; the base class has already picked a namespace, which
 * disableNamespaces checks once the parent is set.
 */
#include "addreferencetypedocument.h"

#include "services/edits/nodeedit.h"

AddReferenceTypeDocument::AddReferenceTypeDocument(ZuVideNode *supertype, QWidget *parent)
    : AbstractReferenceDocument(parent)
{
    setParentNode(supertype);
    disableNamespaces();
    clearModified();
}

ZuVideNode *AddReferenceTypeDocument::create()
{
    NodeEdit edit;
    const QPointer type = createNode(edit);
    // No tables are applied, because the base class disables them.
    finishEdit(edit);
    emit referenceTypeAdded(parentNode(), type);
    return type;
}

#include "moc_addreferencetypedocument.cpp"
