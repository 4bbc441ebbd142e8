/*
 * Checks the exact XML that XmlEncoder writes and that XmlDecoder reads it back. For plain fields
 * a table pairs writer and reader methods; fields() writes a value, compares the text, parses it
 * anew, decodes it and encodes the copy, which must give the same text. The remaining tests look
 * at extension objects, namespace numbers, prefixes and types that XML or the schemas cannot name.
 * Those that need data types create them first and delete the nodes at their end.
 */
#include "core/namespaceglobals.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/ualocalizedtext.h"
#include "core/uaoptionset.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/xmltext.h"
#include "nodeset/xmldecoder.h"
#include "nodeset/xmlencoder.h"
#include "support/datatypes.h"

#include <QTest>

#include <functional>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

/// One kind of field: how a value of it is written, and how it is read and then written again.
struct Field
{
    std::function<void(XmlEncoder &)> write;
    // Returns whether the value was read. The copy is written in either case.
    std::function<bool(XmlDecoder &, XmlEncoder &)> copy;
};

// T is deduced from both the reader and the value, and the two must agree, hence spellings like
// qint8(-5) or QList<quint8> in the table. Argument is deduced apart from it, so a writer may take
// its value by copy or by reference.
template <typename T, typename Argument>
Field field(void (AbstractEncoder::*write)(const QString &, Argument),
            bool (AbstractDecoder::*read)(const QString &, T &), const T &value)
{
    // Captured by copy, since the functions run long after the row and its temporary value are
    // gone.
    return { [=](XmlEncoder &encoder) { (encoder.*write)(u"F"_s, value); },
             [=](XmlDecoder &decoder, XmlEncoder &encoder) {
                 // Starts from a default value, so nothing of the original can slip into the
                 // second text.
                 T copy{};
                 const bool isRead = (decoder.*read)(u"F"_s, copy);
                 (encoder.*write)(u"F"_s, copy);
                 return isRead;
             } };
}

/// What is written below an element of the namespace "urn:u", without that element.
struct Body
{
    Body() { m_document.appendChild(m_document.createElement(u"B"_s)); }

    void write(const std::function<void(XmlEncoder &)> &write)
    {
        XmlEncoder encoder(m_document.documentElement());
        // Place in the list is the number in the file, the entry is the loaded index: index 2 is
        // written as ns=1.
        encoder.setNamespaceMapping({ 0, 2 });
        // The field "F" is written in this namespace, which is why the expected texts start with
        // it.
        encoder.pushNamespace(u"urn:u"_s);
        write(encoder);
        encoder.popNamespace();
    }
    // Lines are joined without their ends, so expected texts can be given in one piece. Blanks at
    // the start of a line remain.
    [[nodiscard]] QString text() const
    {
        QString text;
        const QString lines = XmlText::fromNode(m_document.documentElement().firstChild(), 0);
        for (const QString &line : lines.split(u'\n'))
            text += line;
        return text;
    }

    QDomDocument m_document;
};

} // namespace

class tst_XmlEncoder : public QObject
{
    Q_OBJECT

private slots:
    void fields_data();
    void fields();
    void extensionObjects_data();
    void extensionObjects();
    void namespacesAreNumbered();
    void prefixOfNodeSetFiles();
    void copiesXmlBodies();
    void typesOfAnyName();
    void numbersOfAnyEnumeration();
    void valuesNameAnEncoding();
};

