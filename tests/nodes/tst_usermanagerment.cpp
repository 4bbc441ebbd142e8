/*
 * Checks the lists of users and groups, to whose names the access entries of nodes refer by
 * number: the place in the list counted from 1, with 0 for no name. Renaming or deleting a name
 * therefore reaches into the nodes and the default access info of loaded models and marks
 * namespaces as modified. Nodes and namespaces are shared by the tests, so init registers the
 * namespaces before a test and cleanup clears the loaded models after it.
 */
#include "nodes/usermanagerment.h"
#include "project/loadedmodels.h"
#include "services/models/modelextensions.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"

#include <QSignalSpy>
#include <QStandardPaths>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_UserManagerment : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QStandardPaths::setTestModeEnabled(true); }
    void init()
    {
        for (const QString &uri : { u"urn:0"_s, u"urn:1"_s, u"urn:2"_s })
            UaNodeId::createNamespaces(uri);
    }
    void cleanup() { clearLoadedModels(); }

    void names()
    {
        UserManagerment *users = UserManagerment::createUserInstace();
        QSignalSpy changed(users, &UserManagerment::userRenamedOrAdded);
        // A second "ann" gets the old number 1 back, and only the two real additions emit the
        // signal.
        QCOMPARE(users->addUser(u"ann"_s), 1);
        QCOMPARE(users->addUser(u"bob"_s), 2);
        QCOMPARE(users->addUser(u"ann"_s), 1);
        QCOMPARE(changed.size(), 2);
        QCOMPARE(users->user(u"eve"_s), 0);
        QCOMPARE(users->user(0), QString());
        QCOMPARE(users->user(3), QString());
        // 0 and 3 name nobody and are dropped, while order and repetition stay: 2, 1, 2 gives bob,
        // ann, bob.
        QCOMPARE(users->userNames({ 2, 0, 1, 3, 2 }),
                 (QStringList{ u"bob"_s, u"ann"_s, u"bob"_s }));
        QVERIFY(!users->modifyUserName(u"eve"_s, u"joe"_s));
        // A rename keeps the place in the list, so entries that hold 1 now mean eve.
        QVERIFY(users->modifyUserName(u"ann"_s, u"eve"_s));
        QCOMPARE(users->users(), (QStringList{ u"eve"_s, u"bob"_s }));
        QCOMPARE(UserManagerment::createGroupInstace()->user(u"Observer"_s), 5);
    }

    // The entries behind a deleted name keep naming the same users.
    void deletedNames()
    {
        UserManagerment *groups = UserManagerment::createGroupInstace();
        NodeAccessInfo info;
        info.setGroups({ { {}, 1 }, { {}, 2 }, { {}, 3 }, { {}, 5 } });
        info.setUsers({ { {}, 2 } });
        BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"A"_s)->setNodeAccessInfo(info);
        info.setGroups({ { {}, 5 } });
        BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"B"_s)->setNodeAccessInfo(info);
        ModelExtensions::addDefaultNodeAccessInfo(2, info);

        const auto ids = [](const NodeAccessInfo &info) {
            QList<int> ids;
            for (const AssignedPermissions &entry : info.groups())
                ids.append(entry.user());
            return ids;
        };
        // SecurityAdmin is number 2. An entry that held 2 becomes 0 instead of vanishing, and
        // higher numbers move down by one: 1, 2, 3, 5 turns into 1, 0, 2, 4.
        groups->deleteUser(u"SecurityAdmin"_s);
        QCOMPARE(ids(ZuVideNode::findNode({ 1, 1 })->nodeAccessInfo()), (QList{ 1, 0, 2, 4 }));
        QCOMPARE(ids(ZuVideNode::findNode({ 1, 2 })->nodeAccessInfo()), (QList{ 4 }));
        QCOMPARE(ids(ModelExtensions::defaultNodeAccessInfo(2)), (QList{ 4 }));
        // Users have a numbering of their own, so user 2 stays 2 when a group is deleted.
        QCOMPARE(ZuVideNode::findNode({ 1, 1 })->nodeAccessInfo().user().user(), 2);
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(1));

        // The entry with 0 is left out here.
        QCOMPARE(UserManagerment::groupsInModel(1), (QList<quint16>{ 1, 2, 4 }));
        QCOMPARE(UserManagerment::groupNamesInModel(2), QStringList{ u"Observer"_s });
        QVERIFY(UserManagerment::usersInModel(0).isEmpty());
    }

    void renamedInModels()
    {
        UserManagerment *users = UserManagerment::createUserInstace();
        NodeAccessInfo info;
        info.setUser({ {}, users->addUser(u"ann"_s) });
        BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"A"_s)->setNodeAccessInfo(info);
        ModelExtensions::addDefaultNodeAccessInfo(2, info);
        users->modifyUserName(u"ann"_s, u"eve"_s);
        const ModifiedNamespaces *modified = ModifiedNamespaces::getInstance();
        // Nothing in namespace 0 refers to ann. Namespace 1 does so through a node, namespace 2
        // only through its default access info.
        QVERIFY(!modified->isNamespaceModified(0));
        QVERIFY(modified->isNamespaceModified(1));
        QVERIFY(modified->isNamespaceModified(2));
    }
};

QTEST_GUILESS_MAIN(tst_UserManagerment)
#include "tst_usermanagerment.moc"
