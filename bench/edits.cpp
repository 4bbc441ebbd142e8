/*
 * Times edits in the main window that reach thousands of nodes or rows. The small functions at the
 * top each play one action of a user and return only the time of the decisive step, mostly the
 * press of OK; the benchmarks chain them. Each benchmark opens a window of its own, and its steps
 * depend on the document and the nodes that the steps before have left. Where a node has to
 * vanish, its absence is checked, and the program is stopped if it is still there.
 */
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/largeproject.h"
#include "bench/largewindow.h"
#include "documents/abstractnodedocument.h"
#include "documents/formfields.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"
#include "support/user.h"
#include "tables/modelnodeinstance.h"
#include "tables/structuredtypemodel.h"
#include "tree/treeview.h"

using namespace Qt::StringLiterals;
using enum LargeProject::Node;

namespace {

// The table is looked up in the document that the window shows at the moment, so the wanted node
// has to be clicked first.
ChildrenTable *children(const LargeWindow &window)
{
    return User::field<ChildrenTable>(window.document());
}

// The click and the typing are not part of the result. The prefix keeps the old name in the new
// one, so that a node called Reading becomes NewReading. The document of the node stays open for
// further steps.
double rename(LargeWindow &window, ZuVideNode *node)
{
    window.click(node);
    User::type(window.document(), "name", u"New"_s + node->browseName().name());
    return window.pressOk();
}

double addInstance(LargeWindow &window)
{
    window.click(LargeProject::node(BaseNodeId::ObjectsFolder));
    window.trigger(Command::AddInstance);
    User::type(window.document(), "name", u"Added"_s);
    return window.pressOk();
}

double renameFirstRow(LargeWindow &window)
{
    children(window)->rows().constFirst()->setName(u"Renamed"_s);
    // The row is changed directly and not through the table's editor, so the table is marked as
    // modified by hand.
    children(window)->setModified(true);
    return window.pressOk();
}

double moveToEmptyModel(LargeWindow &window)
{
    auto *box = User::field<QComboBox>(window.document(), "nodeNamespace");
    // The End key chooses the last entry of the box, which has to be the empty model. This choice
    // takes time of its own and is added to that of OK.
    const double choosing = window.step([box] { QTest::keyClick(box, Qt::Key_End); });
    return choosing + window.pressOk();
}

double deleteNode(LargeWindow &window, LargeProject::Node id)
{
    // A QPointer becomes null when its object is deleted. That makes the check below possible
    // without looking at freed memory.
    const QPointer node = LargeProject::node(id);
    window.click(node);
    const double time = window.confirm(Command::DeleteNode);
    if (node)
        qFatal("The node was not deleted.");
    return time;
}

void benchType(Comparison &figures)
{
    LargeWindow window(figures.nodes());
    window.open();
    figures.add("add an instance", addInstance(window));
    figures.add("rename an instance", rename(window, LargeProject::lastPump()));
    figures.add("rename the type", rename(window, LargeProject::node(PumpType)));

    TreeView *tree = window.tree();
    const QModelIndex objects = tree->model()->index(0, 0);
    // Depth 1 expands the item and its direct children, but nothing below those.
    figures.add("expand all instances", window.step([&] { tree->expandRecursively(objects, 1); }));
    // Renaming the type has left its document open, so this is the table of the type's parts. The
    // same table is used up to the removal of the part, and no other node may be clicked in
    // between.
    ChildrenTable *table = children(window);
    table->addChild(table->tableModel()->indexOf(table->rows().constFirst()));
    figures.add("one more mandatory part", window.pressOk());
    figures.add("rename a part", renameFirstRow(window));
    // The part stays in its row and gets a new type definition, which OK then has to carry over to
    // the instances.
    table->rows().constFirst()->setTypeDefinitionId(BaseNodeId::PropertyType);
    table->setModified(true);
    figures.add("a part of another type", window.pressOk());
    table->removeRow(table->rows().constFirst());
    figures.add("one part less", window.pressOk());

    figures.add("click on a reference type that each has", window.click(LargeProject::node(Feeds)));
    figures.add("delete that", deleteNode(window, Feeds));
    // The type goes last, because all the steps above need it or its instances.
    figures.add("delete the type", deleteNode(window, PumpType));
}

void appendVariables(ChildrenTable *table, int count)
{
    for (int number = 0; number < count; ++number) {
        auto *row = new ModelNodeInstance(ZuVideNode::Object, TestProject::own(), true);
        row->setName(u"Added%1"_s.arg(number));
        row->setNodeClass(ZuVideNode::Variable);
        row->setDataType(BaseNodeId::Double);
        table->appendRow(row);
    }
}

void benchFolder(Comparison &figures)
{
    LargeWindow window(figures.nodes(), 1);
    window.open();
    figures.add("click on it", window.click(LargeProject::node(Signals)));
    TreeView *tree = window.tree();
    figures.add("expand it", window.step([tree] { tree->expand(tree->currentIndex()); }));
    figures.add("scroll its table to the end",
                window.step([&window] { children(window)->scrollToBottom(); }));
    figures.add("rename a row", renameFirstRow(window));
    // This matches the share of nodes that the folder has from the start: 3,333 rows for 20,000
    // nodes and 10,000 rows for 60,000.
    appendVariables(children(window), figures.nodes() / 6);
    figures.add("OK for as many new rows", window.pressOk());
    figures.add("delete it", deleteNode(window, Signals));

    // The folder has just been deleted, and the next step needs it. Closing and opening the window
    // brings it back.
    window.close();
    window.open();
    // The instances are taken out of the Objects folder and put into the signals folder, so that
    // they have to move along with it. This happens before the click, so the document is loaded
    // with them in place.
    for (ZuVideNode *pump : Instantiator::findInstances(LargeProject::node(PumpType))) {
        delete pump->reference(BaseNodeId::ObjectsFolder, BaseNodeId::Organizes, true);
        LargeProject::node(Signals)->addReference(pump, BaseNodeId::Organizes);
    }
    window.click(LargeProject::node(Signals));
    figures.add("move it, with all instances, to another model", moveToEmptyModel(window));
    // The NodeId contains the namespace, so after the move nothing may be found under the old one.
    if (LargeProject::node(Signals))
        qFatal("The folder was not moved.");
}

/// They come below the first signal, and hold one method together.
void benchSharedMethod(Comparison &figures)
{
    LargeWindow window(figures.nodes());
    window.open();
    window.click(LargeProject::node(Signals));
    // The click has filled the table, and its first row leads to the node of the first signal.
    // That node becomes the parent of all instances below.
    const ModelNode *row = children(window)->rows().constFirst();
    // The method gets no parent here. The instances in the loop become its only ones, so it must
    // stay as long as one of them is left and go with the last. The QPointer shows at the end
    // whether it did.
    const QPointer method = BaseModel::add(
        ZuVideNode::Method, ZuVideNode::nextNodeId(ZuVideNode::Method, TestProject::own()),
        u"Reset"_s);
    for (ZuVideNode *pump : Instantiator::findInstances(LargeProject::node(PumpType))) {
        delete pump->reference(BaseNodeId::ObjectsFolder, BaseNodeId::Organizes, true);
        row->baseNode()->addReference(pump, BaseNodeId::Organizes);
        pump->addReference(method, BaseNodeId::HasComponent);
    }
    // One row is removed, but OK has to delete the signal, all the instances below it and the
    // method that they share.
    children(window)->removeRow(children(window)->rows().constFirst());
    figures.add("remove the row above them", window.pressOk());
    if (method)
        qFatal("The method was left alone.");
}

void benchDataTypes(Comparison &figures)
{
    LargeWindow window(figures.nodes());
    window.open();
    figures.add("click on a long enumeration", window.click(LargeProject::node(ErrorCode)));
    figures.add("rename it", rename(window, LargeProject::node(ErrorCode)));
    figures.add("click on a structure of many variables",
                window.click(LargeProject::node(Reading)));
    // The row is put into the table model directly, and the OK that follows saves it for all
    // variables of this type.
    children(window)->tableModel()->addModelNodeToRoot(new StructuredTypeModelNode({ u"Time"_s }),
                                                       -1);
    figures.add("one more field", window.pressOk());
    // The structure is deleted while its variables still use it, so they have to be dealt with as
    // well.
    figures.add("delete it", deleteNode(window, Reading));
    figures.add("delete a data type with many subtypes", deleteNode(window, Quantity));
}

} // namespace

void benchEdits()
{
    // Each table runs its benchmark twice, with a new window for each size, so no edit is carried
    // over from one table to another.
    Comparison::print("A type with an instance for each six nodes", benchType);
    Comparison::print("A folder with a sixth of the nodes", benchFolder);
    Comparison::print("Instances that share a method", benchSharedMethod);
    Comparison::print("Data types", benchDataTypes);
}
