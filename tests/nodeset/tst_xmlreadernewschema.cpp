/*
 * Loads node set files and checks the nodes, the model information and the traced messages that
 * result, often by writing the model again and looking at the new file. Most content is XML put
 * together by nodeElement() and nodeSet() and stored by write() in a temporary folder. Nodes,
 * namespaces, extensions, model information and users are kept in stores for the whole program:
 * init() starts with the base model alone and cleanup() empties them. Tests that load the same
 * nodes more than once call both in between, as a reader refuses nodes that are already loaded.
 */
#include "nodes/awaitedreferences.h"
#include "nodes/usermanagerment.h"
#include "nodeset/xmlreader.h"
#include "nodeset/xmlreadernewschema.h"
#include "nodeset/xmlwriter.h"
#include "nodeset/xmlwriternewschema.h"
#include "services/models/modelextensions.h"
#include "services/models/modelinformation.h"
#include "support/basemodel.h"
#include "support/filecontent.h"
#include "support/tracelines.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_XmlReaderNewSchema : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void writtenFileComesBackWhole();
    void severalModels();
    void namespaceUris_data();
    void namespaceUris();
    void modelsComeAfterThoseThatTheyNeed_data();
    void modelsComeAfterThoseThatTheyNeed();
    void waitsForMissingNodes();
    void tellsWhatIsLost();
    void aliasNeverRenamesNode();
    void namespaceOfAnyText();
    void versionOfTheFile();
    void oddContentComesBack_data();
    void oddContentComesBack();
    void binaryBodyIsLeftOut();
    void instancesFindTheirDeclarations();
    void partsBelongToTheirHolders();
    void circlesEnd();
    void oldLayout();
    void oldSpellings();
    void refusedFileLeavesNothing_data();
    void refusedFileLeavesNothing();
    void readerWithoutFileTellsWhy();

private:
    [[nodiscard]] QString write(const QByteArray &content) const;

    QTemporaryDir m_folder;
};

void tst_XmlReaderNewSchema::init()
{
    // The base model takes index 0, so the first new namespace of a test gets index 1. Many
    // expected ids rely on that.
    BaseModel::create({ u"http://opcfoundation.org/UA/"_s });
}

void tst_XmlReaderNewSchema::cleanup()
{
    ZuVideNode::deleteAll();
    // Namespaces left over from one test would shift the indices that the next one expects.
    UaNodeId::deleteNamespaces();
    ModelExtensions::deleteExtensions();
    ModelInformations::clearModelInformations();
    UserManagerment::deleteInstances();
}

// Uses the same path at each call, so a new file replaces the one before. An empty name is
// returned on failure, with which reading fails too.
QString tst_XmlReaderNewSchema::write(const QByteArray &content) const
{
    const QString fileName = m_folder.filePath(u"model.xml"_s);
    return writeFile(fileName, content) ? fileName : QString();
}

/// The model that "plant.xml" needs.
static void createDeviceModel()
{
    // The device namespace must come first: it gets index 1 and "urn:plant" index 2, which the
    // test of the creation mode asks for.
    UaNodeId::createNamespaces(u"urn:device/"_s);
    BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"DeviceType"_s);
}

void tst_XmlReaderNewSchema::writtenFileComesBackWhole()
{
    createDeviceModel();

    const QString fileName = u"nodeset/plant.xml"_s;
    // The reader is chosen for the file at hand. The result may be null, so it is checked before
    // use.
    const std::unique_ptr<AbstractXmlReader> reader = AbstractXmlReader::createReader(fileName);
    QVERIFY(reader);
    QVERIFY(reader->readFile(fileName));
    QCOMPARE(reader->namespaceUris(), QStringList{ u"urn:plant"_s });
    QCOMPARE(ModelInformations::modelInformation(2).creationMode(),
             ModelInformation::XmlFileCreatedByTool);

    const QString copy = m_folder.filePath(u"copy.xml"_s);
    QVERIFY(XmlWriterNewSchema().saveFile(copy, u"urn:plant"_s));
    // Compared byte by byte, so order, indentation and aliases have to be the same as in the
    // original.
    QCOMPARE(fileContent(copy), fileContent(fileName));
}

/// A node to which a reference leads from another one. The content goes on after this reference.
static QByteArray nodeElement(const QByteArray &element, const QByteArray &id,
                              const QByteArray &name, const QByteArray &parentId,
                              const QByteArray &referenceType, const QByteArray &content = {},
                              const QByteArray &attributes = {})
{
    // References is left open, and the content has to close it. That way a caller can add more
    // references first, and a Definition or Value behind them. IsForward='0' makes the other node
    // the source of the reference.
    return "<" + element + " NodeId='" + id + "' BrowseName='" + name + "' " + attributes
        + "><DisplayName>" + name + "</DisplayName><References><Reference ReferenceType='"
        + referenceType + "' IsForward='0'>" + parentId + "</Reference>" + content + "</" + element
        + ">\n";
}

static QByteArray nodeSet(const QByteArrayList &uris, const QByteArray &content)
{
    return "<UANodeSet xmlns='http://opcfoundation.org/UA/2011/03/UANodeSet.xsd' "
           "xmlns:t='http://opcfoundation.org/UA/2008/02/Types.xsd'><NamespaceUris><Uri>"
        + uris.join("</Uri><Uri>") + "</Uri></NamespaceUris>\n" + content + "</UANodeSet>";
}

