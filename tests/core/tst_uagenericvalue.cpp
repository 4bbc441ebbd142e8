/*
 * Checks generic values, which hold the fields of a structure as its data type defines them: their
 * defaults, copies and comparison, and the way through binary and XML bodies and back. init()
 * creates a model with three namespaces, and the tests add their data types and encodings before
 * they make a value. readBack() writes a value as binary and reads the bytes again through
 * fromBody(), so most tests need just one comparison. Several of them are about bodies that could
 * be read in two ways, with or without a mask for optional fields. Values refer to their data
 * type, which the last test deletes under them.
 */
#include "core/changevalues.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "core/xmltext.h"
#include "nodeset/xmlencoder.h"
#include "project/loadedmodels.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QDomElement>
#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

// Index and entry agree, so bodies keep their namespace indexes. xmlBody() uses another list to
// test the translation.
static const QList<quint16> allNamespaces{ 0, 1, 2 };

static UaValue objectValue(const UaExtensionObject &object)
{
    UaValue value;
    value.toExtensionObject(object);
    return value;
}

// Range gets no class of its own this way. The object stays a generic value even for types that
// have one.
static UaExtensionObject structureObject(const UaGenericValue &value)
{
    UaExtensionObject object;
    object.setGenericValue(value);
    return object;
}

// A body is read by the id of its encoding. The Default Binary encoding of 3001 is 13001, so the
// type must have got that encoding through addEncoding() before.
static UaGenericValue fromBody(const UaNodeId &dataTypeId, const QByteArray &body)
{
    return { UaNodeId(dataTypeId.numeric() + 10000, dataTypeId.namespaceIndex()), allNamespaces,
             body };
}

static UaGenericValue readBack(const UaGenericValue &value)
{
    return fromBody(value.dataTypeId(), value.toByteArray(allNamespaces));
}

class tst_UaGenericValue : public QObject
{
    Q_OBJECT

private slots:
    void init() { createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a"_s, u"urn:b/"_s }); }
    void cleanup() { clearLoadedModels(); }

    void optionalFieldsInABody_data()
    {
        QTest::addColumn<UaValue>("text");
        QTest::addColumn<QByteArray>("body");
        // The parts are the mask 1, a as 5, the length 1, the letter x as 78 and 0.5. Numbers have
        // their highest byte first, and the Float takes eight bytes. In the next row the mask is 0
        // and the text is left out altogether, without even a length.
        QTest::newRow("set") << UaValue(u"x"_s)
                             << QByteArray("000000010000000500000001783fe0000000000000");
        QTest::newRow("not set") << UaValue() << QByteArray("00000000000000053fe0000000000000");
    }
    void optionalFieldsInABody()
    {
        QFETCH(const UaValue, text);
        QFETCH(const QByteArray, body);
        UaDataType *type = addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Sample"_s,
                                        { field(u"a"_s, BaseNodeId::Int32),
                                          optionalField(u"b"_s, BaseNodeId::String),
                                          field(u"c"_s, BaseNodeId::Float) });
        addEncoding(type, u"Default Binary"_s);

        UaGenericValue value({ 3001, 1 });
        value.setField(u"a"_s, UaValue(5));
        value.setField(u"b"_s, text);
        value.setField(u"c"_s, UaValue(0.5F));
        QCOMPARE(value.toByteArray(allNamespaces), QByteArray::fromHex(body));
        // The bytes alone do not show that the reader uses the mask, so the value also has to come
        // back.
        QVERIFY(readBack(value) == value);
    }

