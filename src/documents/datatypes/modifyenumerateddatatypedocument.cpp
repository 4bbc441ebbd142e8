/*
 * Loads an enumeration into the form and writes the edits back to the same type. The values are
 * written only if the table was changed, and valueChanges and refusal look at the entries under
 * the same condition. A move to another namespace may first need a new NodeId in the form, before
 * anything is written.
 */
#include "modifyenumerateddatatypedocument.h"

#include "documents/formfields.h"
#include "nodes/formernodeids.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/enumerations.h"
#include "tables/enumerateddatatypemodel.h"

ModifyEnumeratedDataTypeDocument::ModifyEnumeratedDataTypeDocument(ZuVideNode *node,
                                                                   QWidget *parent)
    : AbstractEnumeratedDataTypeDocument(parent)
{
    load(node);
}

void ModifyEnumeratedDataTypeDocument::reset()
{
    showType();
    showValues(Enumerations::values(dataType()));
    setValuesEnabled(isEditable());
}

QList<ValueUpdate::Change> ModifyEnumeratedDataTypeDocument::valueChanges() const
{
    QList<ValueUpdate::Change> steps = AbstractEnumeratedDataTypeDocument::valueChanges();
    if (table()->isChanged())
        steps += Enumerations::followedEntries(dataType(), table()->entries());
    return steps;
}

QString ModifyEnumeratedDataTypeDocument::refusal() const
{
    const ZuVideNode *replaced = table()->isChanged()
        ? Enumerations::replacedProperty(dataType(), table()->entries())
        : nullptr;
    // Nodes below the property would lose their parent when it is replaced, so the user has to
    // deal with them first; the message names the first one.
    if (replaced && !replaced->childNodes().isEmpty()) {
        return tr("%1 would be replaced, and holds %2. Move or delete that first.")
            .arg(replaced->displayName().text(),
                 replaced->childNodes().constFirst()->displayName().text());
    }
    return AbstractEnumeratedDataTypeDocument::refusal();
}

ZuVideNode *ModifyEnumeratedDataTypeDocument::create()
{
    UaDataType *type = dataType();
    // Kept for reportMove, because writeType can give the type another NodeId.
    const quint16 oldNamespace = type->nodeId().namespaceIndex();
    // Applies when, say, the type goes from namespace 2 to 3, the identifier was left alone and
    // findOwn knows no NodeId for it there. An identifier that the user changed is not
    // overwritten.
    if (currentNamespace() != oldNamespace && !changes().has(&FormValues::identifier)
        && FormerNodeIds::findOwn(type, currentNamespace()).isNull())
        form()->nodeId->setNodeId(FormerNodeIds::findOrNext(type, currentNamespace()));

    DataTypeEdit edit(type);
    valueUpdate().write(edit);
    writeType(edit);
    if (table()->isChanged())
        Enumerations::setValues(type, table()->entries(), edit);
    finishChangedType(edit);
    emit typeModified(type);
    reportMove(oldNamespace, type);
    return type;
}

#include "moc_modifyenumerateddatatypedocument.cpp"
