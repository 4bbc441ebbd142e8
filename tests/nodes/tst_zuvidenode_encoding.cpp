/*
 * Checks the binary records in which nodes are saved, byte by byte where the layout matters.
 * setAttributes fills a node, encoded turns it into bytes, and decode reads them into another node
 * and succeeds only if nothing is left over. A record starts with the fields common to the node
 * classes, whose size commonSize measures, and goes on with those of the class. The tests use such
 * offsets to compare, cut or patch records and so imitate files of older and later versions. The
 * data types and namespaces are created once for all tests here.
 */
#include "core/xmltext.h"
#include "documentation/nodedocumentation.h"
#include "modelfiles/binarydecoder.h"
#include "modelfiles/binaryencoder.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// The records of nodes in model files.
class tst_ZuVideNodeEncoding : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { DataTypes::createBase({ u"urn:0"_s, u"urn:1"_s }); }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    void roundTrip_data()
    {
        QTest::addColumn<int>("nodeClass");
        QTest::addColumn<QByteArray>("classRecord"); // behind the fields that all classes have
        const QByteArray dataType = "0000 00000000 00000006";
        const QByteArray rankAndDimensions = "fffffffe 00000001 00000003";
        const QByteArray value = "01 00000009 00000000 00000002 00 00000005";
        // The bytes follow from the values in setAttributes. They are written out because
        // comparing only encoder and decoder with each other would miss a change of the layout
        // made in both.
        const std::pair<int, QByteArray> records[]{
            { 1, "05" },
            { 2, dataType + rankAndDimensions + value + "03 01 4059000000000000 01" },
            { 4, "01 01" },
            { 8, "01" },
            { 16, "01" + dataType + value + rankAndDimensions },
            { 32, "01 01 ffffffff 00000007 496e7665727365" },
            { 64, "01 00" },
            { 128, "01 05" },
        };
        // The spaces only group the digits above and are removed, since toHex writes none.
        for (const auto &[nodeClass, record] : records)
            QTest::addRow("%d", nodeClass) << nodeClass << QByteArray(record).replace(' ', "");
    }
    void roundTrip()
    {
        QFETCH(const int, nodeClass);
        QFETCH(const QByteArray, classRecord);
        const UaNodeId id(7, 1);
        const auto node = create(nodeClass, id);
        setAttributes(node.get());
        const QByteArray record = encoded(node.get());
        QCOMPARE(record.mid(commonSize(node.get())).toHex(), classRecord);

        // copy needs the same NodeId from the start: decode reads the id of the record into a
        // variable of its own and doesn't pass it on, and a different one would show in the bytes
        // compared below.
        const auto copy = create(nodeClass, id);
        QVERIFY(decode(record, copy.get()));
        QCOMPARE(encoded(copy.get()).toHex(), record.toHex());
        // A record cut off at any place must be refused instead of passing as a complete node. The
        // lengths run from 0 to one byte short of the whole.
        for (qsizetype length = 0; length < record.size(); ++length)
            QVERIFY(!decode(record.left(length), create(nodeClass, id).get()));
    }

    void knownExtensions()
    {
        const auto node = create(ZuVideNode::Method, { 7, 1 });
        NodeAccessInfo info;
        info.setSigningRequired(true);
        node->setNodeAccessInfo(info);
        QByteArray record = encoded(node.get());
        // One extension is set in the mask, and the length of its data, 12, follows.
        const QByteArray mask = QByteArray::fromHex("00000001 0000000c");
        const qsizetype at = record.indexOf(mask);
        QVERIFY(at > 0);
        // A later version may know more of them.
        record.replace(at, 4, QByteArray::fromHex("80000005"));
        // The new mask keeps bit 1 and adds two unknown ones. Their data goes behind the mask, the
        // length and the 12 bytes: one has two bytes, the other none. The lengths let the decoder
        // step over what it doesn't know.
        record.insert(at + 4 + 4 + 12, QByteArray::fromHex("00000002 0102 00000000"));

        TraceLines trace;
        const auto copy = create(ZuVideNode::Method, { 7, 1 });
        // decode also demands the end of the record, so a wrong step over the unknown data would
        // show here.
        QVERIFY(decode(record, copy.get()));
        QVERIFY(copy->nodeAccessInfo().signingRequired());
        QVERIFY(copy->executable() == node->executable());
        // Two unknown extensions give a single message.
        QCOMPARE(trace.take(),
                 u"Ignoring unknown extensions at node level. Please update to a newer "
                 "version of Quorvane\n"_s);
    }

    void olderVersions_data()
    {
        QTest::addColumn<int>("version");
        QTest::addColumn<int>("extensions");
        // Version 0 has no list of extensions. Versions 1 and 2 have the list, but no mask in
        // front of it.
        QTest::newRow("0") << 0 << 0;
        QTest::newRow("1") << 1 << 1;
        QTest::newRow("2") << 2 << 1;
    }
    void olderVersions()
    {
        QFETCH(const int, version);
        QFETCH(const int, extensions);
        const auto node = create(ZuVideNode::Object, { 7, 1 });
        node->setEventNotifier(5);
        node->setExtensions(
            elements({ u"<Extension><a/></Extension>"_s, u"<Other><b/></Other>"_s }));
        QByteArray record = encoded(node.get());
        // The event notifier, a single byte, ends the record of an object and has to stay.
        const qsizetype end = record.size() - 1;
        // The list begins with its count, 2. The search runs backwards from 40 bytes before the
        // end, because the texts of the two elements take more than that and the count must lie in
        // front of them.
        const qsizetype extensionList
            = record.lastIndexOf(QByteArray::fromHex("00000002"), end - 40);
        if (version == 0)
            record.remove(extensionList, end - extensionList);
        // Comes after the removal of the list, since taking out these four bytes first would shift
        // the places computed above.
        record.remove(extensionList - 4, 4); // the mask of known extensions

        const auto copy = create(ZuVideNode::Object, { 7, 1 });
        QVERIFY(decode(record, copy.get(), EncodingVersion(version)));
        QCOMPARE(copy->eventNotifier(), 5);
        // In the older versions the elements are wrappers: the content of Extension is taken out,
        // which gives a, and the element with another name is dropped.
        QCOMPARE(copy->extensions().size(), extensions);
        if (extensions > 0)
            QCOMPARE(copy->extensions().first().nodeName(), u"a"_s);
    }

    void definitions()
    {
        UaDataType *enumeration = DataTypes::add(BaseNodeId::Enumeration, { 1, 1 }, u"E"_s,
                                                 DataTypes::enumeration({ { u"One"_s, 1 } }));
        // The same object takes in several records in turn, so a decoded definition has to replace
        // the one before.
        UaDataType copy({ 3, 1 });
        QVERIFY(decode(encoded(enumeration), &copy));
        QCOMPARE(copy.definition()->type(), DaAbstractEncoding::Enumeration);
        // An enumeration doesn't enter its namespace in this list. The structure below does, and
        // only once although it is decoded twice.
        QVERIFY(!UaDataType::ms_lstNamespaces.contains(u"urn:1"_s));

        UaDataType *structure
            = DataTypes::addStructure(BaseNodeId::Structure, { 2, 1 }, u"S"_s,
                                      { DataTypes::field(u"a"_s, BaseNodeId::Int32) });
        // This name gets lost on purpose: after decoding, a definition is named by the BrowseName
        // of its data type.
        structure->definition()->setName({ u"Other"_s, 1 });
        QByteArray record = encoded(structure);
        QVERIFY(decode(record, &copy));
        QVERIFY(decode(record, &copy));
        QCOMPARE(copy.definition()->name(), structure->browseName());
        QCOMPARE(UaDataType::ms_lstNamespaces.count(u"urn:1"_s), 1);

        record[commonSize(structure) + 5] = 9; // the kind of the definition
        // 9 is no kind that the decoder accepts. Decoding fails, and the definition that copy had
        // from the last record is gone as well.
        QVERIFY(!decode(record, &copy));
        QVERIFY(!copy.definition());
    }

