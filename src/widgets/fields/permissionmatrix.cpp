/*
 * Shows access rights as a grid of check boxes, with a row for each right and a column each for
 * owner, group and other, and converts between the boxes and flags. The table s_rights ties it
 * together: labels and rows are created in its order and share its index. The rows hold the state,
 * and the boxes at the head only sum up their columns, so updateAllBoxes() has to run after the
 * rows change. Edits by the user end in sltEdited(), which does that and then emits edited().
 */
#include "permissionmatrix.h"

#include "nodes/nodeclasses.h"
#include "widgets/fieldstyle.h"
#include "widgets/line.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// As a mask, 0 would match no node class, so setNodeClass() compares with it before it tests the
// bits.
constexpr int anyClass = 0;

// The position of an entry is its row number in m_lstLabels and m_lstRows; a new entry needs no
// other change to get its row.
struct Right
{
    // Stays untranslated in the table; tr() translates it when a label or name is set.
    const char *label;
    Permissions::AccessRight flag;
    /// Those for which servers evaluate the right.
    int nodeClasses;
};

constexpr Right s_rights[] = {
    { QT_TR_NOOP("Read Attribute"), Permissions::AttributeReadable, anyClass },
    { QT_TR_NOOP("Read"), Permissions::Readable, ZuVideNode::Variable },
    { QT_TR_NOOP("Write"), Permissions::Writable, ZuVideNode::Variable },
    { QT_TR_NOOP("Browse"), Permissions::Browseable, anyClass },
    { QT_TR_NOOP("Read History"), Permissions::HistoryReadable, NodeClasses::Instances },
    { QT_TR_NOOP("Insert History"), Permissions::HistoryInsert, NodeClasses::Instances },
    { QT_TR_NOOP("Modify History"), Permissions::HistoryModify, NodeClasses::Instances },
    { QT_TR_NOOP("Delete History"), Permissions::HistoryDelete, NodeClasses::Instances },
    { QT_TR_NOOP("Subscribe Events"), Permissions::EventReadable, ZuVideNode::Object },
    { QT_TR_NOOP("Executable"), Permissions::Executable, ZuVideNode::Method },
    { QT_TR_NOOP("Write Attribute"), Permissions::AttributeWritable, anyClass },
};

/// A box has no text of its own; it is known by its row and column: "Read/Role1".
void nameBox(QCheckBox *box, const QString &row, const QString &column)
{
    // Callers pass translated texts, so the name depends on the language.
    box->setObjectName(row + u'/' + column);
    box->setAccessibleName(box->objectName());
}

} // namespace

PermissionMatrix::PermissionMatrix(const QString &ownerName, const QString &groupName,
                                   bool ownerIsInGroup, QWidget *parent)
    : QWidget(parent)
{
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->setVerticalSpacing(FieldStyle::spacing);
    grid->setHorizontalSpacing(20);
    const QStringList columnNames{ ownerName, groupName, tr("Other") };
    createHead(grid, columnNames);
    createRows(grid, columnNames, ownerIsInGroup);
    // Comes after the rows, when the number of columns is final. The last column takes the spare
    // width, which keeps the others close together.
    grid->setColumnStretch(grid->columnCount() - 1, 1);
}

void PermissionMatrix::setNodeClass(int nodeClass)
{
    for (int row = 0; row < m_lstLabels.size(); ++row) {
        const Right &right = s_rights[row];
        const bool isEvaluated = right.nodeClasses == anyClass || (right.nodeClasses & nodeClass);
        // The text is built from the table each time, so repeated calls add no second pair of
        // brackets. For a Variable, "Read" stays as it is and "Subscribe Events" becomes
        // "(Subscribe Events)".
        m_lstLabels.at(row)->setText(isEvaluated ? tr(right.label)
                                                 : u"(%1)"_s.arg(tr(right.label)));
    }
}

void PermissionMatrix::setColumnEnabled(Column column, bool enabled)
{
    // Changes no tick: rights() still reads the boxes of a disabled column.
    m_lstAllBoxes.at(column)->setEnabled(enabled);
    for (const Row *row : std::as_const(m_lstRows))
        row->box(column)->setEnabled(enabled);
}

