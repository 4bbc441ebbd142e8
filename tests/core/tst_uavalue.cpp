/*
 * Covers UaValue, which holds one value or an array of some type: its bytes in model files, type
 * numbers and names, equality, text forms, conversions and null rules. Table rows supply the
 * values, array() builds the lists, and encoded() and decoded() carry a value through
 * BinaryEncoder and BinaryDecoder in memory. The fixed bytes in bytes_data() guard the stored
 * format, which a round trip alone cannot: a change made to both encoder and decoder would still
 * pass it.
 */
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uavalue.h"
#include "modelfiles/binarydecoder.h"
#include "modelfiles/binaryencoder.h"

#include <QTest>

using namespace Qt::StringLiterals;

Q_DECLARE_METATYPE(UaValue)

class tst_UaValue : public QObject
{
    Q_OBJECT

private slots:
    void bytes_data();
    void bytes();
    void damagedCounts();
    void scalars_data();
    void scalars();
    void arrays_data();
    void arrays();
    void defaultIsNull();
    void newTypeBringsItsDefault();
    void settersLeaveCopiesAlone();
    void enumerationKeepsTheShape();
    void nullExtensionObjects();
    void integersKeepTheirBits();
    void singleValuesAreNoLists();
    void numbersAsStrings();
};

// The list setters are members that change a value in place; this gives back the filled value, so
// a table row can hold it as one expression.
static UaValue array(auto setter, const auto &values)
{
    UaValue value;
    (value.*setter)(values);
    return value;
}

// Shared by encoder and decoder, so that namespace indexes mean the same on both sides; the rows
// use none above 2.
static const QList<quint16> s_namespaces = { 0, 1, 2 };

static QByteArray encoded(const UaValue &value)
{
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    BinaryEncoder encoder(&stream, s_namespaces);
    value.encode(&encoder);
    return bytes;
}

static UaValue decoded(const QByteArray &bytes)
{
    ByteReader reader(bytes);
    BinaryDecoder decoder(&reader);
    decoder.setNamespaceList(s_namespaces);
    // Starts as Int32 5 rather than null, so a decode() that changes nothing is noticed, even for
    // the Null row.
    UaValue value(5);
    value.decode(&decoder);
    return value;
}

/// Model files of all versions hold these bytes.
void tst_UaValue::bytes_data()
{
    QTest::addColumn<UaValue>("value");
    QTest::addColumn<QByteArray>("hex");
    // The first word is the type number, the second the shape: 0x0e is 14, the number
    // scalars_data() expects for Null, and 0 stands for a scalar, 1 for an array. Null has nothing
    // after them.
    QTest::newRow("Null") << UaValue() << "0000000e 00000000"_ba;
    QTest::newRow("Int32") << UaValue(5) << "00000009 00000000 00000002 00 00000005"_ba;
    QTest::newRow("Float array") << array(&UaValue::toListOfFloat, QList{ 0.5f })
                                 << "00000005 00000001 00000009 00 00000001 00000087 00 "
                                    "3fe0000000000000"_ba;
    QTest::newRow("DateTime") << UaValue(QDateTime({ 2014, 5, 6 }, { 7, 8, 9 }, Qt::UTC))
                              << "00000003 00000000 00000010 00 00257cd0 0187fba8 02"_ba;
    QTest::newRow("StatusCode, without the code")
        << UaValue(UaStatusCode(7)) << "00000010 00000000"_ba;
}

void tst_UaValue::bytes()
{
    QFETCH(const UaValue, value);
    QFETCH(QByteArray, hex);
    QCOMPARE(encoded(value).toHex(), hex.replace(' ', ""));
}

void tst_UaValue::damagedCounts()
{
    // Type 0x0c is 12, LocalizedText, here as an array with a count of ffffffff. The list must
    // come out empty instead of the count being followed.
    const QByteArray texts = QByteArray::fromHex("0000000c 00000001 ffffffff");
    QCOMPARE(decoded(texts).listOfLocalizedTexts().size(), 0);
    // 0x63 is 99, which is no known type. Decoding keeps the number as it is.
    QCOMPARE(int(decoded(QByteArray::fromHex("00000063 00000000")).type()), 99);
}

