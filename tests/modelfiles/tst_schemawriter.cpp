/*
 * Builds small sets of data types, has two writers turn a namespace into a binary type dictionary
 * (bsd) and an XML schema (xsd), and checks the files. init() gives each test fresh namespaces,
 * base types and a temporary folder, and path() names the files in that folder. The results are
 * compared with whole reference files, searched for a single attribute, or used as a schema
 * against which libxml2 validates values from the program's own XML encoder. For dictionaries(),
 * the types come from createModel(), while the other tests add just what they need.
 */
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/xmltext.h"
#include "modelfiles/ctbsdwriter.h"
#include "modelfiles/xsdwriter.h"
#include "nodes/complexdatautils.h"
#include "nodeset/xmlencoder.h"
#include "project/loadedmodels.h"
#include "services/instances/instantiator.h"
#include "support/datatypes.h"
#include "support/filecontent.h"
#include "support/tracelines.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

#include <libxml/xmlschemas.h>

using namespace DataTypes;
using namespace Qt::StringLiterals;

/// The errors of a document against a schema.
static QString validate(const QByteArray &schema, const QByteArray &document)
{
    // Stays empty when the document is valid, so callers compare the result with an empty string.
    QString errors;
    // An empty schema or document must not look like success, so it gets a text of its own.
    if (schema.isEmpty() || document.isEmpty())
        return u"nothing to validate"_s;
    // The lambda captures nothing, because libxml2 takes a plain C function pointer; the string to
    // append to travels through the user data pointer instead.
    const auto collect = [](void *target, xmlErrorPtr error) {
        *static_cast<QString *>(target) += QString::fromUtf8(error->message);
    };
    const auto parser = xmlSchemaNewMemParserCtxt(schema.constData(), int(schema.size()));
    xmlSchemaSetParserStructuredErrors(parser, collect, &errors);
    // A schema that cannot be parsed skips the validation, and the result then consists of the
    // parser's messages.
    if (xmlSchemaPtr parsed = xmlSchemaParse(parser)) {
        const auto context = xmlSchemaNewValidCtxt(parsed);
        xmlSchemaSetValidStructuredErrors(context, collect, &errors);
        xmlDocPtr xml
            = xmlReadMemory(document.constData(), int(document.size()), nullptr, nullptr, 0);
        // For malformed XML the document pointer is null and libxml2 returns an error code without
        // calling the collector, hence the substitute text.
        if (xmlSchemaValidateDoc(context, xml) != 0 && errors.isEmpty())
            errors = u"not valid"_s;
        xmlFreeDoc(xml);
        // The validation context refers to the parsed schema, so it is freed before the schema.
        xmlSchemaFreeValidCtxt(context);
        xmlSchemaFree(parsed);
    }
    xmlSchemaFreeParserCtxt(parser);
    return errors;
}

