/*
 * Runs the form for a structure or union: it fills the field table, shows the columns that apply
 * and holds the rules for accepting what was entered. A derived document sets the union box first
 * and then calls showFields, which makes the table that the other methods read. A change of
 * supertype, namespace or field comes in through the overrides and slots, which bring the
 * inherited names, the VariableType box and the lowest namespace up to date. The rules are spread
 * over obstacle, checkBeforeAccept and refusal, which also ask the base class.
 */
#include "abstractstructureddatatypedocument.h"

#include "core/symbolicnamevalidator.h"
#include "core/trace.h"
#include "documents/formfields.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/uadatatype.h"
#include "services/checks/modelrefusals.h"
#include "services/checks/structurechecks.h"
#include "services/checks/typenames.h"
#include "services/datatypes/structures.h"
#include "services/datatypes/structurevariabletype.h"
#include "services/edits/deletionplan.h"
#include "tables/columnfit.h"
#include "tables/structuredtypemodel.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Column = StructuredTypeModelNode::Column;

// Only the Union type itself counts, not a type derived from it; null gives false.
static bool isUnionType(const ZuVideNode *type)
{
    return type && type->nodeId() == BaseNodeId::Union;
}

AbstractStructuredDataTypeDocument::AbstractStructuredDataTypeDocument(QWidget *parent)
    : AbstractDataTypeDocument(parent)
{
    // The user cannot tick this box: code sets it from the supertype or from the loaded
    // definition.
    form()->isUnion->setEnabled(false);
    // clicked, unlike toggled, is not emitted by setChecked. Code can therefore set the box before
    // the table exists, which showColumns could not bear.
    connect(form()->addVariableType, &QCheckBox::clicked, this,
            &AbstractStructuredDataTypeDocument::showColumns);
}

bool AbstractStructuredDataTypeDocument::isUnion() const
{
    return form()->isUnion->isChecked();
}

/// Files may hold a union with optional fields, which stays as it is.
bool AbstractStructuredDataTypeDocument::becomesUnion() const
{
    // A new document has no node, so the ticked box is enough there. For a loaded type this is
    // false when the stored type is a union already.
    return isUnion() && !(node() && Structures::isUnion(dataType()));
}

bool AbstractStructuredDataTypeDocument::wantsVariableType() const
{
    return form()->addVariableType->isChecked();
}

// --- What the form shows ---

void AbstractStructuredDataTypeDocument::showFields(const QList<FieldEntry> &fields)
{
    m_pTable = new StructuredTypeModel(fields, currentNamespace());
    if (variableType()) // as for any field without a component
        m_pTable->children<StructuredTypeModelNode>().last()->setTicked(Column::Readable, false);
    showTable(m_pTable);
    for (const Column column : { Column::Name, Column::SymbolicName, Column::Type })
        ColumnFit::setWantedWidth(form()->childrenTable, column, 150);
    // Connected after the setup above, so that none of it arrives in sltModelChanged; the two
    // calls below do the first update instead.
    connect(m_pTable, &StructuredTypeModel::sigModified, this,
            &AbstractStructuredDataTypeDocument::sltModelChanged);
    followSupertype();
    checkFieldsForMinimumDataTypeNamespace();
}

void AbstractStructuredDataTypeDocument::showUnionKind()
{
    form()->isUnion->setChecked(isUnionType(parentNode()));
    setUnionVisable(isUnion());
}

void AbstractStructuredDataTypeDocument::setUnionVisable(bool visible)
{
    AbstractDataTypeDocument::setUnionVisable(visible);
    form()->setRowVisible(form()->addVariableType, !visible);
}

void AbstractStructuredDataTypeDocument::followSupertype()
{
    // Without a supertype the empty list clears the names inherited from an earlier one.
    m_pTable->setFieldNamesFromSuperType(
        parentNode() ? ComplexDataUtils::fieldNamesOfStructAndSuperTypes(parentNode())
                     : QStringList());

    const QString obstacle = variableTypeObstacle();
    QCheckBox *box = form()->addVariableType;
    box->setToolTip(obstacle);
    box->setEnabled(obstacle.isEmpty() && (!node() || isEditable()));
    // An obstacle puts the box back to what the type has now. Otherwise a tick made under one
    // supertype would outlast the change to another that allows no VariableType.
    if (!obstacle.isEmpty())
        box->setChecked(variableType() != nullptr);
    showColumns();
}

