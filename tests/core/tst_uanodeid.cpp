/*
 * Pins down the text forms of UaNodeId, its sort order, the conversions between identifier types
 * and the namespace table behind the indexes. An id has two written forms, a short one with the
 * index before a colon and the XML one with ns= and a type letter, and textForms() reads back what
 * it wrote. The namespace table and ModifiedNamespaces are state shared by the whole process, so
 * cleanup() has to reset them between tests.
 */
#include "core/uanodeid.h"
#include "services/models/modifiednamespaces.h"

#include <QTest>

using namespace Qt::StringLiterals;

static const QUuid guid(0x6f9619ff, 0x8b86, 0xd011, 0xb4, 0x2d, 0x00, 0xc0, 0x4f, 0xc9, 0x64, 0xff);

class tst_UaNodeId : public QObject
{
    Q_OBJECT

private slots:
    void cleanup()
    {
        UaNodeId::deleteNamespaces();
        ModifiedNamespaces::deleteInstance();
    }

    void textForms_data()
    {
        QTest::addColumn<UaNodeId>("id");
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("xml");
        QTest::newRow("null") << UaNodeId() << u"0"_s << u"i=0"_s;
        QTest::newRow("base model") << UaNodeId(85, 0) << u"85"_s << u"i=85"_s;
        QTest::newRow("numeric") << UaNodeId(5001, 2) << u"2:5001"_s << u"ns=2;i=5001"_s;
        QTest::newRow("string") << UaNodeId(u"A;B:C"_s, 3) << u"3:A;B:C"_s << u"ns=3;s=A;B:C"_s;
        QTest::newRow("guid") << UaNodeId(guid, 1) << u"1:{6f9619ff-8b86-d011-b42d-00c04fc964ff}"_s
                              << u"ns=1;g=6f9619ff-8b86-d011-b42d-00c04fc964ff"_s;
        // The short form holds the bytes as hex digits, the XML form as Base64: 0a ff 10 becomes
        // Cv8Q.
        QTest::newRow("bytes") << UaNodeId(QByteArray("\x0a\xff\x10"), 4) << u"4:0aff10"_s
                               << u"ns=4;b=Cv8Q"_s;
    }
    void textForms()
    {
        QFETCH(const UaNodeId, id);
        QFETCH(const QString, text);
        QTEST(id.toString(), "text");
        QTEST(id.toXmlString(), "xml");
        QCOMPARE(UaNodeId::fromXmlString(id.toXmlString()), id);
        if (id.identifierType() != UaNodeId::ByteString) // comes back as the string of its digits
            QCOMPARE(UaNodeId::fromString(text), id);
    }

