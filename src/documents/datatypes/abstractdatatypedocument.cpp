/*
 * Handles what the forms of data types have in common: filling the form, checking it, working out
 * what a new supertype does to stored values, and writing the result through a DataTypeEdit.
 * Before applying, valueChanges() feeds valueUpdate(), from which lostValues() learns what
 * confirmEdit() has to ask about. When applying, a new type goes through createType() and
 * finishNewType(), an existing one through renameDescriptions(), writeType() and
 * finishChangedType(). The finishing methods end the edit first and emit their signals afterwards.
 */
#include "abstractdatatypedocument.h"

#include "core/daabstractencoding.h"
#include "core/structurefields.h"
#include "core/usermessage.h"
#include "documents/formfields.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "services/checks/modelrefusals.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/enumerations.h"
#include "services/edits/typeusers.h"
#include "services/models/namespacebounds.h"
#include "tables/columnfit.h"
#include "tables/definitionmodel.h"

using namespace Qt::StringLiterals;

AbstractDataTypeDocument::AbstractDataTypeDocument(QWidget *parent)
    : AbstractNodeDocument(parent)
{
    setNodeClass(ZuVideNode::DataType);
    form()->nodeId->setIdentifierTypeEnabled(false);
    NodeForm::setRoots(form()->referenceType, BaseNodeId::HasSubtype);
    form()->referencesTable->setEnabled(false);
    connect(form()->childrenTable, &QTreeView::clicked, this,
            &AbstractDataTypeDocument::sltClicked);
}

UaDataType *AbstractDataTypeDocument::dataType() const
{
    return dynamic_cast<UaDataType *>(node());
}

bool AbstractDataTypeDocument::isEditable() const
{
    return ModelLocking::createInstace()->canEditNode(node());
}

QString AbstractDataTypeDocument::entryRefusal(const QList<EnumEntry> &entries) const
{
    const QString name = Enumerations::repeatedEntry(dataType(), entries);
    return name.isEmpty() ? QString() : ModelRefusals::repeated(form()->name->text(), name);
}

// --- Loading ---

void AbstractDataTypeDocument::startBelow(ZuVideNode *supertype)
{
    setParentNode(supertype);
    form()->referenceType->setNodeId(BaseNodeId::HasSubtype);
    selectDefaultNamespace();
    disableNamespaces();
}

void AbstractDataTypeDocument::showType()
{
    setType();
    setTypeEnabled(isEditable());
    form()->setParentEnabled(isEditable());
    form()->childrenTable->setEnabled(isEditable());
    checkVariablesforNamespace();
}

void AbstractDataTypeDocument::showTable(DefinitionModel *model)
{
    setChildrenModel(model);
    // The last column is empty: it stretches, but must not bring a scroll bar.
    ColumnFit::setWantedWidth(form()->childrenTable, model->columnCount() - 1, 1);
}

void AbstractDataTypeDocument::checkVariablesforNamespace()
{
    // The last namespace has none above it to move to, so the search for users is left out there:
    // with four namespaces, a type at index 3 needs no limit, while one at index 1 does.
    if (isEditable() && currentNamespace() < UaNodeId::namespaceNumber() - 1)
        limitNamespaces(NamespaceBounds::lowestUsing(dataType()));
}

// --- Editing ---

void AbstractDataTypeDocument::sltClicked(const QModelIndex &index)
{
    // The cast gives null when the table holds some other model, and the click then counts as
    // NoAction.
    auto *model = qobject_cast<DefinitionModel *>(form()->childrenTable->tableModel());
    switch (model ? model->action(index) : DefinitionModel::NoAction) {
    case DefinitionModel::Up:
        model->up(index);
        break;
    case DefinitionModel::Down:
        model->down(index);
        break;
    case DefinitionModel::Copy:
        form()->childrenTable->addChild(index);
        break;
    case DefinitionModel::Remove:
        // Else the next row would become current, and a cell of it open.
        form()->childrenTable->selectionModel()->clearCurrentIndex();
        model->removeModelNode(index);
        break;
    case DefinitionModel::NoAction:
        break;
    }
}

bool AbstractDataTypeDocument::checkBeforeAccept()
{
    // Stops at the first check that fails, so the later ones do not run.
    return checkName() && checkTypeName() && checkExistingNodeId();
}

QString AbstractDataTypeDocument::refusal() const
{
    // The supertype is examined only if the base class has no objection and the parent was really
    // changed. A new type has no node yet and skips this.
    const QString reason = AbstractNodeDocument::refusal();
    return reason.isEmpty() && node() && parentNode() && changes().has(&FormValues::parent)
        ? VariableShape::obstacleToSupertype(node(), parentNode())
        : reason;
}

QList<ValueUpdate::Change> AbstractDataTypeDocument::valueChanges() const
{
    // A new type has no stored values to convert, and an unchanged supertype leaves them as they
    // are.
    if (!node() || !parentNode() || !changes().has(&FormValues::parent))
        return {};
    const UaNodeId id = node()->nodeId();
    const UaValue::ValueType former = ComplexDataUtils::valueTypeFromDataType(id);
    const UaValue::ValueType now = ComplexDataUtils::valueTypeFromDataType(parentNode()->nodeId());
    // What counts is how values are stored, not which supertype it is: moving from one supertype
    // to another whose values are also Int32 needs no step.
    if (former == now)
        return {};
    QList<ValueUpdate::Change> steps{ carriedBelow(parentNode()->nodeId(), id) };
    // Values lack the fields of Number and the like, so those of structures get one more or less.
    if (StructureFields::canHold(former) != StructureFields::canHold(now)) {
        // The type's subtypes are affected as well, and withHolders() widens the set to the types
        // that hold one of them.
        const QList<UaNodeId> types = ZuVideNode::allSubTypesOf(id, true);
        steps.append(clearedStructures(TypeUsers::withHolders({ types.cbegin(), types.cend() })));
    }
    return steps;
}