void tst_XmlEncoder::fields_data()
{
    QTest::addColumn<Field>("field");
    QTest::addColumn<QString>("content");
    using E = AbstractEncoder;
    using D = AbstractDecoder;

    const auto row = [](const char *name, const Field &field, const char *content) {
        QTest::newRow(name) << field << QString::fromLatin1(content);
    };
    const double infinity = std::numeric_limits<double>::infinity();
    // Mixed case and braces on purpose: the expected text is lower case and has no braces.
    const QUuid guid(u"{12345678-9ABC-def0-1234-56789abcdef0}"_s);
    row("Boolean", field(&E::writeBoolean, &D::readBoolean, true), "true");
    row("SByte", field(&E::writeInt8, &D::readInt8, qint8(-5)), "-5");
    // The highest value, 2^64 - 1, which a detour through a signed type would turn into -1.
    row("UInt64", field(&E::writeUInt64, &D::readUInt64, ~quint64(0)), "18446744073709551615");
    // Six significant digits would give 1.23457e+06, so this needs more precision and no exponent.
    row("Double", field(&E::writeDouble, &D::readDouble, 1234567.5), "1234567.5");
    row("infinity", field(&E::writeDouble, &D::readDouble, -infinity), "-INF");
    // Widened to a double, 0.1f would be written as 0.10000000149011612.
    row("Float", field(&E::writeFloat, &D::readFloat, 0.1f), "0.1");
    // NaN is unequal to itself. It can be in this table because fields() compares texts and not
    // values.
    row("not a number",
        field(&E::writeFloat, &D::readFloat, std::numeric_limits<float>::quiet_NaN()), "NaN");
    row("String", field(&E::writeString, &D::readString, u"a<b"_s), "a&lt;b");
    row("ByteString", field(&E::writeByteString, &D::readByteString, "ab"_ba), "YWI=");
    row("DateTime",
        field(&E::writeDateTime, &D::readDateTime, QDateTime({ 2014, 5, 6 }, { 7, 8 }, Qt::UTC)),
        "2014-05-06T07:08:00Z");
    // The offset of 7200 seconds is taken off, 07:08:09.250 becomes 05:08:09.250. The fraction
    // appears only where there is one, compare the row before.
    row("DateTime with an offset",
        field(&E::writeDateTime, &D::readDateTime,
              QDateTime({ 2014, 5, 6 }, { 7, 8, 9, 250 }, Qt::OffsetFromUTC, 7200)),
        "2014-05-06T05:08:09.250Z");
    row("Guid", field(&E::writeGuid, &D::readGuid, guid),
        "<String>12345678-9abc-def0-1234-56789abcdef0</String>");
    // Loaded namespace 2 is number 1 in the file, and the semicolon in the identifier needs no
    // escape.
    row("NodeId", field(&E::writeNodeId, &D::readNodeId, UaNodeId(u"a;b"_s, 2)),
        "<Identifier>ns=1;s=a;b</Identifier>");
    row("QualifiedName",
        field(&E::writeQualifiedName, &D::readQualifiedName, UaQualifiedName(u"Motor"_s, 2)),
        "<NamespaceIndex>1</NamespaceIndex><Name>Motor</Name>");
    row("LocalizedText",
        field(&E::writeLocalizedText, &D::readLocalizedText, UaLocalizedText("Pump")),
        "<Text>Pump</Text>");
    // 2147483648 is one more than a signed 32-bit number can hold.
    row("StatusCode", field(&E::writeStatusCode, &D::readStatusCode, UaStatusCode(0x80000000)),
        "<Code>2147483648</Code>");
    row("Boolean array", field(&E::writeBooleanArray, &D::readBooleanArray, QList{ true, false }),
        "<Boolean>true</Boolean><Boolean>false</Boolean>");
    // Elements of an array bear the OPC UA name of the type, Byte and not UInt8.
    row("Byte array", field(&E::writeUInt8Array, &D::readUInt8Array, QList<quint8>{ 0, 255 }),
        "<Byte>0</Byte><Byte>255</Byte>");
    row("String array", field(&E::writeStringArray, &D::readStringArray, QStringList{ u"a"_s }),
        "<String>a</String>");
    row("ByteString array",
        field(&E::writeByteStringArray, &D::readByteStringArray, QList{ "ab"_ba }),
        "<ByteString>YWI=</ByteString>");
    row("Guid array", field(&E::writeGuidArray, &D::readGuidArray, QList{ guid }),
        "<Guid><String>12345678-9abc-def0-1234-56789abcdef0</String></Guid>");
    row("NodeId array",
        field(&E::writeNodeIdArray, &D::readNodeIdArray, QList{ UaNodeId(5, 0), UaNodeId(6, 2) }),
        "<NodeId><Identifier>i=5</Identifier></NodeId>"
        "<NodeId><Identifier>ns=1;i=6</Identifier></NodeId>");
    // An empty text keeps its empty element. Without it the list would come back with one entry
    // instead of two.
    row("LocalizedText array",
        field(&E::writeLocalizedTextArray, &D::readLocalizedTextArray,
              QList{ UaLocalizedText(), UaLocalizedText(u"a"_s, u"en"_s) }),
        "<LocalizedText/><LocalizedText><Locale>en</Locale><Text>a</Text></LocalizedText>");
}

void tst_XmlEncoder::fields()
{
    QFETCH(const Field, field);
    QFETCH(const QString, content);
    Body body;
    body.write(field.write);
    // Each child of the field declares its namespace, which is that of the OPC UA types.
    QString text = body.text();
    text.remove(u" xmlns=\"%1\""_s.arg(NamespaceGlobals::Schema_OPC_UA_Types));
    QCOMPARE(text, u"<F xmlns=\"urn:u\">%1</F>"_s.arg(content));

    // Parsed from text again, so the decoder sees what a file would contain and not the nodes that
    // the encoder made.
    const QDomDocument document = XmlText::toDocument(XmlText::fromNode(body.m_document));
    XmlDecoder decoder(document.documentElement());
    // The same list as in Body::write(), so ns=1 leads back to index 2.
    decoder.setNamespaceList({ 0, 2 });
    decoder.pushNamespace(u"urn:u"_s);
    Body copy;
    // QVERIFY only leaves the lambda here, but the failure is recorded for the test all the same.
    copy.write([&](XmlEncoder &encoder) { QVERIFY(field.copy(decoder, encoder)); });
    QCOMPARE(copy.text(), body.text());
}

