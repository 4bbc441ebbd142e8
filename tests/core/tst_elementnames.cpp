/*
 * Checks by which XML element names the fields of a structure or union are written, and by which
 * they are found again when a body is read. The tests build data type 3001 of namespace 1 from
 * number() fields, on top of a model that init() makes anew and cleanup() drops. The reading tests
 * give the type a Default XML encoding first and then call decoded(), which wraps the row's
 * elements in a Span element and decodes it as encoding 23001. Many rows are about a name that two
 * fields could claim.
 */
#include "core/elementnames.h"
#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "core/xmltext.h"
#include "project/loadedmodels.h"
#include "support/datatypes.h"

#include <QDomElement>
#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

static DaField *number(const QString &name, const QString &symbolicName, bool isOptional = false)
{
    DaField *number = field(name, BaseNodeId::Int32, -1, isOptional);
    number->setSymbolicName(symbolicName);
    return number;
}

// The encoding has to exist by now, because its id is all that leads from the body to the data
// type. Elements that do not fit leave the object with its XML body.
static UaExtensionObject decoded(const QString &fields)
{
    const QDomDocument document
        = XmlText::toDocument(u"<Span xmlns='urn:a/Types.xsd'>%1</Span>"_s.arg(fields));
    UaExtensionObject object(document.documentElement(), { 23001, 1 });
    object.decode({ 0, 1 });
    return object;
}

class tst_ElementNames : public QObject
{
    Q_OBJECT

private slots:
    void init() { createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a"_s }); }
    void cleanup() { clearLoadedModels(); }

    void written()
    {
        // A name that can be an element name is kept, as Flow-rate is. "Hours run" cannot be one:
        // its symbolic name Hours_run is the name of the fourth field and Hours_run_ is the
        // symbolic name of the fifth, so it ends as Hours_run__. EncodingMask gives way to its
        // symbolic name, since an element of that name holds the mask.
        const UaDataType *type = addStructure(
            BaseNodeId::Structure, { 3001, 1 }, u"Span"_s,
            { number(u"HighLimit"_s, u"High"_s), number(u"Flow-rate"_s, u"Flow_rate"_s),
              number(u"Hours run"_s, u"Hours_run"_s), number(u"Hours_run"_s, u"Hours_run2"_s),
              number(u"Hours/run"_s, u"Hours_run_"_s), // nor does the first get this one's name
              number(u"X+"_s, u"X_"_s), number(u"X*"_s, u"X__1"_s),
              number(u"EncodingMask"_s, u"EncodingMask_0"_s) });
        QStringList names;
        for (const DaField *field : StructureLevel::fieldsOf(type))
            names.append(ElementNames::of(field, type));
        QCOMPARE(names.join(u' '),
                 u"HighLimit Flow-rate Hours_run__ Hours_run Hours_run_ X_ X__1 EncodingMask_0"_s);
    }

    void inStructure_data()
    {
        QTest::addColumn<QString>("fields");
        QTest::addColumn<QString>("values");
        QTest::newRow("names") << u"<HighLimit>1</HighLimit><High>2</High><LowLimit>3</LowLimit>"_s
                               << u"1 2 3"_s;
        QTest::newRow("symbolic names")
            << u"<High>1</High><High2>2</High2><Low>3</Low>"_s << u"1 2 3"_s;
        QTest::newRow("some of both") << u"<HighLimit>1</HighLimit><Low>3</Low>"_s << u"1 - 3"_s;
        // High is the symbolic name of the first field and the name of the second. Next to
        // LowLimit, which is a name, it counts as a name too, and the first field stays null.
        QTest::newRow("a missing field does not get the next one")
            << u"<High>2</High><LowLimit>3</LowLimit>"_s << u"- 2 3"_s;
        // Mask 0 says that the optional second field is absent, which leaves High to the first
        // field.
        QTest::newRow("the mask tells whose name it is")
            << u"<EncodingMask>0</EncodingMask><High>1</High>"_s << u"1 - -"_s;
        QTest::newRow("two elements for one field")
            << u"<LowLimit>3</LowLimit><Low>4</Low>"_s << u"stays a body"_s;
    }
    void inStructure()
    {
        QFETCH(const QString, fields);
        addEncoding(
            addStructure(BaseNodeId::Structure, { 3001, 1 }, u"Span"_s,
                         { number(u"HighLimit"_s, u"High"_s), number(u"High"_s, u"High2"_s, true),
                           number(u"LowLimit"_s, u"Low"_s) }),
            u"Default XML"_s);
        const UaExtensionObject object = decoded(fields);
        QStringList values;
        // The dash keeps a missing field apart from one that holds 0.
        for (const UaValue &value : object.genericeValue().values())
            values.append(value.isNull() ? u"-"_s : QString::number(value.getInt32()));
        if (object.type() == UaExtensionObject::XmlBody)
            values.append(u"stays a body"_s);
        QTEST(values.join(u' '), "values");
    }

    void inUnion_data()
    {
        QTest::addColumn<QString>("fields");
        QTest::addColumn<QString>("selected");
        // SwitchField counts from 1, so 2 is the field named High and 1 is HighLimit, whose
        // symbolic name is High.
        QTest::newRow("name") << u"<SwitchField>2</SwitchField><High>5</High>"_s << u"High"_s;
        QTest::newRow("symbolic name")
            << u"<SwitchField>1</SwitchField><High>5</High>"_s << u"HighLimit"_s;
    }
    void inUnion()
    {
        QFETCH(const QString, fields);
        addEncoding(
            addStructure(BaseNodeId::Union, { 3001, 1 }, u"Span"_s,
                         { number(u"HighLimit"_s, u"High"_s), number(u"High"_s, u"High2"_s) }),
            u"Default XML"_s);
        const UaUnion value = decoded(fields).genericUnion();
        // The next check dereferences the field, which is null if no field was selected.
        QVERIFY(value.field());
        QTEST(value.field()->name(), "selected");
        QCOMPARE(value.value().getInt32(), 5);
    }
};

QTEST_GUILESS_MAIN(tst_ElementNames)
#include "tst_elementnames.moc"
