/*
 * Shows a small search dialog that emits its text on each search and stays open. ask() shows it
 * and watches the parent's window until the desktop makes the dialog active: meanwhile
 * eventFilter() passes key presses on to the text field. focusInEvent() then selects the text,
 * unless some of it was typed during that wait. A stored position is applied on showing and saved
 * on closing.
 */
#include "dialogfindgraphicsnode.h"

#include "core/quorvanesettings.h"

#include <QCoreApplication>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScreen>
#include <QWindow>

using namespace Qt::StringLiterals;

static constexpr auto positionKey = "DialogFindGraphicsNode/pos"_L1;

DialogFindGraphicsNode::DialogFindGraphicsNode(QWidget *parent, Qt::WindowFlags flags)
    : QDialog(parent, flags)
    , m_pText(new QLineEdit)
{
    setWindowTitle(tr("Find ..."));
    auto *label = new QLabel(tr("Find what"));
    for (QWidget *widget : { static_cast<QWidget *>(label), static_cast<QWidget *>(m_pText) })
        widget->setWhatsThis(tr("Enter the node id or the browse name of a node"));
    auto *find = new QPushButton(tr("&Find"));
    auto *cancel = new QPushButton(tr("&Cancel"));
    // Enter in the text field presses this button and so reaches accept().
    find->setDefault(true);
    connect(find, &QPushButton::clicked, this, &DialogFindGraphicsNode::accept);
    connect(cancel, &QPushButton::clicked, this, &DialogFindGraphicsNode::reject);

    auto *layout = new QGridLayout(this);
    layout->addWidget(label, 0, 0, 1, 2);
    layout->addWidget(m_pText, 1, 0, 1, 2);
    layout->addWidget(find, 2, 0);
    layout->addWidget(cancel, 2, 1);
    constexpr int startWidth = 320;
    // The layout raises the height of 0 to the least that its rows need.
    resize(startWidth, 0);
}

void DialogFindGraphicsNode::ask()
{
    m_bTypedAhead = false;
    m_pText->selectAll(); // typing replaces the last search
    show();
    // The handle is null while the parent's window has no native window, and then there is nothing
    // to watch. Calling ask() again does not install the filter twice, so no key arrives double.
    if (QWindow *window = parentWidget()->window()->windowHandle())
        window->installEventFilter(this);
    activateWindow();
    // Goes to the dialog and not straight to the field, so that focusInEvent() decides about the
    // selection.
    setFocus(Qt::OtherFocusReason);
}

void DialogFindGraphicsNode::accept()
{
    emit sigResult(m_pText->text());
}

/// A button that has the focus when the dialog goes would still take Enter when it comes back.
void DialogFindGraphicsNode::reject()
{
    m_pText->setFocus();
    QDialog::reject();
}

/// Of the window that still gets the keys. Who clicks there, or comes back to it, means that
/// window.
bool DialogFindGraphicsNode::eventFilter(QObject *watched, QEvent *event)
{
    const bool isMeant
        = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::FocusIn;
    // The watch ends by itself here, and returning false lets the event reach its window as usual.
    if (isHidden() || isActiveWindow() || isMeant) {
        watched->removeEventFilter(this);
        return false;
    }
    if (event->type() != QEvent::KeyPress)
        return false;
    // Keeps focusInEvent() from selecting the text. Otherwise, with "a" typed ahead and "bc" after
    // the activation, the "b" would replace the "a".
    m_bTypedAhead = true;
    QCoreApplication::sendEvent(m_pText, event);
    return true;
}

void DialogFindGraphicsNode::focusInEvent(QFocusEvent *event)
{
    QDialog::focusInEvent(event);
    m_pText->setFocus();
    if (!std::exchange(m_bTypedAhead, false))
        m_pText->selectAll();
}

void DialogFindGraphicsNode::showEvent(QShowEvent *event)
{
    const SettingsStore settings;
    if (settings.contains(positionKey))
        move(settings.value(positionKey).toPoint());
    else if (parentWidget() && !testAttribute(Qt::WA_Moved))
        move(placeBesideMiddle());
    // Follows the move, because QDialog places a dialog itself if it has not been moved yet.
    QDialog::showEvent(event);
}

/// The graphical view shows the node in its middle.
QPoint DialogFindGraphicsNode::placeBesideMiddle() const
{
    constexpr int roomForNode = 240; // half a long name, and a marker
    const QPoint middle = parentWidget()->mapToGlobal(parentWidget()->rect().center());
    const QRect screen = parentWidget()->screen()->availableGeometry();
    // With a screen from 0 to 1919 and a width of 320, a middle at 960 gives x = 1200. A middle at
    // 1500 would give 1740 and is held at 1599, so that the right edge stays on the screen.
    return { std::min(middle.x() + roomForNode, screen.right() - width()),
             middle.y() - sizeHint().height() / 2 };
}

void DialogFindGraphicsNode::closeEvent(QCloseEvent *event)
{
    // The position is taken while the dialog is still shown, since QDialog::closeEvent() hides it.
    SettingsStore().setValue(positionKey, pos());
    QDialog::closeEvent(event);
}

#include "moc_dialogfindgraphicsnode.cpp"
