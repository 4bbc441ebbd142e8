#include "binaryimporter.h"

#include "core/knownfiles.h"
#include "core/progress.h"
#include "core/trace.h"
#include "modelfiles/binarydecoder.h"
#include "nodes/modelnodes.h"
#include "nodes/nodeclasses.h"
#include "nodes/usermanagerment.h"
#include "services/modelextensions.h"
#include "services/modelinformation.h"

#include <QFile>

using namespace Qt::StringLiterals;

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
    QByteArray content;
    decoder.readByteString({}, content);
    QDataStream stream(content);
    QStringList names;
    BinaryDecoder(&stream).readStringArray({}, names);
    QList<quint16> ids{ 0 };
    for (const QString &name : std::as_const(names))
        ids.append(list->addUser(name));
    return ids;
}

/// Reads users, groups and default access rights.
void readKnownExtensions(BinaryDecoder &decoder, NodeAccessInfo &defaultAccessInfo)
{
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
    const quint32 unknown = mask >> KnownBits;
    if (unknown == 0)
        return;
    Trace::writeLine(u"Ignoring unknown extensions at document level. Please update to a newer "
                     "version of Quorvane"_s,
                     Trace::Error);
    for (uint i = 0; i < qPopulationCount(unknown); ++i)
        decoder.readByteString({}, content);
}

/// False, with a trace line, for references that no node may have.
bool isAcceptable(const UaReference &reference)
{
    const ZuVideNode *source = reference.source();
    const ZuVideNode *target = reference.target();
    if (!source || !target)
        return true;
    if (source == target && reference.isHierarchical()) {
        const ZuVideNode *type = ZuVideNode::findNode(reference.referenceType());
        Trace::writeLine(
            u"Hierarchical reference from %1 (%2) to itself with ReferenceType %3 is ignored"_s.arg(
                source->browseName().name(), source->nodeId().toString(),
                type ? type->browseName().name() : QString()),
            Trace::Error);
        return false;
    }
    if (reference.referenceType() == BaseNodeId::HasComponent
        && (target->nodeClass() & NodeClasses::InstanceTypes)) {
        Trace::writeLine(u"Warning: Ignoring HasComponent reference form %1 to %2"_s.arg(
                             source->browseName().name(), target->browseName().name()),
                         Trace::Info);
        return false;
    }
    return true;
}

/// Gives the link to the ends that are loaded.
void attach(std::unique_ptr<InternalReference> link)
{
    ZuVideNode *source = link->source();
    ZuVideNode *target = link->target();
    if (ZuVideNode *onlyEnd = source ? source : target; onlyEnd && !(source && target)) {
        onlyEnd->addInternalReference(link.get());
        if (onlyEnd->internalReferences().contains(link.get())) // it takes no equal ones
            (void)link.release();
        return;
    }
    if (!source)
        return;
    switch (link->referenceType()) {
    case InternalReference::ModelParent:
        source->setModelParent(target); // refuses circles
        break;
    case InternalReference::InstanceDeclaration:
        source->setInstanceDeclarationNode(target);
        break;
    case InternalReference::OverridedNode:
        source->setOverridedNode(target);
        break;
    }
}

/// Gives the reference to the ends that are loaded, unless they have an equal one.
void attach(std::unique_ptr<UaReference> reference)
{
    ZuVideNode *source = reference->source();
    ZuVideNode *target = reference->target();
    const bool inSource = source && source->addReference(reference.get());
    const bool inTarget = target && target->addReference(reference.get());
    if (inSource || inTarget)
        (void)reference.release();
}

} // namespace

bool BinaryImporter::readFile(const QString &fileName)
{
    KnownFiles::remember(fileName);
    QFile file(fileName);
    QDataStream stream(&file);
    BinaryDecoder decoder(&stream);
    if (!file.open(QIODevice::ReadOnly) || !readHead(decoder))
        return false;
    registerNamespaces();
    decoder.setNamespaceList(m_lstNamespaceMapping);

    ModelData data;
    if (!readModel(decoder, data)) {
        removeModel();
        return false;
    }
    const auto index = quint16(UaNodeId::namespaceIndex(namespaceUri()));
    ModelExtensions::addExtensions(index, data.extensions);
    if (!data.defaultAccessInfo.isNull())
        ModelExtensions::addDefaultNodeAccessInfo(index, data.defaultAccessInfo);
    ModelInformations::setModelInformation(index, data.information);
    repairModel(index);
    return true;
}

void BinaryImporter::readNamespaceUris(const QString &fileName, QString &namespaceUri,
                                       QStringList &otherUris)
{
    QFile file(fileName);
    QDataStream stream(&file);
    BinaryDecoder decoder(&stream);
    if (!file.open(QIODevice::ReadOnly) || !readHead(decoder))
        return;
    namespaceUri = this->namespaceUri();
    if (m_lstNamespaceUris.size() > 1) {
        otherUris = m_lstNamespaceUris;
        otherUris.removeAt(1);
    }
}

