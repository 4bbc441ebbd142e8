/*
 * Keeps three tables for the whole process: which NodeIds were given up, below which parent, and
 * by which node. remember() and add() fill them, find() and findOwn() look for a number to give
 * back, and nextNumber() picks one that neither a node nor the tables hold. Find() and findOwn()
 * give back only what the table ids still has. remember() has to run before a node changes its
 * NodeId, and the follow functions afterwards, or the entries stay below the old parents.
 */
#include "formernodeids.h"

#include "core/openproject.h"
#include "core/uanodeidhash.h"
#include "nodes/awaitedreferences.h"
#include "nodes/renumbering.h"

#include <QHash>
#include <QPointer>

#include <algorithm>
#include <iterator>
#include <limits>
#include <tuple>
#include <utility>

namespace {

/// What tells a node from others below its parent.
struct Sibling
{
    quint16 namespaceIndex = 0;
    int nodeClass = 0;
    QString name;

    bool operator==(const Sibling &) const = default;
    bool operator<(const Sibling &other) const
    {
        return std::tie(namespaceIndex, nodeClass, name)
            < std::tie(other.namespaceIndex, other.nodeClass, other.name);
    }
};

struct Holder
{
    // Turns null when the node is deleted, so a new node at the same address is not taken for the
    // old one.
    QPointer<const ZuVideNode> node;
    qint64 turn = 0; ///< later ones have higher numbers
};

// ids is sorted because lastNumber() steps back from the end of a range. The other two may hold
// NodeIds that ids has lost, as forget() clears ids only.
struct FormerNodes
{
    /// With what each was when it gave the NodeId up.
    QMap<UaNodeId, Sibling> ids;
    QHash<UaNodeId, QMap<Sibling, UaNodeId>> idsBelow; ///< mostly one or two below each
    QHash<UaNodeId, Holder> holders; ///< while they have another
};

FormerNodes &formerNodes()
{
    static FormerNodes s_formerNodes;
    return s_formerNodes;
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

constexpr quint32 endOfNumbers = std::numeric_limits<quint32>::max();

/// Where the numbers of another class start.
quint32 endOfRange(quint32 number)
{
    // A start equal to the number is passed over: with classes starting at 1000 and 5000, 1000
    // gives 5000, and 5000 gives endOfNumbers.
    quint32 end = endOfNumbers;
    for (int nodeClass = ZuVideNode::Object; nodeClass <= ZuVideNode::View; nodeClass *= 2) {
        const quint32 start = OpenProject::startingNodeId(nodeClass);
        if (start > number)
            end = std::min(end, start);
    }
    return end;
}

/// The last number of a namespace before the end, among the NodeIds of the map; 0 without one.
template <typename T>
quint32 lastNumber(const QMap<UaNodeId, T> &ids, quint32 end, quint16 namespaceIndex)
{
    // The key before the first one at or behind the end is the last below it. It may belong to
    // another namespace, which counts as none.
    const auto behind = ids.lowerBound({ end, namespaceIndex });
    if (behind == ids.cbegin())
        return 0;
    const UaNodeId last = std::prev(behind).key();
    return last.namespaceIndex() == namespaceIndex ? last.numeric() : 0;
}

} // namespace

void FormerNodeIds::remember(const ZuVideNode *node)
{
    const UaNodeId id = node->nodeId();
    const Sibling sibling{ id.namespaceIndex(), node->nodeClass(), node->browseName().name() };
    formerNodes().ids.insert(id, sibling);
    static qint64 s_turn = 0;
    formerNodes().holders.insert(id, { node, ++s_turn });
    for (const UaNodeId &parent : parentsOf(node))
        formerNodes().idsBelow[parent].insert(sibling, id);
}

void FormerNodeIds::add(const UaNodeId &id)
{
    QMap<UaNodeId, Sibling> &ids = formerNodes().ids;
    // An entry that is there already stays: a blank Sibling in its place would make find() miss
    // it.
    const auto place = std::as_const(ids).lowerBound(id);
    if (place == ids.cend() || place.key() != id)
        ids.insert(place, id, {});
}

bool FormerNodeIds::isUnused(const UaNodeId &id)
{
    return AwaitedReferences::isFreeNodeId(id) && !formerNodes().ids.contains(id);
}

bool FormerNodeIds::isFreeFor(const ZuVideNode *node, const UaNodeId &id)
{
    // The node must not be null here, since an unknown NodeId has a null holder too and the two
    // would compare equal.
    return isUnused(id)
        || (node && AwaitedReferences::isFreeNodeId(id)
            && formerNodes().holders.value(id).node == node);
}

quint32 FormerNodeIds::nextNumber(quint32 start, quint16 namespaceIndex)
{
    // With starts at 1000 and 5000 and 1500 as the last number, a call with 1000 gets the end 5000
    // and the number 1501, and the loop stops. If 4999 is taken, the number becomes 5000 and the
    // next range is searched. The + 1 cannot overflow, as lastNumber() stays below the end.
    quint32 number = start;
    quint32 end = 0;
    while (number >= end && end < endOfNumbers) { // a full range goes on in the next
        end = endOfRange(number);
        number = std::max({ number, lastNumber(ZuVideNode::allNodes(), end, namespaceIndex) + 1,
                            lastNumber(formerNodes().ids, end, namespaceIndex) + 1 });
    }
    quint32 firstGap = start;
    // Goes up one by one while numbers are refused. At endOfNumbers it returns to the start, and
    // the next time to 1, which exchange() has left in firstGap.
    while (!isUnused({ number, namespaceIndex })) // only gaps are left behind the last number
        number = number < endOfNumbers ? number + 1 : std::exchange(firstGap, 1);
    return number;
}

QList<quint32> FormerNodeIds::lastNumbers(quint16 namespaceIndex)
{
    QList<quint32> numbers;
    quint32 end = 0;
    for (quint32 start = endOfRange(0); start < endOfNumbers; start = end) {
        end = endOfRange(start);
        const quint32 former = lastNumber(formerNodes().ids, end, namespaceIndex);
        // The last number may lie in an earlier range, hence the comparison with the start. A
        // former 1700 is listed when the last node has 1500, but not when it has 1800.
        if (former >= start && former > lastNumber(ZuVideNode::allNodes(), end, namespaceIndex))
            numbers.append(former);
    }
    return numbers;
}

UaNodeId FormerNodeIds::find(const UaNodeId &parentId, quint16 namespaceIndex,
                             ZuVideNode::NodeClass nodeClass, const QString &name)
{
    const Sibling sibling{ namespaceIndex, nodeClass, name };
    // An unknown parent or name gives a null NodeId here, which then fails the comparison with the
    // sibling.
    const UaNodeId id = formerNodes().idsBelow.value(parentId).value(sibling);
    // Another node may have had it since.
    return formerNodes().ids.value(id) == sibling && AwaitedReferences::isFreeNodeId(id)
        ? id
        : UaNodeId();
}

UaNodeId FormerNodeIds::findOwn(const ZuVideNode *node, quint16 namespaceIndex)
{
    UaNodeId last;
    qint64 lastTurn = 0;
    const FormerNodes &former = formerNodes();
    // The table is keyed by NodeId, so all holders are walked; the highest turn wins. A null node
    // ends the loop at once.
    for (auto it = former.holders.cbegin(); node && it != former.holders.cend(); ++it) {
        if (it->node != node || it->turn < lastTurn || it.key().namespaceIndex() != namespaceIndex
            || !former.ids.contains(it.key()))
            continue;
        last = it.key();
        lastTurn = it->turn;
    }
    return AwaitedReferences::isFreeNodeId(last) ? last : UaNodeId();
}

UaNodeId FormerNodeIds::findOrNext(const UaNodeId &parentId, quint16 namespaceIndex,
                                   ZuVideNode::NodeClass nodeClass, const QString &name)
{
    const UaNodeId former = find(parentId, namespaceIndex, nodeClass, name);
    return former.isNull() ? ZuVideNode::nextNodeId(nodeClass, namespaceIndex) : former;
}

UaNodeId FormerNodeIds::findOrNext(const ZuVideNode *node, quint16 namespaceIndex)
{
    return findOrNext(parentsOf(node).value(0), namespaceIndex, node->nodeClass(),
                      node->browseName().name());
}

void FormerNodeIds::followParent(const UaNodeId &former, const UaNodeId &now)
{
    auto &idsBelow = formerNodes().idsBelow;
    const auto ids = idsBelow.take(former); // before the other entry is looked up, which this moves
    if (!ids.isEmpty())
        idsBelow[now].insert(ids);
}

void FormerNodeIds::followParents(const QMap<UaNodeId, UaNodeId> &newIds)
{
    auto &idsBelow = formerNodes().idsBelow;
    // All entries are taken out before the first is put back: if A becomes B and B becomes A,
    // moving them one at a time would mix their lists.
    QList<std::pair<UaNodeId, QMap<Sibling, UaNodeId>>> moved; // nodes may have changed places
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
    // Built anew from the old tables, since a new key could otherwise hit an entry that is still
    // to be renumbered.
    const FormerNodes former = std::exchange(formerNodes(), {});
    const auto follow = [&renumbering](UaNodeId id, Sibling sibling) {
        renumbering.apply(id);
        sibling.namespaceIndex = id.namespaceIndex();
        return std::pair(id, sibling);
    };
    for (auto it = former.ids.cbegin(); it != former.ids.cend(); ++it) {
        if (const auto [id, sibling] = follow(it.key(), it.value()); !id.isNull()) {
            formerNodes().ids.insert(id, sibling);
            // A NodeId from add() has no holder and gets one with a null node here, which matches
            // no node in isFreeFor() or findOwn().
            formerNodes().holders.insert(id, former.holders.value(it.key()));
        }
    }
    for (auto below = former.idsBelow.cbegin(); below != former.idsBelow.cend(); ++below) {
        UaNodeId parent = below.key();
        if (renumbering.apply(parent) && parent.isNull())
            continue;
        for (auto it = below->cbegin(); it != below->cend(); ++it) {
            if (const auto [id, sibling] = follow(it.value(), it.key()); !id.isNull())
                formerNodes().idsBelow[parent].insert(sibling, id);
        }
    }
}

void FormerNodeIds::forget(quint16 namespaceIndex)
{
    // find() passes over what is no former NodeId any more.
    formerNodes().ids.removeIf(
        [&](const auto &entry) { return entry.key().namespaceIndex() == namespaceIndex; });
}

void FormerNodeIds::clear()
{
    formerNodes() = {};
}
