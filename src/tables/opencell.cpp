#include "opencell.h"

#include "core/samevalue.h"
#include "widgets/choosers/dialogwidgettarget.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetmask.h"
#include "widgets/fields/dialogwidgetnodeclass.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/taborder.h"
#include "widgets/values/dialogwidgetvalue2.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QCompleter>
#include <QKeyEvent>
#include <QLineEdit>
#include <QSpinBox>

/// What an editor returns, in one form for all classes.
static std::optional<UaValue> editorValue(const QWidget *editor)
{
    if (const auto *field = qobject_cast<const QLineEdit *>(editor))
        return UaValue(field->text());
    if (const auto *field = qobject_cast<const QCheckBox *>(editor))
        return UaValue(field->isChecked());
    if (const auto *field = qobject_cast<const QSpinBox *>(editor))
        return UaValue(field->value());
    if (const auto *field = qobject_cast<const QComboBox *>(editor))
        return UaValue(field->currentText());
    if (const auto *field = qobject_cast<const DialogWidgetNodeClass *>(editor))
        return UaValue(qint32(field->nodeClass()));
    if (const auto *field = qobject_cast<const DialogWidgetType *>(editor))
        return UaValue(field->nodeId());
    if (const auto *field = qobject_cast<const DialogWidgetTarget *>(editor))
        return UaValue(field->targetId());
    if (const auto *field = qobject_cast<const DialogWidgetLocalizedText *>(editor))
        return UaValue(field->localizedText());
    if (const auto *field = qobject_cast<const DialogWidgetQualifiedName *>(editor))
        return UaValue(field->qualifiedName());
    if (const auto *field = qobject_cast<const DialogWidgetMask *>(editor))
        return UaValue(field->maskValue());
    if (const auto *field = qobject_cast<const DialogWidgetValue2 *>(editor))
        return field->value();
    if (const auto *field = qobject_cast<const DialogWidgetArrayDimensions *>(editor)) {
        UaValue dimensions;
        dimensions.toListOfUInt32(field->arrayDimensions());
        return dimensions;
    }
    return std::nullopt;
}

/// The editor itself, or the parts of it, that are of the class.
template <typename Field>
static QList<Field *> fieldsOf(QWidget *editor)
{
    if (auto *field = qobject_cast<Field *>(editor))
        return { field };
    return editor->findChildren<Field *>();
}

OpenCell::OpenCell(QWidget *editor)
    : QObject(editor)
    , m_pEditor(editor)
{
    for (const QLineEdit *field : fieldsOf<QLineEdit>(editor))
        connect(field, &QLineEdit::textEdited, this, [this, field] { sltTextEdited(field); });
    for (const QComboBox *field : fieldsOf<QComboBox>(editor))
        connect(field, &QComboBox::activated, this, &OpenCell::confirm);
    connect(qApp, &QApplication::focusChanged, this, &OpenCell::sltFocusChanged);
    for (QWidget *field : editor->findChildren<QWidget *>())
        field->installEventFilter(this);
}

void OpenCell::sltTextEdited(const QLineEdit *field)
{
    confirm();
    const QCompleter *completer = field->completer();
    if (completer && completer->completionMode() != QCompleter::InlineCompletion) {
        m_pCompletions = completer->popup();
        m_pCompletions->installEventFilter(this);
    }
}

void OpenCell::noteFocus(const QEvent *event)
{
    if (event->type() == QEvent::FocusOut)
        m_bLeftByClick = static_cast<const QFocusEvent *>(event)->reason() == Qt::MouseFocusReason;
}

bool OpenCell::eventFilter(QObject *watched, QEvent *event)
{
    noteFocus(event);
    if (event->type() != QEvent::KeyPress)
        return false;
    auto *press = static_cast<QKeyEvent *>(event);
    if (watched == m_pCompletions)
        return leaveCompletions(press);
    if (watched != QApplication::focusWidget() || !isTab(press))
        return false;
    const bool forward = press->key() == Qt::Key_Tab;
    if (hasFurtherField(m_pEditor, QApplication::focusWidget(), forward))
        return false;
    emit sigTabbedOut(forward);
    return true;
}

// A completer hands keys to its field past all filters: Tab would leave the table, and Enter would
// not end the cell.
bool OpenCell::leaveCompletions(QKeyEvent *press)
{
    QWidget *field = m_pEditor->focusWidget();
    const bool takesTypedText = isEnter(press) && !m_pCompletions->currentIndex().isValid();
    if (!field || (!isTab(press) && !takesTypedText))
        return false;
    m_pCompletions->hide();
    QCoreApplication::sendEvent(field, press);
    return true;
}

bool OpenCell::isTab(const QKeyEvent *press)
{
    return (press->key() == Qt::Key_Tab || press->key() == Qt::Key_Backtab)
        && !press->modifiers().testFlag(Qt::AltModifier);
}

bool OpenCell::isEnter(const QKeyEvent *press)
{
    return press->key() == Qt::Key_Return || press->key() == Qt::Key_Enter;
}

void OpenCell::sltFocusChanged(const QWidget *old, const QWidget *now)
{
    if (m_pEditor->isAncestorOf(old) && now && now->window() == m_pEditor->window()
        && !m_pEditor->isAncestorOf(now))
        emit sigLeft();
}

OpenCell *OpenCell::of(const QObject *editor)
{
    return editor->findChild<OpenCell *>(QString(), Qt::FindDirectChildrenOnly);
}

void OpenCell::keepValue()
{
    m_keptValue = editorValue(m_pEditor);
    m_bConfirmed = false;
}

bool OpenCell::isEdited() const
{
    return !m_keptValue || !isSameValue(*m_keptValue, editorValue(m_pEditor).value_or(UaValue()));
}

#include "moc_opencell.cpp"
