/*
 * Keeps the links that tie a node to its model parent, its instance declaration and the node it
 * overrides. A link made by setLink() is listed at both ends, and its source also has it in
 * m_lstOwnLinks, so forward questions go through the short list with ownLink() and backward ones
 * through linkedNodes(). setLink() replaces the link of a type, while an id without a node is held
 * as an InternalDanglingReference. For the model parent, a HasModelParent reference serves as a
 * second source.
 */
#include "core/trace.h"
#include "nodes/internaldanglingreference.h"
#include "nodes/leaders.h"
#include "nodes/nodechanges.h"
#include "nodes/zuvidenode.h"

#include <QSet>

using namespace Qt::StringLiterals;

// The links of a node that are no OPC UA references.

void ZuVideNode::addInternalReference(InternalReference *link)
{
    const ZuVideNode *source = link->source();
    const ZuVideNode *target = link->target();
    // An equal link is looked for at the source: a target may have thousands.
    const LinkList<InternalReference> &known = (source ? source : this)->m_internalReferences;
    // An equal link counts as known just when this node lists it too; otherwise the second end of
    // a link could not add it after the first.
    for (qsizetype i = 0; i < known.size(); ++i) {
        const InternalReference *other = known.at(i);
        if (other && other->referenceType() == link->referenceType() && other->source() == source
            && other->target() == target && m_internalReferences.contains(other))
            return;
    }
    listLink(link);
}

void ZuVideNode::listLink(InternalReference *link)
{
    // Both lists are filled here and reduced together in removeInternalReference(), so that
    // ownLink() and linkedNodes() agree on what exists.
    m_internalReferences.append(link);
    if (link->source() == this)
        m_lstOwnLinks.append(link);
}

void ZuVideNode::removeInternalReference(InternalReference *link)
{
    if (m_bDestroying)
        return;
    m_internalReferences.remove(link);
    m_lstOwnLinks.removeOne(link);
}

InternalReference *ZuVideNode::ownLink(InternalReference::InternalReferenceType type) const
{
    for (InternalReference *link : m_lstOwnLinks) {
        if (link && link->referenceType() == type)
            return link;
    }
    return nullptr;
}

QList<QPointer<ZuVideNode>>
ZuVideNode::linkedNodes(InternalReference::InternalReferenceType type) const
{
    QList<QPointer<ZuVideNode>> result;
    for (qsizetype i = 0; i < m_internalReferences.size(); ++i) {
        const InternalReference *link = m_internalReferences.at(i);
        // Own links share this list, so the target decides the direction.
        if (!link || link->referenceType() != type || link->target() != this)
            continue;
        if (ZuVideNode *node = link->source())
            result.append(node);
    }
    return result;
}

void ZuVideNode::deleteOwnLinks(InternalReference::InternalReferenceType type)
{
    // Ends only because a deleted link is no longer returned by ownLink().
    while (InternalReference *link = ownLink(type))
        delete link;
}

void ZuVideNode::setLink(ZuVideNode *target, InternalReference::InternalReferenceType type)
{
    const InternalReference *link = ownLink(type);
    if (link && target && link->target() == target)
        return;
    // Refused before the old link is deleted, so a target that already has this node among its
    // leaders changes nothing. ModelParent is left out because setModelParent() makes its own
    // check with isParentOf().
    if (target && type != InternalReference::ModelParent && leadersOf(target).contains(this))
        return;
    deleteOwnLinks(type);
    // By now the old link is gone, so null or the node itself as target simply clears the link.
    if (!target || target->m_nodeId == m_nodeId)
        return;
    auto *newLink = new InternalReference(this, target, type);
    // Goes past addInternalReference(): the old links of this type were just deleted, so there is
    // no equal one to look for.
    listLink(newLink);
    target->listLink(newLink);
    NodeChanges::note(m_nodeId, target->m_nodeId);
}

void ZuVideNode::setPendingLink(const UaNodeId &targetId,
                                InternalReference::InternalReferenceType type)
{
    deleteOwnLinks(type);
    // The callers found no node for targetId, so this end alone lists the link.
    listLink(new InternalDanglingReference(this, targetId, type));
}

ZuVideNode *ZuVideNode::modelParent() const
{
    // A link still waiting for its target gives null here, and the HasModelParent reference gets
    // its turn.
    const InternalReference *link = ownLink(InternalReference::ModelParent);
    if (ZuVideNode *parent = link ? link->target() : nullptr)
        return parent;
    const UaReference *reference = forwardReference(BaseNodeId::HasModelParent);
    return reference ? reference->target() : nullptr;
}

