/*
 * Checks that the extensions and default access rights stored per namespace index stay with their
 * namespace when indexes shift, and that they react to deleted users. The data are reached through
 * static functions and keyed by index, while UaNodeId and UserManagerment announce the changes.
 * Because this state is global, cleanup removes the namespaces, the modification marks and the
 * users after each test.
 */
#include "core/uanodeid.h"
#include "nodes/usermanagerment.h"
#include "services/models/modelextensions.h"
#include "services/models/modifiednamespaces.h"

#include <QDomDocument>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_ModelExtensions : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        for (const QString &uri : { u"urn:0"_s, u"urn:1"_s, u"urn:2"_s })
            UaNodeId::createNamespaces(uri);
    }
    void cleanup()
    {
        UaNodeId::deleteNamespaces();
        ModifiedNamespaces::deleteInstance();
        UserManagerment::deleteInstances();
    }

    void followTheirNamespaces()
    {
        // The document creates the elements that are stored below, so it has to be there while
        // they are in use.
        QDomDocument document;
        ModelExtensions::addExtension(1, document.createElement(u"a"_s));
        ModelExtensions::addExtensions(
            1, { document.createElement(u"b"_s), document.createElement(u"c"_s) });
        NodeAccessInfo info;
        info.setSigningRequired(true);
        ModelExtensions::addDefaultNodeAccessInfo(1, info);

        // Inserting at index 1 moves urn:1 to index 2, and its three elements go along in the
        // order of adding. Removing urn:new brings them back to 1.
        QVERIFY(UaNodeId::insertNamespace(1, u"urn:new"_s));
        QVERIFY(ModelExtensions::extensions(1).isEmpty());
        QCOMPARE(ModelExtensions::extensions(2).size(), 3);
        QCOMPARE(ModelExtensions::extensions(2).last().nodeName(), u"c"_s);
        UaNodeId::removeNamespace(u"urn:new"_s);
        QVERIFY(ModelExtensions::defaultNodeAccessInfo(1).signingRequired());

        // Deleting the extensions leaves the access rights of the same namespace alone; those go
        // when the namespace itself is removed.
        ModelExtensions::deleteExtensions(1);
        QVERIFY(!ModelExtensions::defaultNodeAccessInfo(1).isNull());
        UaNodeId::removeNamespace(u"urn:1"_s);
        QVERIFY(ModelExtensions::defaultNodeAccessInfo(1).isNull());
    }

    void followDeletedUsers()
    {
        UserManagerment *users = UserManagerment::createUserInstace();
        for (const QString &name : { u"adam"_s, u"alice"_s, u"bob"_s, u"carol"_s })
            users->addUser(name);
        NodeAccessInfo info;
        info.setUsers({ { Permissions::Readable, users->user(u"bob"_s) },
                        { Permissions::Writable, users->user(u"alice"_s) },
                        { Permissions::Browseable, users->user(u"bob"_s) } });
        ModelExtensions::addDefaultNodeAccessInfo(2, info);
        // Names come in the order of their first appearance in the list, and the second entry for
        // bob adds none.
        QCOMPARE(ModelExtensions::defaultNodeAccessInfoUserNames(2),
                 (QStringList{ u"bob"_s, u"alice"_s }));

        // Neither carol nor adam is named in the access rights, so deleting them must not mark
        // model 2, although they were added after and before the users that are named.
        users->deleteUser(u"carol"_s);
        users->deleteUser(u"adam"_s);
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(2));
        users->deleteUser(u"alice"_s);
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(2));
        // The place of alice stays with an empty name, so bob keeps his position.
        QCOMPARE(ModelExtensions::defaultNodeAccessInfoUserNames(2),
                 (QStringList{ u"bob"_s, QString() }));
    }
};

QTEST_GUILESS_MAIN(tst_ModelExtensions)
#include "tst_modelextensions.moc"
