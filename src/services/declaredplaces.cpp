#include "declaredplaces.h"

#include "nodes/nodeclasses.h"
#include "nodes/supertypes.h"

#include <algorithm>
#include <tuple>

bool DeclaredPlace::Key::operator<(const Key &other) const
{
    return std::tie(name, nodeClass, typeId) < std::tie(other.name, other.nodeClass, other.typeId);
}

const UaNodeId *DeclaredPlace::Part::aggregatingType() const
{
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
    return found && found->declaration && found->declaration->nodeClass() == child->nodeClass()
        ? found
        : nullptr;
}

bool DeclaredPlace::keeps(const ZuVideNode *child) const
{
    return !child->hasInstanceDeclarationNode() || child->overridedNode() || partFor(child);
}

UaQualifiedName DeclaredPlaces::declaredName(const ZuVideNode *node)
{
    const ZuVideNode *declaration = node->instanceDeclarationNode();
    return (declaration ? declaration : node)->browseName();
}

void DeclaredPlaces::clear()
{
    m_mapInstances.clear();
    m_mapTypes.clear();
    m_mapParts.clear();
}

const DeclaredPlace &DeclaredPlaces::of(const ZuVideNode *node)
{
    if (!(node->nodeClass() & NodeClasses::Types))
        return withType(node, node->typeDefinitionId());
    Place &place = m_mapTypes[node->nodeId()];
    if (!place) {
        const bool declares = node->nodeClass() & NodeClasses::InstanceTypes;
        place = create({}, declares ? node->superType() : nullptr);
    }
    return *place;
}

const DeclaredPlace &DeclaredPlaces::withType(const ZuVideNode *node, const UaNodeId &typeId)
{
    const ZuVideNode *parent = node->modelParent();
    return parent ? below(of(parent), { declaredName(node), node->nodeClass(), typeId })
                  : ofInstances(typeId);
}

const DeclaredPlace &DeclaredPlaces::below(const DeclaredPlace &place, const ZuVideNode *child)
{
    return below(place, { declaredName(child), child->nodeClass(), child->typeDefinitionId() });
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
    Place &result = place.m_mapBelow[key];
    if (result)
        return *result;
    QList<ZuVideNode *> declarations;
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
    const UaNodeId declaredType = nearest ? nearest->typeDefinitionId() : UaNodeId();
    DeclaredPlace::Source source = Nearest;
    for (const ZuVideNode *holder : place->m_lstDeclarations + place->m_lstTypes) {
        if (nearest && holder->nodeId() == declaredType)
            source = DeclaredType;
        else if (nearest && holder != nearest && source != DeclaredType)
            source = holder->nodeClass() & NodeClasses::Types ? NarrowerType : Declaration;
        for (DeclaredPlace::Part part : partsOf(holder).list) {
            const UaQualifiedName name = part.declaration->browseName();
            if (place->m_mapPartsByName.contains(name))
                continue;
            part.source = source;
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
    QHash<const ZuVideNode *, qsizetype> positions;
    for (const QPointer<UaReference> &reference : holder->outgoingReferences()) {
        ZuVideNode *target = reference->target();
        if (!target || !(target->nodeClass() & NodeClasses::Members))
            continue;
        // Some own children hang by other references, and a type may hold what belongs to a part.
        const ZuVideNode *owner = target->modelParent();
        if (owner != holder && (!reference->createsAddressSpace() || (isType && owner)))
            continue;
        const auto position = positions.constFind(target);
        if (position != positions.cend()) {
            parts.list[*position].referenceTypes.append(reference->referenceType());
            continue;
        }
        positions.insert(target, parts.list.size());
        parts.byName.insert(target->browseName(), parts.list.size());
        parts.list.append({ target, { reference->referenceType() }, {} });
    }
    return *m_mapParts.insert(holder, parts);
}
