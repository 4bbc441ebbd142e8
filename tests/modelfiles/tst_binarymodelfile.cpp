/*
 * Saves small models with BinaryExporter, loads them with BinaryImporter and compares nodes,
 * values, messages and raw bytes. init() sets up three namespaces before each test: the base model
 * at index 0, a lower model at 1 and the model under test at 2. A typical test fills namespace 2,
 * saves it, drops it with removeModel() and loads the file again. Nodes, namespaces and users are
 * global, so what a test leaves in them before loading decides how the file's ids are mapped.
 * Other tests write files through BinaryEncoder or change saved bytes to get old versions and
 * damage.
 */
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/xmltext.h"
#include "documentation/nodedocumentation.h"
#include "modelfiles/binaryencoder.h"
#include "modelfiles/binaryexporter.h"
#include "modelfiles/binaryimporter.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodesofmodel.h"
#include "nodes/usermanagerment.h"
#include "project/loadedmodels.h"
#include "services/models/modelextensions.h"
#include "services/models/modelinformation.h"
#include "support/datatypes.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/tracelines.h"

#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// The order in which init() passes these to createBase() fixes their indexes: BaseUri is 0,
// LowerUri is 1 and Uri is 2. The ids written as numbers in the tests rely on this, so { 10, 2 }
// is a node of Uri.
const QString BaseUri = u"http://opcfoundation.org/UA/"_s;
const QString LowerUri = u"urn:lower"_s;
const QString Uri = u"urn:model"_s;

} // namespace

