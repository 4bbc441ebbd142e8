/*
 * Edits a data type through the general fields, without a table of children. For some built-in
 * types it also offers a button that applies the edits and then asks for a new option set below
 * the type.
 */
#include "modifysimpledatatypedocument.h"

#include "documents/formfields.h"
#include "services/datatypes/datatypeedit.h"

ModifySimpleDataTypeDocument::ModifySimpleDataTypeDocument(ZuVideNode *node, QWidget *parent)
    : AbstractDataTypeDocument(parent)
{
    connect(form()->addOptionSetButton, &QPushButton::clicked, this,
            &ModifySimpleDataTypeDocument::sltAddOptionSetType);
    load(node);
}

void ModifySimpleDataTypeDocument::reset()
{
    showType();
    form()->childrenTable->setEnabled(false);
    const UaNodeId id = node()->nodeId();
    // Only these four unsigned integer types themselves get the button, not their subtypes.
    form()->addOptionSetButton->setVisible(id == BaseNodeId::Byte || id == BaseNodeId::UInt16
                                           || id == BaseNodeId::UInt32 || id == BaseNodeId::UInt64);
}

ZuVideNode *ModifySimpleDataTypeDocument::create()
{
    ZuVideNode *type = node();
    const quint16 oldNamespace = type->nodeId().namespaceIndex();
    DataTypeEdit edit(type);
    valueUpdate().write(edit);
    // Without a supertype there is none to exchange, so a chosen parent is added with the
    // reference type from the form.
    if (type->superType())
        applyParent(edit);
    else if (changes().has(&FormValues::parent)) // a folder that organizes it goes on doing so
        edit.addReference(parentNode(), type, form()->referenceType->nodeId());
    writeType(edit);
    finishChangedType(edit);
    reportMove(oldNamespace, type);
    emit typeModified(type);
    return type;
}

void ModifySimpleDataTypeDocument::sltAddOptionSetType()
{
    // The option set goes below the type as edited; if applyEdits returns null, no signal is sent.
    if (ZuVideNode *type = applyEdits())
        emit addOptionSet(type);
}

#include "moc_modifysimpledatatypedocument.cpp"
