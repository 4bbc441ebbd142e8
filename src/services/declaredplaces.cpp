/*
 * Finds out which parts a node can have at its place, judged by the declarations it follows and by
 * its type with the supertypes. A place is reached from the outermost node inwards: ofInstances()
 * or a type gives the first one, and below() steps to a child by name, node class and type.
 * create() merges the parts of all holders, which partsOf() collects from references. Results are
 * cached, and assumed types or parents let the same questions be asked about an edit before it is
 * made.
 */
#include "declaredplaces.h"

#include "nodes/nodeclasses.h"

#include <algorithm>
#include <tuple>

bool DeclaredPlace::Key::operator<(const Key &other) const
{
    // The type belongs to the key because two children of the same name and class but of different
    // types have different parts.
    return std::tie(name, nodeClass, typeId) < std::tie(other.name, other.nodeClass, other.typeId);
}

const UaNodeId *DeclaredPlace::Part::aggregatingType() const
{
    // A part can hang by several references; the first type at or below Aggregates counts. The
    // pointer leads into the part's own list and is null when none fits.
    const auto type = std::ranges::find_if(referenceTypes, [](const UaNodeId &id) {
        return ZuVideNode::isTypeOrSubtype(id, BaseNodeId::Aggregates);
    });
    return type == referenceTypes.end() ? nullptr : &*type;
}

const DeclaredPlace::Part *DeclaredPlace::part(const UaQualifiedName &name) const
{
    const auto found = m_mapPartsByName.constFind(name);
    return found == m_mapPartsByName.cend() ? nullptr : &m_lstParts.at(*found);
}

const DeclaredPlace::Part *DeclaredPlace::partFor(const ZuVideNode *child) const
{
    const Part *found = part(DeclaredPlaces::declaredName(child));
    // The name alone is not enough: a method does not stand for a variable declared under the same
    // name.
    return found && found->declaration && found->declaration->nodeClass() == child->nodeClass()
        ? found
        : nullptr;
}

bool DeclaredPlace::keeps(const ZuVideNode *child) const
{
    // Only a child that has a declaration, but neither an overridden node nor a matching part
    // here, is not kept.
    return !child->hasInstanceDeclarationNode() || child->overridedNode() || partFor(child);
}

UaQualifiedName DeclaredPlaces::declaredName(const ZuVideNode *node)
{
    // An instance can be named differently from its declaration, so the declaration's name is what
    // parts are looked up by.
    const ZuVideNode *declaration = node->instanceDeclarationNode();
    return (declaration ? declaration : node)->browseName();
}

void DeclaredPlaces::clear()
{
    // Drops the cached places and parts but keeps the assumptions. References to places obtained
    // earlier must not be used afterwards.
    m_mapInstances.clear();
    m_mapTypes.clear();
    m_mapParts.clear();
}

void DeclaredPlaces::assumeType(const ZuVideNode *node, const UaNodeId &typeId)
{
    // Cached places may rest on the actual type, so they go before the assumption takes effect.
    // The node itself is not changed.
    clear();
    m_mapAssumedTypes.insert(node, typeId);
}

void DeclaredPlaces::assumeParent(ZuVideNode *node, ZuVideNode *parent)
{
    clear();
    m_mapAssumedParents.insert(node, parent);
}

UaNodeId DeclaredPlaces::typeOf(const ZuVideNode *node) const
{
    const auto assumed = m_mapAssumedTypes.constFind(node);
    return assumed == m_mapAssumedTypes.cend() ? node->typeDefinitionId() : *assumed;
}

ZuVideNode *DeclaredPlaces::superTypeOf(const ZuVideNode *type) const
{
    const auto assumed = m_mapAssumedParents.constFind(const_cast<ZuVideNode *>(type));
    // An assumed null parent is returned as such and means no supertype; it does not fall back to
    // the actual one.
    return assumed == m_mapAssumedParents.cend() ? type->superType() : *assumed;
}

QList<ZuVideNode *> DeclaredPlaces::withSuperTypes(ZuVideNode *type) const
{
    QList<ZuVideNode *> types;
    // The check for repetition ends a circle that assumed parents can form: with A below B and B
    // below A, starting at A gives A, B.
    for (; type && !types.contains(type); type = superTypeOf(type))
        types.append(type);
    return types;
}

const DeclaredPlace &DeclaredPlaces::of(const ZuVideNode *node)
{
    if (!(node->nodeClass() & NodeClasses::Types))
        return withType(node, typeOf(node));
    Place &place = m_mapTypes[node->nodeId()];
    if (!place) {
        const bool declares = node->nodeClass() & NodeClasses::InstanceTypes;
        // The place of a type starts at its supertype, so it holds what the type inherits and not
        // what it declares itself. Other kinds of type get an empty place.
        place = create({}, declares ? superTypeOf(node) : nullptr);
    }
    return *place;
}

const DeclaredPlace &DeclaredPlaces::withType(const ZuVideNode *node, const UaNodeId &typeId)
{
    const ZuVideNode *parent = node->modelParent();
    // Climbs through of() until a node has no parent or is a type. For Speed in Motor in Pump,
    // Pump is resolved by its type, then Motor below that, then Speed.
    return parent ? below(of(parent), { declaredName(node), node->nodeClass(), typeId })
                  : ofInstances(typeId);
}