private:
    // The caller owns the node. The loop over cut records in roundTrip gets a fresh one for each
    // length this way.
    static std::unique_ptr<ZuVideNode> create(int nodeClass, const UaNodeId &id)
    {
        return std::unique_ptr<ZuVideNode>(
            ZuVideNode::createInstance(ZuVideNode::NodeClass(nodeClass), id));
    }

    static QList<QDomNode> elements(const QStringList &texts)
    {
        QList<QDomNode> elements;
        for (const QString &text : texts)
            elements.append(XmlText::toDocument(text).documentElement());
        return elements;
    }

    // Sets the attributes without regard to the class of the node. The record then holds only
    // those that the class has.
    static void setAttributes(ZuVideNode *node)
    {
        node->setBrowseName({ u"Node"_s, 1 });
        node->setDisplayName({ u"a"_s, u"en"_s });
        node->setDescription({ u"b"_s, {} });
        node->setWriteMask(3);
        node->setUserWriteMask(4);
        node->setExtensions(elements({ u"<a xmlns=\"urn:x\"><b/></a>"_s }));
        // release hands the documentation over to the node.
        node->setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"Some text."_s).release());
        node->setDataTypeId(BaseNodeId::Int32);
        node->setValue(UaValue(5));
        node->setArrayDimensions({ 3 });
        // The rank has to come after the dimensions, because setArrayDimensions sets it to their
        // number, which would be 1 here.
        node->setValueRank(-2);
        node->setAccessLevel(3);
        node->setUserAccessLevel(1);
        node->setMinimumSamplingInterval(100);
        node->setHistorizing(true);
        node->setAbstract(true);
        node->setSymmetric(true);
        node->setInverseName({ u"Inverse"_s, {} });
        node->setExecutable(true);
        node->setUserExecutable(true);
        node->setContainsNoLoops(true);
        node->setEventNotifier(5);
    }

    static QByteArray encoded(const ZuVideNode *node)
    {
        QByteArray bytes;
        QDataStream stream(&bytes, QIODevice::WriteOnly);
        BinaryEncoder encoder(&stream, { 0, 1 });
        encoder.writeEncodeable({}, node);
        return bytes;
    }
    static qsizetype commonSize(const ZuVideNode *node)
    {
        QByteArray bytes;
        QDataStream stream(&bytes, QIODevice::WriteOnly);
        BinaryEncoder encoder(&stream, { 0, 1 });
        // The qualified call bypasses the override of the derived class, so only the common fields
        // are written.
        node->ZuVideNode::encode(&encoder);
        return bytes.size();
    }
    static bool decode(const QByteArray &record, ZuVideNode *node,
                       EncodingVersion version = CurrentEncodingVersion)
    {
        ByteReader reader(record);
        BinaryDecoder decoder(&reader);
        decoder.setNamespaceList({ 0, 1 });
        decoder.setEncodingVersionDocument(version);
        int nodeClass = 0;
        UaNodeId id;
        // The class and the NodeId stand in front, where a reader needs them to create the node.
        // Here the node exists already, so both are just read past.
        decoder.readInt32({}, nodeClass);
        decoder.readNodeId({}, id);
        return decoder.readEncodeable({}, node) && reader.atEnd();
    }
};

QTEST_GUILESS_MAIN(tst_ZuVideNodeEncoding)
#include "tst_zuvidenode_encoding.moc"
