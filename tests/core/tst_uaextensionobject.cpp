/*
 * Checks what an extension object can hold, which is a structure with a class of its own, a
 * generic value or an undecoded body, and how it moves between these forms. init() builds a small
 * tree of data types with Range in it, and addStructure() hangs further types below Structure,
 * each with an XML encoding. The decoding tests make an object from a parsed element and an
 * encoding id, call decode() and look at the resulting type. A body that would lose something as a
 * structure has to stay a body.
 */
#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/uarange.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "core/xmltext.h"
#include "nodes/uadatatype.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_UaExtensionObject : public QObject
{
    Q_OBJECT

private slots:
    void init();
    // The nodes are created with new and not deleted by the tests themselves, so they are cleared
    // here and init() can use the same ids again.
    void cleanup() { ZuVideNode::deleteAll(); }

    void standardStructures_data();
    void standardStructures();
    void optionSetsAreCompared();
    void genericRange();
    void followsItsDataType();
    void bodyReplacesTheStructure();
    void decodesXml_data();
    void decodesXml();
    void keepsWhatItsTypeCannotHold_data();
    void keepsWhatItsTypeCannotHold();

private:
    /// A structure below Structure with a field of each of the types.
    UaDataType *addStructure(const UaNodeId &id, const QString &name,
                             const QList<std::pair<QString, UaNodeId>> &fields);
    /// The encoding gets the number behind that of the data type.
    void addEncoding(UaDataType *dataType);
};

UaDataType *tst_UaExtensionObject::addStructure(const UaNodeId &id, const QString &name,
                                                const QList<std::pair<QString, UaNodeId>> &fields)
{
    auto *dataType = new UaDataType(id);
    auto *definition = new DaStructure;
    definition->setName({ name, id.namespaceIndex() });
    for (const auto &[fieldName, fieldType] : fields) {
        auto *field = new DaField(fieldName);
        field->setDataTypeId(fieldType);
        definition->addField(field);
    }
    dataType->setDefinition(definition);
    // Structure must exist already, which is why init() creates it before it adds Range.
    ZuVideNode::findNode(BaseNodeId::Structure)->addReference(dataType, BaseNodeId::HasSubtype);
    addEncoding(dataType);
    return dataType;
}

void tst_UaExtensionObject::addEncoding(UaDataType *dataType)
{
    // Range is 884 in the OPC UA namespace and RangeXml is 885, so this numbering gives Range its
    // standard XML encoding. Likewise type 100 gets encoding 101, which
    // keepsWhatItsTypeCannotHold() relies on.
    UaNodeId id = dataType->nodeId();
    id.setNumeric(id.numeric() + 1);
    ZuVideNode *encoding = ZuVideNode::createInstance(ZuVideNode::Object, id);
    // The browse name marks this encoding as the one for XML.
    encoding->setBrowseName({ u"Default XML"_s, 0 });
    dataType->addReference(encoding, BaseNodeId::HasEncoding);
}

void tst_UaExtensionObject::init()
{
    auto *baseDataType = new UaDataType(BaseNodeId::BaseDataType);
    for (const BaseNodeId id : { BaseNodeId::Double, BaseNodeId::String, BaseNodeId::Structure })
        baseDataType->addReference(new UaDataType(id), BaseNodeId::HasSubtype);
    addStructure(BaseNodeId::Range, u"Range"_s,
                 { { u"Low"_s, BaseNodeId::Double }, { u"High"_s, BaseNodeId::Double } });
}

void tst_UaExtensionObject::standardStructures_data()
{
    // The index is the place of the object in the list that standardStructures() builds, so the
    // rows and that list have to keep the same order.
    QTest::addColumn<int>("index");
    QTest::addColumn<int>("type");
    QTest::addColumn<QString>("typeText");
    QTest::newRow("argument") << 0 << 1 << u"Argument"_s;
    QTest::newRow("range") << 1 << 2 << u"Range"_s;
    QTest::newRow("unit") << 2 << 3 << u"EUInformation"_s;
    QTest::newRow("enumeration value") << 3 << 6 << u"EnumValue"_s;
    QTest::newRow("option set") << 4 << 11 << QString();
}

