/*
 * Notes through an event filter on the whole application which widgets, rows and texts the mouse
 * and the keyboard reach, and through the triggered signals which commands ran. The filter lets
 * each event pass. goOn() ends a step: the commands are forgotten each time, the rest only after a
 * change or when another node is selected.
 */
#include "touched.h"

#include "app/mainwindow.h"
#include "support/user.h"
#include "tables/abstractnodedocumentmodel.h"
#include "tables/modelnode.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

#include <QAbstractButton>
#include <QApplication>
#include <QMouseEvent>

Touched::Touched(MainWindow *window)
    : m_pWindow(window)
{
    for (const QAction *action : window->findChildren<QAction *>()) {
        if (action->data().canConvert<Command>())
            connect(action, &QAction::triggered, this,
                    [this, action] { m_setCommands.insert(action->data().value<Command>()); });
    }
    qApp->installEventFilter(this);
}

void Touched::goOn(bool hasChanged)
{
    m_setCommands.clear();
    const auto *tree = User::field<TreeView>(m_pWindow, "tvInformationModel");
    const ZuVideNode *selected = UaInformationModel::node(tree->selectedNode());
    const bool isOther = selected && selected != m_pSelected; // none while the tree is renewed
    if (isOther)
        m_pSelected = selected;
    if (!isOther && !hasChanged)
        return;
    m_setRows.clear();
    m_setTexts.clear();
    m_setFields.clear();
}

// A node named Flap matches a touched text "Flap" as well as "<Flap>".
bool Touched::isRow(AddressSpace::Key key, const AddressSpace::Node &node) const
{
    const QString name = node.name.name();
    return m_setRows.contains(key) || m_setTexts.contains(name)
        || m_setTexts.contains(u'<' + name + u'>'); // was made for that placeholder
}

bool Touched::isField(const char *objectName) const
{
    return m_setFields.contains(QLatin1StringView(objectName));
}

bool Touched::hasRun(const QList<Command> &commands) const
{
    return std::ranges::any_of(commands,
                               [this](Command command) { return m_setCommands.contains(command); });
}

bool Touched::eventFilter(QObject *object, QEvent *event)
{
    // Qt sends the second press of a double click as a double click event, not as another press.
    const bool isPress
        = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
    auto *widget = qobject_cast<QWidget *>(object);
    if (!widget || !(isPress || event->type() == QEvent::KeyPress))
        return false;
    // The event goes to the innermost widget, such as the editor in a cell. The way up through the
    // parents finds the table around it and the field that has the object name.
    for (; widget && widget != m_pWindow; widget = widget->parentWidget()) {
        m_setFields.insert(widget->objectName());
        if (const auto *button = qobject_cast<const QAbstractButton *>(widget))
            m_setTexts.insert(button->text());
        const auto *view = qobject_cast<QAbstractItemView *>(widget);
        if (!view || !view->model() || qobject_cast<const TreeView *>(view))
            continue;
        // The filter runs before the view handles the press, so the current index is still the
        // former one. The clicked row has to be found by position, which is relative to the
        // viewport.
        touchRow(view->currentIndex());
        if (isPress && object == view->viewport())
            touchRow(view->indexAt(static_cast<QMouseEvent *>(event)->position().toPoint()));
    }
    return false;
}

/// Also those above it: they are the rows of a child, and those below them its attributes.
void Touched::touchRow(const QModelIndex &index)
{
    const bool isTable = qobject_cast<const AbstractNodeDocumentModel *>(index.model());
    for (QModelIndex row = index; row.isValid(); row = row.parent()) {
        // The cast holds only for indexes of an AbstractNodeDocumentModel. Rows of other models
        // are known by their text alone.
        auto *entry = isTable ? static_cast<AbstractModelNode *>(row.internalPointer()) : nullptr;
        if (const auto *childRow = dynamic_cast<ModelNode *>(entry))
            m_setRows.insert(childRow->baseNode());
        else
            m_setTexts.insert(entry ? entry->name() : row.data().toString());
    }
}
