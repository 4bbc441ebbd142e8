/*
 * Fixes the exact bytes that BinaryEncoder writes and checks that BinaryDecoder reads them back. A
 * table row packs a value into a Field, which can write it and can also decode it and write the
 * result again, so one test function serves all value types and compares bytes instead of values.
 * The remaining tests cover damaged input, the file header and the translation of namespace
 * indexes. The data types that structure and union values need are registered once for the whole
 * class.
 */
#include "core/namespaceglobals.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaoptionset.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/xmltext.h"
#include "modelfiles/binarydecoder.h"
#include "modelfiles/binaryencoder.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QDomDocument>
#include <QTest>

#include <functional>

using namespace Qt::StringLiterals;

namespace {

// The position in this list is the index in the stream, the value is the index in the loaded
// model. Namespace 2 is therefore stored as 1 and read back as 2.
const QList<quint16> Namespaces{ 0, 2 };

/// One kind of field: how a value of it is written, and how it is read and then written again.
struct Field
{
    // Writes the value held by the closure.
    std::function<void(BinaryEncoder &)> write;
    // Returns whether reading succeeded. It writes in either case, so the output means something
    // only when the result is true.
    std::function<bool(BinaryDecoder &, BinaryEncoder &)> copy;
};

// T comes from the value and the reader, while the writer's parameter type is deduced separately,
// because some writers take a value and others a const reference. The name argument is passed
// empty; no name appears in the expected bytes.
template <typename T, typename Argument>
Field field(void (AbstractEncoder::*write)(const QString &, Argument),
            bool (AbstractDecoder::*read)(const QString &, T &), const T &value)
{
    // Captures by copy, since the value passed to field() is often a temporary that is gone when
    // the test runs.
    return { [=](BinaryEncoder &encoder) { (encoder.*write)({}, value); },
             [=](BinaryDecoder &decoder, BinaryEncoder &encoder) {
                 // The braces give numbers and bools a defined value, which matters because the
                 // copy is written even after a failed read.
                 T copy{};
                 const bool isRead = (decoder.*read)({}, copy);
                 (encoder.*write)({}, copy);
                 return isRead;
             } };
}

/// An array of two equal values, which is read with their data type.
template <typename T>
Field typedArray(void (AbstractEncoder::*write)(const QString &, const QList<T> &),
                 bool (AbstractDecoder::*read)(const QString &, QList<T> &, const UaNodeId &),
                 const T &value)
{
    return { [=](BinaryEncoder &encoder) {
                (encoder.*write)({}, { value, value });
            },
             [=](BinaryDecoder &decoder, BinaryEncoder &encoder) {
                 QList<T> copy;
                 // The elements are stored without their type, so the reader has to be told which
                 // data type to build.
                 const bool isRead = (decoder.*read)({}, copy, value.dataTypeId());
                 (encoder.*write)({}, copy);
                 return isRead;
             } };
}

// QDataStream writes big-endian by default and stores floating point numbers in double precision,
// which explains the byte order and the width of floats in the expected values.
QByteArray encoded(const std::function<void(BinaryEncoder &)> &write)
{
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    BinaryEncoder encoder(&stream, Namespaces);
    write(encoder);
    return bytes;
}

// Its text in the stream is ten characters and a line feed, thus 22 (0x16) bytes in UTF-16.
QDomElement element()
{
    QDomDocument document;
    document.setContent(u"<a b=\"1\"/>"_s);
    return document.documentElement();
}

} // namespace

