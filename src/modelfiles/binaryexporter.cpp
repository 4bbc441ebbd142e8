#include "binaryexporter.h"

#include "core/changevalues.h"
#include "core/openproject.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/uastatuscode.h"
#include "core/usermessage.h"
#include "modelfiles/binaryencoder.h"
#include "modelfiles/exporterutils.h"
#include "modelfiles/linkrecord.h"
#include "nodes/awaitedreferences.h"
#include "nodes/modelnodes.h"
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"
#include "services/modelextensions.h"
#include "services/modelinformation.h"

#include <QIODevice>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// The byte strings behind the extension mask of a model, and the place that each user and group
/// has in the file.
struct KnownExtensions
{
    quint32 mask = 0;
    QList<QByteArray> contents;
    QList<quint16> userMapping;
    QList<quint16> groupMapping;

    void add(int bit, const QByteArray &content)
    {
        mask |= 1U << bit;
        contents.append(content);
    }
    void addNames(int bit, const QStringList &names);
};

void KnownExtensions::addNames(int bit, const QStringList &names)
{
    if (names.isEmpty())
        return;
    QByteArray content;
    QDataStream stream(&content, QIODevice::WriteOnly);
    BinaryEncoder(&stream, {}).writeStringArray({}, names);
    add(bit, content);
}

/// For each id the position of its name in the file; 0 for those that the model does not name.
QList<quint16> filePositions(const UserManagerment *list, const QStringList &names)
{
    QList<quint16> positions{ 0 };
    for (const QString &name : list->users())
        positions.append(quint16(names.indexOf(name) + 1));
    return positions;
}