class tst_SchemaWriter : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Node ids in the tests use the namespace indexes 0 to 4, so all five have to exist before
        // types are added.
        for (const QString &uri :
             { u"http://opcfoundation.org/UA/"_s, u"urn:a/"_s, u"urn:b"_s, u"urn:c"_s, u"urn:d"_s })
            UaNodeId::createNamespaces(uri);
        createBase();
        addTypeSystems();
        // Replacing the previous folder also deletes it with its files, so no test can read what
        // an earlier one has written.
        m_pFolder = std::make_unique<QTemporaryDir>();
    }
    void cleanup() { clearLoadedModels(); }

    /// Every kind of type and field, compared with the whole files.
    void dictionaries()
    {
        createModel();
        ZuVideNode *binary = nullptr;
        ZuVideNode *xml = nullptr;
        Instantiator::addDataTypeDictionary(2, &binary, &xml);
        QVERIFY(CtBsdWriter().saveNamespace(path("bsd"), 2));
        QVERIFY(XsdWriter().saveNamespace(path("xsd"), 2));
        QCOMPARE(fileContent(path("bsd")), fileContent(u"types.bsd"_s));
        QCOMPARE(fileContent(path("xsd")), fileContent(u"types.xsd"_s));

        // Both sides are parsed and printed again without indentation, so the dictionary inside a
        // node may be laid out differently from the file as long as its content is the same.
        const auto withoutIndent = [](const QByteArray &text) {
            return XmlText::fromNode(XmlText::toDocument(QString::fromUtf8(text)), 0);
        };
        QCOMPARE(withoutIndent(binary->value().getByteString()),
                 withoutIndent(fileContent(path("bsd"))));
        QCOMPARE(withoutIndent(xml->value().getByteString()),
                 withoutIndent(fileContent(path("xsd"))));
    }

    // The mask of optional fields is made of words of 32 bits, and the filler takes the bits left
    // over: 5 fields leave 32 - 5 = 27, and 33 fields need a second word and leave 64 - 33 = 31.
    // Exactly 32 fields need no filler.
    void maskIsFilledUp_data()
    {
        QTest::addColumn<int>("optionalFields");
        QTest::addColumn<QString>("length");
        QTest::newRow("part of a word") << 5 << u"27"_s;
        QTest::newRow("one word") << 32 << QString();
        QTest::newRow("one more") << 33 << u"31"_s;
        QTest::newRow("two words") << 64 << u"0"_s;
    }
    void maskIsFilledUp()
    {
        QFETCH(const int, optionalFields);
        QFETCH(const QString, length);
        QList<DaField *> fields;
        for (int i = 0; i < optionalFields; ++i)
            fields.append(optionalField(u"f%1"_s.arg(i), BaseNodeId::Int32));
        addStructure(BaseNodeId::Structure, { 1, 1 }, u"S"_s, fields);
        QVERIFY(CtBsdWriter().saveNamespace(path("bsd"), 1));
        const QString text = QString::fromUtf8(fileContent(path("bsd")));
        // Takes the text between the first Length=" and the next quote. Without such an attribute
        // the result is empty, which equals the QString() of the row "one word".
        QCOMPARE(text.section(u"Length=\""_s, 1).section(u'"', 0, 0), length);
    }

    /// The program's own values are valid in its own schema.
    void valuesAreValid()
    {
        // The types 1, 2, 3, 4 and 6 form one chain of inheritance, so a value of type 6 contains
        // the fields of all five levels, and the schema must expect them in the order in which the
        // encoder writes them.
        const UaDataType *top = addStructure(BaseNodeId::Structure, { 1, 1 }, u"Top"_s,
                                             { field(u"a"_s, BaseNodeId::Int32) });
        // Name and symbolic name now differ, so the schema and the encoder have to choose the same
        // one of them for the element.
        top->definition()->child(0)->setSymbolicName(u"first"_s);
        addStructure(UaNodeId(1, 1), { 2, 1 }, u"Middle"_s,
                     { field(u"b with blanks"_s, BaseNodeId::Int32) });
        addStructure(
            UaNodeId(2, 1), { 3, 1 }, u"Lowest"_s,
            { field(u"c"_s, BaseNodeId::Int32), optionalField(u"o"_s, BaseNodeId::Int32) });
        addStructure(UaNodeId(3, 1), { 4, 1 }, u"Inheriting"_s,
                     { field(u"d"_s, BaseNodeId::Int32, 1) });
        add(BaseNodeId::Enumeration, { 5, 1 }, u"Color"_s, enumeration({ { u"Red"_s, 0 } }));
        // Two fields refer to the types 7 and 8, which are added only afterwards; the types need
        // to be complete only when the schema is written.
        addStructure(UaNodeId(4, 1), { 6, 1 }, u"All"_s,
                     { optionalField(u"e"_s, BaseNodeId::Double), field(u"color"_s, UaNodeId(5, 1)),
                       field(u"colors"_s, UaNodeId(5, 1), 1), field(u"parts"_s, UaNodeId(1, 1), 1),
                       field(u"choice"_s, UaNodeId(7, 1)), field(u"options"_s, UaNodeId(8, 1)),
                       field(u"optionLists"_s, UaNodeId(8, 1), 1) });
        addStructure(BaseNodeId::Union, { 7, 1 }, u"Choice"_s,
                     { field(u"one"_s, BaseNodeId::Int32) });
        add(BaseNodeId::OptionSet, { 8, 1 }, u"Options"_s, enumeration({ { u"A"_s, 0 } }));
        QVERIFY(XsdWriter().saveNamespace(path("xsd"), 1));
        const QString baseSchema = path("base.xsd");
        // libxml2 cannot open paths of Qt's resource system, so the base schema is copied to a
        // real file.
        QVERIFY(QFile::copy(u":/ressources/Opc.Ua.Types.xsd"_s, baseSchema));
        // Each import gets the location of the base schema. That is enough here, because the types
        // refer to the namespaces 0 and 1 only.
        const QByteArray schema
            = fileContent(path("xsd"))
                  .replace("<xs:import",
                           "<xs:import schemaLocation='" + baseSchema.toUtf8() + '\'');

        // Pairs a type with the optional field to be set. Type 6 also inherits the optional field
        // o, but only e is set, so one optional field is present and the other absent in the same
        // value.
        for (const auto &[number, optional] :
             { std::pair(1U, ""), std::pair(3U, "o"), std::pair(4U, "o"), std::pair(6U, "e") }) {
            UaGenericValue value({ number, 1 });
            value.setField(QString::fromLatin1(optional), UaValue(5));
            QList<UaExtensionObject> parts(1);
            parts.first().setGenericValue(UaGenericValue({ 1, 1 }));
            value.setField(u"parts"_s, UaValue(parts));
            UaValue colors;
            colors.toListOfEnumerations({ 0 });
            value.setField(u"colors"_s, colors);
            // The list reuses the value that the generic value already holds for its option set,
            // so none has to be built by hand.
            const UaValue options = value.field(u"options"_s);
            value.setField(u"optionLists"_s, UaValue(options.listOfExtensionObjects()));

            QDomDocument document;
            QDomElement body = document.createElement(u"Body"_s);
            XmlEncoder encoder(body);
            encoder.setNamespaceMapping({ 0, 1 });
            encoder.pushNamespace(UaNodeId::xsdNamespaceUri(1));
            // The root element is named after the structure, since validation starts at a global
            // element that the schema declares under the same name.
            encoder.writeGenericValue(value.daStructure()->name().name(), value);
            QCOMPARE(validate(schema, XmlText::fromNode(body.firstChild()).toUtf8()), QString());
        }
    }

    void fileCannotBeWritten()
    {
        ZuVideNode *binary = nullptr;
        ZuVideNode *xml = nullptr;
        Instantiator::addDataTypeDictionary(1, &binary, &xml);
        TraceLines trace;
        // The name becomes types.missing/x inside the temporary folder, and as no folder
        // types.missing exists, the file cannot be opened.
        QVERIFY(!CtBsdWriter().saveNamespace(path("missing/x"), 1));
        QVERIFY(trace.take().startsWith(u"Could not write file "));
        // Failing to write the file must not cost the model its dictionary: the node still holds
        // the text.
        QVERIFY(binary->value().getByteString().contains("TypeDictionary"));
    }

