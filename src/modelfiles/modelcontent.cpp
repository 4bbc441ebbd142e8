#include "modelcontent.h"

#include "core/changevalues.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/uastatuscode.h"
#include "modelfiles/exporterutils.h"
#include "modelfiles/linkrecord.h"
#include "nodes/awaitedreferences.h"
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"
#include "services/modelextensions.h"
#include "services/modelinformation.h"

#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace {

/// For each id the position of its name in the file; 0 for those that the model does not name.
QList<quint16> filePositions(const UserManagerment *list, const QStringList &names)
{
    QList<quint16> positions{ 0 };
    for (const QString &name : list->users())
        positions.append(quint16(names.indexOf(name) + 1));
    return positions;
}

/// A reference is stored once: by its source within a model, else in the file of the higher model.
template <typename Reference>
bool isStoredWith(const ZuVideNode *node, const Reference *reference)
{
    const quint16 own = node->nodeId().namespaceIndex();
    if (reference->source() == node)
        return reference->targetNodeId().namespaceIndex() <= own;
    return reference->sourceNodeId().namespaceIndex() < own;
}

template <typename Record>
std::shared_ptr<Record> recordOf(const AwaitedReference &awaited)
{
    auto record = std::make_shared<Record>();
    record->source = awaited.sourceId();
    record->target = awaited.targetId();
    if constexpr (std::is_same_v<Record, ReferenceRecord>)
        record->type = awaited.type;
    else
        record->type = *awaited.linkType;
    return record;
}

/// The record of a value has no place for status codes: they read back as 0, which is Good.
void traceLostValue(const ZuVideNode *node)
{
    const UaValue value = node->value();
    const bool isLost = value.type() == UaValue::StatusCode
        && std::ranges::any_of(value.listOfStatusCodes(), &UaStatusCode::code);
    if (isLost)
        Trace::writeLine(u"Model files cannot hold the StatusCode value of %1 (%2)"_s.arg(
                             node->browseName().name(), node->nodeId().toString()),
                         Trace::Info);
}

} // namespace

ModelContent::Extensions::Extensions(quint16 namespaceIndex)
{
    const QStringList users = ExporterUtils::userNamesInModel(namespaceIndex);
    const QStringList groups = ExporterUtils::groupNamesInModel(namespaceIndex);
    userMapping = filePositions(UserManagerment::createUserInstace(), users);
    groupMapping = filePositions(UserManagerment::createGroupInstace(), groups);
    addNames(0, users);
    addNames(1, groups);
    const NodeAccessInfo defaults = ModelExtensions::defaultNodeAccessInfo(namespaceIndex);
    if (!defaults.isNull())
        add(2, defaults.toByteArray(userMapping, groupMapping));
}

void ModelContent::Extensions::add(int bit, const QByteArray &content)
{
    mask |= 1U << bit;
    contents.append(content);
}

void ModelContent::Extensions::addNames(int bit, const QStringList &names)
{
    if (names.isEmpty())
        return;
    QByteArray content;
    QDataStream stream(&content, QIODevice::WriteOnly);
    BinaryEncoder(&stream, {}).writeStringArray({}, names);
    add(bit, content);
}