/// What is repaired after loading is repaired in every model of the file.
void tst_XmlReaderNewSchema::severalModels()
{
    // The extension is given once for the file, and its rights are expected for both models. The
    // user with the empty ID must not be created.
    QByteArray content
        = "<Extensions><Extension><DefaultNodeAccessInfo xmlns='urn:velmora:quorvane:nodeset'>"
          "<User ID=''>R</User><Other>OB;X</Other></DefaultNodeAccessInfo></Extension>"
          "</Extensions>";
    // The nodes of the second namespace come first. The expected order of the models follows the
    // nodes, not the list of URIs.
    for (const QByteArray ns : { "ns=2;i=", "ns=1;i=" }) {
        content += nodeElement("UADataType", ns + "1", "Mode", "i=29", "i=45",
                               "</References><Definition Name='Mode'><Field Name='On' Value='1'/>"
                               "</Definition>");
        // The value is a list of plain Int32, but the data type is an enumeration, so the value
        // has to become one after loading. The 7 has no entry in the definition and stays.
        // Dimensions are missing and are taken from the two elements.
        content += nodeElement("UAVariable", ns + "2", "Modes", "i=85", "i=35",
                               "<Reference ReferenceType='i=40'>i=63</Reference></References>"
                               "<Value><t:ListOfInt32><t:Int32>1</t:Int32><t:Int32>7</t:Int32>"
                               "</t:ListOfInt32></Value>",
                               "ValueRank='1' DataType='" + ns + "1'");
    }
    XmlReaderNewSchema reader;
    QVERIFY(reader.readFile(write(nodeSet({ "urn:a", "urn:b" }, content))));
    QCOMPARE(reader.namespaceUris(), QStringList({ u"urn:b"_s, u"urn:a"_s }));
    QVERIFY(UserManagerment::createUserInstace()->users().isEmpty());
    for (const quint16 index : { 1, 2 }) {
        const ZuVideNode *variable = ZuVideNode::findNode({ 2, index });
        QCOMPARE(variable->value().listOfInt32(), QList<int>({ 1, 7 }));
        QCOMPARE(variable->value().type(), UaValue::Enumeration);
        QCOMPARE(variable->arrayDimensions(), QList<quint32>{ 2 });
        QCOMPARE(int(ModelExtensions::defaultNodeAccessInfo(index).other().accessRights()), 0x31B);
        QCOMPARE(ModelInformations::modelInformation(index).creationMode(),
                 ModelInformation::XmlFileForeign);
    }
}

void tst_XmlReaderNewSchema::namespaceUris_data()
{
    QTest::addColumn<QByteArrayList>("listed");
    QTest::addColumn<QByteArray>("nodeId");
    QTest::addColumn<QString>("own");
    QTest::addColumn<QStringList>("others");
    const QByteArray base = "http://opcfoundation.org/UA/";
    const QString baseUri = QString::fromLatin1(base);
    // "urn:known" is registered before the file is read. The namespace of the nodes decides which
    // one is the file's own.
    QTest::newRow("the second") << QByteArrayList{ "urn:known", "urn:new" } << "ns=2;i=1"_ba
                                << u"urn:new"_s << QStringList{ baseUri, u"urn:known"_s };
    // Being known already does not keep a namespace from being the file's own, as its node is of
    // number 1.
    QTest::newRow("known before the file")
        << QByteArrayList{ "urn:known", "urn:new" } << "ns=1;i=1"_ba << u"urn:known"_s
        << QStringList{ baseUri, u"urn:new"_s };
    // A base model at the head of the list takes number 0 instead of 1, so ns=1 is "urn:new", the
    // second entry.
    QTest::newRow("base model listed first") << QByteArrayList{ base, "urn:new" } << "ns=1;i=1"_ba
                                             << u"urn:new"_s << QStringList{ baseUri };
    // Listed last, it does not shift the numbers: ns=1 is the first entry. The base URI is then
    // reported twice, for number 0 and for its place in the list.
    QTest::newRow("base model listed last") << QByteArrayList{ "urn:new", base } << "ns=1;i=1"_ba
                                            << u"urn:new"_s << QStringList{ baseUri, baseUri };
    // No node tells whose file it is. The entry expected is the first one, which is also the one
    // not yet known.
    QTest::newRow("no nodes") << QByteArrayList{ "urn:new", "urn:known" } << QByteArray()
                              << u"urn:new"_s << QStringList{ baseUri, u"urn:known"_s };
}

void tst_XmlReaderNewSchema::namespaceUris()
{
    QFETCH(const QByteArrayList, listed);
    QFETCH(const QByteArray, nodeId);
    UaNodeId::createNamespaces(u"urn:known"_s);
    const QString fileName = write(nodeSet(
        listed,
        nodeId.isEmpty() ? QByteArray()
                         : nodeElement("UAObject", nodeId, "A", "i=85", "i=35", "</References>")));
    XmlReaderNewSchema reader;
    QString uri;
    QStringList others;
    // Asks for the namespaces without loading the nodes. The complete reading below must come to
    // the same answer.
    reader.readNamespaceUris(fileName, uri, others);
    QTEST(uri, "own");
    QTEST(others, "others");
    QVERIFY(reader.readFile(fileName));
    QTEST(reader.namespaceUri(), "own");
}

void tst_XmlReaderNewSchema::modelsComeAfterThoseThatTheyNeed_data()
{
    QTest::addColumn<QByteArray>("first");
    QTest::addColumn<QByteArray>("second");
    QTest::addColumn<QString>("order");
    const auto object = [](const QByteArray &id, const QByteArray &references,
                           const QByteArray &name = "A") {
        return nodeElement("UAObject", id, name, "i=85", "i=35", references + "</References>");
    };
    // A reference from the second model to the first. It is in most rows and must not count as a
    // need, or those rows would have a circle.
    const QByteArray reference = "<Reference ReferenceType='i=35'>ns=1;i=1</Reference>";
    const QByteArray plain = object("ns=2;i=1", reference);
    QTest::newRow("nothing but references") << object("ns=1;i=1", {}) << plain << u"urn:a urn:b"_s;
    // The alias "Pump" stands for ns=2;i=7, so the need for the second model shows only after the
    // alias is resolved.
    QTest::newRow("type") << object("ns=1;i=1", "<Reference ReferenceType='i=40'>Pump</Reference>")
                          << plain << u"urn:b urn:a"_s;
    // A browse name in the other namespace is enough for a need.
    QTest::newRow("name") << object("ns=1;i=1", {}, "2:A") << plain << u"urn:b urn:a"_s;
    QTest::newRow("data type") << nodeElement("UAVariable", "ns=1;i=1", "A", "i=85", "i=35",
                                              "</References>", "DataType='ns=2;i=3'")
                               << plain << u"urn:b urn:a"_s;
    // The need is hidden inside the definition, while the type itself is derived from a base type.
    QTest::newRow("data type of a field")
        << nodeElement("UADataType", "ns=1;i=1", "A", "i=22", "i=45",
                       "</References><Definition Name='A'><Field Name='B' DataType='ns=2;i=3'/>"
                       "</Definition>")
        << plain << u"urn:b urn:a"_s;
    // Each needs the other through its browse name, so no order fits and that of the file remains.
    QTest::newRow("each other") << object("ns=1;i=1", {}, "2:A") << object("ns=2;i=1", {}, "1:A")
                                << u"urn:a urn:b"_s;
}

