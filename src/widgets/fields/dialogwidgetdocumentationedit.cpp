/*
 * Shows a node's documentation as editable plain text and parses that text again when asked for
 * it. A change of the text by the user goes through sltModified(), which sets the flag before it
 * emits modified(), so that a receiver already finds isModified() true. Nothing is written back to
 * the documentation that was passed in.
 */
#include "dialogwidgetdocumentationedit.h"

#include "core/availablefeatures.h"
#include "documentation/nodedocumentation.h"
#include "widgets/fieldstyle.h"

#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

DialogWidgetDocumentationEdit::DialogWidgetDocumentationEdit(QWidget *parent)
    : QWidget(parent)
    , m_pText(new QPlainTextEdit)
{
    m_pText->setFont(FieldStyle::fixedFont());
    m_pText->setReadOnly(!AvailableFeatures::haveEditDocumentation());
    FieldStyle::layOutRow(this, { m_pText });
    setFocusProxy(m_pText);
    connect(m_pText, &QPlainTextEdit::textChanged, this,
            &DialogWidgetDocumentationEdit::sltModified);
}

DialogWidgetDocumentationEdit::DialogWidgetDocumentationEdit(
    const NodeDocumentation::NodeDocumentation *documentation, QWidget *parent)
    : DialogWidgetDocumentationEdit(parent)
{
    setDocumentation(documentation);
}

std::unique_ptr<NodeDocumentation::NodeDocumentation>
DialogWidgetDocumentationEdit::documentation() const
{
    return NodeDocumentation::NodeDocumentation::fromString(FieldStyle::exactText(m_pText));
}

void DialogWidgetDocumentationEdit::setDocumentation(
    const NodeDocumentation::NodeDocumentation *documentation)
{
    // Without this, setPlainText() would reach sltModified(), and loading would be signalled as an
    // edit.
    const QSignalBlocker noEdit(m_pText);
    m_pText->setPlainText(documentation ? documentation->toString() : QString());
    m_bModified = false;
}

QSize DialogWidgetDocumentationEdit::sizeHint() const
{
    return QWidget::sizeHint() + QSize(0, 1000);
}

void DialogWidgetDocumentationEdit::sltModified()
{
    m_bModified = true;
    emit modified();
}

#include "moc_dialogwidgetdocumentationedit.cpp"