Permissions::AccessRights PermissionMatrix::rights(Column column) const
{
    Permissions::AccessRights rights;
    for (int row = 0; row < m_lstRows.size(); ++row)
        rights.setFlag(s_rights[row].flag, m_lstRows.at(row)->box(column)->isChecked());
    return rights;
}

void PermissionMatrix::setRights(const Permissions &owner, const Permissions &group,
                                 const Permissions &other)
{
    // The order must match the values of Column, which serve as the index.
    const Permissions columns[] = { owner, group, other };
    for (int index = 0; index < m_lstRows.size(); ++index) {
        Row *row = m_lstRows.at(index);
        // Clearing has a loop of its own, so that it cannot undo what Row::setChecked() does to
        // the boxes of the row.
        for (const Column column : Row::categories)
            row->box(column)->setChecked(false);
        for (const Column column : Row::categories) {
            if (columns[column] & s_rights[index].flag)
                row->setChecked(column, true);
        }
    }
    updateAllBoxes();
}

void PermissionMatrix::sltAllChanged(Column column, bool checked)
{
    // The rows change first, so that the summary and edited() reflect the whole column.
    for (Row *row : std::as_const(m_lstRows))
        row->setChecked(column, checked);
    sltEdited();
}

void PermissionMatrix::sltEdited()
{
    updateAllBoxes();
    emit edited();
}

void PermissionMatrix::createHead(QGridLayout *grid, const QStringList &columnNames)
{
    // One more than the names, for the column of labels; the lines span them all.
    const int columns = 1 + int(columnNames.size());
    const QString all = tr("All Permissions");
    grid->addWidget(new QLabel(tr("Permission Type")), 0, 0);
    grid->addWidget(new Line, 1, 0, 1, columns);
    grid->addWidget(new QLabel(all), 2, 0);
    grid->addWidget(new Line, 3, 0, 1, columns);
    for (const Column column : Row::categories) {
        auto *box = new QCheckBox;
        nameBox(box, all, columnNames.at(column));
        grid->addWidget(new QLabel(columnNames.at(column)), 0, 1 + column);
        grid->addWidget(box, 2, 1 + column);
        grid->setColumnMinimumWidth(1 + column, 50);
        // Qt emits clicked for a click but not for setCheckState(), so updateAllBoxes() cannot set
        // off a change of the whole column. A click on a partial box leads to checked and fills
        // the column.
        connect(box, &QCheckBox::clicked, this,
                [this, column](bool checked) { sltAllChanged(column, checked); });
        // Appended in the order of Row::categories, as the column is the index into this list.
        m_lstAllBoxes.append(box);
    }
}

void PermissionMatrix::createRows(QGridLayout *grid, const QStringList &columnNames,
                                  bool ownerIsInGroup)
{
    for (const Right &right : s_rights) {
        m_lstLabels.append(new QLabel(tr(right.label)));
        // The head takes rows 0 to 3, so the first right lands in row 4. Adding the label makes
        // rowCount() grow, and the Row created next finds the grid with that line in it.
        grid->addWidget(m_lstLabels.last(), grid->rowCount(), 0);
        auto *row = new Row(ownerIsInGroup, grid);
        for (const Column column : Row::categories)
            nameBox(row->box(column), tr(right.label), columnNames.at(column));
        connect(row, &Row::checkBoxToggled, this, &PermissionMatrix::sltEdited);
        m_lstRows.append(row);
    }
}

void PermissionMatrix::updateAllBoxes()
{
    for (const Column column : Row::categories) {
        const qsizetype checked
            = std::ranges::count_if(std::as_const(m_lstRows), [column](const Row *row) {
                  return row->box(column)->isChecked();
              });
        // With 11 rows, 0 ticks give unchecked, 5 partial and 11 checked.
        const bool isPartial = checked > 0 && checked < m_lstRows.size();
        QCheckBox *box = m_lstAllBoxes.at(column);
        box->setCheckState(isPartial         ? Qt::PartiallyChecked
                               : checked > 0 ? Qt::Checked
                                             : Qt::Unchecked);
        box->setTristate(isPartial); // so that no click leads to "partially"
    }
}

#include "moc_permissionmatrix.cpp"