void tst_UaExtensionObject::standardStructures()
{
    const QList<UaExtensionObject> objects = {
        UaExtensionObject(UaArgument(u"Speed"_s, {}, BaseNodeId::Double, -1, {})),
        UaExtensionObject(UaRange(0, 100)),
        UaExtensionObject(UaEUInformation({}, 7, {}, {})),
        UaExtensionObject(UaEnumValueType(7, {}, {})),
        UaExtensionObject(UaOptionSet("\x01"_ba, "\x03"_ba)),
    };
    QFETCH(const int, index);
    const UaExtensionObject &object = objects.at(index);
    QTEST(int(object.type()), "type");
    QTEST(object.read(u"type"_s), "typeText");
    // Each object is compared with the whole list, so it must equal itself and differ from every
    // other class.
    for (int other = 0; other < objects.size(); ++other)
        QCOMPARE(object == objects.at(other), other == index);

    // Asked for as another class, it is an empty one of that class.
    QCOMPARE(object.range() == UaRange(), index != 1);
    QCOMPARE(object.argument() == UaArgument(), index != 0);
    // None of the objects holds a union, so this one is empty in all rows.
    QVERIFY(object.genericUnion() == UaUnion());
}

void tst_UaExtensionObject::optionSetsAreCompared()
{
    const UaExtensionObject object(UaOptionSet("\x01"_ba, "\x03"_ba));
    QVERIFY(object == UaExtensionObject(UaOptionSet("\x01"_ba, "\x03"_ba)));
    // The valid bits are the same, so only the value can make the difference.
    QVERIFY(!(object == UaExtensionObject(UaOptionSet("\x02"_ba, "\x03"_ba))));
}

/// As field of another structure, a range has no class of its own.
void tst_UaExtensionObject::genericRange()
{
    UaGenericValue value(BaseNodeId::Range);
    UaExtensionObject object;
    object.setGenericValue(value);
    // The copy is taken before High changes. It must keep the old value when the object gets the
    // new one.
    const UaExtensionObject unchanged = object;
    value.setField(u"High"_s, UaValue(5.5));
    object.setGenericValue(value);
    QVERIFY(!(object == unchanged));
    QCOMPARE(int(object.type()), int(UaExtensionObject::GenericValue));
    // The range is read from the fields of the generic value. Low was never set and keeps its
    // default 0.
    QVERIFY(object.range() == UaRange(0, 5.5));
}

void tst_UaExtensionObject::followsItsDataType()
{
    UaDataType *dataType = addStructure({ 10, 2 }, u"Point"_s, {});
    UaExtensionObject object;
    object.setGenericValue(UaGenericValue({ 10, 2 }));
    // While the data type exists, the object asks it for the id, so a new id shows at once. After
    // the deletion the object falls back to 10 in namespace 2, the id it was made with.
    dataType->setNodeId({ 20, 3 });
    QVERIFY(object.identifier() == UaNodeId(20, 3));
    delete dataType;
    QVERIFY(object.identifier() == UaNodeId(10, 2));
    // A copy made when the data type is already gone must still compare as equal.
    QVERIFY(object == UaExtensionObject(object));
}

void tst_UaExtensionObject::bodyReplacesTheStructure()
{
    UaExtensionObject object(UaRange(1, 2));
    // A body replaces the structure but not the identifier, so the object still tells what the
    // bytes are.
    object.setBinary("abc"_ba);
    QCOMPARE(int(object.type()), int(UaExtensionObject::BinaryBody));
    QVERIFY(object.identifier() == BaseNodeId::Range);
    QVERIFY(object.range() == UaRange());
    QCOMPARE(object.read(u"Low"_s), QString());
}

void tst_UaExtensionObject::decodesXml_data()
{
    QTest::addColumn<QString>("xml");
    QTest::addColumn<UaNodeId>("encoding");
    QTest::addColumn<int>("type");
    // The foreign namespace on the root element does not keep a range from being recognized.
    QTest::newRow("range") << u"<Range xmlns='urn:other'><Low>1</Low><High>5.5</High></Range>"_s
                           << UaNodeId(BaseNodeId::RangeXml) << int(UaExtensionObject::Range);
    // Range has no field Text, so decoding would drop the element. The body stays instead.
    QTest::newRow("no range") << u"<Range><Text>1</Text></Range>"_s
                              << UaNodeId(BaseNodeId::RangeXml) << int(UaExtensionObject::XmlBody);
    QTest::newRow("unknown type") << u"<A><B/></A>"_s << UaNodeId(99, 2)
                                  << int(UaExtensionObject::XmlBody);
}