void tst_UaValue::scalars_data()
{
    QTest::addColumn<UaValue>("value");
    QTest::addColumn<int>("type");
    QTest::addColumn<QString>("typeName");
    QTest::addColumn<QString>("text");

    // Plain numbers, not enum names: they are stored in files, so renumbering the enum has to fail
    // here.
    const auto row = [](const UaValue &value, int type, const QString &name, const QString &text) {
        QTest::newRow(qPrintable(name)) << value << type << name << text;
    };
    UaValue enumeration;
    enumeration.toEnumeration(-3);
    const QUuid guid(u"{12345678-9abc-def0-1234-56789abcdef0}"_s);
    const UaLocalizedText text(u"Pump"_s, u"en"_s);
    row(UaValue(false), 0, u"Bool"_s, u"false"_s);
    row(UaValue("abc"_ba), 1, u"ByteString"_s, u"YWJj"_s);
    row(UaValue(QDateTime({ 2014, 5, 6 }, { 7, 8, 9 })), 3, u"DateTime"_s,
        u"2014-05-06T07:08:09"_s);
    // 1e7 is shown with an exponent, while numbersAsStrings() expects 100000 in full from
    // getString().
    row(UaValue(1e7), 4, u"Double"_s, u"1e+07"_s);
    row(UaValue(0.1f), 5, u"Float"_s, u"0.1"_s);
    row(UaValue(guid), 6, u"Guid"_s, u"{12345678-9abc-def0-1234-56789abcdef0}"_s);
    row(UaValue(qint8(-5)), 7, u"Int8"_s, u"-5"_s);
    row(UaValue(qint16(-300)), 8, u"Int16"_s, u"-300"_s);
    row(UaValue(2147483647), 9, u"Int32"_s, u"2147483647"_s);
    row(UaValue(qint64(-9000000000)), 10, u"Int64"_s, u"-9000000000"_s);
    // The object shows the localized text it holds, but without the locale that the LocalizedText
    // row below puts in front.
    row(UaValue(UaEUInformation({}, 4408652, text, {})), 11, u"ExtensionObject"_s, u"Pump"_s);
    row(UaValue(text), 12, u"LocalizedText"_s, u"en;Pump"_s);
    row(UaValue(UaNodeId(5, 2)), 13, u"NodeId"_s, u"2:5"_s);
    row(UaValue(), 14, u"Null"_s, u"Null"_s);
    row(UaValue(UaQualifiedName(u"Motor"_s, 2)), 15, u"QualifiedName"_s, u"2:Motor"_s);
    row(UaValue(UaStatusCode(0x80000000)), 16, u"StatusCode"_s, u"StatusCode"_s);
    row(UaValue(u"a b"_s), 17, u"String"_s, u"a b"_s);
    row(UaValue(quint8(200)), 18, u"Byte"_s, u"200"_s);
    row(UaValue(quint16(60000)), 19, u"UInt16"_s, u"60000"_s);
    // Above 2147483647, so a detour through a signed 32-bit integer would show.
    row(UaValue(quint32(4000000000)), 20, u"UInt32"_s, u"4000000000"_s);
    row(UaValue(~quint64(0)), 21, u"UInt64"_s, u"18446744073709551615"_s);
    row(enumeration, 22, u"Enumeration"_s, u"-3"_s);
}

void tst_UaValue::scalars()
{
    QFETCH(const UaValue, value);
    QTEST(int(value.type()), "type");
    QTEST(value.typeName(), "typeName");
    // Despite its name, setString() is called on a const value: it returns the text form.
    QTEST(value.setString(), "text");
    QCOMPARE(value.arrayType(), UaValue::Scalar);
    QCOMPARE(value.arrayLength(), 1);
    if (value.type() != UaValue::StatusCode) // is not stored
        QVERIFY(decoded(encoded(value)) == value);

    // Same content, other shape: equality has to look at the array type as well.
    UaValue changed = value;
    changed.setArrayType(UaValue::Array);
    QVERIFY(!(changed == value));
}

