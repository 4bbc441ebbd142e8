/*
 * Tests the reading of OPC UA values from XML, on its own and against the writer. One group writes
 * a value, turns the DOM into text, parses it again and expects an equal value; another feeds
 * hand-written XML to the reader. Both depend on namespace lists in which the position is the
 * index used in the file and the entry is the loaded index. The namespaces are registered once,
 * before the first test runs.
 */
#include "core/namespaceglobals.h"
#include "core/uaenumvaluetype.h"
#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uavalue.h"
#include "core/xmltext.h"
#include "nodeset/xmlencoder.h"
#include "nodeset/xmlvaluereader.h"
#include "nodeset/xmlvaluewriter.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// Namespace 1 of the file is loaded as namespace 3.
UaValue read(const QString &content)
{
    // The two-argument form of arg() replaces both markers in one pass, so a "%1" inside the
    // content would stay as it is. Only the prefix uax is bound, which leaves elements without it
    // in no namespace.
    const QDomDocument document = XmlText::toDocument(u"<Value xmlns:uax=\"%1\">%2</Value>"_s.arg(
        NamespaceGlobals::Schema_OPC_UA_Types, content));
    // File index 0 stays 0 and 1 becomes 3; an index of 2 or more has no entry.
    return XmlValueReader::read(document.documentElement(), { 0, 3 });
}

// A braced list takes no part in template deduction, so List comes from the setter alone. That
// lets rows pass { true, false } or even {} and still get the right list type.
template <typename List>
UaValue array(void (UaValue::*setter)(const List &), const List &values)
{
    UaValue value;
    (value.*setter)(values);
    return value;
}

} // namespace