void tst_XmlReaderNewSchema::modelsComeAfterThoseThatTheyNeed()
{
    QFETCH(const QByteArray, first);
    QFETCH(const QByteArray, second);
    const QString fileName = write(
        nodeSet({ "urn:a", "urn:b" },
                "<Aliases><Alias Alias='Pump'>ns=2;i=7</Alias></Aliases>" + first + second));
    // Given a list, the call returns all models of the file in loading order, not just one URI as
    // in namespaceUris().
    QStringList uris;
    QStringList others;
    XmlReaderNewSchema().readNamespaceUris(fileName, uris, others);
    QTEST(uris.join(u' '), "order");
}

void tst_XmlReaderNewSchema::waitsForMissingNodes()
{
    // The type of these references is a node of "urn:a", of which the file contains nothing but
    // the URI.
    const QByteArray feeds = "<Reference ReferenceType='ns=1;i=4001'";
    const QString fileName = write(
        nodeSet({ "urn:a", "urn:b" },
                nodeElement("UAObject", "ns=2;i=1", "Pump", "i=85", "i=35",
                            feeds + ">ns=2;i=2</Reference></References>")
                    + nodeElement("UAObject", "ns=2;i=2", "Tank", "i=85", "i=35",
                                  feeds + " IsForward='0'>ns=2;i=1</Reference>" // the same one
                                      + feeds + ">ns=1;i=5001</Reference></References>",
                                  "ParentNodeId='ns=1;i=5001'")));
    QVERIFY(XmlReaderNewSchema().readFile(fileName));
    // Looked up by URI, so the test does not depend on the order in which the namespaces got their
    // indices.
    const auto model = quint16(UaNodeId::namespaceIndex(u"urn:b"_s));
    const auto lower = quint16(UaNodeId::namespaceIndex(u"urn:a"_s));
    // Neither the reference type 4001 nor the object 5001 is loaded yet, so the references are
    // kept aside for the model that needs them.
    QCOMPARE(AwaitedReferences::ofModel(model).size(), 3);

    const UaNodeId type(4001, lower);
    // Type and object must both exist before connect() is called, which turns the waiting entries
    // into real references.
    BaseModel::addSubtype(BaseNodeId::NonHierarchicalReferences, type, u"Feeds"_s);
    ZuVideNode *plant = BaseModel::add(ZuVideNode::Object, { 5001, lower }, u"Plant"_s);
    AwaitedReferences::connect();
    const ZuVideNode *tank = ZuVideNode::findNode({ 2, model });
    // The last argument is true for the way back: the pump feeds the tank, so seen from the tank
    // it is a reverse reference. The one to the plant leads forward.
    QVERIFY(tank->reference({ 1, model }, type, true));
    QVERIFY(tank->reference(plant->nodeId(), type, false));
    // The parent was named by ParentNodeId when it was not loaded yet, so it too has to be set
    // later.
    QCOMPARE(tank->modelParent(), plant);
}

void tst_XmlReaderNewSchema::tellsWhatIsLost()
{
    QByteArray content = nodeSet(
        { "urn:a" }, nodeElement("UAObject", "ns=1;i=1", "A", "i=85", "i=35", "</References>"));
    TraceLines lines;
    for (const QByteArray &version : { ""_ba, " Version='1.2' ModelVersion='1.2.0'"_ba }) {
        // The same NodeId is read in both rounds, and a node that is already loaded would make the
        // reader refuse the file.
        cleanup();
        init();
        const QByteArray models = "<Models><Model ModelUri='urn:a'" + version + "/></Models>";
        // Models goes right behind the list of namespaces. It is inserted into a copy, so the next
        // round starts from the plain content.
        const qsizetype end = content.indexOf("</NamespaceUris>") + qstrlen("</NamespaceUris>");
        QVERIFY(XmlReaderNewSchema().readFile(write(QByteArray(content).insert(end, models))));
        const QString told = lines.take();
        // Both messages are expected with the version attributes and neither without them.
        for (const char *text : { "The version and publication date of urn:a", "ModelVersion not" })
            QCOMPARE(told.contains(QLatin1StringView(text)), !version.isEmpty());
    }
    for (const QByteArray &displayName : { "Red"_ba, "Rot"_ba }) {
        cleanup();
        init();
        const QByteArray type = nodeElement(
            "UADataType", "ns=1;i=1", "Color", "i=29", "i=45",
            "</References><Definition Name='Color'><Field Name='Red' Value='1'><DisplayName>"
                + displayName + "</DisplayName></Field></Definition>");
        QVERIFY(XmlReaderNewSchema().readFile(write(nodeSet({ "urn:a" }, type))));
        // A display name equal to the name of the field loses nothing and needs no message. "Rot"
        // for "Red" is lost and must be told.
        QCOMPARE(lines.take().contains("DisplayName of fields not supported"_L1),
                 displayName != "Red");
    }
    // "Pace" is neither an id nor an alias, and the Double is of "urn:b" instead of the types
    // namespace. The model of the last round is still loaded, so this one gets index 2 and the
    // node is 2:1 in the messages.
    const QByteArray odd = "<UAVariable NodeId='ns=1;i=1' BrowseName='Speed' DataType='Pace'>"
                           "<Value><Double xmlns='urn:b'>5</Double></Value></UAVariable>";
    QVERIFY(XmlReaderNewSchema().readFile(write(nodeSet({ "urn:b" }, odd))));
    const QString told = lines.take();
    QVERIFY(told.contains("DataType \"Pace\" of Speed (2:1) is ignored"_L1));
    QVERIFY(told.contains("The value of Speed (2:1) is left out"_L1));
}

/// It would replace a loaded one.
void tst_XmlReaderNewSchema::aliasNeverRenamesNode()
{
    // QPointer becomes null when its object is deleted, so the last comparison also fails if the
    // folder was replaced by a new node with the same id.
    const QPointer<ZuVideNode> objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
    // The alias is spelled like the NodeId of the node. Resolved there, it would give the new
    // object the id i=85.
    const QByteArray content = "<Aliases><Alias Alias='ns=1;i=1'>i=85</Alias></Aliases>"
                               "<UAObject NodeId='ns=1;i=1' BrowseName='1:A'/>";
    QVERIFY(XmlReaderNewSchema().readFile(write(nodeSet({ "urn:new" }, content))));
    QVERIFY(ZuVideNode::findNode({ 1, 1 }));
    QCOMPARE(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), objects.data());
}