class tst_BinaryEncoder : public QObject
{
    Q_OBJECT

private slots:
    // Runs once, so the rows and all tests share these types. S gets an encoding node and U gets
    // none, which decides the id written in front of their values.
    void initTestCase()
    {
        DataTypes::createBase();
        UaDataType *structure
            = DataTypes::addStructure(BaseNodeId::Structure, { 1, 2 }, u"S"_s,
                                      { DataTypes::field(u"a"_s, BaseNodeId::Int32) });
        DataTypes::addEncoding(structure, u"Default Binary"_s);
        DataTypes::addStructure(BaseNodeId::Union, { 2, 2 }, u"U"_s,
                                { DataTypes::field(u"a"_s, BaseNodeId::Int32) });
    }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    // The spaces in the hex text just separate the parts of a value and are removed before
    // comparison. Letters must be lower case, as toHex() produces them.
    void bytes_data()
    {
        QTest::addColumn<Field>("field");
        QTest::addColumn<QByteArray>("hex");
        using E = AbstractEncoder;
        using D = AbstractDecoder;

        const auto row = [](const char *name, const Field &field, const char *hex) {
            QTest::newRow(name) << field << QByteArray(hex).replace(' ', "");
        };
        row("Boolean", field(&E::writeBoolean, &D::readBoolean, true), "01");
        row("Int8", field(&E::writeInt8, &D::readInt8, qint8(-2)), "fe");
        row("UInt8", field(&E::writeUInt8, &D::readUInt8, quint8(254)), "fe");
        row("Int16", field(&E::writeInt16, &D::readInt16, qint16(-2)), "fffe");
        // 258 is 0x0102, so this row shows that the high byte comes first.
        row("UInt16", field(&E::writeUInt16, &D::readUInt16, quint16(258)), "0102");
        row("Int32", field(&E::writeInt32, &D::readInt32, -2), "fffffffe");
        row("UInt32", field(&E::writeUInt32, &D::readUInt32, 258U), "00000102");
        row("Int64", field(&E::writeInt64, &D::readInt64, qint64(-2)), "fffffffffffffffe");
        row("UInt64", field(&E::writeUInt64, &D::readUInt64, quint64(258)), "0000000000000102");
        row("Double", field(&E::writeDouble, &D::readDouble, 1.5), "3ff8000000000000");
        // A float is widened to a double, so 1.5F has the same bytes as 1.5.
        row("Float takes eight bytes", field(&E::writeFloat, &D::readFloat, 1.5F),
            "3ff8000000000000");
        // The length counts bytes, not characters: é takes two bytes in UTF-8, so two characters
        // give 3.
        row("String in UTF-8", field(&E::writeString, &D::readString, u"aé"_s), "00000003 61c3a9");
        // A null string is stored as length ffffffff and an empty one as 0, so the difference
        // survives the round trip.
        row("null String", field(&E::writeString, &D::readString, QString()), "ffffffff");
        row("empty String", field(&E::writeString, &D::readString, u""_s), "00000000");
        row("ByteString", field(&E::writeByteString, &D::readByteString, "\x01\xff"_ba),
            "00000002 01ff");
        row("Guid",
            field(&E::writeGuid, &D::readGuid, QUuid(u"6f9619ff-8b86-d011-b42d-00c04fc964ff"_s)),
            "6f9619ff8b86d011b42d00c04fc964ff");
        // Stored as Julian day, milliseconds since midnight and a time spec byte. 6 May 2014 is
        // day 2456784 (0x257cd0), 07:08:09 is 25689000 ms (0x0187fba8), and 02 marks UTC.
        row("UTC time",
            field(&E::writeDateTime, &D::readDateTime,
                  QDateTime({ 2014, 5, 6 }, { 7, 8, 9 }, Qt::UTC)),
            "00257cd0 0187fba8 02");
        // 09:08:09 at two hours east is 07:08:09 UTC. The bytes equal those of the row above, so
        // the offset itself is not kept.
        row("time with an offset as UTC",
            field(&E::writeDateTime, &D::readDateTime,
                  QDateTime({ 2014, 5, 6 }, { 9, 8, 9 }, Qt::OffsetFromUTC, 7200)),
            "00257cd0 0187fba8 02");
        // The clock time is written unconverted and marked ff, so the expected bytes do not depend
        // on the time zone of the machine.
        row("local time",
            field(&E::writeDateTime, &D::readDateTime,
                  QDateTime({ 2014, 5, 6 }, { 7, 8, 9 }, Qt::LocalTime)),
            "00257cd0 0187fba8 ff");
        row("no time", field(&E::writeDateTime, &D::readDateTime, QDateTime()),
            "00000000 ffffffff ff");
        row("StatusCode", field(&E::writeStatusCode, &D::readStatusCode, UaStatusCode(0x80010000)),
            "80010000");
        // The namespace position takes two bytes, the kind of identifier four, then the identifier
        // follows: 85 is 0x55. The kinds in these rows are 0 for numbers, 1 for strings, 2 for
        // Guids and 3 for byte strings.
        row("numeric NodeId", field(&E::writeNodeId, &D::readNodeId, UaNodeId(85, 2)),
            "0001 00000000 00000055");
        // The text of a string identifier is UTF-16 with its length in bytes, unlike a plain
        // String, which is UTF-8.
        row("string NodeId", field(&E::writeNodeId, &D::readNodeId, UaNodeId(u"ab"_s, 0)),
            "0000 00000001 00000004 0061 0062");
        row("Guid NodeId",
            field(&E::writeNodeId, &D::readNodeId,
                  UaNodeId(QUuid(u"6f9619ff-8b86-d011-b42d-00c04fc964ff"_s), 2)),
            "0001 00000002 6f9619ff8b86d011b42d00c04fc964ff");
        row("byte string NodeId", field(&E::writeNodeId, &D::readNodeId, UaNodeId("ab"_ba, 2)),
            "0001 00000003 00000002 6162");
        // The name after the namespace position is UTF-8, so two letters have length 2.
        row("QualifiedName",
            field(&E::writeQualifiedName, &D::readQualifiedName, UaQualifiedName(u"ab"_s, 2)),
            "0001 00000002 6162");
        // The locale is written before the text, though the constructor takes the text first.
        row("LocalizedText",
            field(&E::writeLocalizedText, &D::readLocalizedText, UaLocalizedText(u"ab"_s, u"c"_s)),
            "00000001 63 00000002 6162");
        row("DomNode", field(&E::writeDomNode, &D::readDomNode, QDomNode(element())),
            "00000016 003c 0061 0020 0062 003d 0022 0031 0022 002f 003e 000a");

        // Arrays start with a four-byte element count, followed by the elements without
        // separators.
        row("Boolean array",
            field(&E::writeBooleanArray, &D::readBooleanArray, QList{ true, false }),
            "00000002 01 00");
        row("Int8 array", field(&E::writeInt8Array, &D::readInt8Array, QList<qint8>{ -1 }),
            "00000001 ff");
        row("UInt8 array", field(&E::writeUInt8Array, &D::readUInt8Array, QList<quint8>{ 1 }),
            "00000001 01");
        row("Int16 array", field(&E::writeInt16Array, &D::readInt16Array, QList<qint16>{ -1 }),
            "00000001 ffff");
        row("UInt16 array", field(&E::writeUInt16Array, &D::readUInt16Array, QList<quint16>{ 1 }),
            "00000001 0001");
        row("Int32 array", field(&E::writeInt32Array, &D::readInt32Array, QList{ 1, 2 }),
            "00000002 00000001 00000002");
        row("UInt32 array", field(&E::writeUInt32Array, &D::readUInt32Array, QList{ 1U }),
            "00000001 00000001");
        row("Int64 array", field(&E::writeInt64Array, &D::readInt64Array, QList<qint64>{ 1 }),
            "00000001 0000000000000001");
        row("UInt64 array", field(&E::writeUInt64Array, &D::readUInt64Array, QList<quint64>{ 1 }),
            "00000001 0000000000000001");
        row("Double array", field(&E::writeDoubleArray, &D::readDoubleArray, QList{ 1.5 }),
            "00000001 3ff8000000000000");
        row("Float array", field(&E::writeFloatArray, &D::readFloatArray, QList{ 1.5F }),
            "00000001 3ff8000000000000");
        // Strings in an array are UTF-16, so "ab" takes four bytes here and two as a single
        // String. A null element stays null.
        row("String array in UTF-16",
            field(&E::writeStringArray, &D::readStringArray, QStringList{ u"ab"_s, QString() }),
            "00000002 00000004 00610062 ffffffff");
        row("ByteString array",
            field(&E::writeByteStringArray, &D::readByteStringArray, QList{ "a"_ba }),
            "00000001 00000001 61");
        row("Guid array", field(&E::writeGuidArray, &D::readGuidArray, QList{ QUuid() }),
            "00000001 00000000000000000000000000000000");
        row("DateTime array",
            field(&E::writeDateTimeArray, &D::readDateTimeArray, QList{ QDateTime() }),
            "00000001 00000000 ffffffff ff");
        row("StatusCode array",
            field(&E::writeStatusCodeArray, &D::readStatusCodeArray, QList{ UaStatusCode(1) }),
            "00000001 00000001");
        row("NodeId array",
            field(&E::writeNodeIdArray, &D::readNodeIdArray, QList{ UaNodeId(85, 2) }),
            "00000001 0001 00000000 00000055");
        row("QualifiedName array",
            field(&E::writeQualifiedNameArray, &D::readQualifiedNameArray,
                  QList{ UaQualifiedName(u"a"_s, 2) }),
            "00000001 0001 00000001 61");
        row("LocalizedText array",
            field(&E::writeLocalizedTextArray, &D::readLocalizedTextArray,
                  QList{ UaLocalizedText(u"a"_s, {}) }),
            "00000001 ffffffff 00000001 61");
        row("DomNode array",
            field(&E::writeDomNodes, &D::readDomNodes, QList<QDomNode>{ element() }),
            "00000001 00000016 003c 0061 0020 0062 003d 0022 0031 0022 002f 003e 000a");

        // A variant is a four-byte type code, a null flag byte and the content.
        const auto variant = [&row](const char *name, const QVariant &value, const char *hex) {
            row(name, field(&E::writeVariant, &D::readVariant, value), hex);
        };
        // Even an empty variant has content after its flag, the length of a null string. Leaving
        // it out would shift whatever follows.
        variant("empty variant", {}, "00000000 01 ffffffff");
        variant("variant of a bool", true, "00000001 00 01");
        variant("variant of an int", -2, "00000002 00 fffffffe");
        variant("variant of an unsigned int", 2U, "00000003 00 00000002");
        variant("variant of a long", qint64(2), "00000004 00 0000000000000002");
        variant("variant of an unsigned long", quint64(2), "00000005 00 0000000000000002");
        variant("variant of a double", 0.5, "00000006 00 3fe0000000000000");
        // The content has the width of a double, so only the type code tells the reader to return
        // a float.
        variant("variant of a float", 0.5F, "00000087 00 3fe0000000000000");
        variant("variant of a text", u"ab"_s, "0000000a 00 00000004 00610062");
        // The null flag stays 00; that the text is null is told by its length alone.
        variant("variant of a null text", QString(), "0000000a 00 ffffffff");
        variant("variant of texts", QStringList{ u"a"_s }, "0000000b 00 00000001 00000002 0061");
        variant("variant of bytes", "ab"_ba, "0000000c 00 00000002 6162");
        variant("variant of a time", QDateTime({ 2014, 5, 6 }, { 7, 8, 9 }, Qt::UTC),
                "00000010 00 00257cd0 0187fba8 02");
        // The elements are complete variants with their own code and flag, so a list can mix
        // types.
        variant("variant of variants", QVariantList{ 1, 0.5F },
                "00000009 00 00000002 00000002 00 00000001 00000087 00 3fe0000000000000");

        // An extension object starts with a node id and a four-byte number for the kind of body,
        // and the body follows. Without content, all of these are zero.
        const auto object
            = [&row](const char *name, const UaExtensionObject &value, const char *hex) {
                  row(name, field(&E::writeExtensionObject, &D::readExtensionObject, value), hex);
              };
        object("extension object without content", UaExtensionObject(),
               "0000 00000000 00000000 00000000");
        UaArgument argument;
        argument.setName(u"a"_s);
        argument.setDataTypeId(BaseNodeId::Int32);
        argument.setValueRank(1);
        argument.setArrayDimensions({ 3 });
        // The body holds the name in UTF-8, two null strings, the node id of Int32 (6), the value
        // rank 1, and one array dimension of 3.
        object("Argument", UaExtensionObject(argument),
               "0000 00000000 00000128 00000001 00000001 61 ffffffff ffffffff "
               "0000 00000000 00000006 00000001 00000001 00000003");
        object("Range", UaExtensionObject(UaRange(0.5, 1.5)),
               "0000 00000000 00000374 00000002 3fe0000000000000 3ff8000000000000");
        UaEUInformation unit;
        unit.setUnitId(7);
        object("EUInformation", UaExtensionObject(unit),
               "0000 00000000 00000377 00000003 ffffffff 00000007 ffffffff ffffffff ffffffff "
               "ffffffff");
        UaEnumValueType enumValue;
        enumValue.setValue(-1);
        // The value takes eight bytes, so -1 becomes sixteen f digits.
        object("EnumValueType", UaExtensionObject(enumValue),
               "0000 00000000 00001daa 00000006 ffffffffffffffff ffffffff ffffffff ffffffff "
               "ffffffff");
        object("OptionSet", UaExtensionObject(UaOptionSet("\x01"_ba, "\x03"_ba)),
               "0000 00000000 000031d3 0000000b 00000001 01 00000001 03");
        // The given bytes are stored unchanged behind their length, under the given node id 5 with
        // namespace 2 stored as 1.
        object("binary body", UaExtensionObject("ab"_ba, UaNodeId(5, 2)),
               "0001 00000000 00000005 00000009 00000002 6162");
        object("XML body", UaExtensionObject(element(), UaNodeId(5, 2)),
               "0001 00000000 00000005 0000000a "
               "00000016 003c 0061 0020 0062 003d 0022 0031 0022 002f 003e 000a");
        UaGenericValue structure(UaNodeId(1, 2));
        structure.setField(u"a"_s, UaValue(5));
        UaExtensionObject structureObject;
        structureObject.setGenericValue(structure);
        // The id is 0x2711 (10001), not the 1 of the data type, because S has an encoding node.
        // The length 4 covers the single Int32 field.
        object("structure as binary body", structureObject,
               "0001 00000000 00002711 00000009 00000004 00000005");
        UaUnion choice(UaNodeId(2, 2));
        choice.setField(u"a"_s, UaValue(5));
        UaExtensionObject unionObject;
        unionObject.setUnion(choice);
        // Without an encoding node the data type's own id, 2, is written. The body is 8 bytes: the
        // number of the chosen field, counted from 1, and its value 5.
        object("union of a type without encodings", unionObject,
               "0001 00000000 00000002 00000009 00000008 00000001 00000005");
        row("extension object array",
            field(&E::writeExtensionObjectArray, &D::readExtensionObjectArray,
                  QList{ structureObject }),
            "00000001 0001 00000000 00002711 00000009 00000004 00000005");
        // Elements of a typed array have no node id, kind or length, just their fields. The
        // extension object array above repeats all three for its element.
        row("structure array",
            typedArray(&E::writeGenericValueArray, &D::readGenericValueArray, structure),
            "00000002 00000005 00000005");
        // The number of the chosen field is repeated for each union, as elements may choose
        // differently.
        row("union array", typedArray(&E::writeUnionArray, &D::readUnionArray, choice),
            "00000002 00000001 00000005 00000001 00000005");
    }
    // Checks three things for a row: the bytes written, that decoding and writing again gives the
    // same bytes, and that input cut at any point is refused.
    void bytes()
    {
        QFETCH(const Field, field);
        QFETCH(const QByteArray, hex);
        const QByteArray bytes = encoded(field.write);
        QCOMPARE(bytes.toHex(), hex);

        // Decodes from the given bytes and returns what is written again. The reading happens
        // inside the callback of encoded(), so the number of bytes left is taken after that call.
        const auto copy = [&field](const QByteArray &bytes, bool &isRead, qint64 &rest) {
            ByteReader reader(bytes);
            BinaryDecoder decoder(&reader);
            decoder.setNamespaceList(Namespaces);
            QByteArray again
                = encoded([&](BinaryEncoder &encoder) { isRead = field.copy(decoder, encoder); });
            rest = reader.bytesLeft();
            return again;
        };
        bool isRead = false;
        qint64 rest = -1;
        // The three extra bytes must be left over. A decoder that reads too far would disturb the
        // next value in a real stream.
        QCOMPARE(copy(bytes + "end", isRead, rest).toHex(), hex);
        QVERIFY(isRead);
        QCOMPARE(rest, 3);
        // Tries each shorter length from 0 up. The bytes written again are ignored, since just the
        // refusal counts.
        for (qsizetype length = 0; length < bytes.size(); ++length) {
            copy(bytes.left(length), isRead, rest);
            QVERIFY(!isRead);
        }
    }

