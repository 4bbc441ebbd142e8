/*
 * Holds the entries of an enumeration as rows, with an unnamed row at the end where the user adds
 * the next one. A change goes through setModified(), which renumbers the rows by the current
 * scheme, counts names and values anew and announces the value column. The counts let isFaulty()
 * find duplicates without a search through the rows. The entries as loaded are kept beside the
 * rows, to tell whether anything differs and to bring back an entry that was removed.
 */
#include "enumerateddatatypemodel.h"

#include "core/symbolicnamevalidator.h"

#include <QColor>

#include <algorithm>
#include <limits>

EnumeratedDataTypeModel::EnumeratedDataTypeModel(const EnumContent &content, QObject *parent)
    : DefinitionModel(Row::ColumnCount, parent)
    , m_numbering(content.numbering)
    , m_lstLoadedEntries(content.entries)
{
    for (const EnumEntry &entry : content.entries)
        root()->addNode(new Row(entry));
    root()->addNode(new Row);
    // Numbers come before counts, because countRows() counts the values that renumber() sets.
    // Neither marks the table as modified.
    renumber();
    countRows();
}

QList<EnumEntry> EnumeratedDataTypeModel::entries() const
{
    QList<EnumEntry> named;
    for (const Row *row : children<Row>()) {
        if (!row->name().isEmpty())
            named.append(row->entry());
    }
    return named;
}

std::optional<EnumEntry> EnumeratedDataTypeModel::removedEntry(const QString &name) const
{
    const auto entry = std::ranges::find(m_lstLoadedEntries, name,
                                         [](const EnumEntry &each) { return each.name.text(); });
    if (name.isEmpty() || entry == m_lstLoadedEntries.end() || !entry->storedValue)
        return {};
    // Rows are compared by storedValue, not by name, so an entry that was only renamed still has
    // its row and is not returned.
    const bool hasRow = std::ranges::any_of(children<Row>(), [&entry](const Row *row) {
        return row->entry().storedValue == entry->storedValue;
    });
    return hasRow ? std::nullopt : std::optional(*entry);
}

EnumeratedDataTypeModel::Row *EnumeratedDataTypeModel::emptyRow() const
{
    return static_cast<Row *>(root()->at(childrenCount() - 1));
}

void EnumeratedDataTypeModel::setNumbering(EnumContent::Numbering numbering)
{
    // Values 5 and 10 are remembered on leaving Gaps, become 0 and 1 under Ascending, and are 5
    // and 10 again on return. A row added in between has nothing remembered and keeps its current
    // value. m_numbering must change after the loop, which asks for the old scheme, and before
    // setModified(), which applies the new one.
    for (Row *row : children<Row>()) {
        if (m_numbering == EnumContent::Gaps)
            row->rememberValue();
        if (numbering == EnumContent::Gaps)
            row->restoreValue();
    }
    m_numbering = numbering;
    setModified(true);
}

qint64 EnumeratedDataTypeModel::nextValue() const
{
    qint64 highest = -1;
    for (const Row *row : children<Row>()) {
        // The empty row must not count, or its own value would push the next one up at each call.
        if (!row->isLast())
            highest = qMax(highest, row->entry().value);
    }
    // At the largest qint64 the value stays, since one more would overflow.
    return highest < std::numeric_limits<qint64>::max() ? highest + 1 : highest;
}

void EnumeratedDataTypeModel::updateEmptyNode()
{
    // Can also lower the value, unlike renumber() under Gaps.
    emptyRow()->setEnumValue(nextValue());
}

void EnumeratedDataTypeModel::addEmptyNode(const QModelIndex & /*index*/)
{
    // Adds a row only once the last one has a name, so repeated calls don't pile up empty rows.
    if (!emptyRow()->name().isEmpty())
        addModelNodeToRoot(new Row, childrenCount());
}

void EnumeratedDataTypeModel::setModified(bool modified)
{
    if (modified) {
        renumber();
        countRows();
        emit dataChanged(indexOf(root()->at(0), Row::Value), indexOf(emptyRow(), Row::Value));
    }
    DefinitionModel::setModified(modified);
}

void EnumeratedDataTypeModel::renumber()
{
    switch (m_numbering) {
    case EnumContent::Ascending:
        for (Row *row : children<Row>())
            row->setEnumValue(row->row());
        break;
    case EnumContent::Mask:
        for (Row *row : children<Row>())
            row->setEnumValue(EnumContent::maskValue(row->row()));
        break;
    case EnumContent::Gaps: // the value of a row that was removed is not offered again
        // With values 0, 1 and 2 the empty row offers 3. After 2 is removed nextValue() is 2, but
        // the larger 3 stays.
        emptyRow()->setEnumValue(qMax(emptyRow()->entry().value, nextValue()));
        break;
    case EnumContent::FixedBits:
        updateEmptyNode();
        break;
    }
}

void EnumeratedDataTypeModel::countRows()
{
    // Counting starts from nothing, so that removed rows and former names leave no trace.
    m_mapNames.clear();
    m_mapSymbolicNames.clear();
    m_mapValues.clear();
    for (const Row *row : children<Row>()) {
        ++m_mapNames[row->name()];
        ++m_mapSymbolicNames[row->entry().symbolicName()];
        ++m_mapValues[row->entry().value];
    }
}

QStringList EnumeratedDataTypeModel::columnTitles() const
{
    return { tr("EnumString"), tr("SymbolicName"), tr("Value"), tr("Description") };
}

QVariant EnumeratedDataTypeModel::cellData(const QModelIndex &index, int role) const
{
    const Row *row = Row::of<Row>(index);
    if (role == Qt::DisplayRole)
        return text(row, index.column());
    if (role == Qt::ForegroundRole && isFaulty(row, index.column()))
        return QColor(Qt::red);
    return {};
}

QVariant EnumeratedDataTypeModel::text(const Row *row, int column) const
{
    // Hides the value that the empty row already carries, and shows only the prompt.
    if (row->name().isEmpty())
        return column == Row::Name ? tr("< Add EnumString >") : QVariant();
    switch (column) {
    case Row::Name:
        return row->name();
    case Row::SymbolicName:
        return row->entry().symbolicName();
    case Row::Value:
        return QString::number(row->entry().value);
    default:
        return row->entry().description.text();
    }
}

bool EnumeratedDataTypeModel::isFaulty(const Row *row, int column) const
{
    if (row->name().isEmpty())
        return false;
    const QString symbolicName = row->entry().symbolicName();
    switch (column) {
    case Row::Name:
        return m_mapNames.value(row->name()) > 1;
    case Row::SymbolicName:
        return m_mapSymbolicNames.value(symbolicName) > 1
            || SymbolicNameValidator().validate(symbolicName) != SymbolicNameValidator::Valid;
    case Row::Value:
        return m_mapValues.value(row->entry().value) > 1;
    default:
        return false;
    }
}

#include "moc_enumerateddatatypemodel.cpp"