bool ZuVideNode::hasModelParent() const
{
    if (const InternalReference *link = ownLink(InternalReference::ModelParent))
        return link->target();
    const UaReference *reference = forwardReference(BaseNodeId::HasModelParent);
    return reference && reference->target();
}

void ZuVideNode::setModelParent(ZuVideNode *parent)
{
    const bool isItself = parent && parent->m_nodeId == m_nodeId;
    const bool isBelow = !isItself && isParentOf(parent);
    if (isItself || isBelow) {
        Trace::writeLine(
            u"Ignoring ModelParent of %1 (%2)"_s.arg(m_displayName.text(), m_nodeId.toString()),
            Trace::Info);
    }
    // A parent below this node leaves the present one untouched. The node itself goes on to
    // setLink(), which removes the present link and adds none, and so does null.
    if (!isBelow)
        setLink(parent, InternalReference::ModelParent);
}

void ZuVideNode::setModelParentId(const UaNodeId &parentId)
{
    if (ZuVideNode *parent = findNode(parentId))
        setModelParent(parent);
    else
        setPendingLink(parentId, InternalReference::ModelParent);
}

QList<QPointer<ZuVideNode>> ZuVideNode::modelChildren() const
{
    return linkedNodes(InternalReference::ModelParent);
}

QList<QPointer<ZuVideNode>> ZuVideNode::modelChildrenAll() const
{
    QList<QPointer<ZuVideNode>> result;
    QSet<const ZuVideNode *> visited;
    QList<QPointer<ZuVideNode>> pending = modelChildren();
    // takeLast() reads from the end, so reversing keeps the order of the children. With children A
    // and B and A1 below A, pending is B, A, then B, A1, and the result is A, A1, B.
    std::ranges::reverse(pending);
    while (!pending.isEmpty()) {
        const QPointer<ZuVideNode> node = pending.takeLast();
        if (visited.contains(node))
            continue;
        visited.insert(node);
        result.append(node);
        QList<QPointer<ZuVideNode>> children = node->modelChildren();
        std::ranges::reverse(children);
        pending.append(children);
    }
    return result;
}

bool ZuVideNode::isParentOf(const ZuVideNode *node) const
{
    QSet<const ZuVideNode *> visited;
    QList<const ZuVideNode *> pending = { node };
    while (!pending.isEmpty()) {
        const ZuVideNode *child = pending.takeLast();
        if (!child || visited.contains(child))
            continue;
        visited.insert(child);

        // Link and reference may name different parents and modelParent() returns one of them, so
        // both are climbed. Null targets are dropped when taken from pending.
        QList<const ZuVideNode *> parents;
        if (const InternalReference *link = child->ownLink(InternalReference::ModelParent))
            parents.append(link->target());
        if (const UaReference *reference = child->forwardReference(BaseNodeId::HasModelParent))
            parents.append(reference->target());
        if (parents.contains(this))
            return true;
        pending.append(parents);
    }
    return false;
}

ZuVideNode *ZuVideNode::instanceDeclarationNode() const
{
    const InternalReference *link = ownLink(InternalReference::InstanceDeclaration);
    return link ? link->target() : nullptr;
}

bool ZuVideNode::hasInstanceDeclarationNode() const
{
    return instanceDeclarationNode();
}

void ZuVideNode::setInstanceDeclarationNode(ZuVideNode *declaration)
{
    setLink(declaration, InternalReference::InstanceDeclaration);
}

void ZuVideNode::setInstanceDeclarationNodeId(const UaNodeId &declarationId)
{
    if (ZuVideNode *declaration = findNode(declarationId))
        setInstanceDeclarationNode(declaration);
    else
        setPendingLink(declarationId, InternalReference::InstanceDeclaration);
}

QList<QPointer<ZuVideNode>> ZuVideNode::similarNodes() const
{
    return linkedNodes(InternalReference::InstanceDeclaration);
}

ZuVideNode *ZuVideNode::overridedNode() const
{
    const InternalReference *link = ownLink(InternalReference::OverridedNode);
    return link ? link->target() : nullptr;
}

void ZuVideNode::setOverridedNode(ZuVideNode *overridden)
{
    setLink(overridden, InternalReference::OverridedNode);
}

QList<QPointer<ZuVideNode>> ZuVideNode::overridesNodes() const
{
    return linkedNodes(InternalReference::OverridedNode);
}
