/*
 * Loads a binary model file into the running set of nodes. The head gives the namespace URIs,
 * which are registered first so that the decoder can turn the indexes of the file into loaded
 * ones. Nodes come next, then references and internal references, which look up their ends among
 * the loaded nodes and wait in AwaitedReferences when one isn't there. Extensions and model
 * information are held back until the whole model has been read. New nodes and new namespaces are
 * noted on the way, so that a failed read can be undone.
 */
#include "binaryimporter.h"

#include "core/filepaths.h"
#include "core/knownfiles.h"
#include "core/progress.h"
#include "core/trace.h"
#include "core/uanodeidhash.h"
#include "modelfiles/binarydecoder.h"
#include "modelfiles/linkrecord.h"
#include "nodes/awaitedreferences.h"
#include "nodes/formernodeids.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/typehierarchy.h"
#include "nodes/usermanagerment.h"
#include "services/models/modelextensions.h"
#include "services/models/modelinformation.h"

#include <QFile>
#include <QSet>

using namespace Qt::StringLiterals;

// Collects what belongs to the model as a whole. readFile() passes it on after readModel() has
// succeeded, so a damaged file leaves none of it registered.
struct BinaryImporter::ModelData
{
    QList<QDomNode> extensions;
    NodeAccessInfo defaultAccessInfo;
    ModelInformation information;
};

namespace {

/// Reads a list of names; the result gives for each position of the file the id of the name.
QList<quint16> readNames(BinaryDecoder &decoder, UserManagerment *list)
{
    // The names are packed in a byte string of their own, so a second reader and decoder work on
    // its content, while the outer decoder already stands behind it.
    QByteArray content;
    decoder.readByteString({}, content);
    ByteReader reader(content);
    QStringList names;
    BinaryDecoder(&reader).readStringArray({}, names);
    // Position 0 is taken by the id 0, so the names of the file count from 1. If two names get the
    // ids 5 and 7, the result is {0, 5, 7}, and a 2 in the file means 7.
    QList<quint16> ids{ 0 };
    for (const QString &name : std::as_const(names))
        ids.append(list->addUser(name));
    return ids;
}

/// Reads users, groups and default access rights.
void readKnownExtensions(BinaryDecoder &decoder, NodeAccessInfo &defaultAccessInfo)
{
    // The lowest three bits of the mask are the ones handled here. The order of the tests is the
    // order of the data in the file, and the access rights come last because they need both
    // mappings.
    constexpr int KnownBits = 3;
    quint32 mask = 0;
    QByteArray content;
    decoder.readUInt32(u"ExtensionMask"_s, mask);
    if (mask & 0x1)
        decoder.setUserMapping(readNames(decoder, UserManagerment::createUserInstace()));
    if (mask & 0x2)
        decoder.setGroupMapping(readNames(decoder, UserManagerment::createGroupInstace()));
    if ((mask & 0x4) && decoder.readByteString({}, content))
        defaultAccessInfo
            = NodeAccessInfo::fromByteArray(content, decoder.userMapping(), decoder.groupMapping());
    // A mask of 0x1D has the bits 0, 2, 3 and 4 set. Shifted by three it gives 3, which means two
    // unknown extensions.
    const quint32 unknown = mask >> KnownBits;
    if (unknown == 0)
        return;
    Trace::writeLine(u"Ignoring unknown extensions at document level. Please update to a newer "
                     "version of Quorvane"_s,
                     Trace::Error);
    // Every unknown extension is taken to be one byte string and is read without being used.
    // Otherwise the decoder would take its bytes for the number of nodes.
    for (uint i = 0; i < qPopulationCount(unknown); ++i)
        decoder.readByteString({}, content);
}

/// False, with a trace line, for references that no node may have.
bool isAcceptable(const ZuVideNode *source, const ZuVideNode *target, const UaNodeId &type)
{
    // Both nodes must exist, which the caller checks beforehand. A node may refer to itself, but
    // not hierarchically, as it would then be its own parent.
    if (source == target && TypeHierarchy::isHierarchical(type)) {
        // The type is looked up just for the message, which gets an empty name if there is no such
        // node.
        const ZuVideNode *typeNode = ZuVideNode::findNode(type);
        Trace::writeLine(
            u"Hierarchical reference from %1 (%2) to itself with ReferenceType %3 is ignored"_s.arg(
                source->browseName().name(), source->nodeId().toString(),
                typeNode ? typeNode->browseName().name() : QString()),
            Trace::Error);
        return false;
    }
    // The node class is tested as a bit against a group of classes, so one test covers all classes
    // of that group.
    if (type == BaseNodeId::HasComponent && (target->nodeClass() & NodeClasses::InstanceTypes)) {
        Trace::writeLine(u"Warning: Ignoring HasComponent reference form %1 to %2"_s.arg(
                             source->browseName().name(), target->browseName().name()),
                         Trace::Info);
        return false;
    }
    return true;
}

} // namespace

