/*
 * Keeps with a node, in a dynamic property, what is remembered of how it follows its declaration:
 * marks for attributes, removed and absent references, and parts that fill it. The stored object
 * is constant, so a change is made in a copy that set() then puts in its place. The marks come
 * with the attributes as they were at that time, and a mark lapses for readers once its attribute
 * differs from that.
 */
#include "nodememory.h"

#include <QVariant>

#include <algorithm>
#include <memory>

/// The dynamic property of a node that holds its memory.
static constexpr const char *s_memory = "memory";

// The pointers lead into the given object, which must outlive them. Their order is also that of
// m_types, so an index means the same attribute in both.
static std::array<UaNodeId *, 3> typesIn(FollowedAttributes &attributes)
{
    return { &attributes.dataTypeId, &attributes.typeDefinition, &attributes.referenceType };
}

/// Also the names, which follow by themselves unless a file was changed elsewhere.
static AttributeMask changesBetween(const FollowedAttributes &before, const FollowedAttributes &now)
{
    AttributeMask changes = now.differencesTo(before);
    changes.setFlag(Attribute::DisplayName, now.displayName != before.displayName);
    return changes;
}

std::shared_ptr<const NodeMemory> NodeMemory::of(const ZuVideNode *node)
{
    // Settles nodes without any dynamic property before a lookup by name.
    if (node->dynamicPropertyNames().isEmpty())
        return {};
    return node->QObject::property(s_memory).value<std::shared_ptr<const NodeMemory>>();
}

NodeMemory NodeMemory::copyOf(const ZuVideNode *node)
{
    const auto memory = of(node);
    return memory ? *memory : NodeMemory();
}

void NodeMemory::set(ZuVideNode *node, const NodeMemory &memory)
{
    const bool isEmpty = !memory.m_attributes && memory.m_lstRemoved.isEmpty()
        && memory.m_lstAbsent.isEmpty() && memory.m_lstFilling.isEmpty();
    // An invalid QVariant removes a dynamic property, so a node whose memory has become empty is
    // like one that never had any.
    node->QObject::setProperty(
        s_memory,
        isEmpty ? QVariant() : QVariant::fromValue(std::make_shared<const NodeMemory>(memory)));
}

NodeMemory::Attributes NodeMemory::attributesOf(const ZuVideNode *node,
                                                const FollowedAttributes &own)
{
    const auto memory = of(node);
    if (!memory || !memory->m_attributes)
        return {};
    Attributes attributes = *memory->m_attributes;
    const auto types = typesIn(attributes.asTheyWere);
    for (size_t i = 0; i < types.size(); ++i) {
        // The type may have got another NodeId since. Its present one replaces the remembered one,
        // or else the comparison below would take the new number for a change. Without a node the
        // old NodeId stays.
        if (const ZuVideNode *type = memory->m_types.at(i))
            *types.at(i) = type->nodeId();
    }
    // If Value and DisplayName are marked as entered and the name differs by now, only Value is
    // left in the result. The stored memory keeps both.
    const AttributeMask unchanged = ~changesBetween(attributes.asTheyWere, own);
    attributes.entered &= unchanged;
    attributes.inherited &= unchanged;
    attributes.left &= unchanged;
    return attributes;
}

void NodeMemory::setAttributes(ZuVideNode *node, AttributeMask entered, AttributeMask inherited,
                               AttributeMask left)
{
    const bool isAny = entered || inherited || left;
    // With nothing to mark and nothing to clear, no memory is made.
    if (!isAny && !exists(node))
        return;
    NodeMemory memory = copyOf(node);
    memory.m_attributes.reset();
    if (isAny) {
        // Takes the attributes as they are at this moment, so new values must be set before.
        // Otherwise the next comparison finds a difference and drops the marks.
        memory.m_attributes = Attributes{ entered, inherited, left, FollowedAttributes::of(node) };
        std::ranges::transform(typesIn(memory.m_attributes->asTheyWere), memory.m_types.begin(),
                               [](const UaNodeId *id) { return ZuVideNode::findNode(*id); });
    }
    set(node, memory);
}

bool NodeMemory::hasChosenType(const ZuVideNode *node)
{
    // Without a memory the type counts as chosen, and also if it has changed since it was marked
    // as inherited.
    return !exists(node)
        || !(attributesOf(node, FollowedAttributes::of(node)).inherited
             & Attribute::TypeDefinition);
}