void tst_XmlEncoder::extensionObjects_data()
{
    QTest::addColumn<UaExtensionObject>("object");
    QTest::addColumn<QString>("content");
    // The data type is of loaded namespace 2 and becomes ns=1. The empty description is still
    // written as an empty element.
    QTest::newRow("argument")
        << UaExtensionObject(UaArgument(u"Speed"_s, {}, { 7, 2 }, 1, { 3 }))
        << u"<TypeId><Identifier>i=297</Identifier></TypeId><Body><Argument><Name>Speed</Name>"
           "<DataType><Identifier>ns=1;i=7</Identifier></DataType><ValueRank>1</ValueRank>"
           "<ArrayDimensions><UInt32>3</UInt32></ArrayDimensions><Description/></Argument></Body>"_s;
    // The upper limit must appear with all its digits, not rounded or with an exponent.
    QTest::newRow("range") << UaExtensionObject(UaRange(0, 2147483647))
                           << u"<TypeId><Identifier>i=885</Identifier></TypeId>"
                              "<Body><Range><Low>0</Low><High>2147483647</High></Range></Body>"_s;
    QTest::newRow("unit") << UaExtensionObject(UaEUInformation(u"urn:x"_s, -1, {}, {}))
                          << u"<TypeId><Identifier>i=888</Identifier></TypeId><Body>"
                             "<EUInformation><NamespaceUri>urn:x</NamespaceUri>"
                             "<UnitId>-1</UnitId><DisplayName/><Description/></EUInformation>"
                             "</Body>"_s;
    // 5000000000 does not fit into 32 bits, so the value has to stay a 64-bit number up to the
    // text.
    QTest::newRow("enumeration value")
        << UaExtensionObject(UaEnumValueType(5000000000, UaLocalizedText("On"), {}))
        << u"<TypeId><Identifier>i=7616</Identifier></TypeId><Body><EnumValueType>"
           "<Value>5000000000</Value><DisplayName><Text>On</Text></DisplayName><Description/>"
           "</EnumValueType></Body>"_s;
    QTest::newRow("option set")
        << UaExtensionObject(UaOptionSet("\x01"_ba, "\x03"_ba))
        << u"<TypeId><Identifier>i=12757</Identifier></TypeId>"
           "<Body><OptionSet><Value>AQ==</Value><ValidBits>Aw==</ValidBits></OptionSet></Body>"_s;
}

void tst_XmlEncoder::extensionObjects()
{
    QFETCH(const UaExtensionObject, object);
    QFETCH(const QString, content);
    Body body;
    body.write([&](XmlEncoder &encoder) {
        // With the types namespace on top, the field itself belongs to it. One declaration at "F"
        // then covers all the content, and the text is compared without removing any.
        encoder.pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
        encoder.writeExtensionObject(u"F"_s, object);
    });
    QCOMPARE(body.text(),
             u"<F xmlns=\"%1\">%2</F>"_s.arg(NamespaceGlobals::Schema_OPC_UA_Types, content));
}

void tst_XmlEncoder::namespacesAreNumbered()
{
    QDomDocument document;
    document.appendChild(document.createElement(u"B"_s));
    XmlEncoder encoder(document.documentElement());
    encoder.setNamespaceMapping({ 0, 4 });
    encoder.pushNamespace({});
    // Index 4 is at place 1 and becomes ns=1. Index 7 is not in the mapping: it is appended at
    // place 2 when first met, and the second 7 reuses that place.
    for (const quint16 index : { 0, 7, 4, 7 })
        encoder.writeNodeId(u"F"_s, { 5, index });
    QCOMPARE(encoder.namespaceMapping(), (QList<quint16>{ 0, 4, 7 }));
    // The text of the root joins those of the four fields. Index 0 is written without a namespace.
    QCOMPARE(document.documentElement().text(), u"i=5ns=2;i=5ns=1;i=5ns=2;i=5"_s);
}