/// Models are saved and loaded as binary model files.
class tst_BinaryModelFile : public QObject
{
    Q_OBJECT

private slots:
    // Test mode moves the standard paths to separate test locations, so the user's own settings
    // and data stay untouched.
    void initTestCase() { QStandardPaths::setTestModeEnabled(true); }
    // Runs before each test function and each data row, so the indexes start out the same whatever
    // the previous test did. DateTime and NodeId are the field types of the structures in
    // fillModel(), and LowerType (1:1) is the supertype it derives from.
    void init()
    {
        DataTypes::createBase({ BaseUri, LowerUri, Uri });
        DataTypes::add(BaseNodeId::BaseDataType, BaseNodeId::DateTime, u"DateTime"_s);
        DataTypes::add(BaseNodeId::BaseDataType, BaseNodeId::NodeId, u"NodeId"_s);
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"LowerType"_s);
    }
    void cleanup() { clearLoadedModels(); }

    // Pins the size and start of the smallest file, then shows that the creation date is the one
    // part that changes when only that date is changed.
    void emptyModel()
    {
        UaNodeId::createNamespaces(u"urn:x"_s);
        // The name is given without a suffix but read back as empty.ua, so the exporter has to
        // append it. Below, the name already has the suffix and must not get a second one.
        QVERIFY(BinaryExporter().saveFile(path(u"empty"_s), u"urn:x"_s));
        QByteArray bytes = read(u"empty.ua"_s);
        QCOMPARE(bytes.size(), 168);
        // Four big-endian 32-bit numbers: the mark of the format, version 3, a zero and the count
        // 2 that starts the namespace table. olderVersions() writes the same start by hand.
        QVERIFY(bytes.startsWith(QByteArray::fromHex("4bcddc62 00000003 00000000 00000002")));

        // urn:x has index 3, as init() has already taken 0 to 2.
        ModelInformation information = ModelInformations::modelInformation(3);
        information.setCreationDate(QDateTime({ 2020, 1, 1 }, { 1, 1 }));
        ModelInformations::setModelInformation(3, information);
        QVERIFY(BinaryExporter().saveFile(path(u"empty.ua"_s), u"urn:x"_s));
        // The date is 8 bytes long and 5 more bytes follow it. In the 168 bytes it therefore
        // starts at 168 - 13 = 155 and ends at 162.
        const qsizetype dateStart = bytes.size() - 13;
        const QByteArray later = read(u"empty.ua"_s);
        QVERIFY(later != bytes);
        // Putting the later date into the first file must give the second file exactly, which
        // proves that no other byte moved or changed.
        QCOMPARE(bytes.replace(dateStart, 8, later.mid(dateStart, 8)), later);
    }

    // Everything that a model holds comes back: saved again it gives the same bytes.
    void roundTrip()
    {
        fillModel();
        QVERIFY(BinaryExporter().saveFile(path(u"a.ua"_s), Uri));
        const QByteArray bytes = read(u"a.ua"_s);
        // The bytes are the Time field of the record: 0x00257d0d is 2456845, the Julian day of 6
        // July 2014, and 0x0187fba8 is 25689000, the milliseconds from midnight to 07:08:09.
        QVERIFY(bytes.contains(QByteArray::fromHex("00257d0d 0187fba8 02"))); // in the structure
        const QList<UaNodeId> ids = nodeIds(2);

        removeModel();
        // The surroundings are changed on purpose before loading. Another user is added before
        // ann, and urn:between takes index 2, so the model lands at 3. User and namespace numbers
        // from the file are right only if the importer translates them.
        UserManagerment::deleteInstances();
        UserManagerment::createUserInstace()->addUser(u"first"_s);
        UaNodeId::createNamespaces(u"urn:between"_s);
        TraceLines trace;
        BinaryImporter importer;
        QVERIFY(importer.readFile(path(u"a.ua"_s)));
        QCOMPARE(trace.take(), QString());
        QCOMPARE(importer.namespaceUri(), Uri);
        QCOMPARE(UaNodeId::namespaceIndex(Uri), 3);
        QCOMPARE(nodeIds(3).size(), ids.size());
        QCOMPARE(UserManagerment::userNamesInModel(3), QStringList{ u"ann"_s });
        const ZuVideNode *variable = ZuVideNode::findNode({ 11, 3 });
        QCOMPARE(variable->value().extensionObject().type(), UaExtensionObject::GenericValue);
        const UaGenericValue record = variable->value().extensionObject().genericeValue();
        QCOMPARE(record.field(u"Time"_s).dateTime(),
                 QDateTime({ 2014, 7, 6 }, { 7, 8, 9 }, Qt::UTC));
        const UaExtensionObject any = record.field(u"Any"_s).extensionObject();
        // The id inside the nested structure is in namespace 1, which kept its index, while the
        // ids of the model itself moved from 2 to 3.
        QCOMPARE(any.genericeValue().field(u"Id"_s).nodeId(), UaNodeId(u"text"_s, 1));
        QCOMPARE(variable->modelParent(), ZuVideNode::findNode({ 10, 3 }));

        QVERIFY(BinaryExporter().saveFile(path(u"b.ua"_s), Uri));
        // Equal bytes also show that urn:between, which the model doesn't use, leaves no trace in
        // the file. Comparing as hex makes a difference readable in the test output.
        QCOMPARE(read(u"b.ua"_s).toHex(), bytes.toHex());
    }

    /// Other files may name a node that was deleted before the model was saved.
    void newNodesNeverGetAFormerNumber()
    {
        const auto next = [] { return ZuVideNode::nextNodeId(ZuVideNode::Object, 2); };
        BaseModel::add(ZuVideNode::Object, { 5001, 2 }, u"Pump"_s);
        // 5002 is created and deleted before saving, so the file has a node for 5001 alone. The
        // next number must still be 5003 after loading, not 5002.
        delete BaseModel::add(ZuVideNode::Object, { 5002, 2 }, u"Valve"_s);
        QVERIFY(BinaryExporter().saveFile(path(u"a.ua"_s), Uri));
        clearLoadedModels();
        DataTypes::createBase({ BaseUri, LowerUri, Uri });
        QVERIFY(BinaryImporter().readFile(path(u"a.ua"_s)));
        QCOMPARE(next(), UaNodeId(5003, 2));
    }

    // Two models refer to each other in both directions. Neither file may lose a reference or
    // report one, and the references have to appear once both ends are loaded.
    void referencesBetweenModels()
    {
        ZuVideNode *lower = ZuVideNode::findNode({ 1, 1 });
        ZuVideNode *upper = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Upper"_s);
        upper->addReference(lower, BaseNodeId::GeneratesEvent);
        lower->addReference(upper, BaseNodeId::Organizes);
        // No node has the id 2:99. Saving must pass over this without a message, and the reference
        // isn't among the three that Upper has at the end.
        upper->addReference(UaNodeId(99, 2), BaseNodeId::Organizes);
        upper->setTypeDefinitionId(lower->nodeId());
        TraceLines trace;
        QVERIFY(BinaryExporter().saveFile(path(u"lower.ua"_s), LowerUri));
        QVERIFY(BinaryExporter().saveFile(path(u"upper.ua"_s), Uri));
        QCOMPARE(trace.take(), QString());

        removeModel();
        // removeModel() keeps namespace 1, so the lower node has to be deleted here. Otherwise its
        // id would be taken when lower.ua is read, and the node from the file would be skipped.
        delete lower;
        QVERIFY(BinaryImporter().readFile(path(u"lower.ua"_s)));
        lower = ZuVideNode::findNode({ 1, 1 });
        QCOMPARE(lower->references().size(), 1); // to its supertype
        QVERIFY(BinaryImporter().readFile(path(u"upper.ua"_s)));
        // The supertype, GeneratesEvent, Organizes and the type definition of Upper make four.
        // Upper shares the last three of them.
        QCOMPARE(lower->references().size(), 4);
        QCOMPARE(ZuVideNode::findNode({ 1, 2 })->references().size(), 3);
    }

    /// Until the data type fits again, such a value is saved as it came.
    void valueOfAnotherDefinition()
    {
        using enum BaseNodeId;
        // The model under test is urn:top at index 3. The data type is in namespace 1 and survives
        // removeModelsAbove(2), so its definition can be changed between the loads through the
        // same pointer.
        const QString top = u"urn:top"_s;
        UaNodeId::createNamespaces(top);
        auto *definition = new DaStructure;
        definition->addField(DataTypes::field(u"Id"_s, NodeId));
        DataTypes::addEncoding(DataTypes::add(Structure, { 3001, 1 }, u"Limits"_s, definition),
                               u"Default Binary"_s);
        UaGenericValue limits(UaNodeId(3001, 1));
        // The id 2:7 makes the encoded value depend on a namespace number, so a wrong mapping of
        // the undecoded bytes shows up at the end.
        limits.setField(u"Id"_s, UaValue(UaNodeId(7, 2)));
        UaExtensionObject object;
        object.setGenericValue(limits);
        ZuVideNode *variable = BaseModel::add(ZuVideNode::Variable, { 11, 3 }, u"Bounds"_s);
        variable->setDataTypeId({ 3001, 1 });
        variable->setValue(UaValue(QList{ object }));
        QVERIFY(BinaryExporter().saveFile(path(u"a.ua"_s), top));
        removeModelsAbove(2);

        // The saved value holds just Id. With Low added, its bytes are too short for the
        // definition, so the importer reports it and keeps the value undecoded.
        definition->addField(DataTypes::field(u"Low"_s, Double));
        TraceLines trace;
        QVERIFY(BinaryImporter().readFile(path(u"a.ua"_s)));
        QVERIFY(trace.take().startsWith("The value of Bounds (3:11) does not fit"_L1));
        // This comes before the value, and would number the namespaces anew.
        BaseModel::add(ZuVideNode::Object, { 10, 3 }, {})->setBrowseName({ u"First"_s, 1 });
        QVERIFY(BinaryExporter().saveFile(path(u"b.ua"_s), top));
        removeModelsAbove(2);

        // Now the definition matches the saved bytes again, and reading b.ua must decode the value
        // as if it had never been out of step.
        definition->clearFields();
        definition->addField(DataTypes::field(u"Id"_s, NodeId));
        QVERIFY(BinaryImporter().readFile(path(u"b.ua"_s)));
        const UaValue value = ZuVideNode::findNode({ 11, 3 })->value();
        QCOMPARE(value.extensionObject().genericeValue().field(u"Id"_s).nodeId(), UaNodeId(7, 2));
        // With them the model would go on naming all namespaces of its former files.
        QVERIFY(value.extensionObject().binaryNamespaces().isEmpty());
    }

    /// Whatever the model names is in its file again, in the same bytes, and returns with its node.
    void missingLowerNode()
    {
        fillModel();
        QVERIFY(BinaryExporter().saveFile(path(u"a.ua"_s), Uri));
        const QByteArray bytes = read(u"a.ua"_s);
        removeModel();
        // The lower model is saved after the upper one is gone and before 1:1 is deleted, so
        // lower.ua can bring that node back later.
        QVERIFY(BinaryExporter().saveFile(path(u"lower.ua"_s), LowerUri));
        delete ZuVideNode::findNode({ 1, 1 });

        QVERIFY(BinaryImporter().readFile(path(u"a.ua"_s)));
        const ZuVideNode *type = ZuVideNode::findNode({ 10, 2 });
        QCOMPARE(type->superType()->nodeId(), UaNodeId(BaseNodeId::BaseObjectType));
        QVERIFY(!AwaitedReferences::isFreeNodeId({ 1, 1 }));
        QVERIFY(BinaryExporter().saveFile(path(u"b.ua"_s), Uri));
        QCOMPARE(read(u"b.ua"_s).toHex(), bytes.toHex());

        QVERIFY(BinaryImporter().readFile(path(u"lower.ua"_s)));
        AwaitedReferences::connect();
        QCOMPARE(type->superType(), ZuVideNode::findNode({ 1, 1 }));
    }

    // A node already in memory wins over one from the file with the same id. The load still
    // succeeds, and the skipped node is reported once.
    void takenNodeId()
    {
        BaseModel::add(ZuVideNode::Object, { 7, 2 }, u"Second"_s)
            ->setTypeDefinitionId(BaseNodeId::BaseObjectType);
        QVERIFY(BinaryExporter().saveFile(path(u"second.ua"_s), Uri));
        removeModel();
        UaNodeId::createNamespaces(Uri);
        ZuVideNode *first = BaseModel::add(ZuVideNode::Object, { 7, 2 }, u"First"_s);
        TraceLines trace;
        QVERIFY(BinaryImporter().readFile(path(u"second.ua"_s)));
        QCOMPARE(
            trace.take().count(u"NodeId 2:7 is already used by another node. Node is skipped."_s),
            1);
        QCOMPARE(ZuVideNode::findNode({ 7, 2 }), first);
        QCOMPARE(nodesOfModel(2), QList{ first });
        delete first;
        // Once the first node is deleted the id finds nothing, so the skipped node wasn't left
        // behind under it.
        QVERIFY(!ZuVideNode::findNode({ 7, 2 }));
    }

    // An unknown namespace is refused silently and creates no file, while a file that can't be
    // opened brings up an error with the completed file name.
    void refusedSaves()
    {
        Messages messages;
        QVERIFY(!BinaryExporter().saveFile(path(u"x.ua"_s), u"urn:unknown"_s));
        // The files of earlier tests stay in the shared folder, so this check holds only as long
        // as no other test writes x.ua.
        QVERIFY(!QFile::exists(path(u"x.ua"_s)));
        QVERIFY(messages.texts.isEmpty());
        QVERIFY(!BinaryExporter().saveFile(u"/no such folder/x"_s, Uri));
        QCOMPARE(messages.titles, QStringList{ u"Output error"_s });
        QCOMPARE(messages.texts,
                 QStringList{ u"Could not open output file /no such folder/x.ua"_s });
    }

    // With several entries the second is the model's own URI and the rest are the others, so A, B,
    // C gives B with A and C. A single entry is the model itself. The "old" entry shows whether
    // the list passed in was replaced or left alone.
    void namespaceTable_data()
    {
        QTest::addColumn<QStringList>("table");
        QTest::addColumn<QString>("uri");
        QTest::addColumn<QStringList>("others");
        QTest::newRow("base") << QStringList{ u"A"_s } << u"A"_s << QStringList{ u"old"_s };
        QTest::newRow("three") << QStringList{ u"A"_s, u"B"_s, u"C"_s } << u"B"_s
                               << QStringList{ u"A"_s, u"C"_s };
        QTest::newRow("none") << QStringList() << u""_s << QStringList{ u"old"_s };
    }
    void namespaceTable()
    {
        QFETCH(const QStringList, table);
        write(u"table.ua"_s, [&table](BinaryEncoder &encoder) {
            encoder.initialize();
            encoder.writeStringArray({}, table);
        });
        QStringList uris;
        QStringList others{ u"old"_s };
        AbstractImporter::createReader(path(u"table.ua"_s))
            ->readNamespaceUris(path(u"table.ua"_s), uris, others);
        // One URI is added even for an empty table, so first() is valid in every row.
        QCOMPARE(uris.size(), 1);
        QTEST(uris.first(), "uri");
        QTEST(others, "others");
    }

    // Version 3 is the one the exporter writes, as emptyModel() shows.
    void olderVersions_data()
    {
        QTest::addColumn<int>("version");
        for (int version = 0; version <= 3; ++version)
            QTest::addRow("%d", version) << version;
    }
    // Writes a file with one node field by field, as each version lays it out. Version 1 adds the
    // extensions of nodes, version 2 those of the model, and version 3 adds two numbers and drops
    // the Extension element around node extensions. The order of the calls is the file format, so
    // a field moved here no longer matches the reader.
    void olderVersions()
    {
        QFETCH(const int, version);
        const auto element = [](const QString &text) {
            return QDomNode(XmlText::toDocument(text).documentElement());
        };
        write(u"old.ua"_s, [&](BinaryEncoder &encoder) {
            encoder.writeInt32({}, 0x4bcddc62);
            encoder.writeInt32({}, version);
            encoder.writeInt32({}, 0);
            // The table has two entries, so namespace 2 is the second one in the file. The encoder
            // made by write() maps 0 and 2 to match.
            encoder.writeStringArray({}, { BaseUri, Uri });
            if (version >= 2)
                encoder.writeDomNodes({}, { element(u"<kept/>"_s) });
            if (version >= 3)
                encoder.writeUInt32({}, 0);
            encoder.writeInt32({}, 1);
            encoder.writeInt32({}, ZuVideNode::Object);
            encoder.writeNodeId({}, UaNodeId(5, 2));
            encoder.writeQualifiedName({}, { u"Old"_s, 2 });
            encoder.writeLocalizedText({}, { u"Old"_s, {} });
            encoder.writeString({}, {});
            encoder.writeLocalizedText({}, {});
            encoder.writeUInt32({}, 0);
            encoder.writeUInt32({}, 0);
            if (version >= 3)
                encoder.writeUInt32({}, 0);
            if (version >= 1)
                encoder.writeDomNodes(
                    {},
                    { element(version < 3 ? u"<Extension><own/></Extension>"_s : u"<own/>"_s) });
            // This is the event notifier checked below. The number after it counts the references,
            // and each of those is written as source, target and type.
            encoder.writeUInt8({}, 5);
            encoder.writeUInt32({}, 2);
            for (const BaseNodeId type :
                 { BaseNodeId::HasTypeDefinition, BaseNodeId::HasModelParent }) {
                encoder.writeNodeId({}, UaNodeId(5, 2));
                encoder.writeNodeId({},
                                    type == BaseNodeId::HasModelParent
                                        ? UaNodeId(BaseNodeId::ObjectsFolder)
                                        : UaNodeId(BaseNodeId::BaseObjectType));
                encoder.writeNodeId({}, type);
            }
            encoder.writeUInt32({}, 0);
            const ModelInformation information;
            encoder.writeEncodeable({}, &information);
        });
        QVERIFY(BinaryImporter().readFile(path(u"old.ua"_s)));
        const ZuVideNode *node = ZuVideNode::findNode({ 5, 2 });
        QCOMPARE(node->eventNotifier(), 5);
        QCOMPARE(node->extensions().size(), version >= 1 ? 1 : 0);
        QCOMPARE(node->typeDefinitionId(), BaseNodeId::BaseObjectType);
        QCOMPARE(node->modelParent()->nodeId(), BaseNodeId::ObjectsFolder);
        QCOMPARE(ModelExtensions::extensions(2).size(), version >= 2 ? 1 : 0);
    }

    // A file cut or changed anywhere is refused as a whole, or it gives a model.
    void damagedFiles()
    {
        fillModel();
        ModelInformations::setModelInformation(2, {}); // as short as it can be
        QVERIFY(BinaryExporter().saveFile(path(u"a.ua"_s), Uri));
        const QByteArray bytes = read(u"a.ua"_s);
        removeModel();
        const qsizetype nodes = ZuVideNode::allNodes().size();
        const int namespaces = UaNodeId::namespaceNumber();

        // Removes an accepted model so that the next load starts from the same state. After a
        // refusal nothing is removed here: the importer itself must leave nothing behind, which
        // the loop over the lengths checks.
        const auto load = [&](const QByteArray &damaged) {
            write(u"damaged.ua"_s, damaged);
            const bool isRead = BinaryImporter().readFile(path(u"damaged.ua"_s));
            if (isRead)
                removeModelsAbove(1);
            return isRead;
        };
        // The empty model information takes the last 57 bytes. A file that ends just before it
        // still loads, while one byte less is refused.
        const qsizetype informationStart = bytes.size() - 57;
        QVERIFY(load(bytes.left(informationStart))); // the model itself is whole
        for (qsizetype length = 0; length < informationStart; ++length) {
            QVERIFY(!load(bytes.left(length)));
            QCOMPARE(ZuVideNode::allNodes().size(), nodes);
            QCOMPARE(UaNodeId::namespaceNumber(), namespaces);
        }
        for (qsizetype i = 0; i < bytes.size(); ++i) {
            // One change flips the lowest bit and the other all bits, so 0x02 becomes 0x03 and
            // 0xfd. The result of load() isn't checked, since a changed byte may still give a
            // valid model; what counts is that the loading ends.
            for (const int change : { 1, 0xff }) {
                QByteArray damaged = bytes;
                damaged[i] = char(damaged.at(i) ^ change);
                load(damaged);
            }
        }
        // The intact file must still load after all those attempts.
        QVERIFY(load(bytes));
    }

    // The same importer reads a good file and then a cut one of the same model. The refusal must
    // not take the nodes of the first with it.
    void damagedFileLeavesTheOneReadBefore()
    {
        fillModel();
        QVERIFY(BinaryExporter().saveFile(path(u"a.ua"_s), Uri));
        removeModel();
        write(u"cut.ua"_s, read(u"a.ua"_s).chopped(100));
        BinaryImporter importer;
        QVERIFY(importer.readFile(path(u"a.ua"_s)));
        QVERIFY(!importer.readFile(path(u"cut.ua"_s)));
        QVERIFY(ZuVideNode::findNode({ 10, 2 }));
    }

