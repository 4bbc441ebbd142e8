/*
 * Loads an option set into the form and writes the edits back to the same type. Whether the
 * supertype calls for encodings decides much of the work: create compares the answer before and
 * after the new parent is applied, and valueChanges uses it to see whether stored values need
 * another form.
 */
#include "modifybitfielddocument.h"

#include "documents/formfields.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/enumerations.h"
#include "tables/optionsetmodel.h"

ModifyBitfieldDocument::ModifyBitfieldDocument(ZuVideNode *node, QWidget *parent)
    : AbstractBitfieldDocument(parent)
{
    load(node);
}

void ModifyBitfieldDocument::reset()
{
    showType();
    showBits(Enumerations::bits(dataType()));
    form()->referenceType->setEnabled(false);
}

bool ModifyBitfieldDocument::saveDocument()
{
    clearSelection();
    return modified() ? applyEdits() != nullptr : AbstractBitfieldDocument::saveDocument();
}

QList<ValueUpdate::Change> ModifyBitfieldDocument::valueChanges() const
{
    QList<ValueUpdate::Change> steps = AbstractBitfieldDocument::valueChanges();
    // The two differ only until create applies the new parent. The change of form goes in front,
    // so that the steps for changed entries follow it.
    if (needsEncodings(dataType()->superType()) != needsEncodings(parentNode()))
        steps.prepend(Enumerations::bitsInOtherForm(dataType()));
    if (table()->isChanged())
        steps += Enumerations::followedEntries(dataType(), table()->entries());
    return steps;
}

ZuVideNode *ModifyBitfieldDocument::create()
{
    UaDataType *type = dataType();
    const quint16 oldNamespace = type->nodeId().namespaceIndex();
    // Read before applyParent, which can change the supertype.
    const bool hadEncodings = needsEncodings(type->superType());
    DataTypeEdit edit(type);
    valueUpdate().write(edit);
    applyParent(edit);
    const bool hasEncodings = needsEncodings(type->superType());

    // Encodings needed before and after are kept and renamed; those no longer needed are deleted
    // here, and newly needed ones are added after writeType.
    if (hadEncodings && hasEncodings)
        renameDescriptions(edit);
    else if (hadEncodings)
        edit.deleteEncodings(type);
    writeType(edit);
    if (hasEncodings && !hadEncodings)
        edit.addEncodings(type);
    if (table()->isChanged())
        Enumerations::setBits(type, table()->entries(), edit);

    finishChangedType(edit);
    emit typeModified(type);
    reportMove(oldNamespace, type);
    return type;
}

#include "moc_modifybitfielddocument.cpp"
