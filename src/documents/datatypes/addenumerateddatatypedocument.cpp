/*
 * Makes a new enumeration: the form starts without values, and create collects the type, its
 * values and its dictionaries in one DataTypeEdit.
 */
#include "addenumerateddatatypedocument.h"

#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/enumerations.h"
#include "tables/enumerateddatatypemodel.h"

AddEnumeratedDataTypeDocument::AddEnumeratedDataTypeDocument(ZuVideNode *supertype, QWidget *parent)
    : AbstractEnumeratedDataTypeDocument(parent)
{
    startBelow(supertype);
    showValues({});
    clearModified();
}

ZuVideNode *AddEnumeratedDataTypeDocument::create()
{
    DataTypeEdit edit;
    UaDataType *type = createType(edit);
    Enumerations::setValues(type, table()->entries(), edit);
    edit.addDictionaries(type);
    // Comes after the values and dictionaries, so that the edit is complete when it is finished.
    finishNewType(edit, type);
    return type;
}

#include "moc_addenumerateddatatypedocument.cpp"
