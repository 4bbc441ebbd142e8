/*
 * Drives a TreeView with real models behind it: first small ones from BaseModel, then the official
 * models if they are built. The tests act much as a user would, by setting the current row,
 * opening the menu, scrolling or expanding, and then read what the view or the model reports.
 * Nodes live in a global address space that cleanup() empties after each test. A change to a node
 * reaches the tree through updateNode(), or through the event loop if the node was deleted.
 */
#include "core/command.h"
#include "modelfiles/binaryimporter.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "support/basemodel.h"
#include "tree/boldnodesdelegate.h"
#include "tree/treeview.h"
#include "tree/uainformationmodeladditionalreference.h"
#include "tree/uainformationmodelnonabstract.h"
#include "tree/uainformationmodeloptional.h"
#include "tree/uainformationmodelparent.h"
#include "tree/uainformationmodeltarget.h"

#include <QAbstractItemModelTester>
#include <QContextMenuEvent>
#include <QDir>
#include <QMenu>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_TreeView : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { clearLoadedModels(); }

    void menuAndSelection()
    {
        BaseModel::create({ u"http://example.org/UA/"_s, u"http://example.org/Plant/"_s });
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"Pump"_s);
        UaInformationModel model(ZuVideNode::findNode(BaseNodeId::BaseObjectType));
        QMenu menu;
        // Each action carries its command as data and has no text; the checks below address them
        // by position, so AddInstance is at(2).
        for (const Command command :
             { Command::AddType, Command::ModifyType, Command::AddInstance })
            menu.addAction(QString())->setData(QVariant::fromValue(command));
        TreeView view;
        view.setContextMenu(&menu);
        view.setModel(&model);
        const QSignalSpy spy(&view, &TreeView::sigCurrentChanged);
        // The event goes to the viewport, where a scroll area gets its input, and sendEvent()
        // returns after it was handled, so the menu can be checked at once.
        const auto openMenu = [&view] {
            QContextMenuEvent event(QContextMenuEvent::Keyboard, {}, {});
            QCoreApplication::sendEvent(view.viewport(), &event);
        };
        openMenu();
        QVERIFY(!menu.isVisible());

        const QModelIndex pump = model.index(model.rowCount() - 1, 0);
        view.setCurrentIndex(pump);
        QCOMPARE(spy.count(), 1);
        QCOMPARE(spy.first().first().toModelIndex(), pump);
        QCOMPARE(view.selectedNode(), pump);
        openMenu();
        QVERIFY(menu.isVisible());
        // Pump is an object type: it can be modified, but takes no instance below it.
        QVERIFY(menu.actions().at(1)->isVisible());
        QVERIFY(!menu.actions().at(2)->isVisible());
    }

    /// Also those that come far below, and new ones.
    void longNamesAreReached()
    {
        BaseModel::create({ u"http://example.org/UA/"_s });
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        const auto add = [objects](quint32 id, const QString &name) {
            return BaseModel::addChild(objects, ZuVideNode::Object, { id, 1 }, name, {});
        };
        for (quint32 id = 1000; id < 3000; ++id)
            add(id, QString::number(id));
        // Rows are sorted by name: 80 characters starting with 2998 come after 2998 and before
        // 2999.
        add(3000, u"2998"_s.repeated(20)); // the last but one
        UaInformationModel model(objects);
        TreeView view;
        view.resize(200, 300);
        view.setModel(&model);
        view.show();
        QVERIFY(QTest::qWaitForWindowExposed(&view));
        const QScrollBar *bar = view.horizontalScrollBar();
        QCOMPARE(bar->maximum(), 0);
        view.scrollTo(model.index(model.rowCount() - 1, 0));
        QTRY_VERIFY(bar->maximum() > 0);
        const int widthOfFarRow = bar->maximum();
        view.scrollToTop();
        ZuVideNode *first = ZuVideNode::findNode({ 1000, 1 });
        // This name has 160 characters, twice as many as the far row, and its zeros sort it to the
        // top, which is in sight after scrollToTop().
        first->setDisplayName({ u"0000"_s.repeated(40), {} });
        model.updateNode(first->nodeId());
        QTRY_VERIFY(bar->maximum() > widthOfFarRow);
    }

    void officialModels()
    {
        const QDir folder(QCoreApplication::applicationDirPath() + "/../../bin/models"_L1);
        if (!folder.exists())
            QSKIP("The official models are not built");
        for (const QString &name : { u"Opc.Ua.NodeSet2.ua"_s, u"Opc.Ua.Di.NodeSet2.ua"_s })
            QVERIFY(BinaryImporter().readFile(folder.filePath(name)));
        ModelLocking::createInstace()->setPermanentlyLockedModel(0);
        checkTreesOfDialogs();

        UaInformationModel model(ZuVideNode::findNode(BaseNodeId::RootFolder));
        model.setModelFilter(UaInformationModel::ListedNamespaces, {}); // nothing to fetch at first
        QAbstractItemModelTester tester(&model,
                                        QAbstractItemModelTester::FailureReportingMode::Fatal);
        // Otherwise the tester would fetch rows by itself and go deep into the large models.
        tester.setUseFetchMore(false);
        TreeView view;
        view.setModel(&model);
        // The view does not own its delegate, so the delegate is made a child of the view.
        view.setItemDelegate(new BoldNodesDelegate(&view));
        view.show();
        model.setModelFilter(UaInformationModel::AllNamespaces, {});
        // Rows are opened three levels deep: the calls for them get depth 2, 1 and 0, and at 0 a
        // row is expanded without going into its children.
        open(view, {}, 3);
        QVERIFY(!view.grab().isNull());

        for (const UaNodeId &id : { UaNodeId(BaseNodeId::BaseEventType), UaNodeId(1001, 1) })
            model.updateNode(id);
        // No updateNode() follows; the tree has to drop the rows while events are processed.
        delete ZuVideNode::findNode(BaseNodeId::BaseEventType);
        QCoreApplication::processEvents();
        QVERIFY(model.findExistingModelNode(BaseNodeId::Server).size() == 1);
    }

private:
    static void checkTreesOfDialogs()
    {
        // The tester runs its checks in its constructor and is gone before the model, which lives
        // until the call ends.
        const auto check = [](UaInformationModel &&model) {
            QVERIFY(model.rowCount() > 0);
            const QAbstractItemModelTester tester(
                &model, QAbstractItemModelTester::FailureReportingMode::Fatal);
        };
        ZuVideNode *root = ZuVideNode::findNode(BaseNodeId::RootFolder);
        ZuVideNode *server = ZuVideNode::findNode(BaseNodeId::Server);
        check(UaInformationModelNonAbstract(root));
        check(UaInformationModelTarget(1, root));
        check(UaInformationModelParent(root, server, BaseNodeId::HasComponent, 1));
        check(UaInformationModelAdditionalReference(server, BaseNodeId::HasComponent));
        check(UaInformationModelOptional(ZuVideNode::findNode({ 1002, 1 }), {})); // DeviceType
    }
    static void open(TreeView &view, const QModelIndex &index, int depth)
    {
        QAbstractItemModel *model = view.model();
        // Rows are counted once they are fetched, so this comes before the loop.
        if (model->canFetchMore(index))
            model->fetchMore(index);
        view.expand(index);
        for (int row = 0; depth > 0 && row < model->rowCount(index); ++row)
            open(view, model->index(row, 0, index), depth - 1);
    }
};

QTEST_MAIN(tst_TreeView)
#include "tst_treeview.moc"