bool BinaryImporter::readFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) {
        KnownFiles::remember(fileName);
        return false;
    }
    const QByteArray content = file.readAll();
    KnownFiles::remember(fileName, content);
    ByteReader reader(content);
    BinaryDecoder decoder(&reader);
    if (!readHead(decoder, fileName))
        return false;
    // Must come before the decoder reads the first NodeId, because the list set next is what
    // translates the indexes of the file.
    registerNamespaces();
    decoder.setNamespaceList(m_lstNamespaceMapping);

    ModelData data;
    if (!readModel(decoder, data)) {
        removeModel();
        return false;
    }
    // The URI has been registered above, so the lookup finds an index.
    const auto index = quint16(UaNodeId::namespaceIndex(namespaceUri()));
    ModelExtensions::addExtensions(index, data.extensions);
    if (!data.defaultAccessInfo.isNull())
        ModelExtensions::addDefaultNodeAccessInfo(index, data.defaultAccessInfo);
    ModelInformations::setModelInformation(index, data.information);
    for (const quint32 number : data.information.lastNumbers())
        FormerNodeIds::add({ number, index });
    // Comes last, as it works on the nodes and references of the finished model. A file for which
    // no path below the installed models is found counts as editable.
    repairModel(index, FilePaths::pathBelow(FilePaths::installedModels(), fileName).isEmpty());
    return true;
}

void BinaryImporter::readNamespaceUris(const QString &fileName, QString &namespaceUri,
                                       QStringList &otherUris)
{
    // Only the first 1048576 bytes are read, so listing the namespaces of a large model stays
    // cheap. If the head can't be read from them, both results stay as the caller passed them.
    constexpr qint64 LongestHead = 1024 * 1024;
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return;
    ByteReader reader(file.read(LongestHead));
    BinaryDecoder decoder(&reader);
    if (!readHead(decoder, fileName))
        return;
    namespaceUri = this->namespaceUri();
    if (m_lstNamespaceUris.size() > 1) {
        // For the table {base, own, other} the namespace is "own" and the others are {base,
        // other}. With a single entry the list of others isn't touched.
        otherUris = m_lstNamespaceUris;
        otherUris.removeAt(1);
    }
}

/// The model's own URI stands behind that of the base model.
QString BinaryImporter::namespaceUri() const
{
    // A table with one entry holds just the model itself. On an empty table value() gives an empty
    // string.
    return m_lstNamespaceUris.value(m_lstNamespaceUris.size() > 1 ? 1 : 0);
}

/// The header and the table of namespaces.
bool BinaryImporter::readHead(BinaryDecoder &decoder, const QString &fileName)
{
    constexpr qsizetype MostNamespaces = 10000; // only a damaged file has more
    const bool isModelFile = decoder.initialize();
    // The later version leads to messages for the user, but doesn't decide by itself: the result
    // of initialize() does.
    if (decoder.isOfLaterVersion()) {
        Trace::writeLine(
            u"Encodingversion %1 of file %2 not valid for this version of Quorvane."_s.arg(
                QString::number(decoder.encodingVersionDocument()), fileName),
            Trace::Error);
        Trace::writeLine(u"Please update Quorvane or import the model as XML file."_s, Trace::Info);
    }
    // The table is read only if the header was accepted, and it must have from 1 to 10000 entries.
    return isModelFile && decoder.readStringArray(u"NamespaceUris"_s, m_lstNamespaceUris)
        && !m_lstNamespaceUris.isEmpty() && m_lstNamespaceUris.size() <= MostNamespaces;
}