void tst_UaValue::arrays_data()
{
    QTest::addColumn<UaValue>("value");
    QTest::addColumn<UaValue>("shorter");
    QTest::addColumn<QString>("typeName");

    // values.mid(1) drops the first element. arrays() counts on lengths 2 and 1, so each list here
    // must have exactly two elements.
    const auto row = [](auto setter, const auto &values, const char *name) {
        QTest::newRow(name) << array(setter, values) << array(setter, values.mid(1))
                            << QString::fromLatin1(name);
    };
    row(&UaValue::toListOfBoolean, QList{ true, false }, "ListOfBool");
    row(&UaValue::toListOfByteString, QList{ "a"_ba, "b"_ba }, "ListOfByteString");
    row(&UaValue::toListOfDateTime, QList{ QDateTime(), QDateTime({ 2014, 5, 6 }, {}) },
        "ListOfDateTime");
    row(&UaValue::toListOfDouble, QList{ 0.5, 1.5 }, "ListOfDouble");
    row(&UaValue::toListOfFloat, QList{ 0.5f, 1.5f }, "ListOfFloat");
    row(&UaValue::toListOfGuids, QList{ QUuid(), QUuid::createUuid() }, "ListOfGuid");
    row(&UaValue::toListOfSByte, QList<qint8>{ -1, 2 }, "ListOfInt8");
    row(&UaValue::toListOfInt16, QList<qint16>{ -1, 2 }, "ListOfInt16");
    row(&UaValue::toListOfInt32, QList{ -1, 2 }, "ListOfInt32");
    row(&UaValue::toListOfInt64, QList<qint64>{ -1, 2 }, "ListOfInt64");
    row(&UaValue::toListOfEnumValues, QList{ UaEnumValueType(), UaEnumValueType(1, {}, {}) },
        "ListOfExtensionObject");
    row(&UaValue::toListOfLocalizedTexts, QList{ UaLocalizedText("a"), UaLocalizedText("b") },
        "ListOfLocalizedText");
    row(&UaValue::toListOfNodeIds, QList{ UaNodeId(1, 1), UaNodeId(2, 2) }, "ListOfNodeId");
    row(&UaValue::toListOfQualifiedNames, QList{ UaQualifiedName(), UaQualifiedName(u"b"_s, 1) },
        "ListOfQualifiedName");
    row(&UaValue::toListOfStatusCodes, QList{ UaStatusCode(), UaStatusCode(5) },
        "ListOfStatusCode");
    row(&UaValue::toListOfString, QStringList{ u"a"_s, u"b"_s }, "ListOfString");
    row(&UaValue::toListOfByte, QList<quint8>{ 1, 255 }, "ListOfByte");
    row(&UaValue::toListOfUInt16, QList<quint16>{ 1, 65535 }, "ListOfUInt16");
    row(&UaValue::toListOfUInt32, QList<quint32>{ 1, 2 }, "ListOfUInt32");
    row(&UaValue::toListOfUInt64, QList<quint64>{ 1, ~quint64(0) }, "ListOfUInt64");
    row(&UaValue::toListOfEnumerations, QList{ 1, 2 }, "ListOfEnumeration");
}

void tst_UaValue::arrays()
{
    QFETCH(const UaValue, value);
    QFETCH(const UaValue, shorter);
    QTEST(value.typeName(), "typeName");
    QCOMPARE(value.setString(), u"Array"_s);
    bool isArray = false;
    // A scalar has length 1 as well, so the flag is what tells it from a one-element array.
    QCOMPARE(value.arrayLength(&isArray), 2);
    QVERIFY(isArray);
    QCOMPARE(shorter.arrayLength(), 1);
    QVERIFY(!(value == shorter));
    if (value.type() != UaValue::StatusCode) // is not stored
        QVERIFY(decoded(encoded(value)) == value);

    UaValue copy = value;
    copy.setArrayType(UaValue::Scalar); // detaches
    QCOMPARE(value.arrayLength(), 2);
}

void tst_UaValue::defaultIsNull()
{
    UaValue value;
    QVERIFY(value.isNull());
    QVERIFY(value == UaValue());
    // Null stays Null as an array: no elements, an empty text instead of "Array" and no "ListOf"
    // before the name.
    value.setArrayType(UaValue::Array);
    QCOMPARE(value.arrayLength(), 0);
    QCOMPARE(value.setString(), QString());
    QCOMPARE(value.typeName(), u"Null"_s);
}

