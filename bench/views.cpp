#include "bench/views.h"

#include "bench/measure.h"
#include "support/basemodel.h"
#include "support/testproject.h"
#include "views/attributesmodel.h"
#include "views/modelview.h"
#include "views/treeviewattributes.h"

#include <QScrollBar>

using namespace Qt::StringLiterals;

namespace {

void addProperties(qsizetype nodesInAll)
{
    ZuVideNode *parent = nullptr;
    for (quint32 id = 1; ZuVideNode::allNodes().size() < nodesInAll; ++id) {
        const UaNodeId nodeId(id, TestProject::own());
        if (id % 20 == 1) {
            parent = BaseModel::add(ZuVideNode::Object, nodeId, u"Object"_s);
            continue;
        }
        BaseModel::addChild(parent, ZuVideNode::Variable, nodeId, u"Property%1"_s.arg(id),
                            BaseNodeId::PropertyType)
            ->setModellingRule(BaseNodeId::Mandatory);
    }
}

void benchNeighbours(ModelView &view, BaseNodeId id)
{
    ZuVideNode *node = ZuVideNode::findNode(id);
    std::printf("%s, %d references\n", qPrintable(node->browseName().name()),
                int(node->references().size()));
    QElapsedTimer lap;
    lap.start();
    view.sltReceivedBaseNode(node);
    printLap("  show", lap);
    view.turnPage(view.node(id), GraphicsMoreReferences::Next);
    view.finishAnimations();
    printLap("  next page", lap);
}

void benchLayout(ModelView &view)
{
    view.clear();
    NodeGraph graph(&view);
    SpringLayout layout(graph);
    QElapsedTimer lap;
    lap.start();
    Neighbourhood::browseRecursive(graph, ZuVideNode::findNode(BaseNodeId::BaseObjectType),
                                   BaseNodeId::HasSubtype);
    std::printf("All object types, %d boxes\n", int(graph.nodes().size()));
    printLap("  browse", lap);
    for (int tick = 0; tick < 10; ++tick)
        layout.sltTick();
    printLap("  ten ticks of the layout", lap);
    graph.clear();
    printLap("  clear", lap);
}

void benchAttributes(quint32 id)
{
    AttributesModel model;
    TreeViewAttributes view;
    view.setModel(&model);
    view.resize(300, 600);
    view.show();
    std::printf("Attributes of the type dictionary %u\n", id);
    QElapsedTimer lap;
    lap.start();
    model.sltSetNodeData(ZuVideNode::findNode({ id, 0 }));
    keep(view.grab());
    printLap("  select", lap);
    view.resize(900, 600);
    keep(view.grab());
    printLap("  resize", lap);
    view.verticalScrollBar()->setValue(20000);
    keep(view.grab());
    printLap("  scroll", lap);
}

} // namespace

void benchViews()
{
    const TestProject project({ .installed = TestProject::companionModels(), .own = 1 });
    addProperties(60000);
    ModelView view;
    view.show();
    view.sltReceivedBaseNode(ZuVideNode::findNode(BaseNodeId::RootFolder)); // loads the fonts
    benchNeighbours(view, BaseNodeId::PropertyType);
    benchNeighbours(view, BaseNodeId::Mandatory);
    benchLayout(view);
    benchAttributes(7617);
    benchAttributes(8252);
}
