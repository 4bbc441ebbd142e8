#include "linepaste.h"

#include <QContextMenuEvent>
#include <QGuiApplication>
#include <QLineEdit>
#include <QMenu>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

/// Web pages and PDF files break long words with signs that nobody sees, and have ligatures and
/// accents of their own. A name would look right with them, and be another one. A path stays as it
/// is: the file would not be found.
static QString plainLine(QString text)
{
    while (text.endsWith(u'\n') || text.endsWith(u'\r'))
        text.chop(1);
    if (text.contains(u'/'))
        return text;
    static const QRegularExpression unseen(u"[\\x{AD}\\x{200B}\\x{2060}\\x{FEFF}]"_s);
    text.remove(unseen);
    static const QRegularExpression combined(u"[\\x{FB00}-\\x{FB06}]|.[\\x{300}-\\x{36F}]+"_s);
    QString plain;
    qsizetype end = 0;
    for (const QRegularExpressionMatch &match : combined.globalMatch(text)) {
        const bool isLigature = match.capturedLength() == 1;
        plain += QStringView(text).sliced(end, match.capturedStart() - end);
        plain += match.captured().normalized(isLigature ? QString::NormalizationForm_KC
                                                        : QString::NormalizationForm_C);
        end = match.capturedEnd();
    }
    return plain + text.sliced(end);
}

/// "Undo" takes back what was typed without a pause, unless the cursor was moved there.
static void endUndoStep(QLineEdit *field)
{
    if (field->hasSelectedText()) // which the cursor would drop, and which ends with the next text
        return;
    const int place = field->cursorPosition();
    field->setCursorPosition(place > 0 ? 0 : int(field->text().size()));
    field->setCursorPosition(place);
}

void LinePaste::watch(QWidget *widget)
{
    if (qobject_cast<QLineEdit *>(widget))
        widget->installEventFilter(this);
}

bool LinePaste::eventFilter(QObject *watched, QEvent *event)
{
    auto *field = qobject_cast<QLineEdit *>(watched);
    if (!field || field->isReadOnly())
        return false;
    switch (event->type()) {
    case QEvent::KeyPress:
        return static_cast<QKeyEvent *>(event)->matches(QKeySequence::Paste)
            && pastePlain(field, QClipboard::Clipboard);
    case QEvent::MouseButtonRelease:
        return static_cast<QMouseEvent *>(event)->button() == Qt::MiddleButton
            && pastePlain(field, QClipboard::Selection);
    case QEvent::ContextMenu:
        if (field->contextMenuPolicy() != Qt::DefaultContextMenu) // a box around it has its own
            return false;
        openMenu(field, static_cast<QContextMenuEvent *>(event)->globalPos());
        return true;
    default:
        return false;
    }
}

bool LinePaste::pastePlain(QLineEdit *field, QClipboard::Mode mode)
{
    const QString text = QGuiApplication::clipboard()->text(mode);
    const QString line = plainLine(text);
    if (line == text && !text.isEmpty())
        return false;
    if (line.isEmpty()) // a picture would only take away what is selected
        return true;
    endUndoStep(field);
    field->insert(line);
    endUndoStep(field);
    return true;
}

/// The usual one, but for what its "Paste" does.
void LinePaste::openMenu(QLineEdit *field, const QPoint &position)
{
    QMenu *menu = field->createStandardContextMenu();
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (QAction *entry : menu->actions()) {
        if (!entry->text().startsWith(QLineEdit::tr("&Paste")))
            continue;
        disconnect(entry, &QAction::triggered, nullptr, nullptr);
        connect(entry, &QAction::triggered, field, [field] {
            if (!pastePlain(field, QClipboard::Clipboard))
                field->paste();
        });
    }
    menu->popup(position);
}
