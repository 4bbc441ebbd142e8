#include "wrongtexts.h"

#include "core/trace.h"
#include "widgets/fieldstyle.h"

#include <QAbstractItemView>
#include <QHelpEvent>
#include <QLineEdit>
#include <QToolTip>

#include <algorithm>

static QList<QLineEdit *> lineEditsOf(const QWidget *editor)
{
    if (const auto *field = qobject_cast<const QLineEdit *>(editor))
        return { const_cast<QLineEdit *>(field) };
    return editor->findChildren<QLineEdit *>();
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
        if (editor && !FieldStyle::wrongFields(editor).isEmpty())
            return true;
        m_pView->setCurrentIndex({}); // writes and closes the editor
    }
    return false;
}

bool WrongTexts::keep(const QWidget *editor, const QModelIndex &index, const QString &title)
{
    forget(index);
    const QList<QLineEdit *> wrong = FieldStyle::wrongFields(editor);
    if (wrong.isEmpty() || !index.isValid())
        return false;
    for (const QLineEdit *field : wrong) {
        const QString fault = FieldStyle::faultOf(field);
        Trace::writeLine(title.isEmpty() ? fault : tr("%1: %2").arg(title, fault), Trace::Info);
    }
    Cell cell{ index, {}, wrong.first()->text(), FieldStyle::faultOf(wrong.first()) };
    const QList<QLineEdit *> fields = lineEditsOf(editor);
    for (qsizetype position = 0; position < fields.size(); ++position) {
        if (fields.at(position)->isModified())
            cell.texts.insert(position, fields.at(position)->text());
    }
    m_lstCells.append(cell);
    if (!m_pView) {
        m_pView = qobject_cast<QAbstractItemView *>(editor->parentWidget()->parentWidget());
        m_pView->viewport()->installEventFilter(this);
    }
    return true;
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
