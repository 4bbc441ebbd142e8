/*
 * Small models are built in memory, saved as XML into a temporary folder, and the file is then
 * compared as bytes or as a parsed document with what is expected. Nodes, namespaces, extensions
 * and users are kept in static state, so each test starts with init() and ends with cleanup(). The
 * nodes of the larger model come from createTypes() and createInstances(), in this order, since
 * the instances refer to the types. Further tests take the document hash, the removal of namespace
 * attributes and the choice of aliases on their own.
 */
#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/uarange.h"
#include "core/xmltext.h"
#include "documentation/nodedocumentation.h"
#include "nodes/uadatatype.h"
#include "nodes/usermanagerment.h"
#include "nodeset/documenthash.h"
#include "nodeset/xmlaliases.h"
#include "nodeset/xmlwriternewschema.h"
#include "services/models/modelextensions.h"
#include "support/basemodel.h"
#include "support/filecontent.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

/// Writes models of namespaces 1 and 2.
class tst_XmlWriterNewSchema : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void writesEveryNodeClass();
    void severalModels();
    void circlesEnd();
    void keepsTheOldFile();
    void hashIgnoresOnlyLayout();
    void redundantNamespaces();
    void aliasesHideNoNodeId();

private:
    // The same file for each test: m_folder lives as long as the test object, so a test can find
    // the file of the one before it.
    [[nodiscard]] QString path() const { return m_folder.filePath(u"model.xml"_s); }
    static void createTypes();
    static void createInstances();

    QTemporaryDir m_folder;
};

// Qt Test calls this before each test. The order of the three URIs gives the indexes 0, 1 and 2 on
// which node ids such as { 1001, 2 } rely.
void tst_XmlWriterNewSchema::init()
{
    for (const char *uri : { "http://opcfoundation.org/UA/", "urn:device/", "urn:plant" })
        UaNodeId::createNamespaces(QString::fromLatin1(uri));
    BaseModel::create();
}

// Without this, the nodes, namespaces, default rights and users of one test would still be there
// in the next.
void tst_XmlWriterNewSchema::cleanup()
{
    ZuVideNode::deleteAll();
    UaNodeId::deleteNamespaces();
    ModelExtensions::deleteExtensions();
    UserManagerment::deleteInstances();
}

// DeviceType goes into namespace 1 and the rest into namespace 2, so that the plant model depends
// on the device model through the supertype of PumpType.
void tst_XmlWriterNewSchema::createTypes()
{
    ZuVideNode *device
        = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"DeviceType"_s);
    ZuVideNode *pump = BaseModel::addSubtype(device->nodeId(), { 1001, 2 }, u"PumpType"_s);
    pump->setAbstract(true);
    // release() gives up the ownership of the smart pointer, so that the documentation outlives
    // this statement.
    pump->setDocumentation(
        NodeDocumentation::NodeDocumentation::fromString(u"Moves water."_s).release());

    ZuVideNode *speed
        = BaseModel::addChild(pump, ZuVideNode::Variable, { 6001, 2 }, u"Speed"_s,
                              BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
    speed->setDataTypeId(BaseNodeId::Double);
    speed->setValueRank(-1);
    // The two access levels differ, 3 against 1, so that a mix-up of the attributes would show in
    // the file.
    speed->setAccessLevel(3);
    speed->setUserAccessLevel(1);
    speed->setValue(UaValue(1234567.5));
    ZuVideNode *limits = BaseModel::addChild(speed, ZuVideNode::Variable, { 6002, 2 }, u"Limits"_s,
                                             BaseNodeId::PropertyType);
    // The data type is named by its id alone: its node, Point, is added only further down.
    limits->setDataTypeId({ 3001, 2 });
    limits->setArrayDimensions({ 2 });
    limits->setAccessLevel(1);
    limits->setUserAccessLevel(1);
    // The two elements fit the array dimension above. The first has no content, the second holds a
    // range, so an empty element inside a list is written too.
    limits->setValue(UaValue(QList{ UaExtensionObject(), UaExtensionObject(UaRange(0, 0.5)) }));
    // A method has no type definition, hence the empty id.
    ZuVideNode *start = BaseModel::addChild(pump, ZuVideNode::Method, { 7001, 2 }, u"Start"_s, {});
    start->setUserExecutable(true);

    // The cast is not checked at run time. It relies on a subtype of a data type being a
    // UaDataType as well.
    auto *point = static_cast<UaDataType *>(
        BaseModel::addSubtype(BaseNodeId::Structure, { 3001, 2 }, u"Point"_s));
    auto *structure = new DaStructure;
    structure->setName({ u"Point"_s, 2 });
    // A name with a leading digit and a space is no identifier, but valid as a field name.
    auto *x = new DaField(u"10 m"_s);
    x->setDataTypeId(BaseNodeId::Double);
    x->setOptional(true);
    structure->addField(x);
    point->setDefinition(structure);

    auto *mode = static_cast<UaDataType *>(
        BaseModel::addSubtype(BaseNodeId::Enumeration, { 3002, 2 }, u"Mode"_s));
    auto *enumeration = new DaEnumeration;
    enumeration->setName({ u"Mode"_s, 2 });
    auto *on = new DaEnumValue(u"On"_s);
    on->setValue(1);
    // The umlaut and the locale show whether encoding and language reach the file.
    on->setDescription({ u"Läuft"_s, u"de"_s });
    enumeration->addEnumValue(on);
    mode->setDefinition(enumeration);

    ZuVideNode *feeds
        = BaseModel::addSubtype(BaseNodeId::NonHierarchicalReferences, { 4001, 2 }, u"Feeds"_s);
    feeds->setInverseName(UaLocalizedText("FedBy"));
}

