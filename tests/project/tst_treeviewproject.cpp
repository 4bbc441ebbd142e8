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
        using enum TreeViewProject::ModelMenuEntry;
        QTest::addColumn<int>("namespaceIndex");
        QTest::addColumn<bool>("isLocked");
        QTest::addColumn<QList<int>>("entries");
        const QList<int> own{ Generate,        ModelSettings, RemoveModel,     UpdateFromFile,
                              CompressNodeIds, SetColor,      PublishModel,    ExportXml,
                              ExportNodeIds,   LockModel,     CheckConsistency };
        QList<int> locked = own;
        locked.removeAll(CompressNodeIds);
        locked.removeAll(PublishModel);
        locked.replace(locked.indexOf(LockModel), UnlockModel);
        QTest::newRow("standard") << 0 << false
                                  << QList<int>{ RemoveModel, SetColor, ExportNodeIds };
        QTest::newRow("own") << 1 << false << own;
        QTest::newRow("locked") << 1 << true << locked;
    }
    void modelMenu()
    {
        QFETCH(const int, namespaceIndex);
        QFETCH(const bool, isLocked);
        QFETCH(const QList<int>, entries);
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
        for (int i = 0; i <= TreeViewProject::CheckConsistency; ++i)
            menu.addAction(QString::number(i));
        TreeViewProject view;
        view.setModel(&project);
        view.setModelMenu(&menu);
        const QModelIndex models = project.index(0, 0, project.index(0, 0));
        view.setCurrentIndex(project.index(namespaceIndex, 0, models));
        QCOMPARE(view.menuFor(view.selectedNode()), &menu);
        QList<int> visible;
        for (int i = 0; i < menu.actions().size(); ++i) {
            if (menu.actions().at(i)->isVisible())
                visible.append(i);
        }
        QCOMPARE(visible, entries);
        view.setCurrentIndex(models);
        QVERIFY(!view.menuFor(view.selectedNode()));
    }
    void cleanup() { clearLoadedModels(); }
};

QTEST_MAIN(tst_TreeViewProject)
#include "tst_treeviewproject.moc"