void tst_XmlReaderNewSchema::namespaceOfAnyText()
{
    const QByteArray content = "<UAObject NodeId='ns=1;i=1' BrowseName='1:A'/>";
    // The name has blanks and no scheme, so it is not a URI in the usual form, yet it must be
    // read, written and accepted again.
    QVERIFY(XmlReaderNewSchema().readFile(write(nodeSet({ "my first model" }, content))));
    const QString copy = m_folder.filePath(u"copy.xml"_s);
    QVERIFY(XmlWriterNewSchema().saveFile(copy, u"my first model"_s));
    QVERIFY(AbstractXmlReader::createReader(copy));
}

/// The first official schema had it.
void tst_XmlReaderNewSchema::versionOfTheFile()
{
    // Only the start tag matches, as the end tag has a slash behind the bracket.
    const QByteArray file
        = nodeSet({ "urn:a" }, {}).replace("<UANodeSet", "<UANodeSet Version='1'");
    QVERIFY(AbstractXmlReader::createReader(write(file)));
}

void tst_XmlReaderNewSchema::oddContentComesBack_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<QByteArray>("written");
    const auto extension = [](const QByteArray &content) {
        return "<Extensions><Extension>" + content + "</Extension></Extensions>";
    };
    // Trimmed, the two ids would be the same, and a file with one NodeId twice is refused.
    QTest::newRow("NodeId that ends with a blank")
        << "<UAView NodeId='ns=1;s=a ' BrowseName='A'/><UAView NodeId='ns=1;s=a' BrowseName='B'/>"_ba
        << "\"ns=1;s=a \""_ba;
    // The name is "1:a" in namespace 0. Written without its "0:", it would come back as "a" in
    // namespace 1.
    QTest::newRow("name that starts like an index")
        << "<UAView NodeId='ns=1;i=1' BrowseName='0:1:a'/>"_ba
        << "BrowseName=\"0:1:a\""_ba;
    // The name of the reference type serves as the alias, and its blank at the end must not get
    // lost in either place.
    QTest::newRow("alias that ends with a blank")
        << nodeElement("UAReferenceType", "ns=1;i=1", "1:Feeds ", "i=32", "i=45", "</References>")
            + nodeElement("UAView", "ns=1;i=2", "A", "i=85", "ns=1;i=1", "</References>")
        << "ReferenceType=\"Feeds \""_ba;
    QTest::newRow("open rank with dimensions")
        << "<UAVariable NodeId='ns=1;i=1' BrowseName='A' ValueRank='-3' ArrayDimensions='0'/>"_ba
        << "ValueRank=\"-3\""_ba;
    // Aliases are also resolved inside values: "String" stands for i=12 here, and the id itself is
    // written.
    QTest::newRow("alias inside a value")
        << "<Aliases><Alias Alias='String'>i=12</Alias></Aliases><UAVariable NodeId='ns=1;i=1' "
           "BrowseName='A'><Value><t:NodeId><t:Identifier>String</t:Identifier></t:NodeId></Value>"
           "</UAVariable>"_ba
        << "Identifier>i=12<"_ba;
    // The index is behind the name, so a reader that relies on the usual order would miss it and
    // fall back to namespace 0.
    QTest::newRow("QualifiedName with its name first")
        << "<UAVariable NodeId='ns=1;i=1' BrowseName='A' DataType='i=20'><Value><t:QualifiedName>"
           "<t:Name>B</t:Name><t:NamespaceIndex>1</t:NamespaceIndex></t:QualifiedName></Value>"
           "</UAVariable>"_ba
        << "NamespaceIndex>1<"_ba;
    // The file has no Aliases, so the name has to be known without them.
    QTest::newRow("standard type without an alias")
        << "<UAVariable NodeId='ns=1;i=1' BrowseName='A' DataType='Double'/>"_ba
        << "DataType=\"Double\""_ba;
    // "Range" could be the standard type or the one of this file. Neither is chosen, and the null
    // id i=0 is written.
    QTest::newRow("own type with the name of a standard one")
        << nodeElement("UADataType", "ns=1;i=1", "1:Range", "i=22", "i=45", "</References>")
            + "<UAVariable NodeId='ns=1;i=2' BrowseName='A' DataType='Range'/>"
        << "BrowseName=\"A\" DataType=\"i=0\""_ba;
    // Without the prefix these elements are in the namespace of the node set and not in that of
    // the types.
    QTest::newRow("value without a namespace of its own")
        << "<UAVariable NodeId='ns=1;i=1' BrowseName='A' DataType='i=22'><Value><ExtensionObject>"
           "<TypeId><Identifier>ns=1;i=9</Identifier></TypeId><Body><Own xmlns='urn:own'/></Body>"
           "</ExtensionObject></Value></UAVariable>"_ba
        << "<Own xmlns=\"urn:own\"/>"_ba;
    // The number is directly in the element. It is written back inside a Code element.
    QTest::newRow("StatusCode without an element for its code")
        << "<UAVariable NodeId='ns=1;i=1' BrowseName='A' DataType='i=19'><Value>"
           "<t:StatusCode>5</t:StatusCode></Value></UAVariable>"_ba
        << "Code>5<"_ba;
    // The empty declaration has to be kept, since without it the inner element would fall into
    // "urn:a".
    QTest::newRow("element without a namespace")
        << extension("<a xmlns='urn:a'><b xmlns=''/></a>") << "<b xmlns=\"\"/>"_ba;
    // The prefix "s" occurs only in the text of an attribute, where no parser counts it as used.
    // On writing, the value gets the writer's own prefix "xsd" to match.
    QTest::newRow("prefix that only a type uses")
        << extension("<a xmlns='urn:a' xmlns:i='http://www.w3.org/2001/XMLSchema-instance' "
                     "xmlns:s='http://www.w3.org/2001/XMLSchema' i:type='s:int'>1</a>")
        << "i:type=\"xsd:int\""_ba;
    // Here the prefix is kept, and its declaration moves to the element with the text that needs
    // it.
    QTest::newRow("prefix that only a value uses")
        << extension("<a xmlns='urn:a' xmlns:p='urn:p'><b kind='p:Hint'/></a>")
        << "<b kind=\"p:Hint\" xmlns:p=\"urn:p\"/>"_ba;
    const auto string = [](const QByteArray &text) {
        return "<UAVariable NodeId='ns=1;i=1' BrowseName='A' DataType='i=12'><Value><t:String>"
            + text + "</t:String></Value></UAVariable>";
    };
    // The text is "a" between two blanks, although it comes in three pieces.
    QTest::newRow("blanks beside CDATA") << string(" <![CDATA[a]]> ") << "> a <"_ba;
    // XML parsers turn \r\n into \n. The blanks on both sides belong to the text and stay.
    QTest::newRow("blanks before a line end") << string(" \r\n b") << "> \n b<"_ba;
    // No node describes type 9, so the bytes cannot be interpreted, and the body is passed on as
    // text.
    QTest::newRow("binary body of an unknown type")
        << "<UAVariable NodeId='ns=1;i=1' BrowseName='A' DataType='i=22'><Value>"
           "<t:ExtensionObject><t:TypeId><t:Identifier>ns=1;i=9</t:Identifier></t:TypeId><t:Body>"
           "<t:ByteString>AQI=</t:ByteString></t:Body></t:ExtensionObject></Value></UAVariable>"_ba
        << ">AQI=</"_ba;
    // Elements of the standard namespace lie within one of the model's own, two levels down, and
    // both kinds must pass the reader and come back.
    QTest::newRow("official structure in one of the model")
        << "<UAVariable NodeId='ns=1;i=1' BrowseName='A' DataType='i=22'><Value>"
           "<t:ExtensionObject><t:TypeId><t:Identifier>ns=1;i=9</t:Identifier></t:TypeId><t:Body>"
           "<Pose xmlns='urn:new/Types.xsd'><Frame><t:CartesianCoordinates><t:X>5</t:X>"
           "</t:CartesianCoordinates></Frame><Item><t:NodeAttributes><t:TypeId/></t:NodeAttributes>"
           "</Item></Pose></t:Body></t:ExtensionObject></Value>"
           "</UAVariable>"_ba
        << "X>5</"_ba;
    // Characters that no element name can have become underscores, and one is put before a leading
    // digit: "10 m²" gives "_10_m_". That 2.50 returns as 2.5 shows that the value was read as a
    // number and not just copied.
    QTest::newRow("field whose name no element can have")
        << nodeElement("UADataType", "ns=1;i=1", "1:Room", "i=22", "i=45",
                       "</References><Definition Name='1:Room'>"
                       "<Field Name='10 m²' DataType='i=11'/></Definition>")
            + nodeElement("UAVariable", "ns=1;i=2", "1:Hall", "i=85", "i=35",
                          "</References><Value><t:ExtensionObject><t:TypeId><t:Identifier>ns=1;i=1"
                          "</t:Identifier></t:TypeId><t:Body><Room xmlns='urn:new/Types.xsd'>"
                          "<_10_m_>2.50</_10_m_></Room></t:Body></t:ExtensionObject></Value>",
                          "DataType='ns=1;i=1'")
        << "<_10_m_>2.5</_10_m_>"_ba;
    // The entry without a number gets -1, which does not collide with the 0 of the other one.
    QTest::newRow("enumeration entry without a value")
        << nodeElement("UADataType", "ns=1;i=1", "1:State", "i=29", "i=45",
                       "</References><Definition Name='1:State'><Field Name='Unknown'/>"
                       "<Field Name='Ok' Value='0'/></Definition>")
        << "Name=\"Unknown\" Value=\"-1\""_ba;
    // The supertype 99 is not in the file, so only the fields can tell whether the type is a
    // structure or an enumeration.
    const auto belowMissingType = [](const QByteArray &field) {
        return nodeElement("UADataType", "ns=1;i=1", "1:Room", "ns=1;i=99", "i=45",
                           "</References><Definition Name='1:Room'>" + field + "</Definition>");
    };
    // A field with a data type speaks for a structure, one with a value, as in the next row, for
    // an enumeration.
    QTest::newRow("structure below a missing one")
        << belowMissingType("<Field Name='Width' DataType='i=11'/>") << "Name=\"Width\""_ba;
    QTest::newRow("enumeration below a missing one")
        << belowMissingType("<Field Name='Red' Value='3'/>") << "Value=\"3\""_ba;
}

