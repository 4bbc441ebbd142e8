/*
 * Takes a picture of the nodes in all changeable models and finds what a later picture has lost.
 * nodeRecords() stores for each node its binary encoding and its references as texts, and
 * firstLoss() looks up each old record among the new ones. The comparison goes one way, from old
 * to new.
 */
#include "noderecords.h"

#include "modelcontents.h"
#include "modelfiles/binaryencoder.h"
#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"

#include <numeric>

using namespace Qt::StringLiterals;

namespace {

QByteArray attributesOf(const ZuVideNode *node)
{
    // Maps each index from 0 to 999 to itself, so the encoder leaves namespace indexes as they are
    // in the project. The same table serves as user and group mapping.
    QList<quint16> sameNumbers(1000);
    std::iota(sameNumbers.begin(), sameNumbers.end(), quint16(0));
    QByteArray content;
    QDataStream stream(&content, QIODevice::WriteOnly);
    BinaryEncoder encoder(&stream, sameNumbers);
    encoder.setUserMapping(sameNumbers);
    encoder.setGroupMapping(sameNumbers);
    encoder.writeEncodeable({}, node);
    return withoutDictionaries(content);
}

QStringList referencesOf(const ZuVideNode *node)
{
    QStringList texts;
    for (const UaReference *reference : node->references())
        texts.append(u"reference of the type %1 from %2 to %3"_s.arg(
            reference->referenceType().toString(), reference->sourceNodeId().toString(),
            reference->targetNodeId().toString()));
    if (const ZuVideNode *parent = node->modelParent())
        texts.append("parent "_L1 + parent->nodeId().toString());
    return texts;
}

} // namespace

NodeRecords nodeRecords()
{
    NodeRecords records;
    for (const quint16 model : changeableModels()) {
        // The name is part of the key, so a renamed node counts as gone.
        for (const ZuVideNode *node : nodesOfModel(model))
            records.insert(node->nodeId().toString() + u' ' + node->browseName().name(),
                           { attributesOf(node), referencesOf(node) });
    }
    return records;
}

QString firstLoss(const NodeRecords &before, const NodeRecords &now)
{
    for (const auto &[name, old] : before.asKeyValueRange()) {
        // A node that is not found gives an empty record. Since an encoded node has some bytes,
        // empty attributes can stand for its absence.
        const NodeRecord present = now.value(name);
        if (present.attributes.isEmpty())
            return name + " is gone"_L1;
        if (present.attributes != old.attributes)
            return name + firstDifference(old.attributes, present.attributes);
        for (const QString &reference : old.references) {
            if (!present.references.contains(reference))
                return u"%1 lacks the %2"_s.arg(name, reference);
        }
    }
    return {};
}
