/*
 * Remembers what the cells of a model refused, so that it can be shown in red, typed into the
 * cell's next editor and tried again after other edits. keep() records the fields of an editor
 * that closes and restore() fills them in again, while judge() has the delegate run an unseen
 * editor to find out whether a text is right by now. The records hang on the model and follow its
 * cells by persistent index. Those of a table inside an editor travel within the outer record and
 * find their cells again by position and row title.
 */
#include "wrongtexts.h"

#include "core/trace.h"
#include "core/usermessage.h"
#include "widgets/celltree.h"
#include "widgets/fieldstyle.h"

#include <QAbstractItemDelegate>
#include <QApplication>
#include <QComboBox>
#include <QHelpEvent>
#include <QLineEdit>
#include <QToolTip>

#include <algorithm>

/// The line edits and lists of an editor, also when it is one itself.
static QList<QWidget *> fieldsOf(const QWidget *editor)
{
    // findChildren() leaves out the editor itself, so it is added. An editable box is dropped,
    // because its line edit is a child that is in the list already.
    QList<QWidget *> fields = editor->findChildren<QWidget *>();
    fields.prepend(const_cast<QWidget *>(editor));
    fields.removeIf([](const QWidget *field) {
        const auto *box = qobject_cast<const QComboBox *>(field);
        return box ? box->isEditable() : !qobject_cast<const QLineEdit *>(field);
    });
    return fields;
}

/// But for those that stand in a cell of another one.
static QList<CellTree *> tablesIn(const QWidget *form)
{
    QList<CellTree *> tables = form->findChildren<CellTree *>();
    // Climbs until it meets the form or another table; a table in a cell of an outer one meets
    // that first and drops out.
    tables.removeIf([form](const CellTree *table) {
        const QWidget *above = table->parentWidget();
        while (above != form && !qobject_cast<const CellTree *>(above))
            above = above->parentWidget();
        return above != form || !table->model();
    });
    return tables;
}

static void closeCell(QAbstractItemView *table)
{
    QWidget *focused = QApplication::focusWidget();
    if (table->isAncestorOf(focused)) {
        focused->clearFocus(); // some fields take what was typed only then
        table->setFocus();
    }
    if (table->indexWidget(table->currentIndex()))
        table->setCurrentIndex({});
}

static bool isInRow(QModelIndex cell, const QModelIndex &row)
{
    // Going up through the parents makes the rows below count too. Past the top the cell is
    // invalid, so the row was not met.
    while (cell.isValid() && cell.siblingAtColumn(0) != row.siblingAtColumn(0))
        cell = cell.parent();
    return cell.isValid();
}

static QString titleOf(const QModelIndex &cell)
{
    return cell.siblingAtColumn(0).data().toString();
}

/// The column of the cell, and its rows from the inside out, up to the one that is given.
static QList<int> placeOf(QModelIndex cell, const QModelIndex &row = {})
{
    // A cell in column 2 of row 1, below the top row 3, gives { 2, 1, 3 }; with that top row given
    // it gives { 2, 1 }. cellAt() reads the rows from the back.
    QList<int> place{ cell.column() };
    for (; cell.isValid() && cell.siblingAtColumn(0) != row.siblingAtColumn(0);
         cell = cell.parent())
        place.append(cell.row());
    return place;
}

/// Invalid when the model has no such cell.
static QModelIndex cellAt(const QList<int> &place, const QAbstractItemModel *model,
                          QModelIndex row = {})
{
    for (qsizetype level = place.size() - 1; level > 0; --level) {
        if (place.at(level) >= model->rowCount(row))
            return {};
        row = model->index(place.at(level), 0, row);
    }
    return row.siblingAtColumn(place.first());
}

WrongTexts *WrongTexts::of(const QAbstractItemModel *model)
{
    auto *texts = model->findChild<WrongTexts *>(QString(), Qt::FindDirectChildrenOnly);
    if (!texts) {
        texts = new WrongTexts;
        texts->setParent(const_cast<QAbstractItemModel *>(model));
    }
    return texts;
}

bool WrongTexts::isAnyIn(const QWidget *form)
{
    return std::ranges::any_of(tablesIn(form), [](const CellTree *table) {
        // Records whose cell was removed can stay in the list until judgeAll() runs, so only valid
        // ones count.
        return std::ranges::any_of(of(table->model())->m_lstTexts, &QPersistentModelIndex::isValid,
                                   &WrongText::cell);
    });
}

