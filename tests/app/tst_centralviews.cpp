/*
 * Drives a whole main window by clicks and actions and checks how the view of the types and that
 * of the model handle history, attributes, focus and docks. Each test gets its own window and a
 * newly written project from init(), which ends in the model view, and cleanup() clears the
 * project before the window goes. The folder for configuration and temporary files lasts for the
 * whole run, so a second window can find what the first one stored.
 */
#include "app/centralviews.h"
#include "app/mainwindow.h"
#include "app/nodesearch.h"
#include "app/projectlifecycle.h"
#include "project/treeviewproject.h"
#include "support/testproject.h"
#include "support/user.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "views/modelview.h"
#include "views/treeviewattributes.h"

#include <QDockWidget>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_CentralViews : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // The environment has to be set before init() builds the first window.
        qputenv("TMPDIR", QFile::encodeName(m_folder.path()));
        qputenv("XDG_CONFIG_HOME", QFile::encodeName(m_folder.path()));
    }
    void init()
    {
        m_pWindow = std::make_unique<MainWindow>();
        QVERIFY(m_pWindow->lifeCycle()->loadProject(
            TestProject::writeProject(QDir(m_folder.path()), {})));
        User::show(m_pWindow.get());
        action(Command::ViewModel)->trigger();
    }
    void cleanup()
    {
        m_pWindow->lifeCycle()->clearProject(false);
        m_pWindow.reset();
    }

    void aClickIsOneStepOfTheHistory()
    {
        const QSignalSpy selected(view(), &ModelView::sigSelected);
        // Four clicks give four signals, but the second click on 86 adds nothing to the history:
        // Back leads from 87 to 86 and then straight to 2253.
        for (const quint32 id : { 2253, 86, 86, 87 })
            click(id);
        QCOMPARE(selected.size(), 4);
        action(Command::Back)->trigger();
        QCOMPARE(attribute(0), u"0:86"_s);
        action(Command::Back)->trigger();
        QCOMPARE(attribute(0), u"0:2253"_s);
        // The model view could go forward to 86 by now. That Forward is disabled here and works
        // again after the return shows that each view has a history of its own.
        action(Command::ViewTypes)->trigger();
        QVERIFY(!action(Command::Forward)->isEnabled());
        action(Command::ViewModel)->trigger();
        action(Command::Forward)->trigger();
        QCOMPARE(view()->selectedNode()->nodeId(), UaNodeId(86U, 0));

        m_pWindow->lifeCycle()->clearProject(false);
        QVERIFY(view()->nodes().isEmpty());
        QVERIFY(!action(Command::Back)->isEnabled());
        QCOMPARE(attribute(0), QString());
    }

    void showsModelsAndNodesWithoutRow()
    {
        auto *tree = User::field<TreeViewProject>(m_pWindow.get());
        const QModelIndex models = tree->model()->index(0, 0, tree->model()->index(0, 0));
        // The second round shows that the model and the node replace each other in both
        // directions. Row 2 holds the URI of a model but the name of a node.
        for (int round = 0; round < 2; ++round) {
            User::click(tree, tree->model()->index(0, 0, models));
            QCOMPARE(attribute(2), u"http://opcfoundation.org/UA/"_s);
            m_pWindow->findChild<NodeSearch *>()->sltFindNode(u"78"_s);
            QCOMPARE(attribute(2), u"Mandatory"_s);
        }
    }

    void attributesAreThoseOfTheViewInSight()
    {
        click(2253);
        // The search moves only the model view on to 78. The view of the types stays at 2253, so
        // each switch below has to bring other attributes.
        m_pWindow->findChild<NodeSearch *>()->sltFindNode(u"78"_s);
        // Puts the focus into the view that is about to be left, so that the tree can have it only
        // through the switch.
        view()->setFocus();
        action(Command::ViewTypes)->trigger();
        QCOMPARE(attribute(0), u"0:2253"_s);
        QVERIFY(User::field<TreeView>(m_pWindow.get())->hasFocus());
        action(Command::ViewModel)->trigger();
        QCOMPARE(attribute(0), u"0:78"_s);
    }

    void theFirstDocumentsHaveRoom()
    {
        m_pWindow->resize(1169, 874);
        action(Command::ViewTypes)->trigger();
        const QWidget *center = m_pWindow->centralWidget();
        for (const quint32 id : { 2004, 852, 862 }) { // an object type and two data types
            click(id);
            // The layout settles in the event loop, hence the repeated tries. At a width of 1169
            // the limit is 779 pixels.
            QTRY_VERIFY(center->width() > m_pWindow->width() * 2 / 3);
            // Removes what waits for deleteLater(), so that the lookup does not find the table of
            // an earlier document. A maximum of 0 then means that the columns fit without
            // scrolling.
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
            QTRY_COMPARE(
                User::field<QTreeView>(center, "childrenTable")->horizontalScrollBar()->maximum(),
                0);
        }
    }

    void aRefusalKeepsViewAndAction()
    {
        action(Command::ViewTypes)->trigger();
        m_pWindow->centralViews()->setLeaveQuestion(CentralViews::Types, [] { return false; });
        // The refusal has to leave the former view in sight and its action checked, although the
        // other one was triggered.
        action(Command::ViewModel)->trigger();
        QVERIFY(view()->isHidden());
        QVERIFY(action(Command::ViewTypes)->isChecked());
    }

    void eachViewHasItsDocksAfterARestart()
    {
        // Looks the dock up at each call, as the window is replaced halfway through the test.
        const auto overview = [this] { return User::field(m_pWindow.get(), "View"); };
        overview()->close();
        action(Command::ViewTypes)->trigger();
        overview()->show();
        QVERIFY(m_pWindow->close());
        // Stands for the restart. The new window has only the stored settings to tell that the
        // dock was closed in one view and shown in the other.
        cleanup();
        init();
        QVERIFY(!overview()->isVisible());
        action(Command::ViewTypes)->trigger();
        QVERIFY(overview()->isVisible());
    }

private:
    QAction *action(Command command) const { return m_pWindow->commands().action(command); }
    ModelView *view() const { return m_pWindow->centralViews()->modelView(); }
    QString attribute(int row) const
    {
        // Without a row the index is invalid and the text empty, which is what the first test
        // expects after the project is cleared.
        const auto *tree = User::field<TreeViewAttributes>(m_pWindow.get());
        return tree->model()->index(row, 1).data().toString();
    }
    void click(quint32 id) const
    {
        // The row may not be loaded yet, so the model has to provide it before it can be clicked.
        UaInformationModel *model = m_pWindow->lifeCycle()->informationModel();
        User::click(User::field<TreeView>(m_pWindow.get()),
                    model->provideRow(ZuVideNode::findNode({ id, 0 })));
    }

    // Declared before the window, so that it is destroyed after it.
    QTemporaryDir m_folder;
    std::unique_ptr<MainWindow> m_pWindow;
};

QTEST_MAIN(tst_CentralViews)
#include "tst_centralviews.moc"
