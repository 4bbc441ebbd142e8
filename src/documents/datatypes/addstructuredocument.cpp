/*
 * Makes a new structure or union from an initially empty field table, together with its encodings
 * and, on request, a VariableType built from the same fields.
 */
#include "addstructuredocument.h"

#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/structures.h"
#include "services/datatypes/structurevariabletype.h"
#include "tables/structuredtypemodel.h"

AddStructureDocument::AddStructureDocument(ZuVideNode *supertype, QWidget *parent)
    : AbstractStructuredDataTypeDocument(parent)
{
    startBelow(supertype);
    // Has to precede showFields, which reads the union box to choose the columns.
    showUnionKind();
    showFields({});
    updateOkButton();
    clearModified();
}

ZuVideNode *AddStructureDocument::create()
{
    DataTypeEdit edit;
    UaDataType *type = createType(edit);
    Structures::setFields(type, table()->fields(), isUnion());
    edit.addEncodings(type);
    if (wantsVariableType()) {
        // add may return null, and then there is nothing to note.
        if (ZuVideNode *added = StructureVariableType::add(type, table()->fields(), edit))
            edit.noteAdded(added->superType(), added);
    }
    finishNewType(edit, type);
    return type;
}

#include "moc_addstructuredocument.cpp"