/// It is written, and what is written is read again.
void tst_XmlReaderNewSchema::oddContentComesBack()
{
    QFETCH(const QByteArray, content);
    QFETCH(const QByteArray, written);
    const QString fileName = write(nodeSet({ "urn:new" }, content));
    // The first round reads the odd content and overwrites the file, the second one reads what was
    // written. The wanted text must be there both times.
    for (int round = 0; round < 2; ++round) {
        QVERIFY(XmlReaderNewSchema().readFile(fileName));
        QVERIFY(XmlWriterNewSchema().saveFile(fileName, u"urn:new"_s));
        // On failure the whole file is shown as the message.
        QVERIFY2(fileContent(fileName).contains(written), fileContent(fileName));
        // The nodes of this round would make the reader refuse the file in the next one.
        cleanup();
        init();
    }
}

/// It has the byte order of OPC UA, model files have another one.
void tst_XmlReaderNewSchema::binaryBodyIsLeftOut()
{
    // Unlike type 9 among the odd contents, the type of this value is defined in the file. The
    // bytes are then not passed on as text either: the value stays null, and a message names the
    // node.
    const QString fileName = write(nodeSet(
        { "urn:new" },
        nodeElement("UADataType", "ns=1;i=1", "1:Sample", "i=22", "i=45",
                    "</References><Definition Name='1:Sample'><Field Name='X' DataType='i=6'/>"
                    "</Definition>")
            + nodeElement("UAVariable", "ns=1;i=2", "1:Gauge", "i=85", "i=35",
                          "</References><Value><t:ExtensionObject><t:TypeId><t:Identifier>ns=1;i=1"
                          "</t:Identifier></t:TypeId><t:Body><t:ByteString>AQAAAA==</t:ByteString>"
                          "</t:Body></t:ExtensionObject></Value>",
                          "DataType='ns=1;i=1'")));
    const TraceLines trace;
    QVERIFY(XmlReaderNewSchema().readFile(fileName));
    QVERIFY(ZuVideNode::findNode({ 2, 1 })->value().isNull());
    QVERIFY(trace.text().contains("The value of Gauge (1:2) is left out"_L1));
}

