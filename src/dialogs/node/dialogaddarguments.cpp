/*
 * Edits the inputs and outputs of a method as two grids with one line per argument. Each side
 * keeps its stored arguments next to its lines, and enteredArguments() reads the lines back.
 * accept() checks texts, names and locks, then writes both sides through one NodeEdit, whose
 * report() yields the instances to announce. A line without a name does not count, so a side with
 * none is written as empty, which removes its property.
 */
#include "dialogaddarguments.h"

#include "core/incrementname.h"
#include "core/usermessage.h"
#include "nodes/formernodeids.h"
#include "project/modellocking.h"
#include "services/checks/modelrefusals.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodeedit.h"
#include "widgets/buttonrow.h"
#include "widgets/darklabel.h"
#include "widgets/taborder.h"
#include "widgets/values/dialogwidgetargumentline.h"
#include "widgets/waitcursor.h"
#include "widgets/wrongtexts.h"

#include <QGridLayout>

#include <algorithm>

using namespace Qt::StringLiterals;

QList<UaArgument> DialogAddArguments::Side::enteredArguments() const
{
    QList<UaArgument> arguments;
    for (DialogWidgetArgumentLine *line : lines) {
        // Skips blank lines, such as the one that addSide() puts into an empty side.
        if (!line->name().isEmpty())
            arguments.append(line->argument());
    }
    return arguments;
}

DialogAddArguments::DialogAddArguments(ZuVideNode *method, QWidget *parent)
    : QDialog(parent)
    , m_pMethod(method)
    , m_sides{ Side{ { method, u"InputArguments"_s } }, Side{ { method, u"OutputArguments"_s } } }
{
    setWindowTitle(tr("Add Method Arguments"));
    auto *layout = new QVBoxLayout(this);
    addSide(layout, m_sides.front(), tr("Input Arguments"));
    addSide(layout, m_sides.back(), tr("Output Arguments"));
    layout->addStretch();
    addButtonRow(this, layout);
}

void DialogAddArguments::addSide(QBoxLayout *layout, Side &side, const QString &title)
{
    constexpr int nameColumn = 0;
    constexpr int descriptionColumn = 1;
    side.grid = new QGridLayout;
    side.grid->setColumnMinimumWidth(nameColumn, 150);
    side.grid->setColumnMinimumWidth(descriptionColumn, 300);
    side.grid->setColumnStretch(descriptionColumn, 1);
    layout->addWidget(new DarkLabel(title));
    layout->addLayout(side.grid);
    int column = 0;
    for (const QString &text :
         { tr("Name"), tr("Description"), tr("DataType"), tr("ValueRank"), tr("ArrayDimensions") })
        side.grid->addWidget(new QLabel(text), 0, column++);

    for (const UaArgument &argument : side.stored.arguments())
        addLine(side, argument);
    // New lines come only from a click on an existing one, so a side must never be without a line.
    if (side.lines.isEmpty())
        addLine(side, {});
}

DialogWidgetArgumentLine *DialogAddArguments::addLine(Side &side, const UaArgument &argument)
{
    auto *line = new DialogWidgetArgumentLine(side.grid, argument, this);
    // An argument may already use a type from a higher namespace than the method's, and the limit
    // must still admit it. For a method in 2 and a type in 3 the limit is 3; for a blank line it
    // is 2.
    line->setMaxNamespaceIndex(
        qMax(m_pMethod->nodeId().namespaceIndex(), argument.dataTypeId().namespaceIndex()));
    // Capturing the side by reference holds because m_sides is a fixed array in the dialog, so its
    // elements do not move.
    connect(line, &DialogWidgetArgumentLine::sigNextClicked, this,
            [this, &side, line] { addArgument(side, line); });
    connect(line, &DialogWidgetArgumentLine::sigRemoveClicked, this,
            [this, &side, line] { removeArgument(side, line); });
    side.lines.append(line);
    return line;
}

void DialogAddArguments::addArgument(Side &side, const DialogWidgetArgumentLine *line)
{
    QString name = incrementName(line->name());
    // Counts up until no line of this side has the name. An empty name ends the search, because
    // several blank lines may share it.
    while (!name.isEmpty()
           && std::ranges::count(std::as_const(side.lines), name, &DialogWidgetArgumentLine::name))
        name = incrementName(name);

    // Looked up before the new line exists. Qt appends new widgets to the end of the focus chain,
    // behind the other side and the buttons, so they have to be moved relative to this one.
    QWidget *follower = side.lines.last()->widgets().last()->nextInFocusChain();
    DialogWidgetArgumentLine *next = addLine(side, {});
    for (QWidget *widget : next->widgets())
        moveInTabOrder(widget, follower);
    next->setName(name);
    // The new line takes over type, rank and dimensions from the clicked line, but not its
    // description.
    next->setDataType(line->dataType());
    next->setValueRank(line->valueRank());
    next->setArrayDimensions(line->arrayDimensions());
    next->setFocus();
}

