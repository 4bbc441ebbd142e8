/*
 * Checks which entries of the context menu stay visible for a selected model and that the node
 * above the models has no menu. The menu gets one action for each command, with the command as its
 * data. The view then hides what does not fit the node, and the test collects what is left.
 */
#include "core/command.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/treeviewproject.h"

#include <QMenu>
#include <QStandardPaths>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_TreeViewProject : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QStandardPaths::setTestModeEnabled(true); }

    /// Which commands the menu of a model offers.
    void modelMenu_data()
    {
        using enum Command;
        QTest::addColumn<int>("namespaceIndex");
        QTest::addColumn<bool>("isLocked");
        QTest::addColumn<QList<Command>>("entries");
        // The order counts, as the visible entries are compared as a list and the menu is filled
        // in the order of the enum. Locking removes two commands and puts UnlockModel in the place
        // of LockModel.
        const QList<Command> own{ Generate,        ModelSettings, RemoveModel,     UpdateFromFile,
                                  CompressNodeIds, SetColor,      PublishModel,    ExportXml,
                                  ExportNodeIds,   LockModel,     CheckConsistency };
        QList<Command> locked = own;
        locked.removeAll(CompressNodeIds);
        locked.removeAll(PublishModel);
        locked.replace(locked.indexOf(LockModel), UnlockModel);
        QTest::newRow("standard") << 0 << false
                                  << QList<Command>{ RemoveModel, SetColor, ExportNodeIds };
        QTest::newRow("own") << 1 << false << own;
        QTest::newRow("locked") << 1 << true << locked;
    }
    void modelMenu()
    {
        QFETCH(const int, namespaceIndex);
        QFETCH(const bool, isLocked);
        QFETCH(const QList<Command>, entries);
        // The order gives "urn:base" index 0 and "urn:own" index 1. The same number serves as row
        // below the models and as index for the lock.
        for (const QString &uri : { u"urn:base"_s, u"urn:own"_s })
            UaNodeId::createNamespaces(uri);
        ProjectModel project;
        project.addStandardModel(
            std::make_unique<ProjectModelNodeModel>(u"base"_s, u"base.ua"_s, u"urn:base"_s));
        project.addModel(
            std::make_unique<ProjectModelNodeModel>(u"own"_s, u"own.ua"_s, u"urn:own"_s));
        if (isLocked)
            ModelLocking::createInstace()->lockModel(quint16(namespaceIndex));

        QMenu menu;
        for (int i = int(Command::Generate); i <= int(Command::CheckConsistency); ++i)
            menu.addAction(QString::number(i))->setData(QVariant::fromValue(Command(i)));
        // Declared last, so that it is destroyed before the menu and the project it points to.
        TreeViewProject view;
        view.setModel(&project);
        view.setModelMenu(&menu);
        const QModelIndex models = project.index(0, 0, project.index(0, 0));
        view.setCurrentIndex(project.index(namespaceIndex, 0, models));
        // This call also sets the visibility of the entries, so it has to come before they are
        // collected.
        QCOMPARE(view.menuFor(view.selectedNode()), &menu);
        QList<Command> visible;
        for (const QAction *entry : menu.actions()) {
            if (entry->isVisible())
                visible.append(entry->data().value<Command>());
        }
        QCOMPARE(visible, entries);
        view.setCurrentIndex(models);
        QVERIFY(!view.menuFor(view.selectedNode()));
    }
    // Runs after each row, so the next one does not meet the models loaded here.
    void cleanup() { clearLoadedModels(); }
};

// Widgets need a QApplication, which the guiless variant would not create.
QTEST_MAIN(tst_TreeViewProject)
#include "tst_treeviewproject.moc"
