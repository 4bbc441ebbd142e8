/*
 * Works out which nodes fall with others and deletes them. GoingNodes walks down from the given
 * nodes; for a target without a model parent it also looks upwards, and lets it go only if no way
 * leads to a node that stays. Its sets keep the answers, so that later searches can stop early.
 * Deletion takes the finished list, remembers the NodeIds and only then deletes.
 */
#include "nodedeletion.h"

#include "nodes/formernodeids.h"
#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "services/instances/declarationlinks.h"

#include <algorithm>

namespace {

using NodeSet = QSet<const ZuVideNode *>;

/// For a target without a model parent.
bool mayGoWithHolders(const UaReference *reference)
{
    // From a source in model 3, a target in model 2 stays, and one in 3 or 4 may go if that model
    // can be edited.
    const quint16 model = reference->targetNodeId().namespaceIndex();
    return model >= reference->sourceNodeId().namespaceIndex() && reference->createsAddressSpace()
        && ModelLocking::createInstace()->canEditModel(model);
}

/// Whether the target is nothing without the source, whoever else references it: a subtype, or an
/// encoding of a data type with its description.
bool isPartOfSource(const UaReference *reference)
{
    const ZuVideNode *source = reference->source();
    const UaNodeId type = reference->referenceType();
    // Sources that are no types own nothing in this way but an encoding's description.
    if (!(source->nodeClass() & NodeClasses::Types)) {
        return type == BaseNodeId::HasDescription
            && source->typeDefinitionId() == BaseNodeId::DataTypeEncodingType;
    }
    return ZuVideNode::isTypeOrSubtype(type, BaseNodeId::HasSubtype)
        || (type == BaseNodeId::HasEncoding && source->nodeClass() == ZuVideNode::DataType);
}

/// Finds what goes with some nodes.
class GoingNodes
{
public:
    explicit GoingNodes(const NodeSet &staying)
        : m_setStaying(staying)
    {}

    void add(ZuVideNode *node)
    {
        if (m_setFound.contains(node) || m_setStaying.contains(node))
            return;
        m_setFound.insert(node);
        m_lstFound.append(node);
    }

    [[nodiscard]] QList<ZuVideNode *> withAllBelow()
    {
        // By index, since add() appends to this list during the walk; iterators would not survive
        // that, and the new nodes get their turn as well.
        for (qsizetype i = 0; i < m_lstFound.size(); ++i) {
            const ZuVideNode *node = m_lstFound.at(i);
            for (const QPointer<ZuVideNode> &child : node->modelChildren())
                add(child);
            for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
                ZuVideNode *target = reference->target();
                if (target && (isPartOfSource(reference) || goesWithHolders(reference)))
                    add(target);
            }
        }
        return m_lstFound;
    }

private:
    /// Whether the target goes because all that hold it in this way do.
    [[nodiscard]] bool goesWithHolders(const UaReference *reference)
    {
        const ZuVideNode *child = reference->target();
        // Types go through isPartOfSource and children through their model parent, so neither is
        // decided here.
        if ((child->nodeClass() & NodeClasses::Types) || m_setHeld.contains(child)
            || !mayGoWithHolders(reference) || child->hasModelParent())
            return false;
        NodeSet seen;
        if (stays(child, seen)) {
            // What was seen on the way is not settled by this, so only the child itself is noted
            // as held.
            m_setHeld.insert(child); // perhaps by thousands
            return false;
        }
        // No way led out from these, so later searches can stop at them.
        m_setLost += seen;
        return true;
    }

    /// Whether a way leads up from the node and past those that go. What was seen on other ways has
    /// none; files may hold circles.
    [[nodiscard]] bool stays(const ZuVideNode *node, NodeSet &seen) const
    {
        for (const ZuVideNode *owner = node; owner; owner = ownerOf(owner)) {
            // After the loop this is the topmost owner, whose holders are searched next.
            node = owner;
            if (m_setStaying.contains(node) || m_setHeld.contains(node)
                || node->nodeId().namespaceIndex() == 0)
                return true;
            if (m_setFound.contains(node) || m_setLost.contains(node) || seen.contains(node))
                return false;
            seen.insert(node);
        }
        bool mayGo = false;
        for (const QPointer<UaReference> &reference : node->references()) {
            const ZuVideNode *holder = reference->source();
            if (!holder || reference->target() != node || !reference->createsAddressSpace())
                continue;
            if (stays(holder, seen))
                return true;
            mayGo = mayGo || mayGoWithHolders(reference);
        }
        // A top that nothing holds stays, and so does one whose holders are all such that it may
        // not go along with them.
        return !mayGo;
    }

    [[nodiscard]] static const ZuVideNode *ownerOf(const ZuVideNode *node)
    {
        return node->nodeClass() & NodeClasses::Types ? node->superType() : node->modelParent();
    }

    // The caller's set must outlive this object.
    const NodeSet &m_setStaying;
    QList<ZuVideNode *> m_lstFound;
    NodeSet m_setFound;
    NodeSet m_setHeld; ///< by nodes that stay
    NodeSet m_setLost; ///< held by none of them
};

} // namespace

bool NodeDeletion::belongsElsewhere(const UaReference *reference)
{
    const ZuVideNode *child = reference->target();
    // The model parent settles it; other holders matter only without one. The target must not be
    // null, which goesWithHolder tests first.
    if (const ZuVideNode *parent = child->modelParent())
        return parent != reference->source();
    return std::ranges::any_of(child->references(), [&](const QPointer<UaReference> &other) {
        return other->target() == child && other->source() != reference->source()
            && other->createsAddressSpace();
    });
}

bool NodeDeletion::goesWithHolder(const UaReference *reference)
{
    const ZuVideNode *child = reference->target();
    return child && reference->createsAddressSpace()
        && (child->hasModelParent() || mayGoWithHolders(reference)) && !belongsElsewhere(reference);
}

QList<ZuVideNode *> NodeDeletion::withChildren(const QList<ZuVideNode *> &nodes,
                                               const QSet<const ZuVideNode *> &staying)
{
    GoingNodes going(staying);
    // A node that is also among the staying ones is refused by add().
    for (ZuVideNode *node : nodes)
        going.add(node);
    return going.withAllBelow();
}

void NodeDeletion::deleteWithChildren(ZuVideNode *node)
{
    QList<ZuVideNode *> nodes = withChildren({ node });
    nodes += DeclarationLinks::releaseFollowers(nodes);
    deleteNodes({ nodes.cbegin(), nodes.cend() });
}

void NodeDeletion::deleteNodes(const QList<QPointer<ZuVideNode>> &nodes)
{
    // A separate pass, since deleting a parent may take nodes further down the list, whose NodeIds
    // could then no longer be remembered.
    for (const ZuVideNode *node : nodes) {
        if (node)
            FormerNodeIds::remember(node);
    }
    for (const QPointer<ZuVideNode> &node : nodes)
        delete node; // some go with their parents
}
