#include "formernodeids.h"

#include "core/uanodeidhash.h"
#include "nodes/awaitedreferences.h"
#include "nodes/renumbering.h"

#include <QHash>

#include <algorithm>
#include <tuple>
#include <utility>

namespace {

/// Namespace, class and name: what tells a node from others below its parent.
using Sibling = std::tuple<quint16, int, QString>;

struct Memory
{
    /// With what each was when it gave the NodeId up.
    QHash<UaNodeId, Sibling> ids;
    QHash<UaNodeId, QMap<Sibling, UaNodeId>> idsBelow;
    /// Where the unused numbers of a namespace begin, for each number from which somebody looked.
    QMap<std::pair<quint16, quint32>, quint32> nextNumbers;
};

Memory &memory()
{
    static Memory s_memory;
    return s_memory;
}

/// The model parent, or all that hold the node.
QList<UaNodeId> parentsOf(const ZuVideNode *node)
{
    if (const ZuVideNode *parent = node->modelParent())
        return { parent->nodeId() };
    QList<UaNodeId> parents;
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference && reference->target() == node
            && (reference->isHierarchical()
                || reference->referenceType() == BaseNodeId::HasEncoding))
            parents.append(reference->sourceNodeId());
    }
    return parents;
}

} // namespace

void FormerNodeIds::remember(const ZuVideNode *node)
{
    const UaNodeId id = node->nodeId();
    const Sibling sibling{ id.namespaceIndex(), node->nodeClass(), node->browseName().name() };
    memory().ids.insert(id, sibling);
    for (const UaNodeId &parent : parentsOf(node))
        memory().idsBelow[parent].insert(sibling, id);
}

void FormerNodeIds::add(const UaNodeId &id)
{
    if (!memory().ids.contains(id))
        memory().ids.insert(id, {});
}

bool FormerNodeIds::isUnused(const UaNodeId &id)
{
    return AwaitedReferences::isFreeNodeId(id) && !memory().ids.contains(id);
}

quint32 FormerNodeIds::nextNumber(quint32 start, quint16 namespaceIndex)
{
    quint32 &number = memory().nextNumbers[{ namespaceIndex, start }];
    number = std::max(number, start);
    while (!isUnused({ number, namespaceIndex }))
        ++number;
    return number;
}

UaNodeId FormerNodeIds::find(const UaNodeId &parentId, quint16 namespaceIndex,
                             ZuVideNode::NodeClass nodeClass, const QString &name)
{
    const Sibling sibling{ namespaceIndex, nodeClass, name };
    const UaNodeId id = memory().idsBelow.value(parentId).value(sibling);
    // Another node may have had it since.
    return memory().ids.value(id) == sibling && AwaitedReferences::isFreeNodeId(id) ? id
                                                                                    : UaNodeId();
}

UaNodeId FormerNodeIds::find(const ZuVideNode *node, quint16 namespaceIndex)
{
    return find(parentsOf(node).value(0), namespaceIndex, node->nodeClass(),
                node->browseName().name());
}

UaNodeId FormerNodeIds::findOrNext(const UaNodeId &parentId, quint16 namespaceIndex,
                                   ZuVideNode::NodeClass nodeClass, const QString &name)
{
    const UaNodeId former = find(parentId, namespaceIndex, nodeClass, name);
    return former.isNull() ? ZuVideNode::nextNodeId(nodeClass, namespaceIndex) : former;
}

UaNodeId FormerNodeIds::findOrNext(const ZuVideNode *node, quint16 namespaceIndex)
{
    const UaNodeId former = find(node, namespaceIndex);
    return former.isNull() ? ZuVideNode::nextNodeId(node->nodeClass(), namespaceIndex) : former;
}

void FormerNodeIds::followParents(const QMap<UaNodeId, UaNodeId> &newIds)
{
    auto &idsBelow = memory().idsBelow;
    QList<std::pair<UaNodeId, QMap<Sibling, UaNodeId>>> moved;
    for (auto it = newIds.cbegin(); it != newIds.cend(); ++it) {
        if (idsBelow.contains(it.key()))
            moved.append({ it.value(), idsBelow.take(it.key()) });
    }
    for (const auto &[parent, ids] : std::as_const(moved))
        idsBelow[parent].insert(ids);
}

void FormerNodeIds::followNamespaces(const QMap<quint16, quint16> &newIndexes)
{
    const Renumbering renumbering(newIndexes);
    const Memory former = std::exchange(memory(), {});
    const auto follow = [&renumbering](UaNodeId id, Sibling sibling) {
        renumbering.apply(id);
        std::get<0>(sibling) = id.namespaceIndex();
        return std::pair(id, sibling);
    };
    for (auto it = former.ids.cbegin(); it != former.ids.cend(); ++it) {
        if (const auto [id, sibling] = follow(it.key(), it.value()); !id.isNull())
            memory().ids.insert(id, sibling);
    }
    for (auto below = former.idsBelow.cbegin(); below != former.idsBelow.cend(); ++below) {
        UaNodeId parent = below.key();
        if (renumbering.apply(parent) && parent.isNull())
            continue;
        for (auto it = below->cbegin(); it != below->cend(); ++it) {
            if (const auto [id, sibling] = follow(it.value(), it.key()); !id.isNull())
                memory().idsBelow[parent].insert(sibling, id);
        }
    }
}

void FormerNodeIds::forget(quint16 namespaceIndex)
{
    memory().ids.removeIf(
        [&](const auto &entry) { return entry.key().namespaceIndex() == namespaceIndex; });
    // find() passes over what is no former NodeId any more.
    memory().nextNumbers.removeIf(
        [&](const auto &entry) { return entry.key().first == namespaceIndex; });
}

void FormerNodeIds::clear()
{
    memory() = {};
}