    // These inputs are wrong in content, not merely cut short. "long list" claims ffffffff
    // elements and "long text" fffffffe bytes with little data behind them. "odd text" has enough
    // data, but 3 bytes are no whole number of UTF-16 units.
    void damagedData_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::newRow("unknown variant code") << QByteArray::fromHex("0000000800ffffffff");
        QTest::newRow("type of the toolkit") << QByteArray::fromHex("000000410000000000");
        QTest::newRow("list in a list") << QByteArray::fromHex("0000000900000000010000000900");
        QTest::newRow("long list") << QByteArray::fromHex("0000000900ffffffff0000000100");
        QTest::newRow("long text") << QByteArray::fromHex("0000000a00fffffffe0061");
        QTest::newRow("odd text") << QByteArray::fromHex("0000000a00000000030061006200");
    }
    void damagedData()
    {
        QFETCH(const QByteArray, bytes);
        ByteReader reader(bytes);
        BinaryDecoder decoder(&reader);
        QVariant value;
        QVERIFY(!decoder.readVariant({}, value));
        int after = 7;
        // A failed read must stop the decoder for good. In the first row four bytes remain after
        // code and flag, enough for an Int32, yet the next read has to fail and leave its target
        // at 7.
        QVERIFY(!decoder.readInt32({}, after));
        QCOMPARE(after, 7);
    }

    // The header is twelve bytes: magic number, version and encoding, four each. Versions 0 to 3
    // are accepted; ffffffff must not slip through as a version below 3. The last row lacks one
    // byte.
    void headerCheck_data()
    {
        QTest::addColumn<QByteArray>("header");
        QTest::addColumn<bool>("accepted");
        QTest::newRow("current") << "4bcddc620000000300000000"_ba << true;
        QTest::newRow("oldest") << "4bcddc620000000000000000"_ba << true;
        QTest::newRow("newer") << "4bcddc620000000400000000"_ba << false;
        QTest::newRow("negative version") << "4bcddc62ffffffff00000000"_ba << false;
        QTest::newRow("other magic number") << "4bcddc630000000300000000"_ba << false;
        QTest::newRow("other encoding") << "4bcddc620000000300000001"_ba << false;
        QTest::newRow("cut") << "4bcddc6200000003000000"_ba << false;
    }
    void headerCheck()
    {
        QFETCH(const QByteArray, header);
        ByteReader reader(QByteArray::fromHex(header));
        QTEST(BinaryDecoder(&reader).initialize(), "accepted");
    }

    // A namespace missing from the list is appended to the mapping if it is not above the highest
    // one allowed, and replaced with a warning if it is.
    void namespacesOfOtherModels()
    {
        TraceLines trace;
        QByteArray bytes;
        QDataStream stream(&bytes, QIODevice::WriteOnly);
        BinaryEncoder encoder(&stream, Namespaces);
        encoder.setHighestNamespace(2);
        encoder.writeNodeId({}, UaNodeId(7, 1));
        // Namespace 1 is new and gets position 2, behind 0 and 2, so the id starts with 0002.
        // Readers need the extended mapping to translate it back.
        QCOMPARE(bytes.toHex(), "00020000000000000007"_ba);
        QCOMPARE(encoder.namespaceMapping(), (QList<quint16>{ 0, 2, 1 }));
        QVERIFY(trace.take().isEmpty());

        bytes.clear();
        // Clearing the array does not move the buffer's position, so without this the next bytes
        // would land behind a gap.
        stream.device()->seek(0);
        encoder.writeNodeId({}, UaNodeId(7, 3));
        encoder.writeQualifiedName({}, UaQualifiedName(u"a"_s, 3));
        // Namespace 3 is above the limit of 2. The node id becomes a null id, while the name is
        // kept and put at position 1, which is namespace 2. The mapping must not grow.
        QCOMPARE(bytes.toHex(),
                 "00000000000000000000"
                 "00010000000161"_ba);
        QCOMPARE(encoder.namespaceMapping().size(), 3);
        QCOMPARE(trace.take().count(u'\n'), 2);
    }

    // The same limit applies to ids and names inside an XML body. The bytes are compared with
    // those of a body that already holds the replacements, a null id and name index 2.
    void higherModelInAnXmlBody()
    {
        const auto stored = [](const QString &id, int nameIndex) {
            const QDomDocument body = XmlText::toDocument(
                u"<a xmlns='%1'><Identifier>%2</Identifier><NamespaceIndex>%3</NamespaceIndex></a>"_s
                    .arg(NamespaceGlobals::Schema_OPC_UA_Types, id, QString::number(nameIndex)));
            return encoded([&body](BinaryEncoder &encoder) {
                encoder.setHighestNamespace(2);
                encoder.writeExtensionObject({}, { body.documentElement(), UaNodeId(5, 2) });
            });
        };
        TraceLines trace;
        QCOMPARE(stored(u"ns=3;i=7"_s, 3), stored(u"i=0"_s, 2));
        // Both warnings come from the first body; the second one has nothing above the limit.
        QCOMPARE(trace.take().count(u'\n'), 2);
    }

    // Stream position 9 has no entry in a list of two. Reading still succeeds, but differently:
    // the node id keeps 85 and falls back to namespace 0 with a message, while the qualified name
    // keeps the index 9 as it was stored.
    void namespaceOutsideTheList()
    {
        TraceLines trace;
        const auto bytes = QByteArray::fromHex("0009 00000000 00000055 0009 00000001 61");
        ByteReader reader(bytes);
        BinaryDecoder decoder(&reader);
        decoder.setNamespaceList(Namespaces);
        UaNodeId nodeId;
        UaQualifiedName name;
        QVERIFY(decoder.readNodeId({}, nodeId));
        QCOMPARE(nodeId, UaNodeId(85, 0));
        QCOMPARE(trace.take(), u"Reading invalid namespace index\n"_s);
        QVERIFY(decoder.readQualifiedName({}, name));
        QCOMPARE(name, UaQualifiedName(u"a"_s, 9));
    }
};

QTEST_GUILESS_MAIN(tst_BinaryEncoder)
#include "tst_binaryencoder.moc"
