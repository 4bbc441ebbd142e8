/*
 * Loads a structure or union with its VariableType into the form and writes both back together.
 * The fields as loaded are kept beside the table, so that the VariableType can be changed by the
 * difference between the two. create writes values, parent, names and fields in that order, and
 * sends its signals only after the edit is finished.
 */
#include "modifystructuredocument.h"

#include "documents/formfields.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/structures.h"
#include "services/datatypes/structurevalueupdate.h"
#include "services/datatypes/structurevariabletype.h"
#include "services/edits/partsthatgo.h"
#include "services/instances/instantiator.h"
#include "tables/structuredtypemodel.h"

/// For a structure that has fields of its own type, and got another NodeId.
static void followNodeId(QList<FieldEntry> &fields, const UaNodeId &formerId, const UaNodeId &id)
{
    for (FieldEntry &field : fields) {
        if (field.dataTypeId == formerId)
            field.dataTypeId = id;
    }
}

ModifyStructureDocument::ModifyStructureDocument(ZuVideNode *node, QWidget *parent)
    : AbstractStructuredDataTypeDocument(parent)
{
    load(node);
}

void ModifyStructureDocument::reset()
{
    showType();
    form()->okButton->setEnabled(isEditable());
    form()->cancelButton->setEnabled(isEditable());

    showUnionKind();
    // The stored definition overrules the guess from the supertype, since a union may also lie
    // below a type other than Union.
    if (isEditable() && dataType()->definition())
        form()->isUnion->setChecked(Structures::isUnion(dataType()));
    // isVisibleTo also works while the document itself is not on screen, when isVisible would be
    // false.
    if (isUnion() && !form()->isUnion->isVisibleTo(this)) { // a union below another type
        form()->addSubtypeButton->setEnabled(false);
        form()->isAbstract->setEnabled(false);
    }

    m_lstLoadedFields = Structures::fields(dataType());
    m_pVariableType = StructureVariableType::find(node());
    // The access flags go into the loaded list before the table is made from it, so both start out
    // equal.
    if (m_pVariableType)
        StructureVariableType::readAccess(m_pVariableType, m_lstLoadedFields);
    // Set before showFields, which reads the box for the columns.
    form()->addVariableType->setChecked(!m_pVariableType.isNull());
    showFields(m_lstLoadedFields);
}

void ModifyStructureDocument::addChangesTo(PartsThatGo &parts) const
{
    if (!m_pVariableType)
        return;
    if (wantsVariableType())
        StructureVariableType::addChangesTo(parts, m_pVariableType, m_lstLoadedFields,
                                            table()->fields());
    else
        parts.assumeRemoved(m_pVariableType);
}

EnteredWork ModifyStructureDocument::lostValues() const
{
    return StructureValueUpdate(dataType(), parentNode(), table()->fields(), isUnion()).lostWork();
}

ZuVideNode *ModifyStructureDocument::create()
{
    UaDataType *type = dataType();
    const UaNodeId formerId = type->nodeId();
    QList<FieldEntry> fields = table()->fields();
    // Asked while the type still has its old parent and fields; the answer is used after both may
    // have been overwritten.
    const bool keepsValues = Structures::keepsValues(type, parentNode(), fields, isUnion());
    DataTypeEdit edit(type);
    StructureValueUpdate(type, parentNode(), fields, isUnion()).write(edit);
    applyParent(edit);
    renameDescriptions(edit);
    writeType(edit);
    // If the type moves from namespace 2 to 3, a field of its own type must take the new NodeId.
    // The loaded list gets the same treatment, or followFields would compare an old NodeId with a
    // new one.
    followNodeId(fields, formerId, type->nodeId());
    followNodeId(m_lstLoadedFields, formerId, type->nodeId());
    // Fields are also rewritten without an edit in the table when, for instance, a new supertype
    // means that values are not kept.
    if (table()->isModified() || !keepsValues) {
        Structures::setFields(type, fields, isUnion());
        Instantiator::completeEncodingNodes(type);
    }
    // A QPointer becomes null if its node is deleted, so the signals below never carry a dangling
    // pointer.
    const QPointer<ZuVideNode> unwanted = wantsVariableType() ? nullptr : m_pVariableType;
    const QPointer<ZuVideNode> added = applyVariableType(edit, fields);
    if (!keepsValues)
        Instantiator::clearStructureValues(type);

    finishChangedType(edit);
    if (added)
        emit typeAdded(added->superType(), added);
    if (unwanted) {
        emit nodeToBeDeleted(unwanted);
        // Loads the type again so that the box and m_pVariableType show what the receiver left,
        // unless the document has turned to another node.
        if (node() == type)
            load(type);
    }
    reportMove(formerId.namespaceIndex(), type);
    emit typeModified(type);
    return type;
}

// An unwanted VariableType is left to create, a missing one is added and returned, and an existing
// one is adapted, which gives null.
ZuVideNode *ModifyStructureDocument::applyVariableType(DataTypeEdit &edit,
                                                       const QList<FieldEntry> &fields)
{
    if (!wantsVariableType())
        return nullptr;
    if (!m_pVariableType)
        return StructureVariableType::add(node(), fields, edit);

    StructureVariableType::followName(m_pVariableType, node(), edit);
    if (changes().has(&FormValues::parent))
        StructureVariableType::followSupertype(m_pVariableType, node(), edit);
    StructureVariableType::followFields(m_pVariableType, m_lstLoadedFields, fields, edit);
    edit.noteChanged(m_pVariableType);
    return nullptr;
}

#include "moc_modifystructuredocument.cpp"