void tst_UaValue::newTypeBringsItsDefault()
{
    UaValue value(u"12"_s);
    // The old content is dropped, not converted: "12" becomes 0, not 12.
    value.setValueType(UaValue::Int32);
    QVERIFY(value == UaValue(0));
    value.setValueType(UaValue::Float);
    QVERIFY(value == UaValue(0.0f));
    value.setArrayType(UaValue::Array);
    value.setValueType(UaValue::ValueType(99)); // as a damaged file may have it
    QCOMPARE(value.arrayLength(), 0);
    QCOMPARE(value.typeName(), u"ListOf"_s);
}

void tst_UaValue::settersLeaveCopiesAlone()
{
    UaValue value = array(&UaValue::toListOfNodeIds, QList{ UaNodeId(1, 1), UaNodeId(2, 1) });
    const UaValue copy = value;
    // Writing a single id over an array replaces the list; read as a list, it then has one
    // element. The copy made before keeps its two.
    value.toNodeId(UaNodeId(3, 1));
    QCOMPARE(value.listOfNodeIds().size(), 1);
    QVERIFY(value.nodeId() == UaNodeId(3, 1));
    QCOMPARE(copy.listOfNodeIds().size(), 2);
    QCOMPARE(copy.arrayType(), UaValue::Array);
}

void tst_UaValue::enumerationKeepsTheShape()
{
    UaValue value = array(&UaValue::toListOfInt32, QList{ 1, 2 });
    // toEnumeration() sets the number but leaves the array type, so a value that was an array
    // still says Array.
    value.toEnumeration(3);
    QCOMPARE(value.arrayType(), UaValue::Array);
    QCOMPARE(value.getInt32(), 3);
}

/// An array counts as null only when none of its objects has a type.
void tst_UaValue::nullExtensionObjects()
{
    QVERIFY(UaValue(QList<UaExtensionObject>()).isNull());
    QVERIFY(UaValue(QList{ UaExtensionObject() }).isNull());
    // One object with a type is enough, even next to an empty one; a default UaRange already has a
    // type.
    QVERIFY(!UaValue(QList{ UaExtensionObject(), UaExtensionObject(UaRange()) }).isNull());
    QVERIFY(!UaValue(UaRange()).isNull());
}

void tst_UaValue::integersKeepTheirBits()
{
    QCOMPARE(UaValue(~quint64(0)).getUInt64(), ~quint64(0));
    QCOMPARE(UaValue(~quint64(0)).getInt64(), qint64(-1));
    // Values that are too large are cut to their low bits: 300 - 256 = 44, and 200 - 256 = -56 as
    // a signed byte.
    QCOMPARE(UaValue(300).getUInt8(), quint8(44));
    QCOMPARE(UaValue(200).getInt8(), qint8(-56));
    const QList<quint64> large = { 1, ~quint64(0) };
    QCOMPARE(array(&UaValue::toListOfUInt64, large).listOfUInt64(), large);
    const QList<quint8> bytes = { 0, 255 };
    QCOMPARE(array(&UaValue::toListOfByte, bytes).listOfByte(), bytes);
}

void tst_UaValue::singleValuesAreNoLists()
{
    // A byte string is not taken for a list of Byte. A single text gives a list of one from
    // listOfString(), but nothing from listOfInt32().
    QVERIFY(UaValue("ab"_ba).listOfByte().isEmpty());
    UaValue text(u"abc"_s);
    QVERIFY(text.listOfInt32().isEmpty());
    QCOMPARE(text.listOfString(), QStringList{ u"abc"_s });
    // Switching the shape does not wrap "abc" into a list; the array starts empty.
    text.setArrayType(UaValue::Array);
    QCOMPARE(text.arrayLength(), 0);
}

void tst_UaValue::numbersAsStrings()
{
    // The float is printed as such: widened to double, 0.1f is about 0.1000000015.
    QCOMPARE(UaValue(0.1f).getString(), u"0.1"_s);
    QCOMPARE(UaValue(100000.0).getString(), u"100000"_s);
}

QTEST_GUILESS_MAIN(tst_UaValue)
#include "tst_uavalue.moc"