QString AbstractStructuredDataTypeDocument::variableTypeObstacle() const
{
    if (!StructureVariableType::parentFor(parentNode())) {
        return tr("Adding VariableType for DataType is disabled because there is no VariableType "
                  "for the super type.");
    }
    // True when the given subtype has a VariableType of its own below the one of this type, which
    // then cannot be removed.
    const auto hasVariableType = [this](const ZuVideNode *subtype) {
        return StructureVariableType::findBelow(variableType(), subtype) != nullptr;
    };
    // variableType() is tested first because it is null for a new type, where there is no node to
    // take subtypes from.
    if (variableType()
        && std::ranges::any_of(forwardTargets(node(), BaseNodeId::HasSubtype), hasVariableType)) {
        return tr("Removing VariableType for DataType is disabled because there exist children of "
                  "the VariableType.");
    }
    return {};
}

void AbstractStructuredDataTypeDocument::showColumns()
{
    // The model gets both settings before the loop asks it which columns it has.
    m_pTable->setAdditionalVariableType(wantsVariableType());
    m_pTable->setOptionalAllowed(!becomesUnion());
    QTreeView *view = form()->childrenTable;
    for (const Column column :
         { Column::IsArray, Column::Optional, Column::Readable, Column::Writeable }) {
        // IsArray always stays. The other three are hidden for a union, whatever the model says,
        // and otherwise when the model lacks them.
        view->setColumnHidden(
            column, column != Column::IsArray && (isUnion() || !m_pTable->hasColumn(column)));
        ColumnFit::setWantedWidth(view, column, 60);
    }
}

// --- Editing ---

void AbstractStructuredDataTypeDocument::newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent)
{
    AbstractDataTypeDocument::newParentNode(oldParent, newParent);
    // Between two other supertypes the box keeps its state, so a loaded union that is not directly
    // below Union remains one. followSupertype comes afterwards because its columns depend on the
    // box.
    if (isUnionType(oldParent) || isUnionType(newParent))
        showUnionKind();
    followSupertype();
    sltModified();
}

void AbstractStructuredDataTypeDocument::sltNamespaceChanged(quint16 namespaceIndex)
{
    AbstractDataTypeDocument::sltNamespaceChanged(namespaceIndex);
    // There may be no table yet: AddStructureDocument calls startBelow before showFields.
    if (m_pTable)
        m_pTable->setMaxDataTypeNamespaceIndex(namespaceIndex);
}

void AbstractStructuredDataTypeDocument::sltModified()
{
    AbstractDataTypeDocument::sltModified();
    if (m_pTable)
        checkFieldsForMinimumDataTypeNamespace();
}

void AbstractStructuredDataTypeDocument::sltModelChanged()
{
    checkFieldsForMinimumDataTypeNamespace();
    updateOkButton();
}

void AbstractStructuredDataTypeDocument::checkFieldsForMinimumDataTypeNamespace()
{
    quint16 highest = 0;
    for (const FieldEntry &field : m_pTable->fields()) {
        // A field of the structure's own type does not count. Its NodeId moves along with the type
        // and would otherwise tie it to its present namespace.
        if (!node() || field.dataTypeId != node()->nodeId())
            highest = qMax(highest, field.dataTypeId.namespaceIndex());
    }
    DialogWidgetNamespace *box = form()->nodeNamespace;
    if (box->currentMinumumNamespace() > highest)
        disableNamespaces();
    // With fields from namespaces 0 and 3, the minimum becomes 3 if the type is in namespace 5,
    // but 2 if it is in namespace 2: the limit never rises above the current choice.
    if (box->currentMinumumNamespace() < highest)
        box->setMinimumNamespace(qMin(highest, currentNamespace()));
}

// --- Checks ---