void tst_XmlReaderNewSchema::instancesFindTheirDeclarations()
{
    // Makes a component of another node. With a rule it is a declaration inside a type, whose
    // parent has to be found through the reference; without one it is part of an instance and
    // names its parent in ParentNodeId.
    const auto child = [](const QByteArray &id, const QByteArray &name, const QByteArray &parentId,
                          const QByteArray &type, const QByteArray &rule = {}) {
        return nodeElement(
            "UAObject", "ns=1;i=" + id, "1:" + name, "ns=1;i=" + parentId, "i=47",
            "<Reference ReferenceType='i=40'>" + type + "</Reference>"
                + (rule.isEmpty() ? QByteArray()
                                  : "<Reference ReferenceType='i=37'>" + rule + "</Reference>")
                + "</References>",
            rule.isEmpty() ? "ParentNodeId='ns=1;i=" + parentId + "'" : QByteArray());
    };
    // Takes the element of an object and renames its start and end tags, adding data type and rank
    // on the way. The id is part of the name, so two of these never match by name, only through a
    // placeholder.
    const auto variable = [&](const QByteArray &id, const QByteArray &parentId,
                              const QByteArray &rank, const QByteArray &rule = {}) {
        return child(id, "Gauge" + id, parentId, "i=63", rule)
            .replace("UAObject NodeId",
                     "UAVariable DataType='i=11' ValueRank='" + rank + "' NodeId")
            .replace("/UAObject", "/UAVariable");
    };
    // PumpType has a Motor with an Axis and a placeholder for sensors; a pump has all of them.
    // BigPumpType adds a placeholder for motors.
    const QByteArray content
        = nodeElement("UAObjectType", "ns=1;i=1", "1:MotorType", "i=58", "i=45", "</References>")
        + child("2", "Axis", "1", "i=58", "i=78")
        + nodeElement("UAObjectType", "ns=1;i=3", "1:PumpType", "i=58", "i=45", "</References>")
        + child("4", "Motor", "3", "ns=1;i=1", "i=78")
        + child("5", "Sensor", "3", "i=61", "i=11508") + variable("8", "3", "-1", "i=11508")
        + nodeElement("UAObjectType", "ns=1;i=6", "1:BigPumpType", "ns=1;i=3", "i=45",
                      "</References>")
        + child("7", "Spare", "6", "ns=1;i=1", "i=11508")
        + nodeElement("UAObject", "ns=1;i=10", "1:Pump", "i=85", "i=35",
                      "<Reference ReferenceType='i=40'>ns=1;i=3</Reference></References>")
        + child("11", "Motor", "10", "ns=1;i=1") + child("12", "Axis", "11", "i=58")
        + child("13", "Pressure", "10", "i=61") + child("14", "Other", "10", "ns=1;i=6")
        + child("15", "Motor", "14", "ns=1;i=1") + child("16", "Pump", "14", "ns=1;i=1")
        + variable("17", "10", "-1") + variable("18", "10", "1");
    QVERIFY(XmlReaderNewSchema().readFile(write(nodeSet({ "urn:pumps" }, content))));

    // Returns the number of the declaration, or 0 if the node has none.
    const auto declarationOf = [](quint32 id) {
        const ZuVideNode *node = ZuVideNode::findNode({ id, 1 })->instanceDeclarationNode();
        return node ? node->nodeId().numeric() : 0;
    };
    // The declaration has no ParentNodeId, so its parent comes from the reference alone.
    QCOMPARE(ZuVideNode::findNode({ 4, 1 })->modelParent()->nodeId().numeric(), 3);
    // A declaration is not an instance of itself.
    QCOMPARE(declarationOf(4), 0);
    // Found by name: "Motor" of the pump belongs to "Motor" of PumpType.
    QCOMPARE(declarationOf(11), 4);
    // One level down the search goes on in the type of the motor, where node 2 is the Axis.
    QCOMPARE(declarationOf(12), 2);
    // No declaration is called "Pressure", but the type i=61 fits the placeholder 5.
    QCOMPARE(declarationOf(13), 5);
    // Its type is BigPumpType, which neither placeholder of PumpType takes.
    QCOMPARE(declarationOf(14), 0);
    QCOMPARE(declarationOf(15), 4); // though nothing declares its holder
    QCOMPARE(declarationOf(16), 0); // as the user may have added it
    // The rank -1 is that of the placeholder 8, so the two fit.
    QCOMPARE(declarationOf(17), 8);
    QCOMPARE(declarationOf(18), 0); // a list does not fit there
}

/// A file need not say to whom a part belongs.
void tst_XmlReaderNewSchema::partsBelongToTheirHolders()
{
    // Leaves out ParentNodeId unless it is given in the attributes, so the parent has to be
    // concluded from the references.
    const auto child = [](const QByteArray &id, const QByteArray &name, const QByteArray &parentId,
                          const QByteArray &references = {}, const QByteArray &attributes = {}) {
        return nodeElement("UAObject", "ns=1;i=" + id, "1:" + name, "ns=1;i=" + parentId, "i=47",
                           references + "</References>", attributes);
    };
    const QByteArray ofPumpType = "<Reference ReferenceType='i=40'>ns=1;i=1</Reference>";
    const QByteArray declared = "<Reference ReferenceType='i=37'>i=78</Reference>";
    const QByteArray content
        = nodeElement("UAObjectType", "ns=1;i=1", "1:PumpType", "i=58", "i=45", "</References>")
        + child("2", "Motor", "1", declared) + child("3", "Shared", "1")
        + nodeElement("UAObject", "ns=1;i=10", "1:Pump", "i=85", "i=35",
                      ofPumpType + "</References>")
        + child("11", "Motor", "10") + child("12", "Spare", "10", ofPumpType)
        + child("13", "Motor", "12", {}, "ParentNodeId='ns=1;i=12'")
        + child("14", "Both", "10",
                "<Reference ReferenceType='i=47' IsForward='0'>ns=1;i=12</Reference>")
        + child("15", "Start", "1",
                declared + "<Reference ReferenceType='i=47' IsForward='0'>ns=1;i=10</Reference>")
        + child("16", "Stop", "17",
                declared + "<Reference ReferenceType='i=47' IsForward='0'>ns=1;i=18</Reference>")
        + child("17", "Panel", "1", declared) + child("18", "Panel", "10");
    QVERIFY(XmlReaderNewSchema().readFile(write(nodeSet({ "urn:pumps" }, content))));

    // Gives 0 for no node, as the numbers of the nodes start at 1.
    const auto numberOf
        = [](const ZuVideNode *node) { return node ? node->nodeId().numeric() : 0; };
    // Maps a node to the numbers of its parent and its declaration. Node 14 has two holders that
    // are both instances, so neither becomes its parent. Nodes 15 and 16 are held from the type's
    // side and from an instance, and the type's side wins. Node 16 comes before both of its
    // holders in the file, so parents can be settled only once all nodes are read.
    const QMap<quint32, std::pair<quint32, quint32>> expected{
        { 2, { 1, 0 } },   { 3, { 0, 0 } },   { 10, { 0, 0 } },   { 11, { 10, 2 } },
        { 12, { 10, 0 } }, { 13, { 12, 2 } }, { 14, { 0, 0 } },   { 15, { 1, 0 } },
        { 16, { 17, 0 } }, { 17, { 1, 0 } },  { 18, { 10, 17 } },
    };
    for (auto it = expected.cbegin(); it != expected.cend(); ++it) {
        const ZuVideNode *node = ZuVideNode::findNode({ it.key(), 1 });
        QCOMPARE(
            std::pair(numberOf(node->modelParent()), numberOf(node->instanceDeclarationNode())),
            *it);
    }
}

