/*
 * Makes a new option set: the constructor starts with an empty table of bits, and create turns the
 * entered rows into a type within one DataTypeEdit.
 */
#include "addbitfielddocument.h"

#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/enumerations.h"
#include "tables/optionsetmodel.h"

AddBitfieldDocument::AddBitfieldDocument(ZuVideNode *supertype, QWidget *parent)
    : AbstractBitfieldDocument(parent)
{
    startBelow(supertype);
    showBits({});
    // Comes last, so that filling the form does not count as a change.
    clearModified();
}

ZuVideNode *AddBitfieldDocument::create()
{
    DataTypeEdit edit;
    UaDataType *type = createType(edit);
    Enumerations::addOptionSetValuesProperty(type, edit);
    Enumerations::setBits(type, table()->entries(), edit);
    if (needsEncodings(parentNode()))
        edit.addEncodings(type);
    finishNewType(edit, type);
    return type;
}

#include "moc_addbitfielddocument.cpp"