void NodeMemory::attributesEdited(ZuVideNode *node, const FollowedAttributes &before)
{
    // Compared with the attributes before the edit: the present ones would already have cost the
    // edited attributes their marks.
    const Attributes known = attributesOf(node, before);
    if (!known.inherited)
        return;
    const AttributeMask edited = changesBetween(before, FollowedAttributes::of(node));
    // An edit turns inherited into entered and takes the mark from what was entered. With Value
    // inherited and DisplayName entered, editing both leaves Value entered and DisplayName
    // unmarked.
    setAttributes(node, (known.entered & ~edited) | (known.inherited & edited),
                  known.inherited & ~edited, known.left & ~edited);
}

void NodeMemory::translateValue(ZuVideNode *variable, const UaValue &value)
{
    // Read before the value changes and written back afterwards, so that the new value does not
    // pass for an edit.
    const Attributes known = attributesOf(variable, FollowedAttributes::of(variable));
    variable->setValue(value);
    setAttributes(variable, known.entered, known.inherited, known.left);
}

bool NodeMemory::Removed::leadsTo(const ZuVideNode *node, const UaNodeId &type) const
{
    // The node itself is compared while there is one, whatever its NodeId is by now; the stored
    // NodeId serves only without it. An entry whose reference type has gone matches nothing.
    return referenceType && referenceType->nodeId() == type
        && (target ? target == node : targetId == node->nodeId());
}

bool NodeMemory::isRemoved(const ZuVideNode *node, const ZuVideNode *target,
                           const UaNodeId &referenceType)
{
    const auto memory = of(node);
    return memory && std::ranges::any_of(memory->m_lstRemoved, [&](const Removed &removed) {
               return removed.leadsTo(target, referenceType);
           });
}

QList<std::pair<UaNodeId, UaNodeId>> NodeMemory::removedReferences(const ZuVideNode *node)
{
    QList<std::pair<UaNodeId, UaNodeId>> references;
    const auto memory = of(node);
    for (const auto &[target, targetId, type] : memory ? memory->m_lstRemoved : QList<Removed>()) {
        // Gives the present NodeId of the target if its node is known, otherwise the stored one.
        if (type)
            references.append({ target ? target->nodeId() : targetId, type->nodeId() });
    }
    return references;
}

void NodeMemory::setRemoved(ZuVideNode *node, const ZuVideNode *target,
                            const UaNodeId &referenceType, bool isRemoved)
{
    if (!isRemoved && !exists(node))
        return;
    NodeMemory memory = copyOf(node);
    // An earlier entry for the same reference goes in either case, so marking it twice leaves one
    // entry.
    memory.m_lstRemoved.removeIf(
        [&](const Removed &removed) { return removed.leadsTo(target, referenceType); });
    if (isRemoved) {
        memory.m_lstRemoved.append(
            Removed{ target, target->nodeId(), ZuVideNode::findNode(referenceType) });
    }
    set(node, memory);
}

void NodeMemory::setAbsentReferences(ZuVideNode *node, const QStringList &names)
{
    if (names.isEmpty() && !exists(node))
        return;
    NodeMemory memory = copyOf(node);
    memory.m_lstAbsent = names;
    set(node, memory);
}

QStringList NodeMemory::absentReferences(const ZuVideNode *node)
{
    const auto memory = of(node);
    return memory ? memory->m_lstAbsent : QStringList();
}

void NodeMemory::addFilling(ZuVideNode *declaration, ZuVideNode *part)
{
    NodeMemory memory = copyOf(declaration);
    // Appended in the order of the calls, with the attributes that the part has now.
    memory.m_lstFilling.append({ part, FollowedAttributes::of(part) });
    set(declaration, memory);
}

QList<NodeMemory::Filling> NodeMemory::takeFilling(ZuVideNode *declaration)
{
    if (!exists(declaration))
        return {};
    NodeMemory memory = copyOf(declaration);
    // Empties the list in the copy that is stored next, so a second call returns nothing.
    const QList<Filling> filling = std::exchange(memory.m_lstFilling, {});
    set(declaration, memory);
    return filling;
}