ValueUpdate AbstractDataTypeDocument::valueUpdate() const
{
    QList<ValueUpdate::Change> steps = valueChanges();
    // Added only behind other steps, so that an edit without value changes yields an empty update.
    // The steps also show that node() exists, since valueChanges() here returns none without it.
    if (!steps.isEmpty())
        steps.append(clearedWhereWaiting(node()->nodeId()));
    return ValueUpdate(steps);
}

EnteredWork AbstractDataTypeDocument::lostValues() const
{
    return valueUpdate().lostWork();
}

bool AbstractDataTypeDocument::confirmEdit()
{
    using Answer = UserMessage::Answer;
    // The base class asks first, and its refusal ends the matter before the lost values are worked
    // out.
    if (!AbstractNodeDocument::confirmEdit())
        return false;
    const EnteredWork lost = lostValues();
    if (lost.isEmpty())
        return true;
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = tr("Clear values"),
                                .text
                                = tr("Number of values that no longer fit %1: %2")
                                      .arg(form()->name->text(), QString::number(lost.size())),
                                .informativeText = lost.names() + "\n\n"_L1
                                    + tr("They will be cleared. Do you want to apply the changes?"),
                                .answers = { Answer::Yes, Answer::Cancel },
                                .harmlessAnswer = Answer::Cancel };
    // Only an explicit Yes goes on; any other answer leaves the edit unapplied.
    return question.show() == Answer::Yes;
}

// --- Applying ---

UaDataType *AbstractDataTypeDocument::createType(DataTypeEdit &edit)
{
    // The cast relies on the constructor having set the node class to DataType.
    return static_cast<UaDataType *>(createNode(edit));
}

void AbstractDataTypeDocument::renameDescriptions(DataTypeEdit &edit)
{
    const FormChanges changed = changes();
    if (!changed.has(&FormValues::name) && !changed.has(&FormValues::browseName))
        return;
    UaQualifiedName browseName = changed.now().browseName;
    // The descriptions are renamed before the type moves, so they get the new name with the old
    // index. If 2:Speed becomes 3:Velocity, 2:Velocity is passed here.
    if (changed.has(&FormValues::namespaceIndex)) // the move brings the new index
        browseName.setNamespaceIndex(node()->browseName().namespaceIndex());
    edit.renameDescriptions(dataType(), browseName, changed.now().name);
}

void AbstractDataTypeDocument::writeType(DataTypeEdit &edit)
{
    UaDataType *type = dataType();
    // These three are noted before readType() overwrites them; followMove() and the comparisons
    // below need the former state.
    const UaNodeId formerId = type->nodeId();
    const UaQualifiedName formerName = type->browseName();
    const QString formerSymbolicName = type->symbolicName();
    readType(edit);
    edit.followMove(type, formerId);

    // A changed name or symbolic name has the definition named anew. If only the index differs, as
    // from 2:Speed to 3:Speed, it is enough to set the index, and only where there is a
    // definition.
    if (type->browseName().name() != formerName.name()
        || type->symbolicName() != formerSymbolicName)
        DataTypeEdit::nameDefinition(type);
    else if (type->definition() && type->browseName() != formerName)
        type->definition()->setNamespaceIndex(type->browseName().namespaceIndex());
}

void AbstractDataTypeDocument::finishNewType(DataTypeEdit &edit, ZuVideNode *type)
{
    edit.describeStructures(type->nodeId().namespaceIndex());
    // Noted after describeStructures(), so that the type comes behind what that call adds and its
    // signal is the last.
    edit.noteAdded(parentNode(), type);
    finishEdit(edit);
    for (const auto &[parent, added] : edit.addedNodes()) {
        if (parent && added)
            emit dataTypeAdded(parent, added);
    }
}

void AbstractDataTypeDocument::finishChangedType(DataTypeEdit &edit)
{
    // Read before finishEdit(), while the table still tells what the user changed.
    const bool hasNewRows = form()->childrenTable->isModified();
    if (hasNewRows)
        edit.touch(node());
    const FormChanges changed = changes();
    const bool isRenamed = changed.has(&FormValues::name) || changed.has(&FormValues::browseName);
    // New rows alone concern the dictionaries only for a structure; a new name or supertype
    // concerns them for each kind of data type.
    if (isRenamed || changed.has(&FormValues::parent) || (hasNewRows && dataType()->isStructure()))
        edit.touchDictionaries(dataType(), isRenamed);
    finishEdit(edit);
    QList<QPointer<ZuVideNode>> nodes;
    for (const DataTypeEdit::AddedNode &added : edit.addedNodes())
        nodes.append(added.parent);
    // Parents of added nodes come first, then the changed nodes in the order of the edit. A
    // QPointer becomes null when its node is deleted, hence the check.
    for (const QPointer<ZuVideNode> &type : nodes + edit.changedNodes()) {
        if (type)
            emit typeModified(type);
    }
}

void AbstractDataTypeDocument::reportMove(quint16 oldNamespaceIndex, ZuVideNode *type)
{
    // The caller has to remember the old index from before writeType(), as the type already bears
    // its new NodeId here.
    if (type->nodeId().namespaceIndex() != oldNamespaceIndex)
        emit typeMoved(oldNamespaceIndex, type);
}

#include "moc_abstractdatatypedocument.cpp"