ModelContent::ModelContent(quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
    , m_extensions(namespaceIndex)
    , m_lstFirstNamespaces(namespaceIndex == 0 ? QList<quint16>{ 0 }
                                               : QList<quint16>{ 0, namespaceIndex })
    , m_nextNode(0, namespaceIndex)
{}

bool ModelContent::encodeUntil(const QDeadlineTimer &deadline)
{
    static constexpr std::array passes{
        Pass{ &ModelContent::findNamespaces, &ModelContent::beginNodes },
        Pass{ &ModelContent::writeNode, &ModelContent::beginLinks<ReferenceRecord> },
        Pass{ &ModelContent::writeLinks<&ZuVideNode::references>,
              &ModelContent::beginLinks<InternalReferenceRecord> },
        Pass{ &ModelContent::writeLinks<&ZuVideNode::internalReferences>, &ModelContent::finish },
    };
    while (m_iPass < passes.size() && !deadline.hasExpired()) {
        if (visitSome(passes[m_iPass]))
            continue;
        (this->*passes[m_iPass].end)();
        m_nextNode = UaNodeId(0, m_iNamespaceIndex);
        ++m_iPass;
    }
    return m_iPass == passes.size();
}

/// False after the last node.
bool ModelContent::visitSome(const Pass &pass)
{
    constexpr int nodesAtOnce = 100;
    const ZuVideNode::NodeMap &all = ZuVideNode::allNodes();
    auto it = all.lowerBound(m_nextNode);
    for (int visited = 0; it != all.cend() && it.key().namespaceIndex() == m_iNamespaceIndex;
         ++visited, ++it) {
        if (visited == nodesAtOnce) {
            m_nextNode = it.key();
            return true;
        }
        if (it.value())
            (this->*pass.visit)(it.value());
    }
    return false;
}

/// Behind those that the file has anyway come those of the bodies that came undecoded from it:
/// these hold their numbers.
void ModelContent::findNamespaces(const ZuVideNode *node)
{
    const qsizetype own = m_iNamespaceIndex == 0 ? 1 : 2;
    if (m_lstFirstNamespaces.size() > own)
        return;
    UaValue value = node->value();
    changeExtensionObjects(value, [&](const UaExtensionObject &object) {
        const QList<quint16> numbered = object.binaryNamespaces();
        if (m_lstFirstNamespaces.size() == own
            && numbered.first(qMin(own, numbered.size())) == m_lstFirstNamespaces)
            m_lstFirstNamespaces = numbered;
        return false;
    });
}

void ModelContent::beginNodes()
{
    m_encoder.emplace(&m_stream, m_lstFirstNamespaces);
    m_encoder->setHighestNamespace(m_iNamespaceIndex);
    m_encoder->setUserMapping(m_extensions.userMapping);
    m_encoder->setGroupMapping(m_extensions.groupMapping);
    beginList();
}

void ModelContent::writeNode(const ZuVideNode *node)
{
    write(node);
    traceLostValue(node);
}

template <typename Record>
void ModelContent::beginLinks()
{
    endList();
    beginList();
    for (const AwaitedReference &awaited : AwaitedReferences::ofModel(m_iNamespaceIndex)) {
        const bool isHigher = awaited.otherId.namespaceIndex()
            > awaited.node->nodeId().namespaceIndex(); // no model file can hold it
        if (!isHigher && awaited.linkType.has_value() != std::is_same_v<Record, ReferenceRecord>)
            m_lstWaiting.append({ awaited.position, recordOf<Record>(awaited) });
    }
}

template <auto List>
void ModelContent::writeLinks(const ZuVideNode *node)
{
    for (const auto &reference : (node->*List)()) {
        if (!reference || !isStoredWith(node, reference.data()) || isStandIn(reference))
            continue;
        writeWaiting(m_iCount);
        write(reference);
    }
}

/// Those that wait for nodes stand where they stood when the file was read.
void ModelContent::writeWaiting(qsizetype lastPosition)
{
    while (!m_lstWaiting.isEmpty() && m_lstWaiting.constFirst().position <= lastPosition)
        write(m_lstWaiting.takeFirst().record.get());
}

void ModelContent::write(const IEncodeable *entry)
{
    m_encoder->writeEncodeable({}, entry);
    ++m_iCount;
}

void ModelContent::beginList()
{
    m_iCountPlace = m_body.size();
    m_iCount = 0;
    m_encoder->writeUInt32({}, m_iCount);
}

/// The number of its entries is known only now.
void ModelContent::endList()
{
    writeWaiting(AwaitedReference::LastPosition);
    m_stream.device()->seek(m_iCountPlace);
    m_encoder->writeUInt32({}, m_iCount);
    m_stream.device()->seek(m_body.size());
}

/// The body has told which namespaces the file needs.
void ModelContent::finish()
{
    endList();
    ModelInformation information = ModelInformations::modelInformation(m_iNamespaceIndex);
    information.setProgramVersionCurrent(VersionNumber::current());
    m_encoder->writeEncodeable(u"ModelInformation"_s, &information);

    QStringList uris;
    for (const quint16 index : m_encoder->namespaceMapping())
        uris.append(UaNodeId::namespaceUri(index));

    QDataStream stream(&m_head, QIODevice::WriteOnly);
    BinaryEncoder encoder(&stream, {});
    encoder.initialize();
    encoder.writeStringArray(u"NamespaceUris"_s, uris);
    encoder.writeDomNodes(u"Extensions"_s, ModelExtensions::extensions(m_iNamespaceIndex));
    encoder.writeUInt32(u"ExtensionMask"_s, m_extensions.mask);
    for (const QByteArray &content : m_extensions.contents)
        encoder.writeByteString({}, content);
}