void BinaryImporter::registerNamespaces()
{
    // The three lists describe one read. Emptying them keeps removeModel() from touching what an
    // earlier read has brought.
    m_lstNamespaceMapping.clear();
    m_lstNewNamespaceUris.clear();
    m_lstNewNodes.clear();
    for (const QString &uri : std::as_const(m_lstNamespaceUris)) {
        int index = UaNodeId::namespaceIndex(uri);
        if (index < 0) {
            index = UaNodeId::createNamespaces(uri);
            m_lstNewNamespaceUris.append(uri);
        }
        // Keeps the order of the file: if its two URIs are loaded as 0 and 4, the mapping is {0,
        // 4}, and index 1 of the file means 4.
        m_lstNamespaceMapping.append(quint16(index));
    }
}

bool BinaryImporter::readModel(BinaryDecoder &decoder, ModelData &data)
{
    // Older files don't contain these two sections. Reading them regardless would take the bytes
    // of the nodes for extensions.
    if (decoder.encodingVersionDocument() >= EncodingVersion2)
        decoder.readDomNodes(u"Extensions"_s, data.extensions);
    if (decoder.encodingVersionDocument() >= EncodingVersion3)
        readKnownExtensions(decoder, data.defaultAccessInfo);
    // The order is that of the file, and nodes must exist before references can connect them. The
    // first failure ends the reading.
    if (!readNodes(decoder) || !readReferences(decoder) || !readInternalReferences(decoder))
        return false;
    // The model is whole by now: a damaged record of its creation is no reason to refuse it.
    decoder.readEncodeable(u"ModelInformation"_s, &data.information);
    return true;
}

bool BinaryImporter::readNodes(BinaryDecoder &decoder)
{
    quint32 count = 0;
    decoder.readUInt32(u"NoOfNodes"_s, count);
    Progress progress(u"Loading model %1 nodes"_s.arg(namespaceUri()), int(count));
    for (quint32 i = 0; i < count; ++i) {
        if (!readNode(decoder))
            return false;
        progress.setValue(int(i));
    }
    // Catches a stream that has failed without a node reporting it, such as at the count.
    return decoder.status() == QDataStream::Ok;
}

bool BinaryImporter::readNode(BinaryDecoder &decoder)
{
    int nodeClass = 0;
    UaNodeId nodeId;
    if (!decoder.readInt32(u"NodeClass"_s, nodeClass) || !decoder.readNodeId(u"NodeId"_s, nodeId))
        return false;
    // Has to be looked up before the new node is created, since that one takes over the
    // registration of the id.
    ZuVideNode *earlierNode = ZuVideNode::findNode(nodeId);
    ZuVideNode *node = ZuVideNode::createInstance(ZuVideNode::NodeClass(nodeClass), nodeId);
    if (!node)
        return false;
    // The data is read for a duplicate too, because the next node starts behind it.
    const bool isRead = decoder.readEncodeable(u"BaseNode"_s, node);
    if (earlierNode) {
        // The duplicate is deleted and the earlier node is registered again, so that references to
        // this id lead to the earlier one. It isn't noted among the new nodes, so a failed read
        // leaves the earlier node alone.
        delete node;
        ZuVideNode::registerNode(earlierNode);
        Trace::writeLine(
            u"NodeId %1 is already used by another node. Node is skipped."_s.arg(nodeId.toString()),
            Trace::Info);
        return isRead;
    }
    // Noted even if reading its data has failed, so that removeModel() finds it.
    m_lstNewNodes.append(node);
    if (node->nodeClass() == ZuVideNode::Object)
        setSymbolicNameForObjects(node);
    return isRead;
}