void tst_XmlReaderNewSchema::circlesEnd()
{
    QByteArray content;
    // For each kind of type, two nodes are the supertype of each other. Following supertypes up to
    // a root would never end without a guard.
    for (const QByteArray &element :
         { "UAObjectType"_ba, "UADataType"_ba, "UAReferenceType"_ba, "UAVariableType"_ba }) {
        const QByteArray first = "ns=1;s=" + element + "1";
        const QByteArray second = "ns=1;s=" + element + "2";
        content += nodeElement(element, first, "A", second, "i=45", "</References>")
            + nodeElement(element, second, "B", first, "i=45", "</References>");
    }
    // Two objects are each other's parent, and their type is part of a circle as well.
    for (const auto &[id, parent] :
         { std::pair("ns=1;i=1", "ns=1;i=2"), { "ns=1;i=2", "ns=1;i=1" } })
        content += nodeElement("UAObject", id, "C", parent, "i=47",
                               "<Reference ReferenceType='i=40'>ns=1;s=UAObjectType1</Reference>"
                               "</References>",
                               "ParentNodeId='"_ba + parent + "'");
    QVERIFY(XmlReaderNewSchema().readFile(write(nodeSet({ "urn:circles" }, content))));
    const QString copy = m_folder.filePath(u"copy.xml"_s);
    QVERIFY(XmlWriterNewSchema().saveFile(copy, u"urn:circles"_s));
    // Four kinds with two types each and two objects make ten nodes, and the root element
    // UANodeSet also starts with "<UA".
    QCOMPARE(fileContent(copy).count("<UA"), 11);
}

void tst_XmlReaderNewSchema::oldLayout()
{
    // Has to be there before each loading of the plant, whose nodes refer to it, so it is repeated
    // after the reset below.
    createDeviceModel();
    QVERIFY(XmlReaderNewSchema().readFile(u"nodeset/plant.xml"_s));
    const QString fileName = m_folder.filePath(u"Opc.Ua.NodeSet.xml"_s);
    // Writes the model, loaded from the new layout, in the old one. The first output is the
    // measure for the second.
    QVERIFY(XmlWriter().saveFile(fileName, u"urn:plant"_s));
    const QByteArray written = fileContent(fileName);

    // Choosing a reader works while the nodes are loaded, only reading is refused.
    const std::unique_ptr<AbstractXmlReader> refused = AbstractXmlReader::createReader(fileName);
    QVERIFY(!refused->readFile(fileName)); // its nodes are loaded
    cleanup();
    init();
    createDeviceModel();
    const std::unique_ptr<AbstractXmlReader> reader = AbstractXmlReader::createReader(fileName);
    QVERIFY(reader->readFile(fileName));
    QCOMPARE(reader->namespaceUri(), u"urn:plant"_s);
    QVERIFY(XmlWriter().saveFile(fileName, u"urn:plant"_s));
    // Old layout in, old layout out: a second trip must not change a byte.
    QCOMPARE(fileContent(fileName), written);

    // QFile::copy() does not overwrite, so the old file must go first.
    QVERIFY(QFile::remove(fileName));
    QVERIFY(QFile::copy(u"nodeset/plant.xml"_s, fileName));
    QVERIFY(!XmlReader().readFile(fileName)); // the new layout under the old name
}

void tst_XmlReaderNewSchema::oldSpellings()
{
    // Gathers variants in one node: the namespace behind the identifier, a node class with a
    // number, dimensions with a part that is no number, a list named in the plural, and a null
    // value beside the real one. The base URI is listed first, so ns=1 is "urn:old".
    const QString fileName
        = write("<NodeSet><NamespaceUris><String>http://opcfoundation.org/UA/</String>"
                "<String>urn:old</String></NamespaceUris><Nodes><Node>"
                "<NodeId><Identifier>b=abc;ns=1</Identifier></NodeId>"
                "<NodeClass>Variable_2</NodeClass><ArrayDimensions>1;x</ArrayDimensions><Value>"
                "<Value><ListOfLocalizedTexts><LocalizedText><Text>a</Text></LocalizedText>"
                "</ListOfLocalizedTexts></Value><Value><Null/></Value></Value>"
                "</Node></Nodes></NodeSet>");
    // The file is called "model.xml", so the reader is used directly and not chosen by
    // createReader().
    QVERIFY(XmlReader().readFile(fileName));
    const ZuVideNode *node = ZuVideNode::findNode({ "abc"_ba, 1 });
    QVERIFY(node);
    // Only the 1 is kept from "1;x".
    QCOMPARE(node->arrayDimensions(), QList<quint32>{ 1 });
    QCOMPARE(node->value().listOfLocalizedTexts(), QList{ UaLocalizedText(u"a"_s, {}) });

    QVERIFY(XmlWriter().saveFile(fileName, u"urn:old"_s));
    // Line ends and indentation shrink to single blanks, so the expected texts can span lines.
    const QByteArray written = fileContent(fileName).simplified();
    QVERIFY2(written.contains("<Identifier>b=abc</Identifier>"), written);
    // The text was read without a locale, yet the element for it is written, empty.
    QVERIFY2(written.contains("<Locale/> <Text>a</Text>"), written);
}

