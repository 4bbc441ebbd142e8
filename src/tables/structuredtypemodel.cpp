#include "structuredtypemodel.h"

#include "core/symbolicnamevalidator.h"
#include "core/trace.h"
#include "services/datatypes/structures.h"

#include <QColor>

#include <algorithm>

using namespace Qt::StringLiterals;

StructuredTypeModel::StructuredTypeModel(const QList<FieldEntry> &fields,
                                         quint16 maxDataTypeNamespace, QObject *parent)
    : DefinitionModel(Row::ColumnCount, parent)
    , m_iMaxNamespace(maxDataTypeNamespace)
    , m_lstLoadedFields(fields)
{
    for (const FieldEntry &field : fields)
        root()->addNode(new Row(field));
    root()->addNode(new Row);
    countRows();
}

QList<FieldEntry> StructuredTypeModel::fields() const
{
    QList<FieldEntry> named;
    for (const Row *row : children<Row>()) {
        if (row->name().isEmpty())
            continue;
        named.append(row->field());
        if (!m_bOptionalAllowed)
            named.last().isOptional = false;
    }
    return named;
}

QStringList StructuredTypeModel::storedSymbolicNames() const
{
    QStringList names;
    for (const Row *row : children<Row>())
        names.append(row->field().symbolicName());
    return SymbolicNameValidator::distinctNames(names, &SymbolicNameValidator::toStoredName,
                                                m_inheritedNames);
}

std::optional<FieldEntry> StructuredTypeModel::removedField(const QString &name) const
{
    const auto field = std::ranges::find(m_lstLoadedFields, name, &FieldEntry::name);
    if (field == m_lstLoadedFields.end() || field->storedPosition < 0)
        return {};
    const bool hasRow = std::ranges::any_of(children<Row>(), [&field](const Row *row) {
        return row->field().storedPosition == field->storedPosition;
    });
    return hasRow ? std::nullopt : std::optional(*field);
}

void StructuredTypeModel::setFieldNamesFromSuperType(const QStringList &symbolicNames)
{
    m_inheritedNames = { symbolicNames.cbegin(), symbolicNames.cend() };
    emit dataChanged(indexOf(root()->at(0), Row::SymbolicName),
                     indexOf(root()->at(childrenCount() - 1), Row::SymbolicName));
}

void StructuredTypeModel::setAdditionalVariableType(bool on)
{
    m_bAdditionalVariableType = on;
    emit headerDataChanged(Qt::Horizontal, Row::Readable, Row::Writeable);
}

bool StructuredTypeModel::hasColumn(int column) const
{
    return column < Row::Readable || m_bAdditionalVariableType;
}

bool StructuredTypeModel::containsLoops(const UaNodeId &dataTypeId) const
{
    for (const FieldEntry &field : fields()) {
        if (Structures::makesLoop(field, dataTypeId)) {
            Trace::writeLine(u"Field %1 has invalid data type"_s.arg(field.name), Trace::Info);
            return true;
        }
    }
    return false;
}

void StructuredTypeModel::setModified(bool modified)
{
    if (modified)
        countRows();
    DefinitionModel::setModified(modified);
}

void StructuredTypeModel::addEmptyNode(const QModelIndex &index)
{
    const AbstractModelNode *row = Row::of(index);
    if (row->isLast() && !row->name().isEmpty())
        root()->addNode(new Row);
}

void StructuredTypeModel::countRows()
{
    m_mapSymbolicNames.clear();
    for (const FieldEntry &field : fields())
        ++m_mapSymbolicNames[field.symbolicName()];
}

QStringList StructuredTypeModel::columnTitles() const
{
    QStringList titles{ tr("DisplayName"), tr("SymbolicName"), tr("Type"),
                        tr("IsArray"),     tr("Description"),  tr("Optional") };
    if (m_bAdditionalVariableType)
        titles << tr("Readable") << tr("Writeable");
    return titles;
}

QVariant StructuredTypeModel::cellData(const QModelIndex &index, int role) const
{
    const Row *row = Row::of<Row>(index);
    const int column = index.column();
    if (row->name().isEmpty())
        return role == Qt::DisplayRole && column == Row::Name ? tr("< Add Name >") : QVariant();
    if (role == Qt::DisplayRole && hasColumn(column))
        return row->text(column);
    if (column != Row::SymbolicName || (role != Qt::ToolTipRole && role != Qt::ForegroundRole))
        return {};

    const QString fault = checkField(row);
    if (fault.isEmpty())
        return {};
    return role == Qt::ToolTipRole ? QVariant(fault) : QColor(Qt::red);
}

QString StructuredTypeModel::checkField(const Row *row) const
{
    const QString name = row->field().symbolicName();
    if (SymbolicNameValidator().validate(row->text(Row::SymbolicName))
        != SymbolicNameValidator::Valid)
        return tr("The field name is not valid. The generated code is unpredictable.");
    if (m_inheritedNames.contains(name))
        return tr("This field name already occurs in a supertype.");
    if (m_mapSymbolicNames.value(name) > 1)
        return tr("This field name exists multiple times");
    return {};
}

#include "moc_structuredtypemodel.cpp"