void tst_XmlEncoder::prefixOfNodeSetFiles()
{
    Body body;
    body.write([](XmlEncoder &encoder) {
        // With a prefix set, names bear "uax:" and the elements have no declarations of their own.
        encoder.setTypesPrefix(u"uax"_s);
        encoder.pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
        encoder.writeByteStringArray(u"ListOfByteString"_s,
                                     { QByteArray(60, 'a'), QByteArray(61, 'a') });
    });
    // 60 bytes make 20 groups of four Base64 characters, 80 in all, and stay in one piece. The
    // 61st byte adds "YQ==", and that text is split after its 81st character, which shows as eight
    // blanks.
    const QString line = QString(20, u'x').replace(u'x', u"YWFh"_s);
    QCOMPARE(body.text(),
             u"<uax:ListOfByteString><uax:ByteString>%1</uax:ByteString>"
             "<uax:ByteString>%1Y        Q==</uax:ByteString></uax:ListOfByteString>"_s.arg(line));
}

/// Values share their bodies with the loaded model, which a writer must leave whole.
void tst_XmlEncoder::copiesXmlBodies()
{
    const QDomDocument source = XmlText::toDocument(u"<Own xmlns='urn:o'><A/></Own>"_s);
    const UaExtensionObject object(source.documentElement(), { 9, 2 });
    // QDomNode is a handle to shared data, and inserting a node moves it. The second round shows
    // whether the first one left the body as it was.
    for (int i = 0; i < 2; ++i) {
        Body body;
        body.write([&](XmlEncoder &encoder) { encoder.writeExtensionObject(u"F"_s, object); });
        QVERIFY(body.text().contains("<Own xmlns=\"urn:o\"><A/></Own>"_L1));
    }
}

/// XML has no elements like "3D point".
void tst_XmlEncoder::typesOfAnyName()
{
    const UaNodeId id(1, 0);
    DataTypes::createBase();
    // An XML name can neither start with a digit nor contain a blank.
    DataTypes::addStructure(BaseNodeId::Structure, id, u"3D point"_s,
                            { DataTypes::field(u"X"_s, BaseNodeId::Double) });
    Body body;
    body.write([&id](XmlEncoder &encoder) {
        encoder.writeGenericValueArray(u"F"_s, { UaGenericValue(id) });
    });
    // Parsing is part of the check: with the type name as an element name, the text would not be
    // well-formed.
    const QDomDocument written = XmlText::toDocument(XmlText::fromNode(body.m_document));
    XmlDecoder decoder(written.documentElement());
    decoder.pushNamespace(u"urn:u"_s);
    QList<UaGenericValue> values;
    QVERIFY(decoder.readGenericValueArray(u"F"_s, values, id));
    QCOMPARE(values.size(), 1);
    // The data types are nodes in a store for the whole program, and the next test creates its
    // own.
    ZuVideNode::deleteAll();
}

/// The schemas have no element for them.
void tst_XmlEncoder::numbersOfAnyEnumeration()
{
    DataTypes::createBase();
    // The base type gets an empty definition, so the number 2 has no entry that could name it.
    UaDataType::findDataType(BaseNodeId::Enumeration)->setDefinition(DataTypes::enumeration({}));
    Body body;
    body.write([](XmlEncoder &encoder) {
        encoder.writeEnumeratedArray(u"F"_s, { 2 }, BaseNodeId::Enumeration);
    });
    // The blank after the name is the start of the namespace declaration, which only has to
    // follow, whatever it is.
    QVERIFY(body.text().contains("<Int32 "_L1));
    ZuVideNode::deleteAll();
}

/// By that, servers know the value. Models of other makers may lack the one for XML.
void tst_XmlEncoder::valuesNameAnEncoding()
{
    const UaNodeId id(1, 0);
    DataTypes::createBase();
    UaDataType *type = DataTypes::addStructure(BaseNodeId::Structure, id, u"Point"_s,
                                               { DataTypes::field(u"X"_s, BaseNodeId::Double) });
    UaExtensionObject object;
    object.setGenericValue(UaGenericValue(id));
    // The object stays the same while encodings are added to its type, so the id must be looked up
    // anew at each writing.
    const auto writesTypeId = [&object](const QString &expected) {
        Body body;
        body.write([&](XmlEncoder &encoder) { encoder.writeExtensionObject(u"F"_s, object); });
        return body.text().contains(u"<Identifier>%1</Identifier>"_s.arg(expected));
    };
    // Without any encoding, the id of the data type itself is written.
    QVERIFY(writesTypeId(u"i=1"_s));
    DataTypes::addEncoding(type, u"Default Binary"_s);
    // The binary encoding is named only as long as there is none for XML. Once that is added
    // below, it is preferred.
    QVERIFY(writesTypeId(u"i=10001"_s));
    DataTypes::addEncoding(type, u"Default XML"_s);
    QVERIFY(writesTypeId(u"i=20001"_s));
    ZuVideNode::deleteAll();
}

QTEST_GUILESS_MAIN(tst_XmlEncoder)
#include "tst_xmlencoder.moc"
