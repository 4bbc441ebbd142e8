#include "entrysearch.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QPointer>

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

/// The box, or the one whose open list the widget is; null for all others.
static QComboBox *boxOf(QObject *widget)
{
    if (auto *box = qobject_cast<QComboBox *>(widget))
        return box;
    const auto *list = qobject_cast<QAbstractItemView *>(widget);
    return list ? qobject_cast<QComboBox *>(list->window()->parentWidget()) : nullptr;
}

static bool isWhole(const QModelIndex &entry, const QString &text)
{
    return entry.data().toString().compare(text, Qt::CaseInsensitive) == 0;
}

/// Whether the entry has that name, and in brackets what tells it apart from its namesakes.
static bool isNamed(const QModelIndex &entry, const QString &name)
{
    return entry.data().toString().startsWith(name + u" ("_s, Qt::CaseInsensitive);
}

/// The entry of that name, or else the first one that begins so. Invalid when there is none.
static QModelIndex findEntry(const QComboBox *box, const QString &text)
{
    const QModelIndex first = box->model()->index(0, box->modelColumn(), box->rootModelIndex());
    QModelIndexList entries
        = box->model()->match(first, Qt::DisplayRole, text, -1, Qt::MatchStartsWith);
    entries.removeIf([](const QModelIndex &entry) {
        return !entry.flags().testFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable);
    });
    for (const auto isMeant : { isWhole, isNamed }) {
        const auto found = std::ranges::find_if(
            std::as_const(entries), [&](const QModelIndex &entry) { return isMeant(entry, text); });
        if (found != entries.cend())
            return *found;
    }
    return entries.value(0);
}

static void choose(QWidget *watched, const QModelIndex &entry)
{
    if (auto *list = qobject_cast<QAbstractItemView *>(watched))
        return list->setCurrentIndex(entry);
    const QPointer box = qobject_cast<QComboBox *>(watched);
    if (entry.row() == box->currentIndex())
        return;
    box->setCurrentIndex(entry.row());
    if (box) // a choice may replace it
        emit box->activated(box->currentIndex());
    if (box)
        emit box->textActivated(box->currentText());
}

static bool isCharacter(const QKeyEvent *press)
{
    return !press->text().isEmpty() && press->text().front().isPrint()
        && !press->modifiers().testFlag(Qt::ControlModifier);
}

/// Keys for the box or its surroundings, after which another text begins.
static bool endsText(const QKeyEvent *press)
{
    const int key = press->key();
    const bool isCursorKey = key >= Qt::Key_Home && key <= Qt::Key_PageDown;
    return isCursorKey || key == Qt::Key_Escape || key == Qt::Key_Return || key == Qt::Key_Enter;
}

void EntrySearch::watch(QWidget *widget)
{
    if (boxOf(widget))
        widget->installEventFilter(this);
}

bool EntrySearch::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut)
        m_strTyped.clear();
    const QComboBox *box = event->type() == QEvent::KeyPress ? boxOf(watched) : nullptr;
    if (!box || box->isEditable() || !editText(static_cast<QKeyEvent *>(event), box))
        return false;
    const QModelIndex entry = m_strTyped.isEmpty() ? QModelIndex() : findEntry(box, text());
    if (entry.isValid())
        choose(qobject_cast<QWidget *>(watched), entry);
    return true;
}

QString EntrySearch::text() const
{
    return m_strTyped.section(u'\n', -1);
}

bool EntrySearch::editText(const QKeyEvent *press, const QComboBox *box)
{
    if (press->key() == Qt::Key_Backspace) {
        m_strTyped.chop(1);
        if (m_strTyped.endsWith(u'\n'))
            m_strTyped.chop(1);
        return true;
    }
    if (isCharacter(press)) {
        addCharacter(press, box);
        return !m_strTyped.isEmpty();
    }
    const bool isForText
        = press->key() == Qt::Key_Delete || press->matches(QKeySequence::SelectAll);
    if (isForText || endsText(press))
        m_strTyped.clear();
    return isForText;
}

void EntrySearch::addCharacter(const QKeyEvent *press, const QComboBox *box)
{
    const quint64 sinceLast = press->timestamp() - std::exchange(m_iLastPress, press->timestamp());
    const bool isPaused = sinceLast >= 2 * quint64(QApplication::keyboardInputInterval());
    const QString character = press->text();
    const QModelIndex entry = findEntry(box, text());
    const bool mayBeginAnew = isWhole(entry, text()) || isNamed(entry, text())
        || (isPaused && findEntry(box, character).isValid());
    if (mayBeginAnew && !findEntry(box, text() + character).isValid())
        m_strTyped += u'\n';
    m_strTyped += character;
    if (text() == u" ")
        m_strTyped.clear(); // it opens the list
}