    void inheritedOptionalFields_data()
    {
        QTest::addColumn<bool>("isSet");
        QTest::addColumn<int>("bytes");
        // Outer inherits o and m as well, so the body has two m of 4 bytes each, one of its own
        // and one inside inner. With neither o set, nothing else is written.
        QTest::newRow("not set, without masks") << false << 8;
        // Setting o in inner alone brings a mask for both structures: two masks make 8 bytes, the
        // two m another 8 and the one o 4, which is 20.
        QTest::newRow("set, with masks") << true << 2 * 4 + 8 + 4;
    }
    /// A structure without optional fields of its own, alone and inside another one.
    void inheritedOptionalFields()
    {
        QFETCH(const bool, isSet);
        QFETCH(const int, bytes);
        addStructure(
            BaseNodeId::Structure, { 3001, 1 }, u"Base"_s,
            { optionalField(u"o"_s, BaseNodeId::Int32), field(u"m"_s, BaseNodeId::Int32) });
        addStructure(UaNodeId(3001, 1), { 3002, 1 }, u"Derived"_s, {});
        UaDataType *outer = addStructure(UaNodeId(3002, 1), { 3003, 1 }, u"Outer"_s,
                                         { field(u"inner"_s, UaNodeId(3002, 1)) });
        addEncoding(outer, u"Default Binary"_s);

        // Only m is needed in both rows. The m of the outer value keeps its default 0.
        UaGenericValue inner({ 3002, 1 });
        inner.setField(u"m"_s, UaValue(7));
        if (isSet)
            inner.setField(u"o"_s, UaValue(3));
        UaGenericValue value({ 3003, 1 });
        value.setField(u"inner"_s, objectValue(structureObject(inner)));
        QCOMPARE(value.toByteArray(allNamespaces).size(), bytes);
        QVERIFY(readBack(value) == value);
    }

    /// Read without its mask, the body is a text of as many bytes as the mask says.
    void bodyWithMasksIsNotMistaken()
    {
        QList<DaField *> fields{ field(u"id"_s, BaseNodeId::String) };
        for (int i = 0; i < 5; ++i)
            fields.append(optionalField(u"o%1"_s.arg(i), BaseNodeId::Int32));
        addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Base"_s, fields);
        addEncoding(addStructure(UaNodeId(3001, 1), { 3002, 1 }, u"Derived"_s, {}),
                    u"Default Binary"_s);

        UaGenericValue value({ 3002, 1 });
        value.setField(u"id"_s, UaValue(u"12345678"_s));
        // Field o4 is the fifth optional one, so the mask is 16. Behind it come the length 8,
        // eight letters and the number 7, which are 4 + 8 + 4 = 16 bytes. Taken as the length of
        // the id, the mask would use up the body exactly, so the reader cannot go by the size
        // alone.
        value.setField(u"o4"_s, UaValue(7));
        QVERIFY(readBack(value) == value);
    }

    void bodyOfAnotherDefinition_data()
    {
        QTest::addColumn<QList<int>>("types");
        QTest::addColumn<bool>("fits");
        using enum BaseNodeId;
        QTest::newRow("same") << QList<int>{ int(Int32), int(Boolean) } << true;
        // The body has 5 bytes, four for the number 5 and one for true. With one field less a byte
        // is left over, and with one more the bytes run out. Neither may pass as decoded.
        QTest::newRow("one less") << QList<int>{ int(Int32) } << false;
        QTest::newRow("one more") << QList<int>{ int(Int32), int(Boolean), int(Int32) } << false;
    }
    void bodyOfAnotherDefinition()
    {
        QFETCH(const QList<int>, types);
        QFETCH(const bool, fits);
        add(BaseNodeId::BaseDataType, BaseNodeId::Boolean, u"Boolean"_s);
        QList<DaField *> fields;
        for (const int type : types)
            fields.append(field(u"f%1"_s.arg(fields.size()), UaNodeId(quint32(type), 0)));
        addEncoding(addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Sample"_s, fields),
                    u"Default Binary"_s);
        UaExtensionObject object(QByteArray::fromHex("0000000501"), { 13001, 1 });
        QCOMPARE(object.decode(allNamespaces), fits);
        QCOMPARE(object.type() == UaExtensionObject::GenericValue, fits);
        // The bytes are dropped once the fields hold the content, and kept if the definition does
        // not fit.
        QCOMPARE(object.binary().isEmpty(), fits);
    }

