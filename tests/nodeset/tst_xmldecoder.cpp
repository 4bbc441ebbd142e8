/*
 * Checks how XmlDecoder turns the content of XML elements into values: plain texts, node ids,
 * names, enumerations and extension objects. Most tests wrap a snippet in a one-field document
 * through the helper class, whose decoder already knows the file's namespace numbers and the
 * namespace of the field, and then read "f" from it. Enumerations are looked up in the loaded data
 * types, so cleanup() clears the loaded models after every test function.
 */
#include "core/namespaceglobals.h"
#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uaqualifiedname.h"
#include "core/xmltext.h"
#include "nodeset/xmldecoder.h"
#include "project/loadedmodels.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Reads the one field of a value, "f", whose elements are all of the OPC UA types. The file
/// numbers its namespaces 0 and 1 for the loaded 0 and 3.
class Field
{
public:
    explicit Field(const QString &content)
        : m_document(XmlText::toDocument(
            u"<v xmlns='%1'><f>%2</f></v>"_s.arg(NamespaceGlobals::Schema_OPC_UA_Types, content)))
        , m_decoder(m_document.documentElement())
    {
        m_decoder.setNamespaceList({ 0, 3 });
        m_decoder.pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
    }

    // A temporary lives until the end of the full expression, so Field(text)->readX() still has
    // its document while it reads.
    XmlDecoder *operator->() { return &m_decoder; }

private:
    // Has to stay before the decoder: members are initialized in this order, and the decoder
    // starts from the root element of this document.
    QDomDocument m_document;
    XmlDecoder m_decoder;
};

class tst_XmlDecoder : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { clearLoadedModels(); }

    void missingElement()
    {
        Field field(u"5"_s);
        int value = 7;
        QVERIFY(!field->readInt32(u"g"_s, value));
        // Elements are looked up in the namespace pushed last, so "f" is not found until this one
        // is popped again. Failed reads must leave the 7 in place.
        field->pushNamespace(u"urn:other"_s);
        QVERIFY(!field->readInt32(u"f"_s, value));
        QCOMPARE(value, 7);
        field->popNamespace();
        QVERIFY(field->readInt32(u"f"_s, value));
        QCOMPARE(value, 5);
    }

    void simpleTexts()
    {
        bool truth = false;
        for (const QString &text : { u"1"_s, u"True"_s }) {
            // Reset in each round, or the second text could pass with the result of the first.
            truth = false;
            QVERIFY(Field(text)->readBoolean(u"f"_s, truth));
            QVERIFY(truth);
        }
        double number = 0;
        QVERIFY(Field(u"-INF"_s)->readDouble(u"f"_s, number));
        QVERIFY(qIsInf(number) && number < 0);
        TraceLines trace;
        // The result tells that the element is there, not that its text is a number; the trace
        // line reports the unusable text.
        QVERIFY(Field(u"2,5"_s)->readDouble(u"f"_s, number));
        QCOMPARE(trace.text(), u"\"2,5\" is no value for f, and is not read.\n"_s);
        QDateTime time;
        QVERIFY(Field(u"2014-05-06T07:08:09.5+02:00"_s)->readDateTime(u"f"_s, time));
        // 07:08:09.5 at two hours ahead of UTC is 05:08:09.500 in UTC.
        QCOMPARE(time, QDateTime({ 2014, 5, 6 }, { 5, 8, 9, 500 }, Qt::UTC));
        // QDateTime compares points in time, so the time specification needs a check of its own.
        QCOMPARE(time.timeSpec(), Qt::UTC);
    }

    void nodeIds_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<UaNodeId>("id");
        QTest::newRow("base model") << u"i=85"_s << UaNodeId(85, 0);
        // Number 1 picks the second entry of the list { 0, 3 }. The second semicolon belongs to
        // the identifier.
        QTest::newRow("other number in the file") << u"ns=1;s=a;b"_s << UaNodeId(u"a;b"_s, 3);
        QTest::newRow("unknown namespace") << u"ns=5;i=1"_s << UaNodeId();
    }
    void nodeIds()
    {
        QFETCH(const QString, text);
        TraceLines trace;
        UaNodeId id;
        QVERIFY(Field(u"<Identifier>%1</Identifier>"_s.arg(text))->readNodeId(u"f"_s, id));
        QTEST(id, "id");
        // A line is traced exactly when the id stays null, though reading succeeds in both cases.
        QCOMPARE(trace.take().isEmpty(), !id.isNull());
    }

    void names()
    {
        UaQualifiedName name;
        QVERIFY(Field(u"<NamespaceIndex>1</NamespaceIndex><Name>n</Name>"_s)
                    ->readQualifiedName(u"f"_s, name));
        QCOMPARE(name, UaQualifiedName(u"n"_s, 3));
        QList<UaLocalizedText> texts;
        QVERIFY(Field(u"<LocalizedText><Locale>en</Locale><Text>t</Text></LocalizedText>"_s)
                    ->readLocalizedTextArray(u"f"_s, texts));
        QCOMPARE(texts, QList{ UaLocalizedText(u"t"_s, u"en"_s) });
    }

    void enumerations()
    {
        DataTypes::createBase({ NamespaceGlobals::OPC_UA, u"urn:a"_s });
        DataTypes::add(BaseNodeId::Enumeration, { 1, 1 }, u"State"_s,
                       DataTypes::enumeration({ { u"A_B"_s, 7 } }));
        // A name counts only together with its number. "A_B" alone leaves the 99 set before
        // reading.
        const std::pair<QString, int> texts[]{ { u"A_B_7"_s, 7 }, { u"5"_s, 5 }, { u"A_B"_s, 99 } };
        for (const auto &[text, number] : texts) {
            int value = 99;
            QVERIFY(Field(text)->readEnumerated(u"f"_s, value, { 1, 1 }));
            QCOMPARE(value, number);
        }
        QList<int> values;
        // The type belongs to "urn:a". Elements of that namespace and of its "/Types.xsd" count,
        // and so does a plain Int32, but the State of "urn:b" is skipped.
        QVERIFY(Field(u"<State xmlns='urn:a'>A_B_7</State><State xmlns='urn:a/Types.xsd'>8</State>"
                      "<State xmlns='urn:b'>9</State><Int32>10</Int32>"_s)
                    ->readEnumeratedArray(u"f"_s, values, { 1, 1 }));
        QCOMPARE(values, QList({ 7, 8, 10 }));
    }

    void extensionObjects()
    {
        const QString typeId = u"<TypeId><Identifier>ns=1;i=5</Identifier></TypeId>"_s;
        UaExtensionObject object;
        QVERIFY(Field(typeId + u"<Body><S xmlns='urn:a'/></Body>"_s)
                    ->readExtensionObject(u"f"_s, object));
        QCOMPARE(object.identifier(), UaNodeId(5, 3));
        QCOMPARE(object.xml().localName(), u"S"_s);
        QVERIFY(Field(typeId + u"<Body><ByteString>eA==</ByteString></Body>"_s)
                    ->readExtensionObject(u"f"_s, object));
        // The text of a ByteString body stays in Base64 here.
        QCOMPARE(object.xml().toElement().text(), u"eA=="_s);
    }
};

QTEST_GUILESS_MAIN(tst_XmlDecoder)
#include "tst_xmldecoder.moc"