QString AbstractStructuredDataTypeDocument::obstacle() const
{
    // Inherited fields count too, so a subtype may add none of its own.
    const bool hasFields = (m_pTable && !m_pTable->fields().isEmpty())
        || (parentNode() && ComplexDataUtils::fieldCount(parentNode()) > 0);
    if (!hasFields && !form()->isAbstract->isChecked())
        return tr("A structure needs a field unless it is abstract.");
    // A type that is stored as a union passes, since becomesUnion() is false for it.
    if (becomesUnion() && node() && !forwardTargets(node(), BaseNodeId::HasSubtype).isEmpty())
        return tr("%1 has subtypes, which a union cannot have.").arg(node()->displayName().text());
    if (containsLoops())
        return tr("A structure can contain itself only in an optional field or in an array.");
    return AbstractDataTypeDocument::obstacle();
}

bool AbstractStructuredDataTypeDocument::checkBeforeAccept()
{
    return AbstractDataTypeDocument::checkBeforeAccept() && !containsLoops()
        && checkOptionalFieldCount();
}

bool AbstractStructuredDataTypeDocument::containsLoops() const
{
    // A new type has no NodeId yet that a field could refer to.
    if (!node() || !m_pTable)
        return false;
    const auto makesLoop = [this](const FieldEntry &field) {
        return Structures::makesLoop(field, node()->nodeId());
    };
    // Inherited fields are examined only when the form names another supertype than the stored
    // one.
    return m_pTable->containsLoops(node()->nodeId())
        || (parentNode() != node()->superType()
            && std::ranges::any_of(Structures::withInherited(parentNode(), {}), makesLoop));
}

bool AbstractStructuredDataTypeDocument::checkOptionalFieldCount() const
{
    constexpr int bitsOfEncodingMask = 32;

    // Inherited optional fields use up bits of the same mask: 30 own and 2 inherited ones just
    // fit, one more does not.
    const qsizetype count = std::ranges::count(m_pTable->fields(), true, &FieldEntry::isOptional)
        + (parentNode() ? ComplexDataUtils::optionalFieldCount(parentNode()) : 0);
    if (count <= bitsOfEncodingMask)
        return true;
    Trace::writeLine(u"%1 optional fields are specified for structure %2. 32 optional fields are "
                     "supported at most."_s.arg(QString::number(count), form()->name->text()),
                     Trace::Info);
    return false;
}

// The first reason found is returned, and an empty string means that nothing stands in the way.
QString AbstractStructuredDataTypeDocument::refusal() const
{
    const QList<FieldEntry> fields = m_pTable->fields();
    const QString field = StructureChecks::repeatedField(dataType(), parentNode(), fields);
    if (!field.isEmpty()) {
        return tr("%1, or a subtype of it, would have two fields named %2.")
            .arg(form()->name->text(), field);
    }
    if (wantsVariableType() && isVariableTypeNameTaken()) {
        return tr("Another type has the name that the VariableType of %1 would get.")
            .arg(form()->name->text());
    }
    // Values matter only if the new fields or supertype do not keep them; then a single locked one
    // is enough to refuse.
    if (node() && !Structures::keepsValues(dataType(), parentNode(), fields, isUnion())) {
        if (const ZuVideNode *locked = StructureChecks::lockedValue(dataType()))
            return ModelRefusals::locked(node(), locked->nodeId().namespaceIndex());
    }
    // Clearing the box means deleting the VariableType, so whatever forbids that deletion forbids
    // the edit as well.
    const QString reason = variableType() && !wantsVariableType()
        ? DeletionPlan(variableType()).refusal()
        : QString();
    return reason.isEmpty() ? AbstractDataTypeDocument::refusal() : reason;
}

bool AbstractStructuredDataTypeDocument::isVariableTypeNameTaken() const
{
    const FormChanges changed = changes();
    // An existing VariableType keeps its name as long as the browse name stays, so there is
    // nothing to compare.
    if (variableType() && !changed.has(&FormValues::browseName))
        return false;
    const UaQualifiedName own = changed.now().browseName;
    const QString name = StructureVariableType::variableTypeName(own.name(), false);
    // An existing VariableType is checked in its own namespace, a new one in the namespace chosen
    // for the data type.
    const quint16 model
        = variableType() ? variableType()->nodeId().namespaceIndex() : changed.now().namespaceIndex;
    return isTypeNameTaken({ name, own.namespaceIndex() },
                           SymbolicNameValidator().repalceInvalidChars(name), model,
                           variableType());
}

#include "moc_abstractstructureddatatypedocument.cpp"
