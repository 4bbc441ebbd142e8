#include "nodes/usermanagerment.h"
#include "nodeset/xmlreadernewschema.h"
#include "nodeset/xmlwriternewschema.h"
#include "services/modelextensions.h"
#include "services/modelinformation.h"
#include "support/basemodel.h"
#include "support/tracelines.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

static QByteArray contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

class tst_XmlReaderNewSchema : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();

    void writtenFileComesBackWhole();
    void refusedFileLeavesNothing_data();
    void refusedFileLeavesNothing();

private:
    [[nodiscard]] QString write(const QByteArray &content) const;

    QTemporaryDir m_folder;
};

void tst_XmlReaderNewSchema::init()
{
    UaNodeId::createNamespaces(u"http://opcfoundation.org/UA/"_s);
    BaseModel::create();
}

void tst_XmlReaderNewSchema::cleanup()
{
    ZuVideNode::deleteAll();
    UaNodeId::deleteNamespaces();
    ModelExtensions::deleteExtensions();
    ModelInformations::clearModelInformations();
    UserManagerment::deleteInstances();
}

QString tst_XmlReaderNewSchema::write(const QByteArray &content) const
{
    const QString fileName = m_folder.filePath(u"model.xml"_s);
    QFile file(fileName);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() ? fileName
                                                                                    : QString();
}

void tst_XmlReaderNewSchema::writtenFileComesBackWhole()
{
    UaNodeId::createNamespaces(u"urn:device/"_s);
    BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"DeviceType"_s);

    const QString fileName = u"nodeset/plant.xml"_s;
    const std::unique_ptr<AbstractXmlReader> reader = AbstractXmlReader::createReader(fileName);
    QVERIFY(reader);
    QVERIFY(reader->readFile(fileName));
    QCOMPARE(reader->namespaceUris(), QStringList{ u"urn:plant"_s });
    QCOMPARE(ModelInformations::modelInformation(2).creationMode(),
             ModelInformation::XmlFileCreatedByTool);

    const QString copy = m_folder.filePath(u"copy.xml"_s);
    QVERIFY(XmlWriterNewSchema().saveFile(copy, u"urn:plant"_s));
    QCOMPARE(contentOf(copy), contentOf(fileName));
}

void tst_XmlReaderNewSchema::refusedFileLeavesNothing_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<QString>("reason");
    const auto nodes = [](const QByteArray &ids) {
        QByteArray xml = "<UANodeSet xmlns='http://opcfoundation.org/UA/2011/03/UANodeSet.xsd'>"
                         "<NamespaceUris><Uri>urn:new</Uri></NamespaceUris>\n";
        for (const QByteArray &id : ids.split(' '))
            xml += "<UAObject NodeId='" + id + "' BrowseName='1:A'/>\n";
        return xml + "</UANodeSet>";
    };
    QTest::newRow("same NodeId twice")
        << nodes("ns=1;i=1 ns=1;i=2 ns=1;i=1")
        << u"There is more than one node with the NodeId 1:1 in the current model\n"_s;
    QTest::newRow("NodeId of a loaded node")
        << nodes("ns=1;i=1 i=85")
        << u"NodeId 85 is already existing in one of the loaded models\n"_s;
    QTest::newRow("unknown namespace")
        << nodes("ns=1;i=1 ns=2;i=1") << u"The file lists no namespace for the NodeId ns=2;i=1\n"_s;
    QTest::newRow("no NodeId") << nodes("ns=1;i=1 ns=x;i=1")
                               << u"\"ns=x;i=1\" is no valid NodeId of a node\n"_s;
    QTest::newRow("not allowed by the schema")
        << nodes("ns=1;i=1").replace("/>", " Own=''/>")
        << u"Error in xml file %1.\nline 2, column 52: Element "
           "'{http://opcfoundation.org/UA/2011/03/UANodeSet.xsd}UAObject', attribute 'Own': The "
           "attribute 'Own' is not allowed.\n"_s;
    QTest::newRow("not well-formed") << nodes("ns=1;i=1 ns=1;i=2").replace("</UANodeSet>", "</UA>")
                                     << u"Input file %1 is invalid\nline 4, column 6: Opening and "
                                        u"ending tag mismatch: UANodeSet "
                                        "line 1 and UA\n"_s;
    QTest::newRow("entities")
        << "<!DOCTYPE x [\n<!ENTITY a 'aaaa'>]>" + nodes("ns=1;i=1")
        << u"Input file %1 is invalid\nline 2, column 18: Entities are not allowed\n"_s;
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
    QVERIFY(!XmlReaderNewSchema().readFile(fileName));
    QCOMPARE(trace.take(), reason.contains(u'%') ? reason.arg(fileName) : reason);
    QCOMPARE(ZuVideNode::allNodes().size(), nodeCount);
    QCOMPARE(UaNodeId::namespaceNumber(), 1);
}

QTEST_GUILESS_MAIN(tst_XmlReaderNewSchema)
#include "tst_xmlreadernewschema.moc"