private:
    [[nodiscard]] QString path(const char *suffix) const
    {
        return m_pFolder->filePath(u"types."_s + QString::fromLatin1(suffix));
    }

    // Fills namespace 2 with the kinds of types that the writers treat differently, and the
    // namespaces 3 and 4 with types it refers to. Changing anything here also changes the expected
    // reference files.
    static void createModel()
    {
        const UaNodeId color(3001, 2);
        // The ampersand has to be escaped in both files, and -1 shows that enumeration values may
        // be negative.
        add(BaseNodeId::Enumeration, color, u"Color"_s,
            enumeration({ { u"Red"_s, 0 }, { u"Minus"_s, -1 } }))
            ->setDescription(UaLocalizedText(u"Light & dark"_s, QString()));
        add(BaseNodeId::OptionSet, { 3002, 2 }, u"Options"_s, enumeration({ { u"A"_s, 0 } }));
        add(BaseNodeId::UInt32, { 3003, 2 }, u"Bits"_s, enumeration({ { u"A"_s, 0 } }));
        addStructure(BaseNodeId::Structure, { 1, 4 }, u"Foreign"_s, {});
        addStructure(BaseNodeId::Structure, { 1, 3 }, u"Other"_s, {});
        addStructure(BaseNodeId::Structure, { 3004, 2 }, u"Base"_s,
                     { optionalField(u"text"_s, BaseNodeId::String), field(u"color"_s, color),
                       field(u"foreign"_s, UaNodeId(1, 4)),
                       field(u"others"_s, UaNodeId(1, 3), 1) });
        // Gathers the awkward field types: abstract ones, a list of option sets, a number with
        // named bits, and the node id 99 for which no type exists.
        addStructure(
            UaNodeId(3004, 2), { 3005, 2 }, u"Derived"_s,
            { optionalField(u"more"_s, BaseNodeId::Double), field(u"list"_s, UaNodeId(3002, 2), 1),
              field(u"bits"_s, UaNodeId(3003, 2)), field(u"any"_s, BaseNodeId::BaseDataType),
              field(u"object"_s, BaseNodeId::Structure), field(u"missing"_s, UaNodeId(99, 2)),
              field(u"kind"_s, BaseNodeId::Enumeration), field(u"frame"_s, UaNodeId(18814, 0)) });
        UaDataType::findDataType(BaseNodeId::Enumeration)->setDefinition(enumeration({}));
        // An XML name cannot begin with a digit, so the symbolic name is what makes this type
        // usable as an element name.
        addStructure(BaseNodeId::Structure, { 18814, 0 }, u"3DFrame"_s, {})
            ->definition()
            ->setSymbolicName(u"ThreeDFrame"_s);
        addStructure(BaseNodeId::Union, { 3006, 2 }, u"Choice"_s,
                     { field(u"one"_s, BaseNodeId::Int32), field(u"many"_s, color, 1) });
        // Has no definition at all, unlike the structures above with an empty list of fields.
        add(BaseNodeId::Structure, { 3007, 2 }, u"Undefined"_s);
    }

    std::unique_ptr<QTemporaryDir> m_pFolder;
};

// Runs without a GUI application. The moc include after it is needed because the class with
// Q_OBJECT is defined in a .cpp file.
QTEST_GUILESS_MAIN(tst_SchemaWriter)
#include "tst_schemawriter.moc"
