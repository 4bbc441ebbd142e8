#include "core/trace.h"
#include "nodes/zuvidenode.h"
#include "services/checks/typenames.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/choosers/typecompletermodel.h"
#include "widgets/fieldstyle.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QCompleter>
#include <QFocusEvent>
#include <QLineEdit>
#include <QWindow>

using namespace Qt::StringLiterals;

// How the name of a type is typed.

namespace {

UaNodeId nodeIdOf(const QModelIndex &completion)
{
    return UaNodeId::fromXmlString(completion.data(TypeCompleterModel::NodeIdRole).toString());
}

/// A press that the program sends does not move the focus by itself.
void focusByClick(QWidget *clicked)
{
    while (clicked && !(clicked->isEnabled() && (clicked->focusPolicy() & Qt::ClickFocus)))
        clicked = clicked->isWindow() ? nullptr : clicked->parentWidget();
    if (clicked)
        clicked->setFocus(Qt::MouseFocusReason);
}

/// Whether the event is a press beside an open list. The list closes, and what lies there gets the
/// press: else it would take two clicks.
bool passOnPress(QWidget *list, const QEvent *event)
{
    if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseButtonDblClick)
        return false;
    const auto *press = static_cast<const QMouseEvent *>(event);
    const QPointF place = press->globalPosition();
    if (list->rect().contains(list->mapFromGlobal(place.toPoint())))
        return false;
    list->hide();
    QWidget *below = QApplication::widgetAt(place.toPoint());
    focusByClick(below);
    if (QWindow *window = below ? below->window()->windowHandle() : nullptr) {
        QMouseEvent again(press->type(), window->mapFromGlobal(place), place, press->button(),
                          press->buttons(), press->modifiers(), press->pointingDevice());
        again.setTimestamp(press->timestamp()); // tells whether it belongs to a double click
        QCoreApplication::sendEvent(window, &again); // at once: the release may wait already
    }
    return true;
}

} // namespace

void DialogWidgetType::initCompleter()
{
    auto *completer = new QCompleter(m_pCompleterModel, this);
    completer->setCaseSensitivity(Qt::CaseInsensitive);
    connect(completer, qOverload<const QModelIndex &>(&QCompleter::highlighted), this,
            [this](const QModelIndex &row) {
                m_highlighted = row.isValid() ? std::optional(nodeIdOf(row)) : std::nullopt;
                showFault();
            });
    connect(completer, qOverload<const QModelIndex &>(&QCompleter::activated), this,
            [this](const QModelIndex &row) { takeChoice(nodeIdOf(row)); });
    connect(completer->completionModel(), &QAbstractItemModel::modelReset, this,
            [completer] { FieldStyle::fitListToEntries(completer->popup()); });

    // The box itself would look for the text among its entries, in whatever case.
    QLineEdit *edit = m_pComboBox->lineEdit();
    edit->setCompleter(completer);
    disconnect(edit, &QLineEdit::editingFinished, m_pComboBox, nullptr);
    connect(edit, &QLineEdit::textEdited, this, &DialogWidgetType::sltTextEdited);
    connect(edit, &QLineEdit::editingFinished, this, [this, edit] {
        if (m_bTyping && !typedType() && !FieldStyle::tableOf(this)) // that tells of it itself
            Trace::writeLine(FieldStyle::faultOf(edit), Trace::Info);
        takeTypedText();
    });
    edit->installEventFilter(this);
    m_pComboBox->installEventFilter(this); // has the focus in place of the line edit
}

bool DialogWidgetType::isOffered(const ZuVideNode *type) const
{
    return type->nodeId().namespaceIndex() <= m_iMaxNamespaceIndex
        && (takesAbstractTypes() || !type->isAbstract());
}

