#include "bench/window.h"

#include "app/mainwindow.h"
#include "app/projectlifecycle.h"
#include "bench/measure.h"
#include "documents/abstractnodedocument.h"
#include "documents/childrentable.h"
#include "services/instantiator.h"
#include "support/basemodel.h"
#include "support/testproject.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

#include <QApplication>

using namespace Qt::StringLiterals;

namespace {

ZuVideNode *addProperty(ZuVideNode *parent, quint32 id)
{
    return BaseModel::addChild(parent, ZuVideNode::Variable, { id, 1 }, u"Property%1"_s.arg(id),
                               BaseNodeId::PropertyType);
}

/// A type with three properties and its instances in the Objects folder; other nodes make up
/// 60,000.
ZuVideNode *buildModel(int instances)
{
    ZuVideNode *type
        = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 100'000, 1 }, u"PumpType"_s);
    for (const quint32 id : { 100'001, 100'002, 100'003 })
        addProperty(type, id)->setModellingRule(BaseNodeId::Mandatory);
    ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
    for (int count = 0; count < instances; ++count)
        Instantiator::createInstance(objects, type->nodeId(), 1, false, {});
    ZuVideNode *parent = nullptr;
    for (quint32 id = 200'000; ZuVideNode::allNodes().size() < 60'000; ++id) {
        if (id % 20 == 0)
            parent = BaseModel::add(ZuVideNode::Object, { id, 1 }, u"Object"_s);
        else
            addProperty(parent, id);
    }
    return type;
}

void paint()
{
    QApplication::processEvents();
    QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void click(TreeView *tree, ZuVideNode *node)
{
    QElapsedTimer lap;
    lap.start();
    tree->showNode(node);
    paint();
    printLap(qPrintable(u"  click on "_s + node->browseName().name()), lap);
}

void benchType(int instances)
{
    const QTemporaryDir folder;
    MainWindow window;
    window.lifeCycle()->loadProject(
        TestProject::writeProject(folder.path(), { .copies = { u"Opc.Ua.Di.NodeSet2.ua"_s } }));
    auto *tree = window.findChild<TreeView *>(u"tvInformationModel"_s);
    tree->showNode(ZuVideNode::findNode(BaseNodeId::BaseObjectType));
    ZuVideNode *type = buildModel(instances);
    UaInformationModel *model = window.lifeCycle()->informationModel();
    model->reset();
    const QModelIndex objects = model->index(0, 0);
    model->fetchMore(objects);
    tree->expandRecursively(objects, 1);
    window.show();
    paint();

    std::printf("60,000 nodes, %d open instances\n", instances);
    for (const BaseNodeId id :
         { BaseNodeId::PropertyType, BaseNodeId::Structure, BaseNodeId::HasProperty,
           BaseNodeId::Server, BaseNodeId::ObjectsFolder })
        click(tree, ZuVideNode::findNode(id));
    click(tree, type);

    auto *table = window.findChild<ChildrenTable *>();
    table->addChild(table->model()->index(0, 0, table->rootIndex()));
    QElapsedTimer lap;
    lap.start();
    window.findChild<AbstractNodeDocument *>()->saveDocument();
    paint();
    printLap(qPrintable(u"  OK, which adds %1 nodes"_s.arg(ZuVideNode::allNodes().size() - 60'000)),
             lap);
    window.lifeCycle()->clearProject(false);
}

} // namespace

void benchWindow()
{
    benchType(2'500);
    benchType(5'000);
}
