#include "outputedit.h"

#include <QAction>
#include <QContextMenuEvent>
#include <QIcon>
#include <QMenu>
#include <QScrollBar>

#include <memory>

using namespace Qt::StringLiterals;

/// Each edit of a type may add one for thousands of instances, and windows stay open for weeks.
static constexpr int mostLines = 50'000;

OutputEdit::OutputEdit(QWidget *parent)
    : QPlainTextEdit(parent)
    , m_pClear(new QAction(QIcon(u":/icons/delete.png"_s), tr("Clear"), this))
{
    setReadOnly(true);
    setUndoRedoEnabled(false);
    setMaximumBlockCount(mostLines);
    setBackgroundRole(QPalette::Dark);
    m_pClear->setShortcut(Qt::CTRL | Qt::Key_Delete);
    addAction(m_pClear);
    connect(m_pClear, &QAction::triggered, this, &QPlainTextEdit::clear);
    m_showTimer.setSingleShot(true);
    connect(&m_showTimer, &QTimer::timeout, this, &OutputEdit::showNewText);
    m_lastRepaint.start();
}

void OutputEdit::addText(const QString &text)
{
    QTextCursor end(document()); // the user's selection stays
    if (!m_showTimer.isActive()) {
        end.beginEditBlock();
        m_showTimer.start();
    }
    end.setPosition(document()->characterCount() - 1);
    end.insertText(text);
    constexpr qint64 repaintInterval = 50; // milliseconds
    if (m_lastRepaint.elapsed() >= repaintInterval) {
        showNewText();
        viewport()->repaint();
        m_lastRepaint.restart();
    }
}

/// One edit may report thousands of instances: laying each line out would take longer than the
/// edit.
void OutputEdit::showNewText()
{
    m_showTimer.stop();
    QTextCursor(document()).endEditBlock();
    verticalScrollBar()->setValue(verticalScrollBar()->maximum());
}

void OutputEdit::contextMenuEvent(QContextMenuEvent *event)
{
    const std::unique_ptr<QMenu> menu(createStandardContextMenu());
    menu->addSeparator();
    menu->addAction(m_pClear);
    menu->exec(event->globalPos());
}

#include "moc_outputedit.cpp"