bool WrongTexts::reopen(const QWidget *form)
{
    for (CellTree *table : tablesIn(form)) {
        if (!table->isVisibleTo(form) || !table->isEnabled())
            continue; // what it holds does not count now
        WrongTexts *texts = of(table->model());
        // Closed first, so that what was being typed is settled before the texts are judged.
        closeCell(table);
        texts->judgeAll(table);
        if (texts->m_lstTexts.isEmpty())
            continue;
        const QPersistentModelIndex cell = texts->m_lstTexts.first().cell;
        table->setCurrentIndex(cell);
        if (!table->indexWidget(cell)) // the table is out of sight
            table->edit(cell);
        if (const QWidget *editor = table->indexWidget(cell))
            reopen(editor); // which may have a table itself
        return true;
    }
    return false;
}

bool WrongTexts::check(const QWidget *dialog)
{
    QList<QLineEdit *> wrong = FieldStyle::wrongFields(dialog);
    // The second search finds the field in the cell that reopen() has just opened, as its editor
    // is now part of the dialog.
    if (wrong.isEmpty() && reopen(dialog))
        wrong = FieldStyle::wrongFields(dialog);
    if (wrong.isEmpty())
        return true;
    wrong.first()->setFocus();
    wrong.first()->selectAll();
    UserMessage::showWarning(tr("The edit is not possible"), FieldStyle::reportOf(wrong.first()));
    return false;
}

bool WrongTexts::keep(const QWidget *editor, const QModelIndex &cell)
{
    WrongText text;
    text.cell = cell;
    text.content = cell.data().toString();
    if (auto *table = editor->findChild<CellTree *>(); table && table->model()) {
        // The inner table has to finish its own cell before its texts are copied, and their places
        // are noted while its model still exists.
        closeCell(table);
        text.inner = of(table->model())->m_lstTexts;
        for (WrongText &inner : text.inner) {
            inner.place = placeOf(inner.cell);
            inner.title = titleOf(inner.cell);
        }
    }
    // The fault is copied before forget() removes the record that holds it. Comparing it below
    // tells a new fault from one that the cell had before.
    const WrongText *former = find(cell);
    const QString known = former ? former->fault : QString();
    forget(cell);
    const QList<QLineEdit *> wrong = FieldStyle::wrongFields(editor);
    if (!cell.isValid() || (wrong.isEmpty() && text.inner.isEmpty()))
        return false;

    text.fault = wrong.isEmpty() ? text.inner.first().fault : FieldStyle::faultOf(wrong.first());
    // Without a wrong field of the editor's own, the shown text stays null, which show() tells
    // apart from an emptied one.
    if (!wrong.isEmpty()) {
        text.shown = wrong.first()->text();
        Trace::writeLine(text.fault != known, FieldStyle::reportOf(wrong.first()), Trace::Info);
    }
    for (const QWidget *field : fieldsOf(editor)) {
        const auto *line = qobject_cast<const QLineEdit *>(field);
        text.entries.append(
            { field->metaObject(),
              line ? line->text() : static_cast<const QComboBox *>(field)->currentText(),
              !line || line->isModified() });
    }
    m_lstTexts.append(text);
    return !wrong.isEmpty();
}

void WrongTexts::enter(const Entry &entry, QWidget *field)
{
    if (auto *box = qobject_cast<QComboBox *>(field)) {
        box->setCurrentText(entry.text);
    } else if (auto *line = qobject_cast<QLineEdit *>(field); line && entry.isEdited) {
        // setText() clears the modified flag and does not emit textEdited(), so both are made up
        // for here. Without the flag the next keep() would record the text as unedited.
        line->setText(entry.text);
        line->setModified(true);
        emit line->textEdited(entry.text); // typed by keys it would list completions
    }
}

bool WrongTexts::restore(QWidget *editor, const QModelIndex &cell) const
{
    const WrongText *text = find(cell);
    if (!text)
        return false;
    const QList<QWidget *> fields = fieldsOf(editor);
    // Entries go by position, so the fields must have the same classes in the same order;
    // otherwise the new editor keeps its own values.
    if (std::ranges::equal(fields, text->entries, {}, &QWidget::metaObject, &Entry::fieldClass)) {
        for (qsizetype position = 0; position < fields.size(); ++position)
            enter(text->entries.at(position), fields.at(position));
    }
    if (auto *table = editor->findChild<CellTree *>(); table && table->model()) {
        WrongTexts *texts = of(table->model());
        for (WrongText inner : text->inner) {
            inner.cell = cellAt(inner.place, table->model());
            if (titleOf(inner.cell) == inner.title) // else it is a field of another structure
                texts->m_lstTexts.append(inner);
        }
        texts->judgeAll(table);
    }
    return true;
}