// Needs createTypes() first: the type of the pump, the reference type 4001 and the DeviceType at
// its other end come from there.
void tst_XmlWriterNewSchema::createInstances()
{
    ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
    ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 5001, 2 }, u"Pump"_s);
    pump->setTypeDefinitionId({ 1001, 2 });
    pump->setSymbolicName(u"MainPump"_s);
    // XML 1.0 has no way to hold the character U+0001, and the less-than sign must be escaped, so
    // the writer has to treat both.
    pump->setDescription({ u"a \u0001< b"_s, {} });
    objects->addReference(pump, BaseNodeId::Organizes);
    pump->addReference(ZuVideNode::findNode({ 1001, 1 }), UaNodeId(4001, 2));
    // The extension has a prefix and a namespace of its own, which must survive the way into the
    // file.
    pump->setExtensions(
        { XmlText::toDocument(u"<o:Own xmlns:o='urn:own' k='1'><o:A/></o:Own>"_s) });

    Permissions all(Permissions::Readable | Permissions::Writable);
    NodeAccessInfo info;
    info.setSigningRequired(true);
    info.setUsers(
        { { Permissions::Browseable, UserManagerment::createUserInstace()->addUser(u"Ann"_s) } });
    info.setOther(all);
    pump->setNodeAccessInfo(info);
    BaseModel::add(ZuVideNode::View, { 8001, 2 }, u"Overview"_s)->setContainsNoLoops(true);
}

// The second save goes over an existing file and must give the same bytes. The expected text is
// read by a relative path, so the test has to run in the folder that holds "nodeset".
void tst_XmlWriterNewSchema::writesEveryNodeClass()
{
    createTypes();
    createInstances();
    QVERIFY(XmlWriterNewSchema().saveFile(path(), u"urn:plant"_s));
    const QByteArray written = fileContent(path());
    QCOMPARE(written, fileContent(u"nodeset/plant.xml"_s));
    QVERIFY(XmlWriterNewSchema().saveFile(path(), u"urn:plant"_s));
    QCOMPARE(fileContent(path()), written);
}

/// The rights that hold for a node must not depend on the model beside it.
void tst_XmlWriterNewSchema::severalModels()
{
    createTypes();
    NodeAccessInfo readable;
    readable.setOther(Permissions(Permissions::Readable));
    ModelExtensions::addDefaultNodeAccessInfo(1, readable);
    // The plant model is named first and so gets index 1 in the file, though it has 2 in memory.
    // The device model gets 2, which is why DeviceType is looked for as ns=2;i=1001 below.
    QVERIFY(XmlWriterNewSchema().saveFile(path(), { u"urn:plant"_s, u"urn:device/"_s }));

    const QDomElement root
        = XmlText::toDocument(QString::fromUtf8(fileContent(path()))).documentElement();
    // text() joins the two URIs without anything between them.
    QCOMPARE(root.firstChildElement(u"NamespaceUris"_s).text(), u"urn:planturn:device/"_s);
    QVERIFY(!fileContent(path()).contains("DefaultNodeAccessInfo"));
    // The device model comes second and has a single node, so that node is the last element.
    const QDomElement device = root.lastChildElement();
    QCOMPARE(device.attribute(u"NodeId"_s), u"ns=2;i=1001"_s);
    // The default rights of namespace 1 must stand at the node itself, as the file has no default
    // for them.
    QCOMPARE(device.firstChildElement(u"Extensions"_s).text(), u"R"_s);
    QCOMPARE(root.elementsByTagName(u"Extensions"_s).size(), 2);
}