    /// An empty array is not the same as none.
    void optionalArrayOfStructures()
    {
        UaDataType *type = addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Route"_s,
                                        { field(u"stops"_s, BaseNodeId::Range, 1, true) });
        addEncoding(type, u"Default Binary"_s);
        UaGenericValue value({ 3001, 1 });
        // A field that was never set is null. The empty list below still has the type of its
        // items, and the body must keep the two apart.
        QCOMPARE(readBack(value).field(u"stops"_s).type(), UaValue::Null);
        value.setField(u"stops"_s, UaValue(QList<UaExtensionObject>()));
        QCOMPARE(readBack(value).field(u"stops"_s).type(), UaValue::ExtensionObject);
    }

    /// Read without its mask, the body has a union with a wrong switch.
    void onlyTheRightFormOfABodyReportsFaults()
    {
        addStructure(BaseNodeId::Union, { 3003, 1 }, u"Choice"_s, {});
        addStructure(
            BaseNodeId::Structure, { 3001, 1 }, u"Base"_s,
            { field(u"choice"_s, UaNodeId(3003, 1)), optionalField(u"o"_s, BaseNodeId::Int32) });
        addEncoding(addStructure(UaNodeId(3001, 1), { 3002, 1 }, u"Derived"_s, {}),
                    u"Default Binary"_s);

        UaGenericValue value({ 3002, 1 });
        // Setting o makes the mask 1. Taken as the switch of Choice, that 1 would select a field,
        // and Choice has none.
        value.setField(u"o"_s, UaValue(7));
        TraceLines trace;
        QVERIFY(readBack(value) == value);
        // The reader may try the wrong form on its way, but what it finds there must not reach the
        // trace.
        QCOMPARE(trace.take(), QString());
    }

    void fieldsOfOneNameAreChangedOnceEach()
    {
        addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Base"_s,
                     { field(u"n"_s, BaseNodeId::Int32) });
        addStructure(UaNodeId(3001, 1), { 3002, 1 }, u"Derived"_s,
                     { field(u"n"_s, BaseNodeId::Int32) });
        UaValue value = objectValue(structureObject(UaGenericValue({ 3002, 1 })));
        // The function returns whether it changed the part, and anything other than an Int32 is
        // passed over.
        changeValues(value, [](UaValue &part) {
            const bool isNumber = part.type() == UaValue::Int32;
            if (isNumber)
                part.toInt32(part.getInt32() + 1);
            return isNumber;
        });
        // Both fields start at 0 and must end at 1. Access by the name n would reach the same
        // field twice and give 2 and 0.
        QVERIFY(value.extensionObject().genericeValue().values() == QList<UaValue>(2, UaValue(1)));
    }

    /// Scalars and arrays of all types that a field can have, each with content.
    void everyTypeOfField()
    {
        const QDateTime time({ 2014, 7, 6 }, { 7, 8, 9 }, Qt::UTC);
        // A version 5 UUID is computed from its name, so the test uses the same one in each run.
        const QUuid guid = QUuid::createUuidV5(QUuid(), u"x"_s);
        add(BaseNodeId::Enumeration, { 3002, 1 }, u"Color"_s, enumeration({ { u"Red"_s, 5 } }));
        const std::pair<BaseNodeId, UaValue> scalars[]{
            { BaseNodeId::Boolean, UaValue(true) },
            { BaseNodeId::SByte, UaValue(qint8(-1)) },
            { BaseNodeId::Byte, UaValue(quint8(200)) },
            { BaseNodeId::Int16, UaValue(qint16(-300)) },
            { BaseNodeId::UInt16, UaValue(quint16(65000)) },
            { BaseNodeId::Int32, UaValue(-70000) },
            { BaseNodeId::UInt32, UaValue(4000000000U) },
            { BaseNodeId::Int64, UaValue(qint64(-5000000000)) },
            { BaseNodeId::UInt64, UaValue(~quint64(0)) },
            { BaseNodeId::Float, UaValue(0.1F) },
            { BaseNodeId::Double, UaValue(0.1) },
            { BaseNodeId::String, UaValue(u"ä"_s) },
            { BaseNodeId::DateTime, UaValue(time) },
            { BaseNodeId::Guid, UaValue(guid) },
            { BaseNodeId::ByteString, UaValue("\x01\x02"_ba) },
            { BaseNodeId::NodeId, UaValue(UaNodeId(u"n"_s, 2)) },
            { BaseNodeId::StatusCode, UaValue(UaStatusCode(0x80000000U)) },
            { BaseNodeId::QualifiedName, UaValue(UaQualifiedName(u"q"_s, 2)) },
            { BaseNodeId::LocalizedText, UaValue(UaLocalizedText(u"t"_s, u"en"_s)) },
            { BaseNodeId::Structure, objectValue(UaExtensionObject(UaRange(1, 2))) },
        };
        auto *definition = new DaStructure;
        // The number of the data type in the field name lets the second loop over the scalars find
        // the field again, and it shows in the message when a comparison fails.
        for (const auto &[id, value] : scalars)
            definition->addField(field(u"f%1"_s.arg(quint32(id)), id));
        definition->addField(field(u"color"_s, UaNodeId(3002, 1)));
        definition->addField(field(u"texts"_s, BaseNodeId::String, 1));
        definition->addField(field(u"colors"_s, UaNodeId(3002, 1), 1));
        definition->addField(field(u"bytes"_s, BaseNodeId::Byte, 1));
        definition->addField(field(u"ranges"_s, BaseNodeId::Range, 1));
        definition->addField(field(u"samples"_s, BaseNodeId::DataValue, 1)); // never has content
        definition->addField(field(u"options"_s, UaNodeId(3003, 1), 1));
        auto *bits = enumeration({ { u"A"_s, 0 }, { u"B"_s, 1 } });
        add(BaseNodeId::OptionSet, { 3003, 1 }, u"Options"_s, bits);
        UaDataType *type = add(BaseNodeId::Structure, { 3001, 1 }, u"All"_s, definition);
        addEncoding(type, u"Default Binary"_s);
        addEncoding(type, u"Default XML"_s);

        UaGenericValue value({ 3001, 1 });
        // This round has defaults only, before any field gets content.
        QVERIFY(readBack(value) == value);
        for (const auto &[id, content] : scalars)
            value.setField(u"f%1"_s.arg(quint32(id)), content);
        UaValue color;
        color.toEnumeration(5);
        value.setField(u"color"_s, color);
        UaValue texts;
        texts.toListOfString({ u"a"_s, QString(u""_s) });
        value.setField(u"texts"_s, texts);
        UaValue colors;
        // Color defines 5 but not 6. A number without a name has to survive as well.
        colors.toListOfEnumerations({ 5, 6 });
        value.setField(u"colors"_s, colors);
        UaValue bytes;
        bytes.toListOfByte({ 1, 255 });
        value.setField(u"bytes"_s, bytes);
        value.setField(u"ranges"_s,
                       UaValue(QList{ structureObject(UaGenericValue(BaseNodeId::Range)) }));

        // B is bit 1, so the value 2 is the set with only B in it.
        value.setField(u"options"_s,
                       UaValue(QList{ UaExtensionObject(UaOptionSet("\x02"_ba, bits)) }));

        const UaGenericValue fromBinary = readBack(value);
        // Comparing field by field names the one that differs, which a comparison of the whole
        // values would not.
        for (int i = 0; i < definition->numChildren(); ++i) {
            const DaField *field = definition->child(i);
            QVERIFY2(fromBinary.field(field) == value.field(field), qPrintable(field->name()));
        }

        QDomDocument document;
        QDomElement parent = document.createElement(u"Body"_s);
        document.appendChild(parent);
        XmlEncoder encoder(parent);
        // The encoder needs the mapping and the current namespace before it writes the value. The
        // namespace is the one of type 3001, whose fields are read back below.
        encoder.setNamespaceMapping(allNamespaces);
        encoder.pushNamespace(UaNodeId::xsdNamespaceUri(1));
        encoder.writeGenericValue(u"All"_s, value);
        // Going through text and the parser shows what a file would give back, not just what the
        // document in memory holds.
        const QDomDocument parsed = XmlText::toDocument(XmlText::fromNode(document));
        // The element All is the first child of Body, and 23001 is the Default XML encoding of
        // type 3001.
        const UaGenericValue fromXml({ 23001, 1 }, allNamespaces,
                                     parsed.documentElement().firstChildElement());
        for (int i = 0; i < definition->numChildren(); ++i) {
            const DaField *field = definition->child(i);
            if (field->dataTypeId() != BaseNodeId::Structure) // stays an XML body until later
                QVERIFY2(fromXml.field(field) == value.field(field), qPrintable(field->name()));
        }
    }

    void defaults()
    {
        add(BaseNodeId::Enumeration, { 3002, 1 }, u"Color"_s, enumeration({ { u"Red"_s, 5 } }));
        add(BaseNodeId::OptionSet, { 3004, 1 }, u"Options"_s,
            enumeration({ { u"A"_s, 0 }, { u"B"_s, 1 } }));
        addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Sample"_s,
                     { field(u"range"_s, BaseNodeId::Range), field(u"color"_s, UaNodeId(3002, 1)),
                       field(u"options"_s, UaNodeId(3004, 1)),
                       optionalField(u"number"_s, BaseNodeId::Int32) });
        const UaGenericValue value({ 3001, 1 });
        // A structure in a field starts as a value with its own fields, here Low and High, and not
        // as an empty object.
        QCOMPARE(value.field(u"range"_s).extensionObject().genericeValue().values().size(), 2);
        // The default is the first value that Color defines. It has no 0.
        QCOMPARE(value.field(u"color"_s).getInt32(), 5);
        // The bits 0 and 1 are defined, which makes 1 + 2 = 3.
        QCOMPARE(value.field(u"options"_s).extensionObject().optionSet().validBits(), "\x03"_ba);
        QVERIFY(value.field(u"number"_s).isNull());
    }

    /// Structures that have classes of their own are written by the fields of their data types.
    void structuresWithOwnClassesInFields()
    {
        UaDataType *type = addStructure(
            BaseNodeId::Structure, { 3001, 1 }, u"Sample"_s,
            { field(u"one"_s, BaseNodeId::Range), field(u"many"_s, BaseNodeId::Range, 1),
              field(u"bits"_s, BaseNodeId::OptionSet), field(u"end"_s, BaseNodeId::Int32) });
        addEncoding(type, u"Default Binary"_s);
        UaGenericValue value({ 3001, 1 });
        value.setField(u"one"_s, objectValue(UaExtensionObject(UaRange(1, 2))));
        // The second item has no structure at all. It must still count as an item and not shift
        // what follows.
        value.setField(u"many"_s,
                       UaValue(QList{ UaExtensionObject(UaRange(3, 4)), UaExtensionObject() }));
        const UaOptionSet bits("\x01"_ba, "\x03"_ba);
        value.setField(u"bits"_s, objectValue(UaExtensionObject(bits)));
        value.setField(u"end"_s, UaValue(99));

        const UaGenericValue read = readBack(value);
        // The body does not say which class wrote it, so the range comes back as a generic value.
        // The option set below is read back as an option set.
        const UaGenericValue one = read.field(u"one"_s).extensionObject().genericeValue();
        QCOMPARE(one.field(u"High"_s).getDouble(), 2.0);
        const QList<UaExtensionObject> many = read.field(u"many"_s).listOfExtensionObjects();
        QCOMPARE(many.size(), 2);
        QCOMPARE(many.first().genericeValue().field(u"Low"_s).getDouble(), 3.0);
        QVERIFY(read.field(u"bits"_s).extensionObject().optionSet() == bits);
        // The last field is right only if everything before it took as many bytes in reading as in
        // writing.
        QCOMPARE(read.field(u"end"_s).getInt32(), 99);
    }

    /// No editor makes such a type, but a file may hold it.
    void structureThatContainsItself()
    {
        // The field itself is not optional, so filling in defaults without a stop would never end.
        UaDataType *type = addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Endless"_s,
                                        { field(u"itself"_s, UaNodeId(3001, 1)),
                                          field(u"number"_s, BaseNodeId::Int32),
                                          optionalField(u"next"_s, UaNodeId(3001, 1)) });
        addEncoding(type, u"Default Binary"_s);
        UaGenericValue last({ 3001, 1 });
        last.setField(u"number"_s, UaValue(2));
        UaGenericValue value({ 3001, 1 });
        value.setField(u"number"_s, UaValue(1));
        // The optional field allows real nesting, and here it is two levels deep.
        value.setField(u"next"_s, objectValue(structureObject(last)));
        QVERIFY(readBack(value) == value);

        // Each level says that another one follows.
        const QByteArray deep = QByteArray::fromHex("0000000100000001").repeated(100000);
        // The 100,000 levels would exhaust the stack if the reader followed them all. It has to
        // give up, which shows in a value without a data type.
        QVERIFY(!fromBody({ 3001, 1 }, deep).dataType());
    }

    void xmlBody_data()
    {
        QTest::addColumn<QByteArray>("mask");
        QTest::addColumn<bool>("hasText");
        QTest::newRow("fields tell by being there") << QByteArray() << true;
        // The mask is 0, so the text is ignored although its element is there.
        QTest::newRow("the mask decides") << "<EncodingMask>0</EncodingMask>"_ba << false;
        // Bit 0 belongs to text, the first optional field counted from the supertype on, and range
        // would be bit 1. The mask 1 therefore sets the text only, and the mask is accepted in the
        // supertype's namespace too.
        QTest::newRow("the supertype's mask")
            << "<EncodingMask xmlns='urn:a/Types.xsd'>1</EncodingMask>"_ba << true;
    }
    void xmlBody()
    {
        QFETCH(const QByteArray, mask);
        QFETCH(const bool, hasText);
        addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Base"_s,
                     { optionalField(u"text"_s, BaseNodeId::String) });
        // The type has the same number as its supertype and differs in the namespace alone, so an
        // id without its namespace would lead to the wrong definition.
        UaDataType *type = addStructure(UaNodeId(3001, 1), { 3001, 2 }, u"Derived"_s,
                                        { field(u"id"_s, BaseNodeId::NodeId),
                                          optionalField(u"range"_s, BaseNodeId::Range),
                                          field(u"tags"_s, BaseNodeId::String, 1) });
        addEncoding(type, u"Default XML"_s);
        // Each field is in the XML namespace of the type that defines it: text in that of urn:a,
        // id and tags in that of urn:b. The content of the node id is in the namespace of the
        // standard types.
        const QDomDocument document = XmlText::toDocument(
            QString::fromUtf8("<Derived xmlns='urn:b/Types.xsd'>" + mask
                              + "<text xmlns='urn:a/Types.xsd'>x</text><id><Identifier "
                                "xmlns='http://opcfoundation.org/UA/2008/02/Types.xsd'>"
                                "ns=1;i=7</Identifier></id><tags><String>y</String></tags>"
                                "</Derived>"));

        // The file numbers its namespaces in another way.
        const UaGenericValue value({ 23001, 2 }, { 0, 2 }, document.documentElement());
        // The list { 0, 2 } turns index 1 of the file into 2 here, so ns=1;i=7 is read as 7 in
        // namespace 2.
        QCOMPARE(value.field(u"id"_s).nodeId(), UaNodeId(7, 2));
        QCOMPARE(value.field(u"text"_s).getString(), hasText ? u"x"_s : QString());
        // No mask names the range and no element holds it, so it must be null and not a range with
        // default values.
        QVERIFY(value.field(u"range"_s).isNull());
        QCOMPARE(value.field(u"tags"_s).listOfString(), QStringList{ u"y"_s });
    }

    /// The base model has structures whose fields default to values of Range and EUInformation.
    void structuresInFieldsAreCompared()
    {
        addStructure(BaseNodeId::Structure, { 3001, 1 }, u"AxisInformation"_s,
                     { field(u"EURange"_s, BaseNodeId::Range) });
        UaGenericValue value({ 3001, 1 });
        QVERIFY(value == UaGenericValue({ 3001, 1 }));
        // This is a copy of the inner value. Changing it has no effect on the outer one until it
        // is set as the field again.
        UaGenericValue range = value.field(u"EURange"_s).extensionObject().genericeValue();
        range.setField(u"High"_s, UaValue(1.0));
        value.setField(u"EURange"_s, objectValue(structureObject(range)));
        QVERIFY(!(value == UaGenericValue({ 3001, 1 })));
    }

    void changesLeaveCopiesAlone()
    {
        UaGenericValue value(BaseNodeId::Range);
        const UaGenericValue copy = value;
        // Setting a field that the data type does not have does nothing.
        value.setField(u"unknown"_s, UaValue(1.0));
        QVERIFY(value == copy);
        value.setField(u"High"_s, UaValue(1.0));
        // The copy was made before the change and must keep its own High.
        QCOMPARE(copy.field(u"High"_s).getDouble(), 0.0);
        QVERIFY(!(value == copy));

        value.setDataType(BaseNodeId::OptionSet);
        // The values belonged to the fields of Range and must not be taken for those of the new
        // type.
        QVERIFY(value.values().isEmpty());
        // Each of the two writes just its length, in 4 bytes.
        QCOMPARE(value.toByteArray(allNamespaces).size(), 8); // two ByteStrings without content
    }

    void dataTypeIsDeleted()
    {
        const UaGenericValue value(BaseNodeId::Range);
        // The value outlives its data type here. It must notice that and answer like an empty
        // value, since the definition with the field names is gone as well.
        delete ZuVideNode::findNode(BaseNodeId::Range);
        QVERIFY(value.dataTypeId().isNull());
        QVERIFY(value.field(u"High"_s).isNull());
        QVERIFY(value.toByteArray(allNamespaces).isEmpty());
    }
};

QTEST_GUILESS_MAIN(tst_UaGenericValue)
#include "tst_uagenericvalue.moc"
