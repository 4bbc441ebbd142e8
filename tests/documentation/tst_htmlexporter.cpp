/*
 * Exports a small demo model as documentation pages and compares everything written with one
 * stored text. initTestCase() builds the nodes and a category once, in global storage that both
 * tests share and cleanupTestCase() empties. pages() exports into a temporary folder, and
 * content() turns that folder tree into a single text, so one comparison covers file names as well
 * as contents. The other test exports to a folder that doesn't exist and reads the trace.
 */
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "documentation/htmlexporter.h"
#include "documentation/nodedocumentation.h"
#include "nodes/categoryfactory.h"
#include "support/basemodel.h"
#include "support/filecontent.h"
#include "support/tracelines.h"

#include <QDirIterator>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// release() gives up the ownership of the parsed documentation, which passes to the node as a
// plain pointer.
void document(ZuVideNode *node, const QString &text)
{
    node->setDocumentation(NodeDocumentation::NodeDocumentation::fromString(text).release());
}

/// Every file below the folder: its name, then its text.
QString content(const QString &folder)
{
    // QDirIterator promises no order. The map sorts by relative path, which keeps the joined text
    // the same on each run.
    QMap<QString, QString> files;
    QDirIterator iterator(folder, QDir::Files, QDirIterator::Subdirectories);
    while (iterator.hasNext()) {
        QFile file(iterator.next());
        // A file that can't be opened is left out together with its heading, which shows up as a
        // difference in the comparison.
        if (file.open(QIODevice::ReadOnly))
            files.insert(QDir(folder).relativeFilePath(file.fileName()),
                         QString::fromUtf8(file.readAll()));
    }
    QString text;
    for (auto file = files.cbegin(); file != files.cend(); ++file)
        text += "=== "_L1 + file.key() + u'\n' + file.value();
    return text;
}

} // namespace

class tst_HtmlExporter : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        BaseModel::create({ u"http://opcfoundation.org/UA/"_s, u"urn:example:demo"_s });
        ZuVideNode *pump
            = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"Pump"_s);
        document(pump, u"Pumps water.\n- fast"_s);
        // The text holds the characters that end a C comment, so the expected pages also show what
        // becomes of them.
        document(BaseModel::addChild(pump, ZuVideNode::Variable, { 6001, 1 }, u"Speed"_s,
                                     BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory),
                 u"Turns */ a second."_s);
        ZuVideNode *start
            = BaseModel::addChild(pump, ZuVideNode::Method, { 7001, 1 }, u"Start"_s, {});
        ZuVideNode *arguments = BaseModel::addChild(start, ZuVideNode::Variable, { 6002, 1 },
                                                    u"InputArguments"_s, BaseNodeId::PropertyType);
        // The standard defines InputArguments in namespace 0, so the browse name is set again with
        // that index although the node itself belongs to namespace 1.
        arguments->setBrowseName(UaQualifiedName(u"InputArguments"_s, 0));
        arguments->setValue(UaValue(
            QList{ UaExtensionObject(UaArgument(u"Ramp"_s, {}, BaseNodeId::Double, -1, {})) }));
        BaseModel::addSubtype(BaseNodeId::BaseEventType, { 1002, 1 }, u"Stalled"_s);
        BaseModel::addSubtype(BaseNodeId::Enumeration, { 3001, 1 }, u"Mode"_s);

        // Used unchanged as a file name, "../" would lead out of the export folder. content() only
        // sees files below it, so a page written elsewhere would be missing from the text.
        CategoryFactory::createInstace()->createCategory(UaQualifiedName(u"../MachineConfig"_s, 1),
                                                         u"Machines"_s);
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1003, 1 }, u"Motor"_s)
            ->addToCategory(UaQualifiedName(u"../MachineConfig"_s, 1));
    }
    void cleanupTestCase()
    {
        ZuVideNode::deleteAll();
        CategoryFactory::deleteInstance();
    }

    void pages()
    {
        const QTemporaryDir folder;
        HtmlExporterSettings settings(folder.path(), u"Models.dox"_s, u"OPC UA Models"_s,
                                      u"demo"_s);
        settings.setPrefixMappings({ { u"http://opcfoundation.org/UA/"_s, u"ua"_s } });
        HtmlExporter exporter({ UaNodeId(1002, 1) });
        QVERIFY(exporter.exportHtml(settings, 1));

        QCOMPARE(content(folder.path()),
                 QString::fromUtf8(fileContent(u"documentation/pages.txt"_s)));
    }

    // Both the file and the subfolder have to appear in the trace, so the export must not give up
    // silently after the first failure. The line break in the second text makes sure that the path
    // ends there.
    void missingFolderIsReported()
    {
        TraceLines trace;
        QVERIFY(!HtmlExporter().exportHtml(
            { u"/no/folder"_s, u"Models.dox"_s, u"Models"_s, u"demo"_s }, 1));
        QVERIFY(trace.text().contains("Could not write /no/folder/Models.dox"_L1));
        QVERIFY(trace.text().contains("Could not create the folder /no/folder/models\n"_L1));
    }
};

QTEST_GUILESS_MAIN(tst_HtmlExporter)
#include "tst_htmlexporter.moc"
