/*
 * Stacks one XML editor per extension under a button that adds one and a button that validates
 * them all. Loaded and newly added editors both pass through addEditor(), which keeps the list,
 * the layout and the modified signal in step. Reading and validating walk that list in order and
 * pass over empty editors.
 */
#include "dialogwidgetsimpleextensions.h"

#include "core/usermessage.h"
#include "widgets/values/dialogwidgetxmleditor.h"

#include <QBoxLayout>
#include <QPushButton>

#include <algorithm>

DialogWidgetSimpleExtensions::DialogWidgetSimpleExtensions(QWidget *parent)
    : DialogWidgetSimpleExtensions({}, parent)
{}

DialogWidgetSimpleExtensions::DialogWidgetSimpleExtensions(const QString &defaultNamespace,
                                                           QWidget *parent)
    : QWidget(parent)
    , m_pEditorsLayout(new QVBoxLayout)
    , m_strDefaultNamespace(defaultNamespace)
{
    auto *add = new QPushButton(tr("Add Extension"));
    auto *validate = new QPushButton(tr("Validate Extensions"));
    connect(add, &QPushButton::clicked, this, &DialogWidgetSimpleExtensions::sltAddExtionsion);
    connect(validate, &QPushButton::clicked, this, &DialogWidgetSimpleExtensions::sltValidate);
    auto *buttons = new QHBoxLayout;
    buttons->addWidget(add);
    buttons->addWidget(validate);
    buttons->addStretch();

    auto *layout = new QVBoxLayout(this);
    layout->addLayout(buttons);
    // The editors take the spare height because of their stretch factor; while there are none, the
    // stretch below keeps the buttons at the top.
    layout->addLayout(m_pEditorsLayout, 1);
    layout->addStretch();
}

void DialogWidgetSimpleExtensions::setDefaultNamespace(const QString &defaultNamespace)
{
    m_strDefaultNamespace = defaultNamespace;
}

void DialogWidgetSimpleExtensions::setExtensions(const QList<QDomNode> &extensions)
{
    // The member is emptied before the editors are deleted, so the list holds no deleted editor in
    // the meantime.
    qDeleteAll(std::exchange(m_lstEditors, {}));
    for (const QDomNode &extension : extensions) {
        auto *editor = new DialogWidgetXmlEditor(this);
        // The content is set before addEditor() connects the modified signal, so loading is not
        // taken for an edit.
        editor->setDomNode(extension);
        addEditor(editor);
    }
    m_bModified = false;
}

QList<QDomNode> DialogWidgetSimpleExtensions::extensions(bool &ok) const
{
    QList<QDomNode> extensions;
    for (const DialogWidgetXmlEditor *editor : m_lstEditors) {
        if (editor->isEmpty())
            continue;
        bool isParsed = false;
        const QDomNode extension = editor->domNode(isParsed);
        // A text that cannot be parsed does not end the loop. The other extensions are still
        // returned, so a caller that ignores ok and stores the result would drop the unreadable
        // one.
        if (isParsed)
            extensions.append(extension);
        else
            ok = false;
    }
    return extensions;
}

bool DialogWidgetSimpleExtensions::allValid() const
{
    return std::ranges::all_of(m_lstEditors, [](const DialogWidgetXmlEditor *editor) {
        return editor->isEmpty() || editor->isValid();
    });
}

QSize DialogWidgetSimpleExtensions::sizeHint() const
{
    QSize size = QWidget::sizeHint();
    // With at least one editor the hint asks for a fixed height, whatever their number.
    if (!m_lstEditors.isEmpty())
        size.setHeight(1000);
    return size;
}

void DialogWidgetSimpleExtensions::addEditor(DialogWidgetXmlEditor *editor)
{
    m_lstEditors.append(editor);
    m_pEditorsLayout->addWidget(editor);
    connect(editor, &DialogWidgetXmlEditor::modified, this,
            &DialogWidgetSimpleExtensions::sltModified);
}

void DialogWidgetSimpleExtensions::sltAddExtionsion()
{
    auto *editor = new DialogWidgetXmlEditor(m_strDefaultNamespace, this);
    // Adding an editor does not set m_bModified by itself; that waits for the signal of the
    // editor.
    addEditor(editor);
    editor->setFocus();
}

void DialogWidgetSimpleExtensions::sltValidate()
{
    QString report;
    for (qsizetype i = 0; i < m_lstEditors.size(); ++i) {
        QString message;
        if (!m_lstEditors.at(i)->isEmpty() && !m_lstEditors.at(i)->isValid(message)) {
            // The number counts from 1 in the order on screen and includes empty editors: a fault
            // in the third is reported as 3 even if the second is empty.
            report += tr("Invalid XML Content in Extension %1: %2")
                          .arg(QString::number(i + 1), message);
        }
    }
    // The faults of all editors go into one message, and without a fault none appears.
    if (!report.isEmpty())
        UserMessage::showWarning(tr("Extension not valid"), report);
}

void DialogWidgetSimpleExtensions::sltModified()
{
    // The flag is set first, so a receiver of the signal already finds isModified() true.
    m_bModified = true;
    emit modified();
}

#include "moc_dialogwidgetsimpleextensions.cpp"
