/*
 * Imports documentation from text files into a small model and compares the outcome with stored
 * expectations. The compared text consists of the trace lines followed by a dump of the
 * documentation on nodes, arguments and categories, so messages and effects are checked together.
 * An import changes the nodes, therefore init() builds them anew for each data row and cleanup()
 * deletes them with the categories. The namespaces are registered once, before all tests.
 */
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "documentation/importer.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"
#include "nodes/category.h"
#include "nodes/categoryfactory.h"
#include "support/basemodel.h"
#include "support/filecontent.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

UaExtensionObject argument(const QString &name)
{
    return UaExtensionObject(UaArgument(name, {}, BaseNodeId::Double, -1, {}));
}

// Adds nothing for a null documentation, so undocumented nodes don't clutter the expected files.
// With a group the heading reads "== Speed in Limits", without one just "== Speed".
void describe(QString &text, const QString &name,
              const NodeDocumentation::NodeDocumentation *documentation)
{
    if (!documentation)
        return;
    text += "== "_L1 + name;
    if (!documentation->group().name().isEmpty())
        text += " in "_L1 + documentation->group().name();
    text += u'\n' + documentation->toString() + u'\n';
}

/// Everything that an import can change.
QString documentedNodes()
{
    QString text;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        describe(text, node->browseName().name(), node->documentation());
        // Arguments carry documentation of their own inside the value of their property node, so
        // walking the nodes alone would miss it.
        for (const UaExtensionObject &object : node->value().listOfExtensionObjects())
            describe(text, object.argument().name(), object.argument().documentation());
    }
    for (const Category *category : CategoryFactory::createInstace()->categories(1))
        text
            += "Category "_L1 + category->name().name() + ": "_L1 + category->description() + u'\n';
    return text;
}

} // namespace

class tst_Importer : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // The order matters: the demo namespace comes second and so gets index 1, which the node
        // ids in init() use.
        UaNodeId::createNamespaces(u"http://opcfoundation.org/UA/"_s);
        UaNodeId::createNamespaces(u"urn:example:demo"_s);
    }
    void init()
    {
        BaseModel::create();
        // Drops what has been traced so far, so that the text compared later doesn't start with
        // lines from building the base model.
        m_trace.take();
        ZuVideNode *pump
            = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"Pump"_s);
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1002, 1 }, u"Motor"_s);
        BaseModel::addChild(pump, ZuVideNode::Variable, { 6001, 1 }, u"Speed"_s,
                            BaseNodeId::BaseDataVariableType);
        ZuVideNode *start
            = BaseModel::addChild(pump, ZuVideNode::Method, { 7001, 1 }, u"Start"_s, {});
        const auto addArguments
            = [start](quint32 id, const QString &name, const QList<UaExtensionObject> &arguments) {
                  ZuVideNode *property = BaseModel::addChild(start, ZuVideNode::Variable, { id, 1 },
                                                             name, BaseNodeId::PropertyType);
                  property->setBrowseName(UaQualifiedName(name, 0));
                  property->setValue(UaValue(arguments));
              };
        // "Result" stands in both lists on purpose: the expected files show what an import does
        // with a name that fits an input and an output.
        addArguments(6002, u"InputArguments"_s, { argument(u"Ramp"_s), argument(u"Result"_s) });
        addArguments(6003, u"OutputArguments"_s, { argument(u"Result"_s) });
    }
    void cleanup()
    {
        ZuVideNode::deleteAll();
        CategoryFactory::deleteInstance();
    }

    // Each row name is also the name of the input and of the expected file, so a new case needs a
    // row and two files with matching names. "missing file" relies on having no input.
    void import_data()
    {
        QTest::addColumn<bool>("succeeds");
        QTest::newRow("entries") << true;
        QTest::newRow("comments") << true;
        QTest::newRow("skipped") << true;
        QTest::newRow("groups") << true;
        QTest::newRow("open-texts") << true;
        QTest::newRow("stopped") << false;
        QTest::newRow("missing file") << false;
    }
    void import()
    {
        QFETCH(const bool, succeeds);
        const QString path
            = "documentation/import/"_L1 + QString::fromLatin1(QTest::currentDataTag());
        NodeDocumentation::Importer importer;
        QCOMPARE(importer.import(path + ".txt"_L1, { { u"P"_s, 1 } }), succeeds);

        // Runs for failing imports too, which pins down their messages and whatever documentation
        // they leave on the nodes.
        QCOMPARE(m_trace.take() + documentedNodes(),
                 QString::fromUtf8(fileContent(path + ".expected"_L1)));
    }

    // The imported text of node 1001 links to node 1002. Once that is deleted, the link must
    // vanish from the sentence without leaving a double blank or a dangling pointer behind.
    void linkedNodeIsDeleted()
    {
        NodeDocumentation::Importer importer;
        QVERIFY(importer.import(u"documentation/import/entries.txt"_s, {}));
        delete ZuVideNode::findNode({ 1002, 1 });
        const QString text = ZuVideNode::findNode({ 1001, 1 })->documentation()->toString();
        QVERIFY(text.contains("Starts with when armed."_L1));
    }

private:
    TraceLines m_trace;
};

QTEST_GUILESS_MAIN(tst_Importer)
#include "tst_importer.moc"