// Two circles: A and B are subtypes of each other, and the folder C and the objects folder
// organize each other. Saving has to come to an end, with each node written once.
void tst_XmlWriterNewSchema::circlesEnd()
{
    ZuVideNode *a = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"A"_s);
    ZuVideNode *b = BaseModel::addSubtype(a->nodeId(), { 2, 1 }, u"B"_s);
    b->addReference(a, BaseNodeId::HasSubtype);
    ZuVideNode *folder = BaseModel::add(ZuVideNode::Object, { 3, 1 }, u"C"_s);
    ZuVideNode::findNode(BaseNodeId::ObjectsFolder)->addReference(folder, BaseNodeId::Organizes);
    folder->addReference(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), BaseNodeId::Organizes);
    QVERIFY(XmlWriterNewSchema().saveFile(path(), u"urn:device/"_s));
    // The text also matches the start of "<UAObjectType": two types and one object make 3.
    QCOMPARE(fileContent(path()).count("<UAObject"), 3);
}

// A save that fails returns false and leaves the earlier content alone. The second call fails
// because the folder "none" does not exist.
void tst_XmlWriterNewSchema::keepsTheOldFile()
{
    QVERIFY(writeFile(path(), "old"));
    QVERIFY(!XmlWriterNewSchema().saveFile(path(), u"urn:unknown"_s));
    QCOMPARE(fileContent(path()), "old"_ba);
    QVERIFY(!XmlWriterNewSchema().saveFile(m_folder.filePath(u"none/a.xml"_s), u"urn:plant"_s));
}

void tst_XmlWriterNewSchema::hashIgnoresOnlyLayout()
{
    // Prefixes, the order of attributes and the white space between elements do not count.
    const QString hash = DocumentHash::ofXml("<a xmlns='urn:a' k='1' l='2'><b>x</b></a>");
    QCOMPARE(DocumentHash::ofXml("<p:a l='2' k='1' xmlns:p='urn:a'>\n <p:b>x</p:b>\n</p:a>"), hash);
    // Each of these differs in content: another namespace, attributes that would look alike if 1
    // and 2 were simply joined to 12, a space inside a text, and a text moved out of its element.
    for (const char *changed :
         { "<a xmlns='urn:b' k='1' l='2'><b>x</b></a>", "<a xmlns='urn:a' k='12'><b>x</b></a>",
           "<a xmlns='urn:a' k='1' l='2'><b>x </b></a>", "<a xmlns='urn:a' k='1' l='2'><b/>x</a>" })
        QVERIFY(DocumentHash::ofXml(changed) != hash);
    // A document that is not well-formed has an empty hash.
    QCOMPARE(DocumentHash::ofXml("<a>"), QString());
}

void tst_XmlWriterNewSchema::redundantNamespaces()
{
    QDomDocument source;
    // Without namespace processing, Qt keeps each xmlns as a plain attribute, which is what the
    // function has to remove.
    QVERIFY(
        source.setContent(u"<a xmlns='urn:a'><b xmlns='urn:a'/><c xmlns='urn:c'/></a>"_s, false));
    QDomDocument document;
    const QDomNode copy = XmlWriterNewSchema::removeRedundantNamespaceAttributes(document, source);
    // The attribute of b repeats that of its parent and goes, the one of c differs and stays.
    // simplified() turns line breaks and indents into single spaces.
    QCOMPARE(XmlText::fromNode(copy).simplified(),
             u"<a xmlns=\"urn:a\"> <b/> <c xmlns=\"urn:c\"/> </a>"_s);
}

// An alias that reads like a node id would be taken for that id. So the first three names get no
// alias, while "speed" and "ns=1", which lacks an identifier, do.
void tst_XmlWriterNewSchema::aliasesHideNoNodeId()
{
    quint32 number = 0;
    for (const char *name : { "i=85", "ns=1;s=a", "nsu=urn:a;i=1", "speed", "ns=1" }) {
        BaseModel::addSubtype(BaseNodeId::NonHierarchicalReferences, { ++number, 1 },
                              QString::fromLatin1(name));
    }
    XmlAliases aliases;
    for (quint32 id = 1; id <= number; ++id)
        QCOMPARE(aliases.use({ id, 1 }).isEmpty(), id <= 3);
}

// No window is needed. The moc file is included below because the class with Q_OBJECT is declared
// in this source file.
QTEST_GUILESS_MAIN(tst_XmlWriterNewSchema)
#include "tst_xmlwriternewschema.moc"
