/*
 * A plain text editor that reacts to a typed ">": the key is inserted first, then the text before
 * the cursor is searched for a start tag, its end tag is added behind the cursor, and the default
 * namespace may go into the first element. The document text is searched afresh each time, without
 * a parser or stored state.
 */
#include "xmleditor.h"

#include "widgets/fieldstyle.h"

#include <QRegularExpression>

#include <algorithm>

using namespace Qt::StringLiterals;

static QTextEdit::ExtraSelection createSelection(const QTextCursor &cursor, int start, int end)
{
    QTextEdit::ExtraSelection selection{ cursor, {} };
    selection.format.setBackground(QColor(Qt::yellow).lighter(160));
    selection.format.setProperty(QTextFormat::FullWidthSelection, true);
    selection.cursor.setPosition(start);
    selection.cursor.setPosition(end, QTextCursor::KeepAnchor);
    return selection;
}

XmlEditor::XmlEditor(QWidget *parent)
    : XmlEditor({}, parent)
{}

XmlEditor::XmlEditor(const QString &defaultNamespace, QWidget *parent)
    : QPlainTextEdit(parent)
    , m_strDefaultNamespace(defaultNamespace)
{
    setFont(FieldStyle::fixedFont());
    setLineWrapMode(NoWrap);
}

void XmlEditor::highlightTag()
{
    const QString text = toPlainText();
    const int position = textCursor().position();
    // Position + 1 takes in the character right of the cursor, so that a cursor just before "<"
    // counts as inside: in "<a>" at position 0, start is 0 and end is 2.
    const auto start = int(text.left(position + 1).lastIndexOf(u'<'));
    const auto end = int(text.indexOf(u'>', position));
    if (start >= 0 && end >= start)
        setExtraSelections({ createSelection(textCursor(), start, end) });
    else
        setExtraSelections({});
}

void XmlEditor::keyPressEvent(QKeyEvent *event)
{
    QPlainTextEdit::keyPressEvent(event);
    if (event->text() != ">"_L1 || isReadOnly())
        return;
    bool isOpening = false;
    const QString name = tagName(isOpening);
    if (!isOpening)
        return;

    // Inserting moves this cursor behind the end tag, so it is set back: "<a>" becomes "<a></a>"
    // with the cursor at 3. insertDefaultNamespace() compares that position and so has to come
    // last.
    QTextCursor cursor = textCursor();
    const int betweenTags = cursor.position();
    cursor.insertText(u"</%1>"_s.arg(name));
    cursor.setPosition(betweenTags);
    setTextCursor(cursor);
    insertDefaultNamespace();
}

QString XmlEditor::tagName(bool &isOpening) const
{
    // Leaves out the ">" just typed, which would otherwise be the last one found and hide the open
    // tag.
    const QString before = toPlainText().left(textCursor().position() - 1);
    const qsizetype start = before.lastIndexOf(u'<');
    const QString tag = before.mid(start + 1);
    // Neither an end tag nor a declaration or comment, nor an empty element.
    isOpening = start > before.lastIndexOf(u'>') && !tag.isEmpty()
        && !"/?!"_L1.contains(tag.front()) && !tag.endsWith(u'/');
    if (!isOpening)
        return {};
    // The name ends at the first space: "item id="1"" gives "item".
    return tag.left(std::ranges::find_if(tag, [](QChar c) { return c.isSpace(); }) - tag.begin());
}

void XmlEditor::insertDefaultNamespace()
{
    const QString text = toPlainText();
    // Skips declarations and comments, so that the first real element is found.
    const qsizetype firstElement = text.indexOf(QRegularExpression(u"<[^?!]"_s));
    const auto tagEnd = int(text.indexOf(u'>', firstElement));
    // Goes on only if the cursor stands right behind the first start tag, as in "<a></a>" with
    // tagEnd 2 and cursor 3. A default namespace anywhere in the text prevents a second one.
    if (m_strDefaultNamespace.isEmpty() || textCursor().position() != tagEnd + 1
        || text.contains("xmlns="_L1))
        return;
    // A cursor of its own, so that the user's stays between the tags; it moves along with the
    // inserted text.
    QTextCursor cursor(document());
    cursor.setPosition(tagEnd);
    cursor.insertText(u" xmlns=\"%1\""_s.arg(m_strDefaultNamespace.toHtmlEscaped()));
}

#include "moc_xmleditor.cpp"
