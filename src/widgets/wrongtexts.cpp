#include "wrongtexts.h"

#include "core/trace.h"
#include "widgets/fieldstyle.h"

#include <QAbstractItemView>
#include <QHelpEvent>
#include <QLineEdit>
#include <QToolTip>

#include <algorithm>
#include <utility>

static QList<QLineEdit *> lineEditsOf(const QWidget *editor)
{
    if (const auto *field = qobject_cast<const QLineEdit *>(editor))
        return { const_cast<QLineEdit *>(field) };
    return editor->findChildren<QLineEdit *>();
}

static QList<int> placeOf(QModelIndex index)
{
    QList<int> place{ index.column() };
    for (; index.isValid(); index = index.parent())
        place.append(index.row());
    return place;
}

static QModelIndex indexAt(const QAbstractItemModel *model, const QList<int> &place)
{
    QModelIndex index;
    for (qsizetype level = place.size() - 1; level > 0; --level)
        index = model->index(place.at(level), level == 1 ? place.first() : 0, index);
    return index;
}

WrongTexts::WrongTexts(QObject *delegate)
    : QObject(delegate)
{}

bool WrongTexts::isAnyIn(const QWidget *form)
{
    return std::ranges::any_of(form->findChildren<WrongTexts *>(), [](WrongTexts *table) {
        table->prune();
        return !table->m_lstCells.isEmpty();
    });
}

bool WrongTexts::reopen(const QWidget *form)
{
    return std::ranges::any_of(form->findChildren<WrongTexts *>(),
                               [](WrongTexts *table) { return table->reopen(); });
}

bool WrongTexts::reopen()
{
    prune();
    for (const Cell &cell : QList(m_lstCells)) {
        m_pView->setCurrentIndex(cell.index);
        if (!m_pView->indexWidget(cell.index)) // the table is out of sight
            m_pView->edit(cell.index);
        const QWidget *editor = m_pView->indexWidget(cell.index);
        if (editor && (!FieldStyle::wrongFields(editor).isEmpty() || reopen(editor)))
            return true;
        m_pView->setCurrentIndex({}); // writes and closes the editor
    }
    return false;
}

bool WrongTexts::keep(const QWidget *editor, const QModelIndex &index, const QString &title)
{
    forget(index);
    const QList<QLineEdit *> wrong = FieldStyle::wrongFields(editor);
    QList<Cell> inner;
    for (WrongTexts *table : editor->findChildren<WrongTexts *>()) {
        for (Cell cell :
             std::exchange(table->m_lstCells, {})) { // the editor may outlive this event
            cell.place = placeOf(cell.index);
            inner.append(cell);
        }
    }
    if ((wrong.isEmpty() && inner.isEmpty()) || !index.isValid())
        return false;
    for (const QLineEdit *field : wrong) {
        const QString fault = FieldStyle::faultOf(field);
        Trace::writeLine(title.isEmpty() ? fault : tr("%1: %2").arg(title, fault), Trace::Info);
    }
    Cell cell;
    cell.index = index;
    cell.inner = inner;
    cell.shown = wrong.isEmpty() ? QString() : wrong.first()->text();
    cell.fault = wrong.isEmpty() ? inner.first().fault : FieldStyle::faultOf(wrong.first());
    const QList<QLineEdit *> fields = lineEditsOf(editor);
    for (qsizetype position = 0; position < fields.size(); ++position) {
        if (fields.at(position)->isModified())
            cell.texts.insert(position, fields.at(position)->text());
    }
    m_lstCells.append(cell);
    watch(qobject_cast<QAbstractItemView *>(editor->parentWidget()->parentWidget()));
    return !wrong.isEmpty();
}

void WrongTexts::watch(QAbstractItemView *view)
{
    if (std::exchange(m_pView, view) != view)
        view->viewport()->installEventFilter(this);
}

void WrongTexts::take(const QList<Cell> &cells)
{
    for (auto *view : parent()->parent()->findChildren<QAbstractItemView *>()) {
        if (view->itemDelegate() != parent())
            continue;
        watch(view);
        for (Cell cell : cells) {
            cell.index = indexAt(view->model(), cell.place);
            m_lstCells.append(cell);
        }
    }
}

void WrongTexts::forget(const QModelIndex &index)
{
    m_lstCells.removeIf([&index](const Cell &cell) { return cell.index == index; });
}

void WrongTexts::restore(QWidget *editor, const QModelIndex &index) const
{
    const Cell *cell = find(index);
    if (!cell)
        return;
    if (auto *table = editor->findChild<WrongTexts *>())
        table->take(cell->inner);
    const QList<QLineEdit *> fields = lineEditsOf(editor);
    for (auto text = cell->texts.cbegin(); text != cell->texts.cend(); ++text) {
        if (QLineEdit *field = fields.value(text.key())) {
            field->selectAll();
            field->insert(text.value()); // counts as typed
        }
    }
}

void WrongTexts::show(QStyleOptionViewItem *option, const QModelIndex &index) const
{
    if (const Cell *cell = find(index)) {
        if (cell->inner.isEmpty())
            option->text = cell->shown;
        for (const auto role : { QPalette::Text, QPalette::Highlight })
            option->palette.setColor(role, Qt::red);
    }
}

bool WrongTexts::eventFilter(QObject * /*watched*/, QEvent *event)
{
    if (event->type() != QEvent::ToolTip)
        return false;
    const auto *help = static_cast<const QHelpEvent *>(event);
    const Cell *cell = find(m_pView->indexAt(help->pos()));
    if (cell)
        QToolTip::showText(help->globalPos(), cell->fault, m_pView);
    return cell != nullptr;
}

const WrongTexts::Cell *WrongTexts::find(const QModelIndex &index) const
{
    const auto cell = std::ranges::find_if(
        m_lstCells, [&index](const Cell &cell) { return cell.index == index; });
    return cell == m_lstCells.cend() ? nullptr : &*cell;
}

void WrongTexts::prune()
{
    m_lstCells.removeIf([](const Cell &cell) {
        return !cell.index.flags().testFlags(Qt::ItemIsEditable | Qt::ItemIsEnabled);
    });
}

#include "moc_wrongtexts.cpp"
