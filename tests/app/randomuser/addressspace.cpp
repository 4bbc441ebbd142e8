/*
 * Takes a snapshot of all nodes and answers questions about their types, parents and declarations
 * from it. now() copies the attributes and turns references into links between the entries; the
 * other methods only follow these links through at(). declaredParts() and declarations() call each
 * other up the parents and cache their results, which is possible because the entries do not
 * change after now().
 */
#include "addressspace.h"

#include "nodes/nodeclasses.h"

using namespace Qt::StringLiterals;

AddressSpace AddressSpace::now()
{
    AddressSpace space;
    QHash<Key, Node> &nodes = space.m_mapNodes;
    nodes.reserve(ZuVideNode::allNodes().size());
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        if (!node)
            continue;
        Node &entry = nodes[node];
        entry.node = node;
        entry.id = node->nodeId();
        entry.name = node->browseName();
        entry.nodeClass = node->nodeClass();
        entry.dataType = node->dataTypeId();
        entry.valueRank = node->valueRank();
        entry.value = node->value();
        entry.description = node->description();
    }
    // A second pass, because a reference may lead to a node that comes later in the list; targets
    // without an entry are left out.
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        if (!node)
            continue;
        for (const UaReference *reference : node->outgoingReferences()) {
            const UaNodeId type = reference->referenceType();
            const ZuVideNode *target = reference->target();
            if (!target || !nodes.contains(target))
                continue;
            if (type == BaseNodeId::HasTypeDefinition) {
                nodes[node].type = target;
            } else if (type == BaseNodeId::HasModellingRule) {
                nodes[node].rule = target->nodeId();
            } else if (ZuVideNode::isTypeOrSubtype(type, BaseNodeId::HierarchicalReferences)) {
                nodes[target].holders.append(node);
                if (type == BaseNodeId::HasSubtype) {
                    // HasSubtype leads from the supertype to the subtype, so the target gets the
                    // link. It makes a holder but no parent, which keeps chain() from climbing
                    // from a type to its supertype.
                    nodes[target].supertype = node;
                } else if (ZuVideNode::isTypeOrSubtype(type, BaseNodeId::Aggregates)
                           && !nodes[target].parents.contains(node)) {
                    nodes[target].parents.append(node);
                    nodes[node].parts.append(target);
                }
            }
        }
    }
    // Runs last, so parents found by references stand first in the list, and chain() follows the
    // first. A parent known already is not added twice.
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        const Key parent = node ? node->modelParent() : nullptr;
        if (!parent || !nodes.contains(parent) || nodes[node].parents.contains(parent))
            continue;
        nodes[node].holders.append(parent);
        nodes[node].parents.append(parent);
        nodes[parent].parts.append(node);
    }
    return space;
}

const AddressSpace::Node &AddressSpace::at(Key key) const
{
    // Null and unknown keys give this shared empty entry, so calls can be nested without a check,
    // as in at(at(key).type).
    static const Node none;
    const auto found = m_mapNodes.constFind(key);
    return found == m_mapNodes.cend() ? none : *found;
}

QString AddressSpace::path(Key key) const
{
    QStringList names;
    for (Key above : chain(key))
        names.prepend(at(above).name.name());
    return u"%1 (%2)"_s.arg(names.join(u'/'), at(key).id.toString());
}

QList<AddressSpace::Key> AddressSpace::lineage(Key type) const
{
    QList<Key> types;
    // Ends at a type without a supertype, and also at one already seen, so a circle of references
    // cannot loop forever.
    for (; type && !types.contains(type); type = at(type).supertype)
        types.append(type);
    return types;
}

QList<AddressSpace::Key> AddressSpace::chain(Key key) const
{
    QList<Key> nodes;
    for (; key && !nodes.contains(key); key = at(key).parents.value(0))
        nodes.append(key);
    return nodes;
}

AddressSpace::Key AddressSpace::holdingType(Key key) const
{
    // The key must not be null, since the chain would be empty then and has no last element.
    const Key top = chain(key).constLast();
    return at(top).nodeClass & NodeClasses::Types ? top : nullptr;
}

QList<AddressSpace::Key> AddressSpace::typesAbove(Key instance) const
{
    QList<Key> types;
    for (Key above : chain(instance))
        types += lineage(at(above).type);
    return types;
}

QList<AddressSpace::Key> AddressSpace::declaredParts(Key holder) const
{
    const auto known = m_mapDeclaredParts.constFind(holder);
    if (known != m_mapDeclaredParts.cend())
        return *known;
    const bool isType = at(holder).nodeClass & NodeClasses::Types;
    QList<Key> parts;
    // For a type its own parts are left out, as only those of its supertypes are declarations for
    // them. An instance takes the parts of its own declarations before those of its type.
    for (Key owner :
         isType ? lineage(at(holder).supertype) : declarations(holder) + lineage(at(holder).type))
        parts += at(owner).parts;
    return *m_mapDeclaredParts.insert(holder, parts);
}

QList<AddressSpace::Key> AddressSpace::declarations(Key key) const
{
    const auto known = m_mapDeclarations.constFind(key);
    if (known != m_mapDeclarations.cend())
        return *known;
    m_mapDeclarations.insert(key, {}); // a circle ends here
    const Node &node = at(key);
    QList<Key> found;
    for (Key parent : node.parents) {
        // Say type T has part A with part B, and an instance of T has its own A with its own B.
        // The instance's A finds T's A through the type of its parent; its B then finds T's B
        // among the parts of that declaration.
        for (Key part : declaredParts(parent)) {
            if (part != key && at(part).name == node.name && at(part).nodeClass == node.nodeClass
                && !found.contains(part))
                found.append(part);
        }
    }
    // Inserted again by key, because the recursion may have added entries since and made earlier
    // iterators invalid.
    return *m_mapDeclarations.insert(key, found);
}
