/*
 * Carries out edits that need several steps by keeping a queue of them, each bound to a widget. A
 * public method such as workOnNode or editIn acts at once, plans the steps that follow, or both;
 * later calls of goOnIn take these one at a time. A step may plan more, which go ahead of the
 * rest, so that a cell or field is finished before the next begins. Nodes, commands and fields are
 * drawn from m_dice, and clicks and keys go through m_hands.
 */
#include "errands.h"

#include "app/mainwindow.h"
#include "dice.h"
#include "documents/abstractnodedocument.h"
#include "estate.h"
#include "hands.h"
#include "journal.h"
#include "nodes/nodesofmodel.h"
#include "project/treeviewproject.h"
#include "support/usertable.h"
#include "tables/abstractnodedocumentmodel.h"
#include "tree/nodecommands.h"
#include "tree/treeview.h"
#include "widgets/duzatoolboxpage.h"

#include <QToolButton>

using namespace Qt::StringLiterals;

namespace {

using enum Command;

const Dice::Odds<Command> commands{
    { AddType, 6 },
    { ModifyType, 16 },
    { ModifyInstanceDeclaration, 16 },
    { AddInstance, 6 },
    { ModifyInstance, 12 },
    { CheckChildren, 2 },
    { AddReferenceType, 1 },
    { ModifyReferenceType, 1 },
    { AddEnumeratedDataType, 2 },
    { ModifyEnumeratedDataType, 3 },
    { AddStructuredDataType, 4 },
    { ModifyStructuredDataType, 5 },
    { AddUnionDataType, 2 },
    { ModifyUnionDataType, 2 },
    { AddOptionSetDataType, 2 },
    { ModifyOptionSetDataType, 2 },
    { AddHistoricalConfiguration, 1 },
    { ModifyHistoricalConfiguration, 1 },
    { DeleteNode, 7 },
    { RecalculateNodeIds, 1 },
    { AdditionalReferences, 1 },
};

/// Most nodes are variables, and few are types. NoClass stands for any.
const Dice::Odds<ZuVideNode::NodeClass> nodeClasses{
    { ZuVideNode::NoClass, 4 },  { ZuVideNode::Object, 2 },       { ZuVideNode::ObjectType, 2 },
    { ZuVideNode::DataType, 3 }, { ZuVideNode::VariableType, 1 }, { ZuVideNode::ReferenceType, 1 },
};

/// By their object names. "" stands for any widget of the document.
const Dice::Odds<const char *> fields{
    { "childrenTable", 12 }, { "referencesTable", 3 },   { "value", 12 },
    { "dataType", 4 },       { "typeDefinition", 3 },    { "nodeNamespace", 4 },
    { "parentNode", 2 },     { "modellingRule", 2 },     { "name", 2 },
    { "valueRank", 2 },      { "addVariableType", 3 },   { "optionalButton", 4 },
    { "overrideButton", 2 }, { "placeholderButton", 8 }, { "", 6 },
};

/// The nodes of the base model below which most new ones are made.
constexpr BaseNodeId roots[]{
    // anyNodeFor uses these when it draws model 0, and skips a root that findNode does not find.
    BaseNodeId::ObjectsFolder, BaseNodeId::BaseObjectType, BaseNodeId::BaseDataVariableType,
    BaseNodeId::Organizes,     BaseNodeId::Enumeration,    BaseNodeId::Structure,
    BaseNodeId::Union,         BaseNodeId::OptionSet,      BaseNodeId::UInt16,
};

TreeView *nodeTree(const QWidget *window)
{
    return User::field<TreeView>(window, "tvInformationModel");
}

/// Null for a widget outside a tool box.
DuzaToolBoxPage *pageOf(QWidget *widget)
{
    while (widget && !qobject_cast<DuzaToolBoxPage *>(widget))
        widget = widget->parentWidget();
    return static_cast<DuzaToolBoxPage *>(widget);
}

/// Also when its page has to be unfolded first.
bool isOffered(QWidget *field)
{
    // pageOf takes null, so it may run before the field is tested. A hidden field counts as
    // offered only if its page is visible but closed, not if it is hidden on an open page.
    const DuzaToolBoxPage *page = pageOf(field);
    return field && field->isEnabled()
        && (field->isVisible() || (page && page->isVisible() && !page->isOpen()));
}

} // namespace

Errands::Errands(MainWindow *window, Dice &dice, Hands &hands, Journal &journal)
    : m_pWindow(window)
    , m_dice(dice)
    , m_hands(hands)
    , m_journal(journal)
    , m_secondThoughts(dice, hands, journal)
{}