void tst_XmlReaderNewSchema::refusedFileLeavesNothing_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<QString>("reason");
    const auto nodes = [](const QByteArray &ids) {
        QByteArray content;
        for (const QByteArray &id : ids.split(' '))
            content += "<UAObject NodeId='" + id + "' BrowseName='1:A'/>\n";
        return nodeSet({ "urn:new" }, content);
    };
    // In this and the next rows the file starts with a valid node, which must not stay loaded when
    // a later one is refused.
    QTest::newRow("same NodeId twice")
        << nodes("ns=1;i=1 ns=1;i=2 ns=1;i=1")
        << u"There is more than one node with the NodeId 1:1 in the current model\n"_s;
    // The base model made by init() already has i=85.
    QTest::newRow("NodeId of a loaded node")
        << nodes("ns=1;i=1 i=85")
        << u"NodeId 85 is already existing in one of the loaded models\n"_s;
    // The file lists one namespace, so number 2 leads nowhere. Two messages are expected, for the
    // unknown number and for the node left without an id.
    QTest::newRow("unknown namespace") << nodes("ns=1;i=1 ns=2;i=1")
                                       << u"The file has no namespace for the NodeId ns=2;i=1\n"
                                          "The file has a node without a valid NodeId\n"_s;
    QTest::newRow("no NodeId") << nodes("ns=1;i=1 ns=x;i=1")
                               << u"The file has no namespace for the NodeId ns=x;i=1\n"
                                  "The file has a node without a valid NodeId\n"_s;
    // Together with the base namespace, the 65535 entries make 65536, which is already refused.
    QTest::newRow("too many namespaces")
        << nodeSet(QByteArrayList(65535, "urn:a"), "<UAObject NodeId='ns=1;i=1' BrowseName='A'/>")
        << u"The file has too many namespaces\n"_s;
    QTest::newRow("not allowed by the schema")
        << nodes("ns=1;i=1").replace("/>", " Own=''/>")
        << u"Error in xml file %1.\nline 2, column 52: Element "
           "'{http://opcfoundation.org/UA/2011/03/UANodeSet.xsd}UAObject', attribute 'Own': The "
           "attribute 'Own' is not allowed.\n"_s;
    QTest::newRow("no number, in a structure of the model")
        << nodeSet(
               { "urn:new" },
               "<UAVariable NodeId='ns=1;i=1' BrowseName='A'><Value><t:ExtensionObject><t:Body>"
               "<Plan xmlns='urn:new/Types.xsd'><Sizes>\n<t:Double>2,5</t:Double></Sizes></Plan>"
               "</t:Body></t:ExtensionObject></Value></UAVariable>")
        << u"Error in xml file %1.\nline 3, column 25: Element "
           "'{http://opcfoundation.org/UA/2008/02/Types.xsd}Double': '2,5' is not a valid value of "
           "the atomic type 'xs:double'.\n"_s;
    QTest::newRow("not well-formed") << nodes("ns=1;i=1 ns=1;i=2").replace("</UANodeSet>", "</UA>")
                                     << u"Input file %1 is invalid\nline 4, column 6: Opening and "
                                        u"ending tag mismatch: UANodeSet "
                                        "line 1 and UA\n"_s;
    QTest::newRow("empty") << QByteArray()
                           << u"Input file %1 is invalid\nline 1, column 1: The file is empty\n"_s;
    // The declaration of the entity has 18 characters, and the error is reported at its last one.
    QTest::newRow("entities")
        << "<!DOCTYPE x [\n<!ENTITY a 'aaaa'>]>" + nodes("ns=1;i=1")
        << u"Input file %1 is invalid\nline 2, column 18: Entities are not allowed\n"_s;
    // Reading stops early: 753 is 251 times the three characters of "<a>", so the 251st level is
    // already too deep. Without such a limit, code that calls itself for each level could exhaust
    // the stack.
    QTest::newRow("a million levels")
        << QByteArray("<a>").repeated(1'000'000) + QByteArray("</a>").repeated(1'000'000)
        << u"Input file %1 is invalid\nline 1, column 753: Elements are nested too deeply\n"_s;
}

void tst_XmlReaderNewSchema::refusedFileLeavesNothing()
{
    QFETCH(const QByteArray, content);
    QFETCH(const QString, reason);
    const qsizetype nodeCount = ZuVideNode::allNodes().size();
    const QString fileName = write(content);
    TraceLines trace;
    const std::unique_ptr<AbstractXmlReader> reader = AbstractXmlReader::createReader(fileName);
    // A file may be turned down when the reader is chosen or when it is read. Both count as
    // refused, and both must leave a message.
    QVERIFY(!reader || !reader->readFile(fileName));
    // Only reasons that contain the file name have a place for it; arg() on the others would print
    // a warning.
    QCOMPARE(trace.take(), reason.contains(u'%') ? reason.arg(fileName) : reason);
    QCOMPARE(ZuVideNode::allNodes().size(), nodeCount);
    // Just the base namespace is left, so URIs of the refused file must be taken back as well.
    QCOMPARE(UaNodeId::namespaceNumber(), 1);
}

void tst_XmlReaderNewSchema::readerWithoutFileTellsWhy()
{
    TraceLines trace;
    // The reader is used without createReader(), so it has to find and report these errors itself.
    XmlReaderNewSchema reader;
    QVERIFY(!reader.readFile({}));
    QVERIFY(trace.take().startsWith(u"Cannot open file"));
    QVERIFY(!reader.readFile(write("<a>")));
    QVERIFY(trace.take().startsWith(u"Cannot set XML content of file"));
    // Well-formed, and an element that the types schema declares, but not the root of a node set.
    QVERIFY(!reader.readFile(
        write("<Int32 xmlns='http://opcfoundation.org/UA/2008/02/Types.xsd'>1</Int32>")));
    QVERIFY(trace.take().endsWith(u"does not match the schema\n"));
}

QTEST_GUILESS_MAIN(tst_XmlReaderNewSchema)
#include "tst_xmlreadernewschema.moc"
