#include "noderecords.h"

#include "modelcontents.h"
#include "modelfiles/binaryencoder.h"
#include "nodes/internalreference.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"

#include <algorithm>
#include <numeric>

using namespace Qt::StringLiterals;

namespace {

QByteArray attributesOf(const ZuVideNode *node)
{
    QList<quint16> sameNumbers(1000);
    std::iota(sameNumbers.begin(), sameNumbers.end(), quint16(0));
    QByteArray record;
    QDataStream stream(&record, QIODevice::WriteOnly);
    BinaryEncoder encoder(&stream, sameNumbers);
    encoder.setUserMapping(sameNumbers);
    encoder.setGroupMapping(sameNumbers);
    encoder.writeEncodeable({}, node);
    return withoutDictionaries(record);
}

template <typename Link>
QByteArray recordOf(const Link *link, const QString &type)
{
    const auto nameOf = [](const ZuVideNode *node, const UaNodeId &id) {
        return u"%1 (%2)"_s.arg(node ? node->browseName().name() : QString(), id.toString());
    };
    return u"%1: %2 to %3"_s
        .arg(type, nameOf(link->source(), link->sourceNodeId()),
             nameOf(link->target(), link->targetNodeId()))
        .toUtf8();
}

/// Instances get those references with any edit of their type: files may lack them.
bool isOfType(const UaReference *reference)
{
    const ZuVideNode *source = reference->source();
    const ZuVideNode *type = source ? ZuVideNode::findNode(source->typeDefinitionId()) : nullptr;
    while (type && !type->reference(reference->targetNodeId(), reference->referenceType(), false))
        type = type->superType();
    return type;
}

QList<QByteArray> recordsOf(const ZuVideNode *node)
{
    QList<QByteArray> records;
    for (const UaReference *reference : node->references()) {
        if (isOfType(reference))
            continue;
        const ZuVideNode *type = ZuVideNode::findNode(reference->referenceType());
        records.append(recordOf(reference, type ? type->browseName().name() : QString()));
    }
    // The other links follow from the places of the nodes, and an edit may add what a file lacks.
    for (const InternalReference *link : node->internalReferences()) {
        if (link->referenceType() == InternalReference::ModelParent)
            records.append(recordOf(link, u"Parent"_s));
    }
    std::ranges::sort(records);
    return QList{ attributesOf(node) } + records;
}

} // namespace

NodeRecords nodeRecords()
{
    NodeRecords records;
    for (const int model : changeableModels()) {
        for (const ZuVideNode *node : modelNodes(model))
            records.insert(node->nodeId().toString() + u' ' + node->browseName().name(),
                           recordsOf(node));
    }
    return records;
}

QString firstDifference(const NodeRecords &before, const NodeRecords &now)
{
    for (const QString &node : before.keys() + now.keys()) {
        const QList<QByteArray> old = before.value(node);
        const QList<QByteArray> present = now.value(node);
        if (old == present)
            continue;
        if (old.isEmpty() || present.isEmpty())
            return node + (old.isEmpty() ? u" is new"_s : u" is gone"_s);
        if (old.first() != present.first())
            return node + firstDifference(old.first(), present.first());
        QString text = node;
        for (const QByteArray &record : old) {
            if (!present.contains(record))
                text += "\n-"_L1 + QString::fromUtf8(record);
        }
        for (const QByteArray &record : present) {
            if (!old.contains(record))
                text += "\n+"_L1 + QString::fromUtf8(record);
        }
        return text;
    }
    return {};
}
