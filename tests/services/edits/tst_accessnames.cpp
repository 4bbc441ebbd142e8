/*
 * Edits the list of user names as rows of text and checks that the rights of nodes follow.
 * AccessNames takes the current users and the new rows, check() returns the first fault or
 * nothing, and apply() then changes the list and tells whether it did. The node made in init() has
 * a right for B, which shows where that user ends up.
 */
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "services/edits/accessnames.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// The list holds A, B and C, and a node has a right for B.
class tst_AccessNames : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        UaNodeId::createNamespaces(u"urn:a"_s);
        for (const QString &name : { u"A"_s, u"B"_s, u"C"_s })
            users()->addUser(name);
        NodeAccessInfo rights;
        rights.setUser({ Permissions::Readable, users()->user(u"B"_s) });
        m_pNode = ZuVideNode::createInstance(ZuVideNode::Object, { 1, 0 });
        m_pNode->setNodeAccessInfo(rights);
    }
    void cleanup() { clearLoadedModels(); }

    // The first three rows are the new names of A, B and C, and further rows are added, trimmed
    // and without blanks and duplicates. The right follows the row of B: with "A,C,," it moves to
    // C, while with "B,,C," it ends, though A now bears the name B.
    void applies_data()
    {
        QTest::addColumn<QString>("rows");
        QTest::addColumn<QString>("names");
        QTest::addColumn<QString>("owner");
        QTest::newRow("unchanged") << u"A,B,C,"_s << u"A,B,C"_s << u"B"_s;
        QTest::newRow("swapped") << u"B,A,C,"_s << u"B,A,C"_s << u"A"_s;
        QTest::newRow("takes a cleared name") << u"A,C,,"_s << u"A,C"_s << u"C"_s;
        QTest::newRow("cleared, and its name taken") << u"B,,C,"_s << u"B,C"_s << QString();
        QTest::newRow("around it") << u" ,B,,"_s << u"B"_s << u"B"_s;
        QTest::newRow("added") << u"A,B,C, D ,,A,E,D"_s << u"A,B,C,D,E"_s << u"B"_s;
    }
    void applies()
    {
        QFETCH(const QString, rows);
        QFETCH(const QString, names);
        QFETCH(const QString, owner);
        const AccessNames edit(users(), rows.split(u','));
        QVERIFY(!edit.check());
        QCOMPARE(edit.apply(), names != "A,B,C"_L1);
        QCOMPARE(users()->users().join(u','), names);
        QCOMPARE(users()->user(m_pNode->nodeAccessInfo().user().user()), owner);
    }

    void refuses_data()
    {
        QTest::addColumn<QString>("rows");
        QTest::addColumn<int>("row");
        QTest::newRow("comment") << u"A,B,C, #D"_s << 3;
        QTest::newRow("continued line") << u"A,B\\ ,C"_s << 1;
        QTest::newRow("renamed to an old name") << u"A,B, A"_s << 2;
        // The row at fault is the renamed one and not the added D in row 3. Among added rows a
        // duplicate is just dropped, as applies() shows.
        QTest::newRow("renamed to a new name") << u"A,D,C,D"_s << 1;
    }
    void refuses()
    {
        QFETCH(const QString, rows);
        QFETCH(const int, row);
        QCOMPARE(refusedRow(rows), row);
    }

    void lockedModelsKeepTheirNames()
    {
        // The node with the right for B is in model 0, so row 1 may neither be renamed nor
        // cleared. A and C, which no node uses, may change.
        QVERIFY(ModelLocking::createInstace()->lockModel(0));
        QCOMPARE(refusedRow(u"A,D,C"_s), 1);
        QCOMPARE(refusedRow(u"A,,C"_s), 1);
        QCOMPARE(refusedRow(u",B,D"_s), -1);
    }

private:
    // Rows count from 0, so -1 stands for an accepted list.
    static int refusedRow(const QString &rows)
    {
        const auto fault = AccessNames(users(), rows.split(u',')).check();
        return fault ? fault->row : -1;
    }
    static UserManagerment *users() { return UserManagerment::createUserInstace(); }

    ZuVideNode *m_pNode = nullptr;
};

QTEST_GUILESS_MAIN(tst_AccessNames)
#include "tst_accessnames.moc"
