/*
 * Encodes one model into a list of byte parts, in slices of time. encodeUntil() makes four passes
 * over the model's nodes: one collects users, groups and namespaces, the others write the nodes,
 * the references and the internal links. The members keep the current pass, node and link, so that
 * the next call goes on where the last one stopped. The head is made last but put in front,
 * because the namespaces it lists are known only when everything else is encoded.
 */
#include "modelcontent.h"

#include "core/changevalues.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/uastatuscode.h"
#include "modelfiles/exporterutils.h"
#include "modelfiles/linkrecord.h"
#include "nodes/awaitedreferences.h"
#include "nodes/formernodeids.h"
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"
#include "services/models/modelextensions.h"
#include "services/models/modelinformation.h"

#include <QtEndian>

#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace {

/// For each id the position of its name in the file; 0 for those that the model does not name.
QList<quint16> filePositions(const UserManagerment *list, const QStringList &names)
{
    // The leading 0 takes the place of id 0, so that an id can serve as index. A name that is not
    // found has index -1 and so gets 0: with the file names A, B and the users B, C the result is
    // 0, 2, 0.
    QList<quint16> positions{ 0 };
    for (const QString &name : list->users())
        positions.append(quint16(names.indexOf(name) + 1));
    return positions;
}

/// A reference is stored once: by its source within a model, else in the file of the higher model.
template <typename Reference>
bool isStoredWith(const ZuVideNode *node, const Reference *reference)
{
    // A reference from model 2 to model 3 is refused at its source, as 3 > 2, and taken at its
    // target, as 2 < 3. Within one model only the source takes it, so it is not written twice.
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
    // For internal links linkType must hold a value; beginLinks() sees to that before it calls.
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

ModelContent::Extensions::Extensions(quint16 namespaceIndex, const QList<quint16> &userIds,
                                     const QList<quint16> &groupIds)
{
    const QStringList users = ExporterUtils::userNamesInModel(namespaceIndex, userIds);
    const QStringList groups = ExporterUtils::groupNamesInModel(namespaceIndex, groupIds);
    // The positions refer to the same lists of names that are stored below, and the default rights
    // are encoded with them. So the mappings must be complete before those rights are added.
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
    // The contents carry no number of their own: a reader matches them to the set bits in turn, so
    // bits must be added in ascending order. Users and default rights without groups give the mask
    // 1 + 4 = 5 and two contents.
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
    , m_nextNode(0, namespaceIndex)
    , m_lstFirstNamespaces(namespaceIndex == 0 ? QList<quint16>{ 0 }
                                               : QList<quint16>{ 0, namespaceIndex })
{
    if (InheritedRecord::isHandedOut(namespaceIndex))
        m_inherited.emplace();
}

bool ModelContent::encodeUntil(const QDeadlineTimer &deadline)
{
    // The end of each pass prepares the next one: beginNodes() creates the encoder that
    // writeNode() needs, and beginLinks() closes one list and opens another.
    static constexpr std::array passes{
        Pass{ &ModelContent::findNames, &ModelContent::beginNodes },
        Pass{ &ModelContent::writeNode, &ModelContent::beginLinks<ReferenceRecord> },
        Pass{ &ModelContent::writeLinks<&ZuVideNode::references>,
              &ModelContent::beginLinks<InternalReferenceRecord> },
        Pass{ &ModelContent::writeLinks<&ZuVideNode::internalReferences>, &ModelContent::finish },
    };
    m_deadline = deadline;
    // When all passes are done, a further call returns true at once and writes nothing more.
    while (m_iPass < passes.size()) {
        if (!visitNodes(passes[m_iPass]))
            return false;
        (this->*passes[m_iPass].end)();
        m_nextNode = UaNodeId(0, m_iNamespaceIndex);
        ++m_iPass;
    }
    return true;
}

/// False when the time is up before the last node is done.
bool ModelContent::visitNodes(const Pass &pass)
{
    const ZuVideNode::NodeMap &all = ZuVideNode::allNodes();
    // The place is kept as an id, not as an iterator, since nodes may come and go between two
    // calls. If the node with this id is gone, lowerBound() finds the next one.
    for (auto it = all.lowerBound(m_nextNode);
         it != all.cend() && it.key().namespaceIndex() == m_iNamespaceIndex; ++it) {
        if (isTimeUp() || (it.value() && !(this->*pass.visit)(it.value()))) {
            // This node is not finished, so the next call begins with it again.
            m_nextNode = it.key();
            return false;
        }
    }
    return true;
}

/// Asking the clock at each step would take as long as the steps.
bool ModelContent::isTimeUp()
{
    constexpr int stepsAtOnce = 20;
    // Nodes and links share the counter, and the clock is asked at steps 20, 40 and so on. Even
    // with a deadline that has passed, a call therefore gets some steps done.
    return ++m_iSteps % stepsAtOnce == 0 && m_deadline.hasExpired();
}

bool ModelContent::findNames(const ZuVideNode *node)
{
    const NodeAccessInfo rights = node->nodeAccessInfo();
    if (!rights.isNull()) {
        UserManagerment::addIds(rights.users(), m_setUsers);
        UserManagerment::addIds(rights.groups(), m_setGroups);
    }
    findNamespaces(node);
    if (m_inherited)
        m_inherited->add(node);
    return true;
}

/// Behind those that the file has anyway come those of the bodies that came undecoded from it:
/// these hold their numbers.
void ModelContent::findNamespaces(const ZuVideNode *node)
{
    // The base model has only namespace 0 in front, any other model 0 and its own. A longer list
    // means that an undecoded body has already set the numbering, and the first such body decides.
    const qsizetype own = m_iNamespaceIndex == 0 ? 1 : 2;
    if (m_lstFirstNamespaces.size() > own)
        return;
    UaValue value = node->value();
    changeExtensionObjects(value, [&](const UaExtensionObject &object) {
        const QList<quint16> numbered = object.binaryNamespaces();
        // A body fits only if its numbering begins like the file's: in model 3, 0, 3, 5 is taken
        // over, while 0, 2, 5 is not. qMin() is needed because first() must not be asked for more
        // entries than there are.
        if (m_lstFirstNamespaces.size() == own
            && numbered.first(qMin(own, numbered.size())) == m_lstFirstNamespaces)
            m_lstFirstNamespaces = numbered;
        return false;
    });
}

void ModelContent::beginNodes()
{
    // The mappings for the encoder come from the extensions, so these are made first. Both must be
    // in place before the first node is written, as its access rights name users and groups.
    m_extensions.emplace(m_iNamespaceIndex, QList<quint16>(m_setUsers.begin(), m_setUsers.end()),
                         QList<quint16>(m_setGroups.begin(), m_setGroups.end()));
    m_encoder.emplace(&m_stream, m_lstFirstNamespaces);
    m_encoder->setHighestNamespace(m_iNamespaceIndex);
    m_encoder->setUserMapping(m_extensions->userMapping);
    m_encoder->setGroupMapping(m_extensions->groupMapping);
    beginList();
}

bool ModelContent::writeNode(const ZuVideNode *node)
{
    write(node);
    traceLostValue(node);
    return true;
}

template <typename Record>
void ModelContent::beginLinks()
{
    // This also writes what is left in m_lstWaiting, so the list is empty before the records of
    // the next kind are added.
    endList();
    beginList();
    for (const AwaitedReference &awaited : AwaitedReferences::ofModel(m_iNamespaceIndex)) {
        const bool isHigher = awaited.otherId.namespaceIndex()
            > awaited.node->nodeId().namespaceIndex(); // no model file can hold it
        if (!isHigher && awaited.linkType.has_value() != std::is_same_v<Record, ReferenceRecord>)
            m_lstWaiting.append({ awaited.position, recordOf<Record>(awaited) });
    }
}

/// Some nodes have ten thousands.
template <auto List>
bool ModelContent::writeLinks(const ZuVideNode *node)
{
    const auto links = (node->*List)();
    // m_iNextLink outlives the call: if time runs out at link 5000, the next call goes on there
    // and repeats none. It returns to 0 only after the last link, ready for the next node.
    for (; m_iNextLink < links.size(); ++m_iNextLink) {
        if (isTimeUp())
            return false;
        const auto &link = links.at(m_iNextLink);
        if (!link || !isStoredWith(node, link.data()) || isStandIn(link))
            continue;
        writeWaiting(m_iCount);
        write(link);
    }
    m_iNextLink = 0;
    return true;
}

/// Those that wait for nodes stand where they stood when the file was read.
void ModelContent::writeWaiting(qsizetype lastPosition)
{
    // Only the front is looked at, so the records must be in ascending order of position. One with
    // position 2 is due once two entries of the list are written.
    while (!m_lstWaiting.isEmpty() && m_lstWaiting.constFirst().position <= lastPosition)
        write(m_lstWaiting.takeFirst().record.get());
}

void ModelContent::write(const IEncodeable *entry)
{
    constexpr qsizetype partSize = 64 * 1024;
    m_encoder->writeEncodeable({}, entry);
    ++m_iCount;
    // The size is checked after a whole entry, so a part may be larger than partSize but no entry
    // is split by this.
    if (m_part.size() >= partSize)
        endPart();
}

void ModelContent::endPart()
{
    if (m_part.size() > 0)
        m_lstParts.append(m_part.take());
}

void ModelContent::beginList()
{
    // A new part is begun so that the count stands at its very start, where endList() can find it.
    // The 0 written here only keeps the room.
    endPart();
    m_iCountPart = m_lstParts.size();
    m_iCount = 0;
    m_encoder->writeUInt32({}, m_iCount);
}

/// The number of its entries is known only now.
void ModelContent::endList()
{
    writeWaiting(AwaitedReference::LastPosition);
    // The part with the count may still be open, and only endPart() puts it into m_lstParts. The
    // count is then written over the 0, in the big-endian order of the stream.
    endPart();
    qToBigEndian(m_iCount, m_lstParts[m_iCountPart].data());
}

/// The body has told which namespaces the file needs.
void ModelContent::finish()
{
    endList();
    ModelInformation information = ModelInformations::modelInformation(m_iNamespaceIndex);
    information.setProgramVersionCurrent(VersionNumber::current());
    information.setLastNumbers(FormerNodeIds::lastNumbers(m_iNamespaceIndex));
    if (m_inherited)
        information.setInheritedRecord(m_inherited->text());
    // This goes through the same encoder as the nodes, so that namespaces used only here enter the
    // mapping too. The mapping may be read only afterwards.
    m_encoder->writeEncodeable(u"ModelInformation"_s, &information);
    endPart();

    QStringList uris;
    for (const quint16 index : m_encoder->namespaceMapping())
        uris.append(UaNodeId::namespaceUri(index));

    QByteArray head;
    QDataStream stream(&head, QIODevice::WriteOnly);
    BinaryEncoder encoder(&stream, {});
    encoder.initialize();
    encoder.writeStringArray(u"NamespaceUris"_s, uris);
    encoder.writeDomNodes(u"Extensions"_s, ModelExtensions::extensions(m_iNamespaceIndex));
    encoder.writeUInt32(u"ExtensionMask"_s, m_extensions->mask);
    for (const QByteArray &content : m_extensions->contents)
        encoder.writeByteString({}, content);
    // This moves all parts by one, so it must wait until endList() has used m_iCountPart for the
    // last time.
    m_lstParts.prepend(head);
}