// Qt Test runs the private slots and pairs each test with the slot of the same name plus _data, so
// the two must be renamed together.
class tst_XmlValueReader : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // Four URIs are needed for index 3, the highest one the values use, to exist.
        for (const QString &uri : { NamespaceGlobals::OPC_UA, u"urn:1"_s, u"urn:2"_s, u"urn:3"_s })
            UaNodeId::createNamespaces(uri);
    }

    /// Nothing is lost on the way through a file.
    void writtenValues_data()
    {
        QTest::addColumn<UaValue>("value");
        QTest::newRow("Boolean") << UaValue(true);
        QTest::newRow("ByteString") << UaValue(QByteArray(200, 'a'));
        QTest::newRow("DateTime") << UaValue(QDateTime({ 2014, 5, 6 }, { 7, 8, 9, 10 }, Qt::UTC));
        // The sum is 0.30000000000000004, which takes 17 significant digits to survive as text.
        QTest::newRow("Double") << UaValue(0.1 + 0.2);
        // This is 2^24; six significant digits would turn it into 16777200.
        QTest::newRow("Float") << UaValue(16777216.0f);
        QTest::newRow("Guid") << UaValue(QUuid::createUuid());
        QTest::newRow("SByte") << UaValue(qint8(-5));
        QTest::newRow("Int16") << UaValue(qint16(-5));
        QTest::newRow("Int32") << UaValue(-5);
        QTest::newRow("Int64") << UaValue(qint64(-9000000000));
        QTest::newRow("ExtensionObject") << UaValue(UaRange(0, 1234567.5));
        QTest::newRow("LocalizedText") << UaValue(UaLocalizedText(u"Läuft"_s, u"de"_s));
        QTest::newRow("NodeId") << UaValue(UaNodeId(5, 3));
        QTest::newRow("QualifiedName") << UaValue(UaQualifiedName(u"a"_s, 3));
        QTest::newRow("StatusCode") << UaValue(UaStatusCode(0x80000000));
        // Leading and trailing blanks and the line break must survive both the output as text and
        // the parsing.
        QTest::newRow("String") << UaValue(u" a\nb "_s);
        QTest::newRow("Byte") << UaValue(quint8(200));
        QTest::newRow("UInt16") << UaValue(quint16(60000));
        QTest::newRow("UInt32") << UaValue(quint32(4000000000));
        // 18446744073709551615 doesn't fit a signed 64-bit integer.
        QTest::newRow("UInt64") << UaValue(~quint64(0));
        QTest::newRow("empty array") << array(&UaValue::toListOfInt32, {});
        QTest::newRow("Boolean array") << array(&UaValue::toListOfBoolean, { true, false });
        QTest::newRow("Int64 array") << array(&UaValue::toListOfInt64, { -1, 2 });
        QTest::newRow("Double array") << array(&UaValue::toListOfDouble, { 0.5, 1e300 });
        QTest::newRow("String array") << array(&UaValue::toListOfString, { u"a"_s, QString() });
        QTest::newRow("StatusCode array")
            << array(&UaValue::toListOfStatusCodes, { UaStatusCode(1), UaStatusCode() });
        QTest::newRow("ExtensionObject array")
            << UaValue(QList{ UaExtensionObject(), UaExtensionObject(UaRange(1, 2)) });
        QTest::newRow("EnumValueType array")
            << UaValue(QList{ UaEnumValueType(5000000000, UaLocalizedText("On"), {}) });
    }
    void writtenValues()
    {
        QFETCH(const UaValue, value);
        QDomDocument document;
        document.appendChild(document.createElement(u"Value"_s));
        XmlEncoder encoder(document.documentElement());
        // Must be set before writing: namespace 3 goes out as index 1, and the same list turns it
        // back into 3 on reading.
        encoder.setNamespaceMapping({ 0, 3 });
        XmlValueWriter::write(value, encoder);
        // Going through text, instead of handing over the DOM as built, also covers escaping and
        // whitespace.
        const QDomDocument written = XmlText::toDocument(XmlText::fromNode(document));
        QVERIFY(XmlValueReader::read(written.documentElement(), { 0, 3 }) == value);
    }

    /// Forms that other programs write.
    void foreignValues_data()
    {
        QTest::addColumn<QString>("xml");
        QTest::addColumn<UaValue>("value");
        QTest::newRow("true") << u"<uax:Boolean>1</uax:Boolean>"_s << UaValue(true);
        QTest::newRow("text with a Locale attribute")
            << u"<uax:LocalizedText Locale='en'>a</uax:LocalizedText>"_s
            << UaValue(UaLocalizedText(u"a"_s, u"en"_s));
        QTest::newRow("namespace of a NodeId in an element")
            << u"<uax:NodeId><uax:Identifier>i=5</uax:Identifier>"
               "<uax:NamespaceIndex>1</uax:NamespaceIndex></uax:NodeId>"_s
            << UaValue(UaNodeId(5, 3));
        // Index 2 is outside the list, so the whole id becomes null rather than pointing into a
        // wrong namespace. A qualified name, in the next row, keeps its text and falls back to
        // namespace 0.
        QTest::newRow("unknown namespace")
            << u"<uax:NodeId><uax:Identifier>ns=2;i=5</uax:Identifier></uax:NodeId>"_s
            << UaValue(UaNodeId());
        QTest::newRow("name in an unknown namespace")
            << u"<uax:QualifiedName><uax:NamespaceIndex>2</uax:NamespaceIndex>"
               "<uax:Name>n</uax:Name></uax:QualifiedName>"_s
            << UaValue(UaQualifiedName(u"n"_s, 0));
        // Unreadable text still gives an Int32, with value 0, whereas an element outside the types
        // namespace gives an empty value.
        QTest::newRow("no number") << u"<uax:Int32>x</uax:Int32>"_s << UaValue(0);
        QTest::newRow("another namespace") << u"<Int32>5</Int32>"_s << UaValue();
    }
    void foreignValues()
    {
        QFETCH(const QString, xml);
        QTEST(read(xml), "value");
    }

    void tellsWhatItDrops()
    {
        // Has to exist before the read, whose message it is to collect.
        const TraceLines trace;
        QVERIFY(read(u"<uax:Matrix/>"_s).isNull());
        QVERIFY(trace.text().contains(u"Value Matrix not supported"_s));
    }

    void namespacesInBodies_data()
    {
        QTest::addColumn<QString>("body");
        QTest::addColumn<QString>("loaded");
        QTest::addColumn<QString>("written");
        QTest::newRow("parts of the OPC UA types")
            << u"<uax:Identifier>ns=1;i=5</uax:Identifier>"_s << u"ns=3;i=5"_s << u"ns=2;i=5"_s;
        // Identifier and NamespaceIndex are translated here because they sit inside a field, Id or
        // Sign. In the next row Name and NamespaceIndex are direct fields of the structure, so the
        // 1 is plain data and stays.
        QTest::newRow("parts in the namespace of the structure")
            << u"<Id><Identifier>ns=1;i=5</Identifier></Id><Sign><Name>a</Name>"
               "<NamespaceIndex>1</NamespaceIndex></Sign>"_s
            << u"ns=3;i=5a3"_s << u"ns=2;i=5a2"_s;
        QTest::newRow("fields that are called like parts")
            << u"<Name>a</Name><NamespaceIndex>1</NamespaceIndex>"_s << u"a1"_s << u"a1"_s;
        // Index 9 has no entry in either list, so the text passes through unchanged both ways.
        QTest::newRow("address in a namespace that the file lacks")
            << u"<Address><Identifier>ns=9;s=a</Identifier></Address>"_s << u"ns=9;s=a"_s
            << u"ns=9;s=a"_s;
    }
    /// A body that stays undecoded names loaded namespaces, and again those of the file when
    /// written.
    void namespacesInBodies()
    {
        QFETCH(const QString, body);
        QFETCH(const QString, written);
        const UaValue value = read(
            u"<uax:ExtensionObject><uax:TypeId><uax:Identifier>ns=1;i=5</uax:Identifier>"
            "</uax:TypeId><uax:Body><Own>%1</Own></uax:Body></uax:ExtensionObject>"_s.arg(body));
        // text() joins the text of all nested elements, hence "ns=3;i=5a3" for an identifier, a
        // name and an index.
        QTEST(value.extensionObject().xml().toElement().text(), "loaded");
        QDomDocument document;
        document.appendChild(document.createElement(u"Value"_s));
        XmlEncoder encoder(document.documentElement());
        // Differs from the list used for reading on purpose: file index 1 is loaded as 3 and
        // written as 2, so a body that was merely copied would still show 1.
        encoder.setNamespaceMapping({ 0, 7, 3 });
        XmlValueWriter::write(value, encoder);
        // The type id comes first in the joined text, and it too has moved from index 1 to 2.
        QCOMPARE(document.documentElement().text(), u"ns=2;i=5"_s + written);
    }
};

// Runs the tests with a QCoreApplication, so no display is needed. The moc file is included below
// because the Q_OBJECT class is defined in this source file.
QTEST_GUILESS_MAIN(tst_XmlValueReader)
#include "tst_xmlvaluereader.moc"