private:
    QString path(const QString &name) const { return m_folder.filePath(name); }
    QByteArray read(const QString &name) const { return fileContent(path(name)); }
    // A failing QVERIFY returns from this helper alone. The test is marked as failed, but its
    // caller runs on.
    void write(const QString &name, const QByteArray &bytes) const
    {
        QVERIFY(writeFile(path(name), bytes));
    }
    // Lets content write through an encoder into memory and saves the bytes. The list { 0, 2 }
    // gives the namespaces in the order of the file's table, so index 2 is written as 1.
    void write(const QString &name, const std::function<void(BinaryEncoder &)> &content) const
    {
        QByteArray bytes;
        QDataStream stream(&bytes, QIODevice::WriteOnly);
        BinaryEncoder encoder(&stream, { 0, 2 });
        content(encoder);
        write(name, bytes);
    }

    // Returns ids rather than nodes, so the list stays usable while the nodes are being deleted.
    static QList<UaNodeId> nodeIds(quint16 namespaceIndex)
    {
        QList<UaNodeId> ids;
        for (const ZuVideNode *node : nodesOfModel(namespaceIndex))
            ids.append(node->nodeId());
        return ids;
    }

    static void removeModel() { removeModelsAbove(1); }
    // Deletes the nodes of the namespaces above lastKept, then the namespaces. Going from the
    // highest index down, a removal can't shift those still to come. A node that has already gone
    // gives a null pointer, which delete accepts.
    static void removeModelsAbove(int lastKept)
    {
        for (int index = UaNodeId::namespaceNumber() - 1; index > lastKept; --index) {
            for (const UaNodeId &id : nodeIds(quint16(index)))
                delete ZuVideNode::findNode(id);
            UaNodeId::removeNamespace(UaNodeId::namespaceUri(quint16(index)));
        }
    }

    /// A small model with something of everything.
    static void fillModel()
    {
        // Inner comes first because Record names it as a field type. Record holds it twice below:
        // in a field of exactly that type and in Any, whose type is just Structure.
        DataTypes::addStructure(BaseNodeId::Structure, { 1, 2 }, u"Inner"_s,
                                { DataTypes::field(u"Id"_s, BaseNodeId::NodeId) });
        UaDataType *structure = DataTypes::addStructure(
            BaseNodeId::Structure, { 2, 2 }, u"Record"_s,
            { DataTypes::field(u"Time"_s, BaseNodeId::DateTime),
              DataTypes::optionalField(u"Inner"_s, UaNodeId(1, 2)),
              DataTypes::optionalField(u"Any"_s, BaseNodeId::Structure) });
        for (const QString &name : { u"Default Binary"_s, u"Default XML"_s }) {
            ZuVideNode *encoding = DataTypes::addEncoding(structure, name);
            encoding->setTypeDefinitionId(BaseNodeId::BaseObjectType);
            AbstractImporter::setSymbolicNameForObjects(encoding);
        }

        ZuVideNode *type = BaseModel::addSubtype({ 1, 1 }, { 10, 2 }, u"Type"_s);
        ZuVideNode *variable
            = BaseModel::addChild(type, ZuVideNode::Variable, { 11, 2 }, u"Value"_s,
                                  BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        variable->setDataTypeId(structure->nodeId());
        variable->setValueRank(-1);
        UaGenericValue inner(UaNodeId(1, 2));
        // A text id in namespace 1 makes the value itself refer to the lower model.
        inner.setField(u"Id"_s, UaValue(UaNodeId(u"text"_s, 1)));
        UaExtensionObject innerObject;
        innerObject.setGenericValue(inner);
        UaValue innerValue;
        innerValue.toExtensionObject(innerObject);
        UaGenericValue record(structure->nodeId());
        record.setField(u"Time"_s, UaValue(QDateTime({ 2014, 7, 6 }, { 7, 8, 9 }, Qt::UTC)));
        record.setField(u"Inner"_s, innerValue);
        record.setField(u"Any"_s, innerValue);
        UaExtensionObject object;
        object.setGenericValue(record);
        UaValue value;
        value.toExtensionObject(object);
        variable->setValue(value);

        ZuVideNode *instance = BaseModel::add(ZuVideNode::Object, { u"Pump"_s, 2 }, u"Pump"_s);
        instance->setTypeDefinitionId(type->nodeId());
        instance->setExtensions({ XmlText::toDocument(u"<a b=\"1\"/>"_s).documentElement() });
        instance->setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"A pump."_s).release());
        // This reference starts at a node of the base model, so it is saved with this model only
        // if the exporter also looks at references from outside.
        ZuVideNode::findNode(BaseNodeId::ObjectsFolder)
            ->addReference(instance, BaseNodeId::Organizes);
        ZuVideNode *copy = BaseModel::addChild(instance, ZuVideNode::Variable, { 12, 2 },
                                               u"Value"_s, BaseNodeId::BaseDataVariableType);
        copy->setInstanceDeclarationNode(variable);
        copy->setDataTypeId(structure->nodeId());
        copy->setValueRank(-1);

        NodeAccessInfo info;
        info.setUser(
            { Permissions::Readable, UserManagerment::createUserInstace()->addUser(u"ann"_s) });
        // The node is given the access for the user alone. The group is set afterwards, so the
        // default of the model holds both.
        instance->setNodeAccessInfo(info);
        info.setGroup({ Permissions::Writable, 3 });
        ModelExtensions::addDefaultNodeAccessInfo(2, info);
        ModelExtensions::addExtension(2, XmlText::toDocument(u"<kept/>"_s).documentElement());
    }

    QTemporaryDir m_folder;
};

QTEST_GUILESS_MAIN(tst_BinaryModelFile)
#include "tst_binarymodelfile.moc"