/// The model's own URI stands behind that of the base model.
QString BinaryImporter::namespaceUri() const
{
    return m_lstNamespaceUris.value(m_lstNamespaceUris.size() > 1 ? 1 : 0);
}

/// The header and the table of namespaces.
bool BinaryImporter::readHead(BinaryDecoder &decoder)
{
    constexpr qsizetype MostNamespaces = 10000; // only a damaged file has more
    return decoder.initialize() && decoder.readStringArray(u"NamespaceUris"_s, m_lstNamespaceUris)
        && !m_lstNamespaceUris.isEmpty() && m_lstNamespaceUris.size() <= MostNamespaces;
}

void BinaryImporter::registerNamespaces()
{
    m_lstNamespaceMapping.clear();
    m_lstNewNamespaceUris.clear();
    m_lstNewNodes.clear();
    for (const QString &uri : std::as_const(m_lstNamespaceUris)) {
        int index = UaNodeId::namespaceIndex(uri);
        if (index < 0) {
            index = UaNodeId::createNamespaces(uri);
            m_lstNewNamespaceUris.append(uri);
        }
        m_lstNamespaceMapping.append(quint16(index));
    }
}

bool BinaryImporter::readModel(BinaryDecoder &decoder, ModelData &data)
{
    if (decoder.encodingVersionDocument() >= EncodingVersion2)
        decoder.readDomNodes(u"Extensions"_s, data.extensions);
    if (decoder.encodingVersionDocument() >= EncodingVersion3)
        readKnownExtensions(decoder, data.defaultAccessInfo);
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
    return decoder.status() == QDataStream::Ok;
}

bool BinaryImporter::readNode(BinaryDecoder &decoder)
{
    int nodeClass = 0;
    UaNodeId nodeId;
    if (!decoder.readInt32(u"NodeClass"_s, nodeClass) || !decoder.readNodeId(u"NodeId"_s, nodeId))
        return false;
    ZuVideNode *earlierNode = ZuVideNode::findNode(nodeId);
    ZuVideNode *node = ZuVideNode::createInstance(ZuVideNode::NodeClass(nodeClass), nodeId);
    if (!node)
        return false;
    const bool isRead = decoder.readEncodeable(u"BaseNode"_s, node);
    if (earlierNode) {
        delete node;
        ZuVideNode::registerNode(earlierNode);
        Trace::writeLine(
            u"NodeId %1 is already used by another node. Node is skipped."_s.arg(nodeId.toString()),
            Trace::Info);
        return isRead;
    }
    m_lstNewNodes.append(node);
    if (node->nodeClass() == ZuVideNode::Object)
        setSymbolicNameForObjects(node);
    return isRead;
}

bool BinaryImporter::readReferences(BinaryDecoder &decoder) const
{
    quint32 count = 0;
    decoder.readUInt32(u"NoOfReferences"_s, count);
    Progress progress(u"Loading model %1 references"_s.arg(namespaceUri()), int(count));
    for (quint32 i = 0; i < count; ++i) {
        auto reference = std::make_unique<UaReference>();
        if (!decoder.readEncodeable(u"Reference"_s, reference.get()))
            return false;
        progress.setValue(int(i));
        if (!isAcceptable(*reference))
            continue;
        if (reference->referenceType() == BaseNodeId::HasModelParent)
            attach(std::make_unique<InternalReference>(reference->source(), reference->target(),
                                                       InternalReference::ModelParent));
        else
            attach(std::move(reference));
    }
    return decoder.status() == QDataStream::Ok;
}

bool BinaryImporter::readInternalReferences(BinaryDecoder &decoder) const
{
    quint32 count = 0;
    decoder.readUInt32(u"NoOfInternalReferences"_s, count);
    Progress progress(u"Loading model %1 internal references"_s.arg(namespaceUri()), int(count));
    for (quint32 i = 0; i < count; ++i) {
        auto link = std::make_unique<InternalReference>();
        if (!decoder.readEncodeable(u"Reference"_s, link.get()))
            return false;
        progress.setValue(int(i));
        attach(std::move(link));
    }
    return decoder.status() == QDataStream::Ok;
}

void BinaryImporter::repairModel(quint16 namespaceIndex)
{
    decodeExtensionObject(namespaceIndex);
    checkAndUpdateDictionaryUris(namespaceIndex);
    findOverrides(namespaceIndex);
    m_bFoundAllNodes = validateDataTypesOfStructures(namespaceIndex);
    traceFaults(namespaceIndex);
    for (ZuVideNode *node : modelNodes(namespaceIndex)) {
        m_bFoundAllNodes = checkTypeDefinition(node) && m_bFoundAllNodes;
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
    for (const QPointer<ZuVideNode> &node : std::as_const(m_lstNewNodes))
        delete node;
    for (const QString &uri : std::as_const(m_lstNewNamespaceUris))
        UaNodeId::removeNamespace(uri);
}