/// Reads the records of references or links, and what waits for nodes of other models. The function
/// connects the others.
template <typename Record, typename Connect>
static bool readLinks(BinaryDecoder &decoder, const QString &title, Connect connect)
{
    quint32 count = 0;
    decoder.readUInt32({}, count);
    Progress progress(title, int(count));
    for (quint32 i = 0; i < count; ++i) {
        Record record;
        if (!decoder.readEncodeable(u"Reference"_s, &record))
            return false;
        progress.setValue(int(i));
        // Either pointer is null if no such node is loaded. The connecting function has to deal
        // with that and also gets the position of the record in the file.
        ZuVideNode *source = ZuVideNode::findNode(record.source);
        ZuVideNode *target = ZuVideNode::findNode(record.target);
        connect(record, source, target, i);
    }
    return decoder.status() == QDataStream::Ok;
}

bool BinaryImporter::readReferences(BinaryDecoder &decoder) const
{
    // Remembers the types found so far, as many references share a few types. A type that isn't
    // found isn't remembered and is looked up again the next time.
    QSet<UaNodeId> knownTypes;
    const auto isKnown = [&knownTypes](const UaNodeId &type) {
        if (!knownTypes.contains(type) && ZuVideNode::findNode(type))
            knownTypes.insert(type);
        return knownTypes.contains(type);
    };
    return readLinks<ReferenceRecord>(
        decoder, u"Loading model %1 references"_s.arg(namespaceUri()),
        [&](const ReferenceRecord &record, ZuVideNode *source, ZuVideNode *target, int position) {
            // The model parent comes as a reference in the file, but is kept as a link between
            // nodes. Other references are added at once if both ends and the type are there; if
            // not, they wait with their position. Those that isAcceptable() refuses are dropped.
            const bool isLink = record.type == BaseNodeId::HasModelParent;
            const bool isWhole = source && target;
            if (isLink && isWhole)
                source->setModelParent(target);
            else if (isLink)
                AwaitedReferences::add(record.source, record.target,
                                       InternalReference::ModelParent);
            else if (!isWhole || !isKnown(record.type)
                     || AwaitedReferences::waitsForType(source, target, record.type))
                AwaitedReferences::add(record.source, record.target, record.type, position);
            else if (isAcceptable(source, target, record.type))
                source->addReference(target, record.type);
        });
}

bool BinaryImporter::readInternalReferences(BinaryDecoder &decoder) const
{
    return readLinks<InternalReferenceRecord>(
        decoder, u"Loading model %1 internal references"_s.arg(namespaceUri()),
        [](const InternalReferenceRecord &record, ZuVideNode *source, ZuVideNode *target,
           int position) {
            const auto type = InternalReference::InternalReferenceType(record.type);
            // Both ends are needed for the link. With one end lacking, just the ids, the type and
            // the position are kept until the other model is loaded.
            if (source && target)
                AwaitedReferences::link(source, target, type);
            else
                AwaitedReferences::add(record.source, record.target, type, position);
        });
}

void BinaryImporter::repairModel(quint16 namespaceIndex, bool isEditable)
{
    AwaitedReferences::addStandIns(namespaceIndex);
    separateFieldNames(namespaceIndex);
    decodeExtensionObject(namespaceIndex);
    checkAndUpdateDictionaryUris(namespaceIndex);
    findOverrides(namespaceIndex);
    validateDataTypesOfStructures(namespaceIndex);
    traceFaults(namespaceIndex, isEditable);
    // The nodes are fetched after the steps for the whole model, so this loop runs over the state
    // that those have left.
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        checkTypeDefinition(node);
        checkAndUpdateEncodingNodes(node);
    }
}

/// Takes back what a damaged file has brought.
void BinaryImporter::removeModel()
{
    // The links go first: through them a node takes others along.
    for (const QPointer<ZuVideNode> &node : std::as_const(m_lstNewNodes)) {
        for (const QPointer<InternalReference> &link : node->internalReferences())
            delete link;
    }
    // A QPointer becomes null when its node is deleted, so a node that has gone along with another
    // is passed over: deleting null does nothing.
    for (const QPointer<ZuVideNode> &node : std::as_const(m_lstNewNodes))
        delete node;
    // Removed after the nodes that use them. Namespaces that were there before this read aren't in
    // the list and stay.
    for (const QString &uri : std::as_const(m_lstNewNamespaceUris))
        UaNodeId::removeNamespace(uri);
}