void WrongTexts::forget(const QModelIndex &cell)
{
    m_lstTexts.removeIf([&cell](const WrongText &text) { return text.cell == cell; });
}

void WrongTexts::judgeRowOf(const QModelIndex &cell, QAbstractItemView *table)
{
    QModelIndex row = cell;
    while (row.parent().isValid() && row.parent() != table->rootIndex())
        row = row.parent();
    // Runs over a copy, as judge() can take records out of the list and add them again.
    for (const WrongText &text : QList(m_lstTexts)) {
        if (text.cell != cell && isInRow(text.cell, row))
            judge(text.cell, table);
    }
}

void WrongTexts::judgeAll(QAbstractItemView *table)
{
    m_lstTexts.removeIf([](const WrongText &text) { return !text.cell.isValid(); });
    for (const WrongText &text : QList(m_lstTexts))
        judge(text.cell, table);
}

void WrongTexts::judge(const QModelIndex &cell, QAbstractItemView *table)
{
    const WrongText *text = find(cell);
    if (!text) // one that was taken before may have changed the row
        return;
    // If the cell held "5" when its text was deleted and another edit has since made it "7", the
    // empty text is dropped and "7" stays.
    if (text->shown.isEmpty() && text->inner.isEmpty() && text->content != cell.data().toString())
        return forget(cell); // what was emptied takes what the row gives it
    QAbstractItemDelegate *delegate = table->itemDelegate();
    QWidget *editor = cell.flags().testFlags(Qt::ItemIsEditable | Qt::ItemIsEnabled)
        ? delegate->createEditor(table->viewport(), {}, cell)
        : nullptr;
    if (!editor)
        return forget(cell);
    delegate->setEditorData(editor, cell);
    delegate->setModelData(editor, table->model(), cell);
    editor->hide(); // it may outlive this event
    delegate->destroyEditor(editor, cell);
}

void WrongTexts::show(QStyleOptionViewItem *option, const QModelIndex &cell) const
{
    const WrongText *text = find(cell);
    if (!text)
        return;
    if (!text->shown.isNull())
        option->text = text->shown;
    for (const auto role : { QPalette::Text, QPalette::Highlight })
        option->palette.setColor(role, Qt::red);
    if (text->shown.isEmpty() && !text->shown.isNull()) // nothing else there can be red
        option->backgroundBrush = QColor(255, 0, 0, 60);
}

bool WrongTexts::showFault(const QHelpEvent *event, QWidget *table, const QModelIndex &cell) const
{
    const WrongText *text = event->type() == QEvent::ToolTip ? find(cell) : nullptr;
    if (text)
        QToolTip::showText(event->globalPos(), text->fault, table);
    return text != nullptr;
}

void WrongTexts::forgetRow(const QModelIndex &row)
{
    // Needs the row to be still in the model: once it is removed, its persistent indexes are
    // invalid and match no row.
    m_lstTexts.removeIf([&row](const WrongText &text) { return isInRow(text.cell, row); });
}

void WrongTexts::copy(const QModelIndex &from, const QModelIndex &to)
{
    const WrongText *text = find(from);
    if (!text || !to.isValid())
        return;
    // Copied by value, as append() may move the records that find() points into.
    WrongText copied = *text;
    copied.cell = to;
    m_lstTexts.append(copied);
}

void WrongTexts::copyRow(const QModelIndex &from, const QModelIndex &to)
{
    // For a cell in column 2 of the source's child row 1, the place is { 2, 1 }, which leads to
    // the same spot below the target. Where the target has no such row, cellAt() gives an invalid
    // index and copy() does nothing.
    for (const WrongText &text : QList(m_lstTexts)) {
        if (isInRow(text.cell, from))
            copy(text.cell, cellAt(placeOf(text.cell, from), to.model(), to));
    }
}

const WrongTexts::WrongText *WrongTexts::find(const QModelIndex &cell) const
{
    // The pointer that is returned holds only until the list changes.
    const auto text = std::ranges::find_if(
        m_lstTexts, [&cell](const WrongText &text) { return text.cell == cell; });
    return text == m_lstTexts.cend() ? nullptr : &*text;
}

#include "moc_wrongtexts.cpp"
