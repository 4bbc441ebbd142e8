/*
 * Times the graphical view and the table of attributes. The graphical part is handed to Comparison
 * and takes three steps on one ModelView in a large project: paging through neighbours, laying out
 * the object types, and browsing the instances. The attributes part opens a small test project of
 * its own and prints its times directly, for two nodes that hold type dictionaries.
 */
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/largeproject.h"
#include "bench/measure.h"
#include "views/attributesmodel.h"
#include "views/modelview.h"
#include "views/treeviewattributes.h"

#include <QScrollBar>

namespace {

// The node is put into the view before the watch starts, so the figure covers the next page alone,
// with its animations brought to their end.
void benchPages(Comparison &figures, ModelView &view)
{
    view.sltReceivedBaseNode(LargeProject::node(BaseNodeId::PropertyType));
    const Stopwatch watch;
    view.nextReferencedNodes(view.node(BaseNodeId::PropertyType));
    view.finishAnimations();
    figures.add("next page of the neighbours of PropertyType", watch.milliseconds());
}

// The steps build on each other: the tick and the clearing work on the nodes that the browsing has
// put into the graph. The layout is declared after the graph it refers to and so is destroyed
// before it.
void benchLayout(Comparison &figures, ModelView &view)
{
    // benchPages() has left its nodes in the same view.
    view.clear();
    NodeGraph graph(&view);
    SpringLayout layout(graph);
    const Stopwatch watch;
    Neighbourhood::browseRecursive(graph, LargeProject::node(BaseNodeId::BaseObjectType),
                                   BaseNodeId::HasSubtype);
    figures.add("browse all object types", watch.milliseconds());
    figures.add("one tick of their layout", bestTimeOf([&layout] { layout.sltTick(); }));
    figures.add("clear them", timeOf([&graph] { graph.clear(); }));
}

// Unlike in benchLayout(), painting belongs to the time of browsing here.
void benchInstances(Comparison &figures, ModelView &view)
{
    NodeGraph graph(&view);
    const Stopwatch watch;
    Neighbourhood::browseRecursive(graph, LargeProject::node(BaseNodeId::ObjectsFolder),
                                   BaseNodeId::Organizes);
    paint();
    figures.add("browse all that Objects organizes", watch.milliseconds());
    figures.add("clear that", timeOf([&graph] { graph.clear(); }));
}

void benchGraphicalView(Comparison &figures)
{
    // Declared before the view, so the view is destroyed while the nodes it shows still exist.
    const LargeProject project(figures.nodes());
    ModelView view;
    view.show();
    benchPages(figures, view);
    benchLayout(figures, view);
    benchInstances(figures, view);
}

void benchAttributes(const char *title, quint32 dictionary)
{
    AttributesModel model;
    TreeViewAttributes view;
    view.setModel(&model);
    view.resize(300, 600);
    view.show();
    // grab() renders the widget into a pixmap, so the time includes the painting that the work has
    // made necessary, without waiting for the event loop.
    const auto print = [&view](const char *name, const Work &work) {
        const Stopwatch watch;
        work();
        keep(view.grab());
        printTime(name, watch.milliseconds());
    };
    std::puts(title);
    // The second number is the namespace, so both dictionaries are looked up in namespace 0.
    print("select", [&] { model.sltSetNodeData(ZuVideNode::findNode({ dictionary, 0 })); });
    print("resize", [&] { view.resize(900, 600); });
    // A scroll bar limits the value to its range, so content shorter than this is scrolled to its
    // end.
    print("scroll", [&] { view.verticalScrollBar()->setValue(20'000); });
}

} // namespace

void benchViews()
{
    Comparison::print("The graphical view", benchGraphicalView);
    const TestProject project({});
    benchAttributes("Attributes of the binary type dictionary", 7617);
    benchAttributes("Attributes of the XML type dictionary", 8252);
}