const DeclaredPlace &DeclaredPlaces::below(const DeclaredPlace &place, const ZuVideNode *child)
{
    return below(place, { declaredName(child), child->nodeClass(), typeOf(child) });
}

const DeclaredPlace &DeclaredPlaces::ofInstances(const UaNodeId &typeId)
{
    Place &place = m_mapInstances[typeId];
    if (!place)
        place = create({}, ZuVideNode::findNode(typeId));
    return *place;
}

const DeclaredPlace &DeclaredPlaces::below(const DeclaredPlace &place,
                                           const DeclaredPlace::Key &key)
{
    // Kept inside the parent's place, so it disappears along with that one.
    Place &result = place.m_mapBelow[key];
    if (result)
        return *result;
    QList<ZuVideNode *> declarations;
    // Declarations precede types, and both run from the nearest outwards; the new declarations
    // inherit this order, on which create() relies.
    for (const ZuVideNode *holder : place.m_lstDeclarations + place.m_lstTypes) {
        const Parts &parts = partsOf(holder);
        for (const qsizetype index : parts.byName.values(key.name)) {
            ZuVideNode *declaration = parts.list.at(index).declaration;
            if (declaration && declaration->nodeClass() == key.nodeClass)
                declarations.append(declaration);
        }
    }
    result = create(declarations, ZuVideNode::findNode(key.typeId));
    return *result;
}

DeclaredPlaces::Place DeclaredPlaces::create(const QList<ZuVideNode *> &declarations,
                                             ZuVideNode *type)
{
    using enum DeclaredPlace::Source;
    auto place = std::make_unique<DeclaredPlace>();
    place->m_lstDeclarations = declarations;
    place->m_lstTypes = withSuperTypes(type);

    const ZuVideNode *nearest = place->nearest();
    const UaNodeId declaredType = nearest ? typeOf(nearest) : UaNodeId();
    // Say the nearest declaration D has type Base and the node has its subtype Sub. The holders D,
    // Sub, Base then give Nearest, NarrowerType, DeclaredType, and the supertypes of Base stay
    // DeclaredType. A further declaration after D gives Declaration. Without a nearest
    // declaration, everything is Nearest.
    DeclaredPlace::Source source = Nearest;
    for (const ZuVideNode *holder : place->m_lstDeclarations + place->m_lstTypes) {
        if (nearest && holder->nodeId() == declaredType)
            source = DeclaredType;
        else if (nearest && holder != nearest && source != DeclaredType)
            source = holder->nodeClass() & NodeClasses::Types ? NarrowerType : Declaration;
        // Works on a copy, because the source depends on this place while the list from partsOf()
        // is shared between places.
        for (DeclaredPlace::Part part : partsOf(holder).list) {
            const UaQualifiedName name = part.declaration->browseName();
            // The first holder with a name wins, so a nearer declaration hides those further out.
            if (place->m_mapPartsByName.contains(name))
                continue;
            part.source = source;
            // The size before appending is the index of the new part, so this must come before the
            // append.
            place->m_mapPartsByName.insert(name, place->m_lstParts.size());
            place->m_lstParts.append(part);
        }
    }
    return place;
}

const DeclaredPlaces::Parts &DeclaredPlaces::partsOf(const ZuVideNode *holder)
{
    const auto known = m_mapParts.constFind(holder);
    if (known != m_mapParts.cend())
        return *known;
    const bool isType = holder->nodeClass() & NodeClasses::Types;
    Parts parts;
    const auto add = [&parts](ZuVideNode *part, const UaNodeId &referenceType) {
        parts.byName.insert(part->browseName(), parts.list.size());
        parts.list.append({ part, { referenceType }, {} });
    };
    QHash<const ZuVideNode *, qsizetype> positions;
    for (const QPointer<UaReference> &reference : holder->outgoingReferences()) {
        ZuVideNode *target = reference->target();
        // Nodes with an assumed parent are left out here, even at their actual holder, and added
        // below where they are assumed to be.
        if (!target || !(target->nodeClass() & NodeClasses::Members)
            || m_mapAssumedParents.contains(target))
            continue;
        // Some own children hang by other references, and a type may hold what belongs to a part.
        const ZuVideNode *owner = target->modelParent();
        // An own child counts by whatever reference it hangs. Another node needs a reference that
        // creates address space and, if the holder is a type, must have no owner.
        if (owner != holder && (!reference->createsAddressSpace() || (isType && owner)))
            continue;
        const auto position = positions.constFind(target);
        if (position != positions.cend()) {
            // A second reference to the same target extends the existing part; otherwise the part
            // would be listed twice.
            parts.list[*position].referenceTypes.append(reference->referenceType());
            continue;
        }
        positions.insert(target, parts.list.size());
        add(target, reference->referenceType());
    }
    for (auto it = m_mapAssumedParents.cbegin(); it != m_mapAssumedParents.cend(); ++it) {
        if (it.value() == holder && !(it.key()->nodeClass() & NodeClasses::Types))
            add(it.key(), BaseNodeId::HasComponent);
    }
    return *m_mapParts.insert(holder, parts);
}
