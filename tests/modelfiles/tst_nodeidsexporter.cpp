/*
 * Builds a small set of nodes once, exports the ids of namespace 1 as CSV and compares the text.
 * Each line holds a name, a number and the node class, and the name is put together from the nodes
 * above, joined by underscores. initTestCase() creates the nodes by hand through create() and
 * addPart(), and they stay until cleanupTestCase() deletes them.
 */
#include "core/quorvanesettings.h"
#include "modelfiles/nodeidsexporter.h"
#include "nodes/zuvidenode.h"
#include "support/filecontent.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_NodeIdsExporter : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // No base model is loaded here, so the nodes of namespace 0 that the others refer to are
        // created first. They don't appear in the export, which is asked for namespace 1.
        create(ZuVideNode::ReferenceType, BaseNodeId::Organizes, u"Organizes"_s);
        create(ZuVideNode::ReferenceType, BaseNodeId::HasChild, u"HasChild"_s)
            ->addReference(
                create(ZuVideNode::ReferenceType, BaseNodeId::HasComponent, u"HasComponent"_s),
                BaseNodeId::HasSubtype);
        create(ZuVideNode::ObjectType, BaseNodeId::DataTypeEncodingType, u"EncodingType"_s);
        create(ZuVideNode::Object, BaseNodeId::ObjectsFolder, u"Objects"_s);
        create(ZuVideNode::Object, BaseNodeId::OpcBinaryTypeSystem, u"OPC Binary"_s);
        ZuVideNode *folder = create(ZuVideNode::Object, { 5001, 1 }, u"devices"_s);
        // The folder hangs below Objects, yet its name is plain "devices": the standard folder
        // adds no prefix.
        folder->addInverseReference(BaseNodeId::ObjectsFolder, BaseNodeId::Organizes);
        ZuVideNode *motor = create(ZuVideNode::Object, { 5002, 1 }, u"Motor1"_s);
        // The motor has no model parent, just this reference, and still becomes devices_Motor1.
        folder->addReference(motor, BaseNodeId::Organizes);
        addPart(motor, ZuVideNode::Variable, { 6001, 1 }, u"Speed"_s);
        ZuVideNode *type = create(ZuVideNode::ObjectType, { 1001, 1 }, u"MotorType"_s);
        addPart(addPart(type, ZuVideNode::Object, { 5003, 1 }, u"Drive"_s), ZuVideNode::Method,
                { 7001, 1 }, u"Start"_s);
        // Below the OPC Binary node the prefix is BinarySchema, not the name of that node.
        create(ZuVideNode::Variable, { 6002, 1 }, u"MyModel"_s)
            ->addInverseReference(BaseNodeId::OpcBinaryTypeSystem, BaseNodeId::HasComponent);
        ZuVideNode *data = create(ZuVideNode::DataType, { 3001, 1 }, u"Data"_s);
        ZuVideNode *encoding = create(ZuVideNode::Object, { 5004, 1 }, u"Default Binary"_s);
        // The export uses this name, without the space of the browse name, and gives
        // Data_Encoding_DefaultBinary.
        encoding->setSymbolicName(u"DefaultBinary"_s);
        encoding->setTypeDefinitionId(BaseNodeId::DataTypeEncodingType);
        data->addReference(encoding, BaseNodeId::HasEncoding);
        // A text id has no number to export, so this node must be missing from the file.
        create(ZuVideNode::Object, { u"text"_s, 1 }, u"Ignored"_s);
    }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    void save()
    {
        const QString fileName = m_folder.filePath(u"a.csv"_s);
        // A stored setting would choose the order. Without one the lines are sorted by number.
        SettingsStore().remove("NodeIdsExporter/Sorting"_L1);
        QVERIFY(NodeIdsExporter().saveNodeIds(fileName, 1));
        QCOMPARE(fileContent(fileName),
                 "MotorType,1001,ObjectType\n"
                 "Data,3001,DataType\n"
                 "devices,5001,Object\n"
                 "devices_Motor1,5002,Object\n"
                 "MotorType_Drive,5003,Object\n"
                 "Data_Encoding_DefaultBinary,5004,Object\n"
                 "devices_Motor1_Speed,6001,Variable\n"
                 "BinarySchema_MyModel,6002,Variable\n"
                 "MotorType_Drive_Start,7001,Method\n"_ba);

        // The value 0 sorts by name, ignoring case: BinarySchema_MyModel and Data come first, then
        // the two lines checked here. With case, "devices" would come after "MotorType".
        SettingsStore().setValue("NodeIdsExporter/Sorting"_L1, 0);
        QVERIFY(NodeIdsExporter().saveNodeIds(fileName, 1));
        const QList<QByteArray> lines = fileContent(fileName).split('\n');
        QCOMPARE(lines.at(2), "Data_Encoding_DefaultBinary,5004,Object"_ba);
        QCOMPARE(lines.at(3), "devices,5001,Object"_ba);

        // The folder "no" doesn't exist, so the file can't be opened and the export must return
        // false.
        QVERIFY(!NodeIdsExporter().saveNodeIds(m_folder.filePath(u"no/a.csv"_s), 1));
    }

private:
    static ZuVideNode *create(ZuVideNode::NodeClass nodeClass, const UaNodeId &id,
                              const QString &name)
    {
        ZuVideNode *node = ZuVideNode::createInstance(nodeClass, id);
        node->setBrowseName({ name, id.namespaceIndex() });
        return node;
    }
    // Sets both the reference and the model parent, and returns the new node so that calls can be
    // nested: Start in Drive in MotorType gives MotorType_Drive_Start.
    static ZuVideNode *addPart(ZuVideNode *parent, ZuVideNode::NodeClass nodeClass,
                               const UaNodeId &id, const QString &name)
    {
        ZuVideNode *node = create(nodeClass, id, name);
        parent->addReference(node, BaseNodeId::HasComponent);
        node->setModelParent(parent);
        return node;
    }
    QTemporaryDir m_folder;
};

QTEST_GUILESS_MAIN(tst_NodeIdsExporter)
#include "tst_nodeidsexporter.moc"
