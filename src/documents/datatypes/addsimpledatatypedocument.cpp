/*
 * Makes a new data type from the general fields alone; the table of children stays disabled.
 */
#include "addsimpledatatypedocument.h"

#include "documents/formfields.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"

AddSimpleDataTypeDocument::AddSimpleDataTypeDocument(ZuVideNode *supertype, QWidget *parent)
    : AbstractDataTypeDocument(parent)
{
    form()->childrenTable->setEnabled(false);
    startBelow(supertype);
    clearModified();
}

ZuVideNode *AddSimpleDataTypeDocument::create()
{
    DataTypeEdit edit;
    UaDataType *type = createType(edit);
    finishNewType(edit, type);
    return type;
}

void AddSimpleDataTypeDocument::sltAddSubtype()
{
    // The new type serves as parent of the next one, so neither signal is sent when applyEdits
    // returns null.
    if (ZuVideNode *type = applyEdits()) {
        emit ok();
        emit sigAddSubtype(type);
    }
}

#include "moc_addsimpledatatypedocument.cpp"
