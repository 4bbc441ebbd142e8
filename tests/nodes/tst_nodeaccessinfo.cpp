/*
 * Checks how NodeAccessInfo is written to bytes and read back, and how its null state and its
 * copies behave. Numbers of users and groups are translated by one list each, on writing from the
 * program to the file and on reading back again. Cut or wrong data must still give a result.
 */
#include "nodes/nodeaccessinfo.h"

#include <QTest>

class tst_NodeAccessInfo : public QObject
{
    Q_OBJECT

private slots:
    void bytes_data()
    {
        QTest::addColumn<NodeAccessInfo>("info");
        QTest::addColumn<QByteArray>("hex");
        // One object is changed from row to row, and each row keeps the state it had at that
        // point.
        NodeAccessInfo info;
        QTest::newRow("null") << info << QByteArray("0000 00000000 00000000 0000");
        info.setSigningRequired(true);
        info.setOther(Permissions(Permissions::Readable | Permissions::Browseable));
        QTest::newRow("flags") << info << QByteArray("0100 00000000 00000000 000a");
        // User 3 is written as 1, the entry at index 3 of the first list in bytes(). The list ends
        // before 9, so that user is written as 0.
        info.setUsers({ { Permissions::Readable, 3 }, { Permissions::Writable, 9 } });
        // Group 1 goes through the second list, { 0, 2 }, and is written as 2.
        info.setGroup({ Permissions::AttributeWritable, 1 });
        QTest::newRow("entries, one without a place in the file")
            << info << QByteArray("0100 00000002 0001 0002 0000 0004 00000001 0002 0400 000a");
    }
    void bytes()
    {
        QFETCH(const NodeAccessInfo, info);
        QFETCH(QByteArray, hex);
        const QByteArray bytes = info.toByteArray({ 0, 0, 0, 1 }, { 0, 2 });
        QCOMPARE(bytes.toHex(), hex.replace(' ', ""));

        NodeAccessInfo expected = info;
        // User 9 became 0 in the bytes, so its number cannot come back; its permissions do.
        if (!info.users().isEmpty())
            expected.setUsers({ { Permissions::Readable, 3 }, { Permissions::Writable, 0 } });
        const NodeAccessInfo read = NodeAccessInfo::fromByteArray(bytes, { 0, 3 }, { 0, 0, 1 });
        QVERIFY(read == expected);
        QVERIFY(!read.isNull());
        // Each shorter length, from 0 bytes up to one less than the whole, must be read without a
        // crash. The results are not compared.
        for (qsizetype length = 0; length < bytes.size(); ++length)
            (void)NodeAccessInfo::fromByteArray(bytes.left(length), {}, {});
    }

    void countBeyondTheData()
    {
        // The count claims 0x7fffffff users, but the bytes hold one. Reading must stop at the end
        // of the data and keep that entry, with user 1 translated to 5.
        const auto bytes = QByteArray::fromHex("0000 7fffffff 0001 0002");
        QCOMPARE(NodeAccessInfo::fromByteArray(bytes, { 0, 5 }, {}).users(),
                 (QList<AssignedPermissions>{ { Permissions::Readable, 5 } }));
    }

    void copiesAreIndependent()
    {
        NodeAccessInfo info;
        info.setOther({});
        // Being null and being equal are separate: empty permissions end the null state, yet the
        // object still equals a new one.
        QVERIFY(!info.isNull());
        QVERIFY(info == NodeAccessInfo());
        NodeAccessInfo copy = info;
        copy.setEncryptionRequired(true);
        QVERIFY(!info.encryptionRequired());
        QVERIFY(copy.clear().isNull());
    }
};

QTEST_GUILESS_MAIN(tst_NodeAccessInfo)
#include "tst_nodeaccessinfo.moc"