void tst_UaExtensionObject::decodesXml()
{
    QFETCH(const QString, xml);
    QFETCH(const UaNodeId, encoding);
    const QDomDocument document = XmlText::toDocument(xml);
    // QDom elements refer to nodes of their document and do not copy them. The second parse gives
    // a body that decode() cannot have touched, so the comparison shows whether the kept one is
    // still whole.
    const QDomDocument readAgain = XmlText::toDocument(xml);
    UaExtensionObject object(document.documentElement(), encoding);
    // The list translates the namespace indexes of the body, with the place in the list as the
    // body's index and the entry as the index in the program.
    object.decode({ 0, 1, 2 });
    QTEST(int(object.type()), "type");
    if (object.type() == UaExtensionObject::Range)
        QVERIFY(object.range() == UaRange(1, 5.5));
    else
        QVERIFY(object == UaExtensionObject(readAgain.documentElement(), encoding));
}

void tst_UaExtensionObject::keepsWhatItsTypeCannotHold_data()
{
    QTest::addColumn<QString>("fields");
    QTest::addColumn<int>("type");
    // This is the result of decode() and is not the same as having been decoded. A body may fit
    // its definition and still stay XML, because the generic value could not give all of it back,
    // as with a variant that has content.
    QTest::addColumn<bool>("fits");
    QTest::newRow("all known") << u"<Name>a</Name><Limits><Low>1</Low></Limits>"_s
                               << int(UaExtensionObject::GenericValue) << true;
    QTest::newRow("a variant") << u"<Name>a</Name><Value><Int32>5</Int32></Value>"_s
                               << int(UaExtensionObject::XmlBody) << true;
    QTest::newRow("an empty variant")
        << u"<Name>a</Name><Value/>"_s << int(UaExtensionObject::GenericValue) << true;
    QTest::newRow("a field in another XML namespace")
        << u"<Name xmlns='urn:other'>a</Name>"_s << int(UaExtensionObject::XmlBody) << false;
    QTest::newRow("a field of a newer definition")
        << u"<Name>a</Name><New>1</New>"_s << int(UaExtensionObject::XmlBody) << false;
    // The unknown element lies one level down, so nested structures have to be checked as well.
    QTest::newRow("a newer field inside") << u"<Limits><Low>1</Low><New>1</New></Limits>"_s
                                          << int(UaExtensionObject::XmlBody) << false;
    QTest::newRow("items") << u"<Name>a</Name><Tags><String>b</String></Tags>"_s
                           << int(UaExtensionObject::GenericValue) << true;
    // Items of a String array are expected in elements named String. The name Tag would be lost in
    // a generic value.
    QTest::newRow("items of another name")
        << u"<Tags><Tag>b</Tag></Tags>"_s << int(UaExtensionObject::XmlBody) << true;
    // TypeId and Body in place of Low and High mean that the field holds an extension object of
    // some other type.
    QTest::newRow("a subtype in a field") << u"<Limits><TypeId/><Body><Own/></Body></Limits>"_s
                                          << int(UaExtensionObject::XmlBody) << true;
}

void tst_UaExtensionObject::keepsWhatItsTypeCannotHold()
{
    const UaDataType *pair = addStructure({ 100, 0 }, u"Pair"_s,
                                          { { u"Name"_s, BaseNodeId::String },
                                            { u"Value"_s, BaseNodeId::BaseDataType },
                                            { u"Limits"_s, BaseNodeId::Range },
                                            { u"Tags"_s, BaseNodeId::String } });
    // Child 3 is Tags. Rank 1 makes it a one-dimensional array, which addStructure() has no
    // parameter for.
    static_cast<DaStructure *>(pair->definition())->child(3)->setValueRank(1);
    QFETCH(const QString, fields);
    const QString xml
        = u"<Pair xmlns='http://opcfoundation.org/UA/2008/02/Types.xsd'>%1</Pair>"_s.arg(fields);
    const QDomDocument document = XmlText::toDocument(xml);
    UaExtensionObject object(document.documentElement(), { 101, 0 });
    QTEST(object.decode({ 0 }), "fits");
    QTEST(int(object.type()), "type");
    // All rows that end as a generic value have the name "a", so one check serves them.
    if (object.type() == UaExtensionObject::GenericValue)
        QCOMPARE(object.genericeValue().field(u"Name"_s).getString(), u"a"_s);
}

QTEST_GUILESS_MAIN(tst_UaExtensionObject)
#include "tst_uaextensionobject.moc"
