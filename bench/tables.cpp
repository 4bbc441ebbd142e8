/*
 * Times the item models behind the tables of a node: the references of one node, and a table of
 * children that is filled, shown and scrolled to its end with 5000 and then 10000 variables.
 * benchTables() opens the test project that both parts need. benchChildren() has its variables
 * created before the timer starts, so the figures cover the table and not the making of nodes.
 */
#include "bench/tables.h"

#include "bench/measure.h"
#include "services/instantiator.h"
#include "support/testproject.h"
#include "tables/childdelegate.h"
#include "tables/modelnode.h"
#include "tables/nodedocumentmodel.h"
#include "tables/referencesmodel.h"
#include "tables/tableview.h"

#include <QApplication>
#include <QTreeView>

using namespace Qt::StringLiterals;

// A call makes a new folder below Objects for its variables, so the second, larger run does not
// add to the folder of the first.
static QList<ZuVideNode *> newVariables(int count)
{
    ZuVideNode *parent
        = Instantiator::createInstance(ZuVideNode::findNode(BaseNodeId::ObjectsFolder),
                                       BaseNodeId::FolderType, TestProject::own(), false, {});
    QList<ZuVideNode *> variables;
    for (int number = 0; number < count; ++number) {
        variables.append(Instantiator::createInstance(parent, BaseNodeId::BaseDataVariableType,
                                                      TestProject::own(), false,
                                                      BaseNodeId::HasComponent));
    }
    return variables;
}

static void benchChildren(int count)
{
    const QList<ZuVideNode *> variables = newVariables(count);
    QTreeView view;
    // The view is its parent and deletes it.
    new ChildDelegate(true, &view);
    view.resize(1100, 700);

    QElapsedTimer timer;
    // Pending events are processed before the time is printed, so layout and painting count for
    // the step that caused them and not for the next one.
    const auto lap = [&](const char *step) {
        QApplication::processEvents();
        printLap(qPrintable(u"table of %1 children: "_s.arg(count) + QLatin1StringView(step)),
                 timer);
    };
    timer.start();
    NodeDocumentModel table;
    for (ZuVideNode *variable : variables)
        table.addNode(variable, false);
    // This row is made from a node class and a namespace, not from an existing node, and comes on
    // top of the variables.
    table.root()->addNode(new ModelNode(ZuVideNode::Object, TestProject::own(), false));
    lap("fill");
    TableView::setModel(&view, &table);
    view.show();
    lap("show");
    view.scrollToBottom();
    // repaint() draws at once, so the rows that scrolling has brought into sight are painted
    // within this lap.
    view.viewport()->repaint();
    lap("scroll to the end");
}

void benchTables()
{
    const TestProject project({ .installed = TestProject::companionModels(), .own = 1 });
    measure("references of a new instance of PropertyType",
            [] { keep(ReferencesModel(ZuVideNode::findNode(BaseNodeId::PropertyType))); });
    benchChildren(5000);
    benchChildren(10000);
}