bool Errands::goOnIn(const QWidget *window)
{
    // Lapsed steps go from the whole list, not just its head, so a closed document does not hold
    // up what was planned before it. If the next step belongs to another window, it stays and
    // waits, for example while a dialog is open.
    m_lstSteps.removeIf([](const Step &step) { return !step.widget || !step.widget->isVisible(); });
    if (m_lstSteps.isEmpty() || m_lstSteps.first().widget->window() != window)
        return false;
    // The step leaves the list before it runs, because it may itself call plan(), which inserts at
    // the front.
    m_lstSteps.takeFirst().take();
    return true;
}

void Errands::plan(QWidget *widget, const QList<std::function<void()>> &steps)
{
    // Inserting at i keeps the order of the new steps: with C waiting, planning A and B gives A,
    // B, C.
    for (qsizetype i = 0; i < steps.size(); ++i)
        m_lstSteps.insert(i, { widget, steps.at(i) });
}

// --- In the trees ---

void Errands::workOnNode()
{
    const Command command = m_dice.oneOf(commands);
    // Runs in a later step, when the tree is at the node. If no menu opened, or it does not offer
    // the command, takeFromMenu returns false and no document is filled in.
    const auto run = [this, command] {
        m_hands.openContextMenu(nodeTree(m_pWindow), {});
        if (m_hands.takeFromMenu(m_pWindow->commands().action(command)) && command != DeleteNode)
            plan(m_pWindow, { [this] { fillInDocument(); } });
    };
    if (goTo(anyNodeFor(command)))
        plan(m_pWindow, { run });
}

void Errands::visitNode()
{
    QList<ZuVideNode *> nodes = nodesOfModel(m_dice.below(UaNodeId::namespaceNumber()));
    if (m_dice.percent(50)) // most nodes are parts of others
        nodes.removeIf([](const ZuVideNode *node) { return node->hasModelParent(); });
    if (goTo(m_dice.oneOf(nodes)) && m_dice.percent(40))
        plan(m_pWindow, { [this] { m_hands.openContextMenu(nodeTree(m_pWindow), {}); } });
}

void Errands::visitModel()
{
    auto *tree = User::field<TreeViewProject>(m_pWindow);
    const QAbstractItemModel *project = tree->model();
    if (!project || !tree->isVisible())
        return;
    const QModelIndex models = project->index(0, 0, project->index(0, 0));
    // The draw goes one past the last row: with 3 models, row 3 gives an invalid index, and the
    // click goes to their parent row instead.
    const QModelIndex model
        = project->index(m_dice.below(project->rowCount(models) + 1), 0, models);
    plan(tree, { [this, tree] { m_hands.openContextMenu(tree, {}); } });
    m_hands.clickItem(tree, model.isValid() ? model : models);
}

/// Often in the models whose types have instances with values, and where one errand builds on
/// another.
ZuVideNode *Errands::anyNodeFor(Command command)
{
    const auto lacksCommand
        = [command](ZuVideNode *node) { return !node || !commandsFor(node).contains(command); };
    // Each attempt draws the model and, above model 0, the node class anew, since the model may
    // have no such node with the command. After 20 vain attempts the result is null, which goTo
    // refuses.
    for (int attempt = 0; attempt < 20; ++attempt) {
        const int model = m_dice.percent(60) ? m_dice.oneOf(estateModels())
                                             : m_dice.below(UaNodeId::namespaceNumber());
        QList<ZuVideNode *> nodes = model > 0 ? nodesOfModel(model) : QList<ZuVideNode *>();
        if (model == 0)
            std::ranges::transform(roots, std::back_inserter(nodes),
                                   [](BaseNodeId id) { return ZuVideNode::findNode(id); });
        else if (const auto nodeClass = m_dice.oneOf(nodeClasses))
            nodes.removeIf([=](const ZuVideNode *node) { return node->nodeClass() != nodeClass; });
        while (!nodes.isEmpty()) {
            if (ZuVideNode *node = nodes.takeAt(m_dice.below(nodes.size())); !lacksCommand(node))
                return node;
        }
    }
    return nullptr;
}

/// Clicking through the tree at random would hardly ever leave the base model.
bool Errands::goTo(ZuVideNode *node)
{
    TreeView *tree = nodeTree(m_pWindow);
    if (!node || !tree->isVisible())
        return false;
    m_journal.step(u"go to %1 %2 %3"_s.arg(ZuVideNode::nodeClassToString(node->nodeClass()),
                                           node->nodeId().toString(), node->symbolicName()));
    tree->setFocus();
    return tree->showNode(node);
}

// --- In a document ---