    void fromString_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<UaNodeId>("id");
        QTest::newRow("empty") << QString() << UaNodeId(QString(), 0);
        // A prefix that is not a number is dropped and the index falls back to 0.
        QTest::newRow("no index") << u"abc:def"_s << UaNodeId(u"def"_s, 0);
        // 70000 - 65536 = 4464.
        QTest::newRow("index cut to 16 bits") << u"70000:5"_s << UaNodeId(5, 4464);
        // Written in capitals, or with text after it as in the next row, a guid stays a string
        // identifier.
        QTest::newRow("upper-case guid")
            << guid.toString().toUpper() << UaNodeId(guid.toString().toUpper(), 0);
        QTest::newRow("text after a guid")
            << QString(guid.toString() + u'x') << UaNodeId(guid.toString() + u'x', 0);
    }
    void fromString()
    {
        QFETCH(const QString, text);
        QTEST(UaNodeId::fromString(text), "id");
    }

    void fromXmlString_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<UaNodeId>("id");
        // Without an identifier that can be read, the namespace is dropped too and the null id
        // comes back.
        QTest::newRow("only a namespace") << u"ns=2"_s << UaNodeId();
        QTest::newRow("nothing after the namespace") << u"ns=2;"_s << UaNodeId();
        QTest::newRow("unknown type") << u"ns=2;x=5"_s << UaNodeId();
        QTest::newRow("empty string") << u"s="_s << UaNodeId(QString(), 0);
        QTest::newRow("no namespace number") << u"ns=abc;i=7"_s << UaNodeId(7, 0);
    }
    void fromXmlString()
    {
        QFETCH(const QString, text);
        QTEST(UaNodeId::fromXmlString(text), "id");
    }

    void order()
    {
        // The namespace comes first, then the type in the order numeric, string, guid, bytes, then
        // the identifier. Numbers compare as numbers (9 before 10), strings by character code ("B"
        // before "a") and bytes as unsigned, so \xf0 follows "ab".
        const QList<UaNodeId> ascending{
            UaNodeId(9, 0),
            UaNodeId(10, 0),
            UaNodeId(u"B"_s, 0),
            UaNodeId(u"a"_s, 0),
            UaNodeId(guid, 0),
            UaNodeId(QByteArray("a"), 0),
            UaNodeId(QByteArray("ab"), 0),
            UaNodeId(QByteArray("\xf0"), 0),
            UaNodeId(1, 1),
        };
        for (qsizetype i = 0; i < ascending.size(); ++i) {
            for (qsizetype j = 0; j < ascending.size(); ++j) {
                QCOMPARE(ascending.at(i) < ascending.at(j), i < j);
                QCOMPARE(ascending.at(i) == ascending.at(j), i == j);
            }
        }
        QVERIFY(UaNodeId(5, 0) != UaNodeId(u"5"_s, 0));
    }

    void identifierConverts()
    {
        QCOMPARE(UaNodeId(u"12"_s, 1).numeric(), 12U);
        QCOMPARE(UaNodeId(u"x"_s, 1).numeric(), 0U);
        QCOMPARE(UaNodeId(12, 1).string(), u"12"_s);
        QCOMPARE(UaNodeId(guid.toString(), 1).guid(), guid);
        QCOMPARE(UaNodeId(u"ä"_s, 1).byteString(), "\xc3\xa4"_ba);

        const UaNodeId original(u"x"_s, 3);
        UaNodeId copy = original;
        copy.setNumeric(7);
        QCOMPARE(copy, UaNodeId(7, 3));
        QCOMPARE(original, UaNodeId(u"x"_s, 3));
    }

    void namespaceTable()
    {
        for (const QString &uri : { u"urn:0"_s, u"urn:1/"_s, u"urn:2//"_s })
            UaNodeId::createNamespaces(uri);
        ModifiedNamespaces::getInstance()->namespaceMofified(1);

        QVERIFY(!UaNodeId::insertNamespace(0, u"urn:1/"_s));
        // Three entries exist, so index 4 would leave a gap.
        QVERIFY(!UaNodeId::insertNamespace(4, u"urn:new"_s));
        // The table is now urn:0, urn:new, urn:1/, urn:2//; the modified mark set for index 1 has
        // to move to 2 with its namespace.
        QVERIFY(UaNodeId::insertNamespace(1, u"urn:new"_s));
        QCOMPARE(UaNodeId::namespaceIndex(u"urn:1/"_s), 2);
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(2));
        // A slash is added only when the URI does not end in one; a second one at the end stays.
        QCOMPARE(UaNodeId::xsdNamespaceUri(1), u"urn:new/Types.xsd"_s);
        QCOMPARE(UaNodeId::xsdNamespaceUri(2), u"urn:1/Types.xsd"_s);
        QCOMPARE(UaNodeId::xsdNamespaceUri(3), u"urn:2//Types.xsd"_s);

        UaNodeId::removeNamespace(u"urn:unknown"_s);
        // Index 0 can be removed as well: the rest moves down by one, so urn:1/ and its mark go
        // from 2 back to 1.
        UaNodeId::removeNamespace(u"urn:0"_s);
        QCOMPARE(UaNodeId::namespaceNumber(), 3);
        QCOMPARE(UaNodeId::namespaceIndex(u"urn:0"_s), -1);
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(1));
    }
};

QTEST_GUILESS_MAIN(tst_UaNodeId)
#include "tst_uanodeid.moc"
