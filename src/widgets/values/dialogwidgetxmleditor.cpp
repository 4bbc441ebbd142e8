/*
 * Shows an XML node as indented, highlighted text and parses the text back on request.
 * setDomNode() fills the editor, while domNode() and both isValid() go through parse(), which
 * reads the whole text anew at each call and keeps no result. Validity is therefore that of the
 * text at the moment of the call.
 */
#include "dialogwidgetxmleditor.h"

#include "core/trace.h"
#include "core/xmltext.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/xmleditor.h"
#include "widgets/values/xmlhighlighter.h"

#include <QLoggingCategory>

namespace {

// The threshold is QtInfoMsg, so the qCDebug() line below prints nothing until a logging rule
// enables debug output for this category.
Q_LOGGING_CATEGORY(shownExtensions, "quorvane.extensions", QtInfoMsg)

QString extensionToText(const QDomNode &node)
{
    qCDebug(shownExtensions) << node.nodeName();
    QString text = XmlText::fromNode(node, 2);
    // A final line break would show up in the editor as an empty last line.
    if (text.endsWith(u'\n'))
        text.chop(1);
    return text;
}

} // namespace

DialogWidgetXmlEditor::DialogWidgetXmlEditor(QWidget *parent)
    : DialogWidgetXmlEditor({}, parent)
{}

DialogWidgetXmlEditor::DialogWidgetXmlEditor(const QString &defaultNamespace, QWidget *parent)
    : QWidget(parent)
    , m_pEditor(new XmlEditor(defaultNamespace, this))
{
    FieldStyle::layOutRow(this, { m_pEditor });
    setFocusProxy(m_pEditor);
    auto *highlighter = new XmlHighlighter(this);
    highlighter->setDocument(m_pEditor->document());
    highlighter->rehighlight(); // else it comes later, and counts as a change of the text
    // Connected last, so the highlighting above does not emit modified().
    connect(m_pEditor, &XmlEditor::textChanged, this, &DialogWidgetXmlEditor::modified);
}

void DialogWidgetXmlEditor::setDomNode(const QDomNode &node)
{
    m_pEditor->setPlainText(extensionToText(node));
}

QDomNode DialogWidgetXmlEditor::domNode(bool &ok) const
{
    QString message;
    const QDomDocument document = parse(message);
    ok = !document.isNull();
    Trace::writeLine(!ok, tr("Extension content not valid: %1").arg(message), Trace::Info);
    return document;
}

bool DialogWidgetXmlEditor::isEmpty() const
{
    return m_pEditor->document()->isEmpty();
}

bool DialogWidgetXmlEditor::isValid() const
{
    QString ignored;
    return !parse(ignored).isNull();
}

bool DialogWidgetXmlEditor::isValid(QString &message) const
{
    const bool valid = !parse(message).isNull();
    Trace::writeLine(!valid, message, Trace::Info);
    return valid;
}

QDomDocument DialogWidgetXmlEditor::parse(QString &message) const
{
    XmlText::ParseError error;
    const QDomDocument document = XmlText::toDocument(FieldStyle::exactText(m_pEditor), &error);
    // message is written only on failure; after a success the caller finds its string as it was.
    if (document.isNull()) {
        message
            = tr("%1 in line %2 and column %3")
                  .arg(error.message, QString::number(error.line), QString::number(error.column));
    }
    return document;
}

#include "moc_dialogwidgetxmleditor.cpp"
