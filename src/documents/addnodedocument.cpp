/*
 * Builds a subtype of an ObjectType or VariableType, starting from what the supertype prescribes.
 * The namespace is settled before the rows and the references model are created with it, and
 * create applies the tables before it finishes the edit and sends the signal.
 */
#include "addnodedocument.h"

#include "documents/childrows.h"
#include "documents/formfields.h"
#include "services/edits/nodeedit.h"
#include "tables/referencesmodel.h"

AddNodeDocument::AddNodeDocument(ZuVideNode *supertype, QWidget *parent)
    : AbstractNodeDocument(parent)
{
    setParentNode(supertype);
    NodeForm::setRoots(form()->referenceType, BaseNodeId::HasSubtype);
    form()->nodeId->setIdentifierTypeEnabled(false);
    // Without a supertype the class is ObjectType, so inheritDataType below is not called with
    // null.
    setNodeClass(supertype ? supertype->nodeClass() : ZuVideNode::ObjectType);
    if (nodeClass() == ZuVideNode::VariableType)
        inheritDataType(supertype);
    selectDefaultNamespace();
    disableNamespaces();
    childRows().showType(nullptr, nodeClass(), currentNamespace(), true);
    form()->referencesTable->setReferencesModel(new ReferencesModel(currentNamespace()));
    clearModified();
}

void AddNodeDocument::inheritDataType(const ZuVideNode *supertype)
{
    if (ZuVideNode *dataType = ZuVideNode::findNode(supertype->dataTypeId())) {
        // The supertype's data type becomes the root of the choice, which keeps the new type from
        // widening it. If that data type is not found, the fields stay as they are.
        form()->dataType->setRootNode(dataType);
        form()->dataType->setNodeId(dataType->nodeId());
        form()->value->setDataType(dataType->nodeId());
    }
    form()->valueRank->setValueRank(supertype->valueRank());
    form()->restrictValueRank(supertype->valueRank());
    connectNames(); // the fields start from these
}

bool AddNodeDocument::checkBeforeAccept()
{
    return checkName() && checkTypeName() && checkExistingNodeId();
}

ZuVideNode *AddNodeDocument::create()
{
    NodeEdit edit;
    const QPointer type = createNode(edit);
    applyTables(type, edit);
    finishEdit(edit);
    emit typeAdded(parentNode(), type);
    return type;
}

#include "moc_addnodedocument.cpp"