void DialogAddArguments::removeArgument(Side &side, DialogWidgetArgumentLine *line)
{
    // The last line stays for further input. Emptying its name is enough to make
    // enteredArguments() skip it.
    if (side.lines.size() == 1) {
        line->setName({});
        return;
    }
    side.lines.removeOne(line);
    for (QWidget *widget : line->widgets())
        widget->hide();
    // The line is still emitting the signal that led here, so it must not be deleted at once. Its
    // widgets are hidden above because the deletion waits for the event loop.
    line->deleteLater();
    // Recalculates the layout now, so that sizeHint() no longer includes the hidden widgets.
    layout()->activate();
    resize(width(), sizeHint().height());
}

bool DialogAddArguments::checkNames() const
{
    // Each side is checked by itself, so an input and an output may share a name.
    for (const Side &side : m_sides) {
        const QString name
            = MethodArguments::repeatedArgument(side.enteredArguments(), side.stored.arguments());
        if (name.isEmpty())
            continue;
        UserMessage::showWarning(tr("Warning"),
                                 ModelRefusals::repeated(m_pMethod->displayName().text(), name));
        return false;
    }
    return true;
}

bool DialogAddArguments::checkUnlocked() const
{
    const ModelLocking *locking = ModelLocking::createInstace();
    std::optional<quint16> locked = locking->firstLocked({ m_pMethod->nodeId().namespaceIndex() });
    for (const Side &side : m_sides) {
        ZuVideNode *property = side.stored.property();
        if (locked || !property)
            continue;
        // An emptied side means that its property is deleted, which can touch more models than the
        // property's own, so the plan of the deletion is asked. Otherwise the property's model
        // decides.
        locked = side.enteredArguments().isEmpty()
            ? DeletionPlan(property).lockedModel()
            : locking->firstLocked({ property->nodeId().namespaceIndex() });
    }
    if (locked) {
        UserMessage::showWarning(tr("Warning"),
                                 tr("The arguments cannot be changed: the model %1 is locked.")
                                     .arg(UaNodeId::namespaceUri(*locked)));
    }
    return !locked;
}

ZuVideNode *DialogAddArguments::apply(const Side &side, NodeEdit &edit)
{
    // Read before setArguments(), which can create or delete the property.
    const bool hadProperty = side.stored.property();
    const UaNodeId methodId = m_pMethod->nodeId();
    // An id is needed only for a property that is about to be created. It comes from the method's
    // namespace, where a former id is preferred to a new one.
    const UaNodeId newNodeId = hadProperty
        ? UaNodeId()
        : FormerNodeIds::findOrNext(methodId, methodId.namespaceIndex(), ZuVideNode::Variable,
                                    side.stored.name().name());
    ZuVideNode *property
        = side.stored.setArguments(side.enteredArguments(), edit, newNodeId, BaseNodeId::Mandatory);
    // A property that exists now is returned. If there was one and it is gone, the method stands
    // for it; if there was none before or after, the result is null.
    return property || !hadProperty ? property : m_pMethod;
}

void DialogAddArguments::accept()
{
    // Stops at the first check that fails, so the user sees one warning at a time and nothing has
    // been written.
    if (!WrongTexts::check(this) || !checkNames() || !checkUnlocked())
        return;
    const WaitCursor cursor; // thousands of instances may follow
    // Shared by both sides, so that a single report() covers the changes of both.
    NodeEdit edit;
    QList<ZuVideNode *> changed;
    for (const Side &side : m_sides)
        changed.append(apply(side, edit));
    const QList<ZuVideNode *> instances = edit.report();
    // Signals go out only after both sides are written and reported, so receivers find the
    // finished state. A null entry is a side that had no property and got none.
    for (ZuVideNode *node : changed) {
        if (node)
            emit modelModified(m_pMethod, node, true);
    }
    emit instancesUpdated(instances);
    QDialog::accept();
}

#include "moc_dialogaddarguments.cpp"
