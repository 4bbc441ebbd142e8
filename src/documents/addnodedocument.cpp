#include "addnodedocument.h"

#include "documents/childrows.h"
#include "documents/formfields.h"
#include "services/nodeedit.h"
#include "tables/referencesmodel.h"

AddNodeDocument::AddNodeDocument(ZuVideNode *supertype, QWidget *parent)
    : AbstractNodeDocument(parent)
{
    setParentNode(supertype);
    form()->referenceType->setRootNode(ZuVideNode::findNode(BaseNodeId::HasSubtype));
    setNewType(supertype ? supertype->nodeClass() : ZuVideNode::ObjectType);
    if (nodeClass() == ZuVideNode::VariableType)
        inheritDataType(supertype);
    selectDefaultNamespace();
    disableNamespaces();
    childRows().showType(nullptr, nodeClass(), currentNamespace(), true);
    form()->referencesTable->setReferencesModel(new ReferencesModel(currentNamespace()));
    clearModified();
}

void AddNodeDocument::setNewType(ZuVideNode::NodeClass nodeClass)
{
    setNodeClass(nodeClass);
    form()->nodeId->setIdentifierTypeEnabled(false);
}

void AddNodeDocument::inheritDataType(const ZuVideNode *supertype)
{
    if (ZuVideNode *dataType = ZuVideNode::findNode(supertype->dataTypeId())) {
        form()->dataType->setRootNode(dataType);
        form()->dataType->setNodeId(dataType->nodeId());
        form()->value->setDataType(dataType->nodeId());
    }
    form()->valueRank->setValueRank(supertype->valueRank());
    form()->restrictValueRank(supertype->valueRank());
}

void AddNodeDocument::newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent)
{
    AbstractNodeDocument::newParentNode(oldParent, newParent);
    if (nodeClass() != ZuVideNode::VariableType)
        return;
    followWithDataType(newParent);
    constexpr int anyRank = -2;
    if (newParent->valueRank() != anyRank)
        form()->valueRank->setValueRank(newParent->valueRank());
    form()->valueRank->setEnabled(true);
    form()->arrayDimensions->setEnabled(true);
    form()->restrictValueRank(newParent->valueRank());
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