KnownExtensions collectModelExtensions(quint16 namespaceIndex)
{
    const QStringList users = ExporterUtils::userNamesInModel(namespaceIndex);
    const QStringList groups = ExporterUtils::groupNamesInModel(namespaceIndex);
    KnownExtensions extensions;
    extensions.userMapping = filePositions(UserManagerment::createUserInstace(), users);
    extensions.groupMapping = filePositions(UserManagerment::createGroupInstace(), groups);
    extensions.addNames(0, users);
    extensions.addNames(1, groups);
    const NodeAccessInfo defaults = ModelExtensions::defaultNodeAccessInfo(namespaceIndex);
    if (!defaults.isNull())
        extensions.add(2, defaults.toByteArray(extensions.userMapping, extensions.groupMapping));
    return extensions;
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
Record recordOf(const AwaitedReference &awaited)
{
    Record record;
    record.source = awaited.sourceId();
    record.target = awaited.targetId();
    if constexpr (std::is_same_v<Record, ReferenceRecord>)
        record.type = awaited.type;
    else
        record.type = *awaited.linkType;
    return record;
}

/// Writes the references that belong into the file, after their number. Those that wait for nodes
/// stand where they stood when the file was read.
template <typename Record, typename Reference, typename List>
void writeLinks(BinaryEncoder &encoder, const QList<ZuVideNode *> &nodes, List list,
                const QList<AwaitedReference> &awaited)
{
    std::vector<std::pair<qsizetype, Record>> waiting;
    for (const AwaitedReference &reference : awaited) {
        const bool isHigher = reference.otherId.namespaceIndex()
            > reference.node->nodeId().namespaceIndex(); // no model file can hold it
        if (!isHigher && reference.linkType.has_value() != std::is_same_v<Record, ReferenceRecord>)
            waiting.emplace_back(reference.position, recordOf<Record>(reference));
    }
    QList<const IEncodeable *> stored;
    auto next = waiting.cbegin();
    const auto appendWaiting = [&](qsizetype position) {
        for (; next != waiting.cend() && next->first <= position; ++next)
            stored.append(&next->second);
    };
    for (const ZuVideNode *node : nodes) {
        for (const QPointer<Reference> &reference : (node->*list)()) {
            if (!reference || !isStoredWith(node, reference.data()) || isStandIn(reference))
                continue;
            appendWaiting(stored.size());
            stored.append(reference);
        }
    }
    appendWaiting(AwaitedReference::LastPosition);

    encoder.writeUInt32({}, quint32(stored.size()));
    for (const IEncodeable *reference : stored)
        encoder.writeEncodeable({}, reference);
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

/// The namespaces that the file has anyway, in the order of the bodies that came undecoded from it:
/// these hold their numbers.
QList<quint16> firstNamespaces(quint16 namespaceIndex)
{
    const QList<quint16> own
        = namespaceIndex == 0 ? QList<quint16>{ 0 } : QList<quint16>{ 0, namespaceIndex };
    QList<quint16> namespaces = own;
    for (const ZuVideNode *node : modelNodes(namespaceIndex)) {
        UaValue value = node->value();
        changeExtensionObjects(value, [&](const UaExtensionObject &object) {
            const QList<quint16> numbered = object.binaryNamespaces();
            if (namespaces == own && numbered.first(qMin(own.size(), numbered.size())) == own)
                namespaces = numbered;
            return false;
        });
    }
    return namespaces;
}

/// Everything behind the extensions. Writing it tells which namespaces the file needs.
void writeBody(BinaryEncoder &encoder, quint16 namespaceIndex)
{
    const QList<ZuVideNode *> nodes = modelNodes(namespaceIndex);
    encoder.writeInt32(u"NoOfNodes"_s, int(nodes.size()));
    for (const ZuVideNode *node : nodes) {
        encoder.writeEncodeable(u"Node"_s, node);
        traceLostValue(node);
    }
    const QList<AwaitedReference> awaited = AwaitedReferences::ofModel(namespaceIndex);
    writeLinks<ReferenceRecord, UaReference>(encoder, nodes, &ZuVideNode::references, awaited);
    writeLinks<InternalReferenceRecord, InternalReference>(
        encoder, nodes, &ZuVideNode::internalReferences, awaited);
    ModelInformation information = ModelInformations::modelInformation(namespaceIndex);
    information.setProgramVersionCurrent(VersionNumber::current());
    encoder.writeEncodeable(u"ModelInformation"_s, &information);
}

} // namespace

QByteArray BinaryExporter::fileContent(quint16 namespaceIndex)
{
    const KnownExtensions extensions = collectModelExtensions(namespaceIndex);
    QByteArray body;
    QDataStream bodyStream(&body, QIODevice::WriteOnly);
    BinaryEncoder bodyEncoder(&bodyStream, firstNamespaces(namespaceIndex));
    bodyEncoder.setHighestNamespace(namespaceIndex);
    bodyEncoder.setUserMapping(extensions.userMapping);
    bodyEncoder.setGroupMapping(extensions.groupMapping);
    writeBody(bodyEncoder, namespaceIndex);

    QStringList uris;
    for (const quint16 index : bodyEncoder.namespaceMapping())
        uris.append(UaNodeId::namespaceUri(index));

    QByteArray head;
    QDataStream headStream(&head, QIODevice::WriteOnly);
    BinaryEncoder encoder(&headStream, {});
    encoder.initialize();
    encoder.writeStringArray(u"NamespaceUris"_s, uris);
    encoder.writeDomNodes(u"Extensions"_s, ModelExtensions::extensions(namespaceIndex));
    encoder.writeUInt32(u"ExtensionMask"_s, extensions.mask);
    for (const QByteArray &content : extensions.contents)
        encoder.writeByteString({}, content);
    return head + body;
}

bool BinaryExporter::saveFile(const QString &fileName, const QString &namespaceUri)
{
    const int index = UaNodeId::namespaceIndex(namespaceUri);
    const OpenProject *project = OpenProject::current();
    if (index < 0 || (project && !project->isWritableModel(namespaceUri)))
        return false;

    const QString file = fileName.endsWith(".ua"_L1) ? fileName : fileName + ".ua"_L1;
    const QString error = ::saveFile(file, fileContent(quint16(index)));
    if (error.isEmpty())
        return true;
    UserMessage{ .kind = UserMessage::Kind::Warning,
                 .title = u"Output error"_s,
                 .text = u"Could not open output file %1"_s.arg(file),
                 .informativeText = error }
        .show();
    return false;
}