void Errands::fillInDocument()
{
    AbstractNodeDocument *form = document();
    if (!form)
        return;
    if (form->node() && !form->modified() && m_dice.percent(25))
        return plan(form, m_secondThoughts.stepsIn(form));
    // A name that this form lacks, or whose field is not offered, leads to another draw. The loop
    // ends at the latest with the empty name, which stands for the form itself; a disabled form
    // ends it too, and editField then returns at once.
    const auto editAnyField = [this, form] {
        QWidget *field = nullptr;
        while (!isOffered(field) && form->isEnabled()) {
            const QLatin1StringView name(m_dice.oneOf(fields));
            field = name.isEmpty() ? form : form->findChild<QWidget *>(name);
        }
        editField(field);
    };
    // Gives a step that looks the field up when it runs, not when it is planned. It may keep the
    // plain pointer to the form, as goOnIn drops the step once the form is gone.
    const auto edit = [this, form](const char *name) {
        return [this, form, name] { editField(User::field(form, name)); };
    };
    // Comes after OK: a form that still counts as modified is mostly cancelled, and otherwise left
    // as it is.
    const auto giveUpIfRefused = [this, form] {
        if (form->modified() && m_dice.percent(80))
            m_hands.click(User::field<QAbstractButton>(form, "cancelButton"));
    };

    QList<std::function<void()>> steps;
    if (!form->node()) {
        steps << edit("name");
        if (m_dice.percent(70))
            steps << edit(User::field(form, "typeDefinition")->isVisible() ? "typeDefinition"
                                                                           : "childrenTable");
    }
    // Adds 1 to 3 copies of the step, each drawing its own field. A new node thus gets 4 to 7
    // steps, from the name to giveUpIfRefused, and an existing one 3 to 5.
    steps.insert(steps.size(), 1 + m_dice.below(3), editAnyField);
    plan(form, steps << edit("okButton") << giveUpIfRefused);
}

void Errands::editField(QWidget *field)
{
    if (!isOffered(field))
        return;
    if (field->isVisible())
        return editIn(field);
    // isOffered has made sure that a hidden field has a page. The click is to unfold it, and the
    // edit waits for the next step, which lapses if the field stays hidden.
    m_hands.click(pageOf(field)->findChild<QToolButton *>({}, Qt::FindDirectChildrenOnly));
    plan(field, { [this, field] { editIn(field); } });
}

void Errands::editIn(QWidget *area)
{
    QWidget *widget = m_hands.anyWidgetIn(area);
    auto *table = qobject_cast<QAbstractItemView *>(widget);
    if (!table)
        m_hands.use(widget);
    else if (qobject_cast<AbstractNodeDocumentModel *>(table->model()) && m_dice.percent(45))
        addRow(table);
    else
        editCell(table, m_hands.anyIndex(table));
}

/// The last row of a table is the empty one, and its first cells make it a new one.
void Errands::addRow(QAbstractItemView *table)
{
    const QAbstractItemModel *model = table->model();
    const QModelIndex root = table->rootIndex();
    // Persistent, because entering the first cells may insert rows. A table without rows gives an
    // invalid index, whose siblings have no flags, so the steps do nothing.
    const QPersistentModelIndex row = model->index(model->rowCount(root) - 1, 0, root);
    QList<std::function<void()>> steps;
    for (int column = 0; column < model->columnCount(root); ++column) {
        if (column > 1 && m_dice.percent(50))
            continue;
        steps << [this, table, row, column] {
            // The flags are read only when the step runs, since earlier cells can change what is
            // editable. editCell puts its own two steps ahead of the next column.
            const QModelIndex cell = row.sibling(row.row(), column);
            if (cell.flags().testFlags(Qt::ItemIsEditable | Qt::ItemIsEnabled))
                editCell(table, cell);
        };
    }
    plan(table, steps);
}

void Errands::editCell(QAbstractItemView *table, const QModelIndex &index)
{
    if (!index.isValid())
        return;
    const QPersistentModelIndex cell = index;
    // The click below may create the editor, so it is looked up in the next step. A cell without
    // one is left at the click.
    const auto useEditor = [this, table, cell] {
        if (QWidget *editor = table->indexWidget(cell))
            editIn(editor);
    };
    const auto finish = [this, table, cell] {
        if (QWidget *editor = table->indexWidget(cell); editor && m_dice.percent(70))
            m_hands.press(editor, Qt::Key_Return);
    };
    plan(table, { useEditor, finish });
    m_hands.clickItem(table, index);
}

AbstractNodeDocument *Errands::document() const
{
    QList<AbstractNodeDocument *> documents = m_pWindow->findChildren<AbstractNodeDocument *>();
    documents.removeIf([](const QWidget *document) { return !document->isVisible(); });
    return documents.value(0);
}