/// Most choosers are never typed into, and types come and go while one lives.
void DialogWidgetType::sltTextEdited()
{
    m_highlighted.reset();
    m_strTypedText = m_pComboBox->currentText();
    if (!std::exchange(m_bTyping, true)) {
        QWidget *completions = m_pComboBox->lineEdit()->completer()->popup();
        completions->setAttribute(Qt::WA_NoMouseReplay); // some platforms pass on presses, too
        completions->installEventFilter(this);
        m_pCompleterModel->setRootNodes({ m_pRootNode, m_pSecondRootNode },
                                        [this](const ZuVideNode *type) { return isOffered(type); });
    }
    showFault();
}

std::optional<UaNodeId> DialogWidgetType::typedType() const
{
    const QString text = m_pComboBox->currentText();
    const QString shown = m_missingType.isNull()
        ? m_pComboBox->itemText(m_pComboBox->currentIndex())
        : m_missingType.toXmlString();
    if (m_highlighted)
        return m_highlighted;
    return text.isEmpty() || text == shown
        ? nodeId()
        : m_pCompleterModel->find(text.trimmed(), m_iMaxNamespaceIndex);
}

QString DialogWidgetType::whyNotOffered(const QString &name) const
{
    if (const std::optional<UaNodeId> other = m_pCompleterModel->findOther(name)) {
        return other->namespaceIndex() > m_iMaxNamespaceIndex
            ? tr("%1 cannot be chosen here: it belongs to %2, a higher model than that of the "
                 "node.")
                  .arg(name, UaNodeId::namespaceUri(other->namespaceIndex()))
            : tr("%1 cannot be chosen here: it is abstract.").arg(name);
    }
    if (const QString similar = m_pCompleterModel->findInAnyCase(name); !similar.isEmpty())
        return tr("There is no type \"%1\" here, only \"%2\".").arg(name, similar);
    if (!isTypeName(name))
        return tr("There is no type \"%1\".").arg(name);
    QString roots = m_pRootNode ? m_pRootNode->displayName().text() : QString();
    if (m_pSecondRootNode)
        roots += ", "_L1 + m_pSecondRootNode->displayName().text();
    return tr("%1 cannot be chosen here, only %2 or a subtype.").arg(name, roots);
}

void DialogWidgetType::showFault()
{
    FieldStyle::showFault(m_pComboBox->lineEdit(),
                          typedType() ? QString()
                                      : whyNotOffered(m_pComboBox->currentText().trimmed()));
}

void DialogWidgetType::takeTypedText()
{
    const std::optional<UaNodeId> type = m_bTyping ? typedType() : std::nullopt;
    m_bTyping = false;
    if (type)
        takeChoice(UaNodeId(*type));
}

/// However the focus comes, a name that is typed replaces that of the chosen type.
bool DialogWidgetType::eventFilter(QObject *watched, QEvent *event)
{
    QLineEdit *edit = m_pComboBox->lineEdit();
    if (watched == m_pComboBox && event->type() == QEvent::FocusIn) {
        const Qt::FocusReason reason = static_cast<QFocusEvent *>(event)->reason();
        m_bFocusByClick = reason == Qt::MouseFocusReason;
        if (!m_bFocusByClick && reason != Qt::PopupFocusReason && !edit->isModified())
            edit->selectAll();
    }
    // A click puts the cursor where it was; dragging selects a part.
    if (watched == edit && event->type() == QEvent::MouseButtonRelease
        && std::exchange(m_bFocusByClick, false) && !edit->hasSelectedText())
        edit->selectAll();
    const bool isOfCompletions = watched != edit && watched != m_pComboBox;
    return isOfCompletions && passOnPress(static_cast<QWidget *>(watched), event);
}

void DialogWidgetType::judgeAnew(const QString &text)
{
    m_bTyping = false;
    m_pComboBox->setEditText(text);
    m_pComboBox->lineEdit()->setModified(true);
    sltTextEdited();
    // The owner is changing other fields now.
    QMetaObject::invokeMethod(this, &DialogWidgetType::takeTypedText, Qt::QueuedConnection);
}
