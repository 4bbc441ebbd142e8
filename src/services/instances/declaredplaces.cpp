/*
 * Works out which declarations of types apply to a node inside an instance, and merges them into
 * places that nodes of the same position, class and type share. placeOf() climbs the parents until
 * it meets a type or a node without parent, then comes down again, one cached place per level. A
 * place is filled by create(), which walks the holders from near to far, takes their own parts
 * from partsOf() and hands them to add(); a part that is there already absorbs the farther one in
 * hide(). Places refer to live nodes by QPointer and are owned by the caches, so references to
 * them end with clear(). Edits that are still pending are laid over the model by the assume
 * functions, which empty the caches first.
 */
#include "declaredplaces.h"

#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "services/instances/neededparts.h"
#include "services/instances/nodememory.h"
#include "services/values/valuefit.h"
#include "services/values/variableshape.h"

#include <algorithm>
#include <tuple>

static bool isPlaceholder(const ZuVideNode *declaration)
{
    return Placeholders::isRule(declaration->modellingRule());
}

/// The declaration that the node follows although that was renamed in its file. Where both names
/// exist side by side, another declaration got the NodeId instead.
static const ZuVideNode *renamedDeclaration(const ZuVideNode *node)
{
    const auto hasPart = [](const ZuVideNode *holder, const UaQualifiedName &name) {
        return holder && forwardTarget(holder, BaseNodeId::Aggregates, name);
    };
    const ZuVideNode *declaration = leaderOfOtherName(node);
    // For a node "Speed" whose declaration is now called "Velocity", the link counts only if the
    // declaration's parent has no "Speed" and the node's parent has no "Velocity". A missing
    // parent has no parts, so it does not stand against the link.
    return declaration && !isPlaceholder(declaration)
            && !hasPart(declaration->modelParent(), node->browseName())
            && !hasPart(node->modelParent(), declaration->browseName())
        ? declaration
        : nullptr;
}

bool DeclaredPlace::Key::operator<(const Key &other) const
{
    // The node class belongs to the key because placeOfChild() drops declarations of another
    // class: two children for one part with the same type but different classes have different
    // places.
    return std::tie(part, nodeClass, typeId) < std::tie(other.part, other.nodeClass, other.typeId);
}

const UaNodeId *DeclaredPlace::Part::aggregatingType() const
{
    // The pointer returned leads into referenceTypes, so it holds only as long as the part and
    // this list stay as they are.
    const auto type = std::ranges::find_if(referenceTypes, [](const UaNodeId &id) {
        return ZuVideNode::isTypeOrSubtype(id, BaseNodeId::Aggregates);
    });
    return type == referenceTypes.end() ? nullptr : &*type;
}

bool DeclaredPlace::Part::isOfClass(ZuVideNode::NodeClass nodeClass) const
{
    return declaration && declaration->nodeClass() == nodeClass;
}

bool DeclaredPlace::Part::isDeclaredBy(const ZuVideNode *node) const
{
    return declaration == node || overridden.contains(node);
}

QList<ZuVideNode *> DeclaredPlace::declarations() const
{
    // Entries turn null when their node is deleted, so they are dropped from the copy. nearest()
    // reads the first entry as it is and may give null while farther declarations are still listed
    // here.
    QList<ZuVideNode *> declarations(m_lstDeclarations.cbegin(), m_lstDeclarations.cend());
    declarations.removeAll(nullptr);
    return declarations;
}

QList<DeclaredPlace::Part> DeclaredPlace::components() const
{
    QList<Part> components = m_lstParts;
    components.removeIf(
        [](const Part &part) { return !part.declaration || !part.aggregatingType(); });
    return components;
}

const DeclaredPlace::Part *DeclaredPlace::part(const UaQualifiedName &name) const
{
    // add() enters the names of hidden declarations, too, so the part found may have a declaration
    // with another BrowseName than the one asked for.
    const auto found = m_mapPartsByName.constFind(name);
    return found == m_mapPartsByName.cend() ? nullptr : &m_lstParts.at(*found);
}

const DeclaredPlace::Part *DeclaredPlace::partFor(const ZuVideNode *child) const
{
    const qsizetype index = indexFor(child);
    const Part *found = index < 0 ? nullptr : &m_lstParts.at(index);
    // A name alone is not enough: a method below a node whose type declares a variable of that
    // name stands for no part.
    return found && found->isOfClass(child->nodeClass()) ? found : nullptr;
}

bool DeclaredPlace::Part::isOfDeclaration() const
{
    return source == Source::Nearest || source == Source::Declaration;
}

bool DeclaredPlace::Part::comesWithNode(bool withOptional) const
{
    // An optional part counts only if the nearest declaration has it itself. One from a narrower
    // type or a farther declaration stays out even with withOptional, and what only the declared
    // type has stays out although it is mandatory there.
    return source != Source::DeclaredType
        && (rule == BaseNodeId::Mandatory
            || (withOptional && source == Source::Nearest && rule == BaseNodeId::Optional));
}

QList<ZuVideNode *> DeclaredPlace::Part::bounds() const
{
    QList<ZuVideNode *> bounds{ declaration };
    bounds += QList<ZuVideNode *>(narrower.cbegin(), narrower.cend());
    bounds.removeAll(nullptr);
    return bounds;
}

bool DeclaredPlace::Part::forbidsTypeOf(const ZuVideNode *node) const
{
    // One bound that the type does not fit is enough. This compares the types that the nodes have
    // now, not those that DeclaredPlaces assumes.
    return std::ranges::any_of(bounds(), [node](const ZuVideNode *bound) {
        return !typeFits(node->typeDefinitionId(), bound->typeDefinitionId());
    });
}

bool DeclaredPlace::Part::takesFrom(const ZuVideNode *node) const
{
    // When the type has to change anyway, the answer depends only on whether it was chosen; the
    // value is not looked at then.
    if (forbidsTypeOf(node))
        return NodeMemory::hasChosenType(node);
    if (node->nodeClass() != ZuVideNode::Variable)
        return false;
    const ValueShape own = ValueShape::of(node);
    // The shape starts as the node's own and shrinks with each bound, so it ends as what all of
    // them leave together. The untouched copy is needed below to tell what would change.
    ValueShape shape = own;
    for (const ZuVideNode *bound : bounds())
        shape = shape.within(ValueShape::of(bound).asBound(bound->modellingRule()));
    return losesValue(node, shape)
        || (forbidsChange(node->typeDefinitionId(), own, shape) && NodeMemory::hasChosenType(node));
}

// Must be called from near to far, as create() does: the order of the calls becomes the order of
// overridden, on which isFilled() and given() rely.
void DeclaredPlace::Part::hide(const Part &farther)
{
    // One declaration can arrive twice when several holders refer to it. It is then not listed as
    // hidden by itself; only the question of who owns it may need an update.
    if (declaration != farther.declaration) {
        overridden.append(farther.declaration);
        const auto isNarrowed
            = [&farther](const ZuVideNode *bound) { return narrows(farther.declaration, bound); };
        // The bounds include what was added here before, so a farther declaration must narrow all
        // of these, not just the nearest one.
        if (std::ranges::all_of(bounds(), isNarrowed))
            narrower.append(farther.declaration);
    } else if (isShared && !farther.isShared) {
        isShared = false; // a nearer one only refers to this part
        source = farther.source;
    }
    // A missing rule takes Mandatory from any farther holder, an Optional one does not take it
    // from the declared type. So Optional over a supertype's Mandatory becomes Mandatory, but a
    // declaration that made a part of its own type optional keeps that. Placeholder rules are left
    // alone.
    const bool saysLess
        = rule.isNull() || (rule == BaseNodeId::Optional && farther.source != Source::DeclaredType);
    if (farther.rule == BaseNodeId::Mandatory && saysLess)
        rule = farther.rule;
}

void DeclaredPlace::add(const Part &part, QHash<const ZuVideNode *, qsizetype> &renamed)
{
    // The declaration must not be null here; create() skips those that have gone.
    const UaQualifiedName name = part.declaration->browseName();
    // The link goes before the name. If a nearer part "A" at index 0 follows a declaration now
    // called "B", renamed holds 0 for it, and when that declaration arrives it joins part 0
    // instead of opening a second one.
    qsizetype index = renamed.value(part.declaration, m_mapPartsByName.value(name, -1));
    const ZuVideNode *followed = renamedDeclaration(part.declaration);
    if (index < 0 && followed) { // a nearer one may have the new name already
        const qsizetype present = m_mapPartsByName.value(followed->browseName(), -1);
        // This is the opposite order: the nearer part already has the new name and this one still
        // has the former. The name alone could be a coincidence, so the nearer one must follow the
        // same declaration.
        if (present >= 0 && leadersOf(m_lstParts.at(present).declaration).contains(followed))
            index = present;
    }
    if (index < 0)
        index = m_lstParts.size();
    // The first to bring a name keeps it. For a new part the index is one past the end until the
    // append below, so nothing else may be appended in between.
    if (!m_mapPartsByName.contains(name))
        m_mapPartsByName.insert(name, index);
    if (followed)
        renamed.insert(followed, index);
    if (index < m_lstParts.size())
        m_lstParts[index].hide(part);
    else
        m_lstParts.append(part);
}

/// Whether the model that has the placeholder declares the part, too.
static bool isInModelOf(const ZuVideNode *placeholder, const DeclaredPlace::Part &part)
{
    // Models are told apart by the namespace index of the NodeIds, and one hidden declaration in
    // the placeholder's namespace is enough.
    return std::ranges::any_of(
        part.overridden + QList{ part.declaration }, [placeholder](const ZuVideNode *declaration) {
            return declaration
                && declaration->nodeId().namespaceIndex() == placeholder->nodeId().namespaceIndex();
        });
}

qsizetype DeclaredPlace::indexFor(const ZuVideNode *child) const
{
    const auto named
        = [this](const ZuVideNode *node) { return m_mapPartsByName.value(node->browseName(), -1); };
    const ZuVideNode *followed = leaderOfOtherName(child);
    const qsizetype own = named(child);
    const bool isDeclared = own >= 0 && m_lstParts.at(own).isOfClass(child->nodeClass());
    // A child made for a placeholder goes to the placeholder's place, even if its own name is
    // declared here. Its own name wins only if the class matches, its type does not fit the
    // placeholder and the placeholder's model declares that name as well.
    if (followed && isPlaceholder(followed)) {
        // It may have got the NodeId of the declaration in their file.
        const bool isOther = isDeclared
            && !typeFits(child->typeDefinitionId(), followed->typeDefinitionId())
            && isInModelOf(followed, m_lstParts.at(own));
        return isOther ? own : named(followed);
    }
    // From here on a declaration of the child's own name and class wins over a link to a renamed
    // one.
    if (!followed || isDeclared)
        return own;
    const ZuVideNode *renamed = renamedDeclaration(child);
    const qsizetype index = renamed ? named(renamed) : -1;
    // The new name may belong to an unrelated declaration at this place, so the part must really
    // come from the renamed one. Otherwise the own index is returned, which may be -1 or a part of
    // another class; callers check the class.
    return index >= 0 && m_lstParts.at(index).isDeclaredBy(renamed) ? index : own;
}

bool DeclaredPlace::isFilled(const Part &placeholder) const
{
    return std::ranges::any_of(m_lstParts, [&placeholder](const Part &part) {
        // The last hidden declaration is the farthest, the one that introduced the part. Its link
        // leads to the placeholder, whereas nearer ones may just follow it.
        const ZuVideNode *first
            = part.overridden.isEmpty() ? part.declaration : part.overridden.last();
        const ZuVideNode *filled = part.declaration && first ? leaderOfOtherName(first) : nullptr;
        // Optional parts do not fill the placeholder, since a new node may lack them. A mandatory
        // placeholder counts only where the nearest declaration has it itself.
        const bool comesAlong = part.rule == BaseNodeId::Mandatory
            || (part.rule == BaseNodeId::MandatoryPlaceholder && part.source == Source::Nearest);
        return comesAlong && filled && placeholder.isDeclaredBy(filled)
            && !placeholder.forbidsTypeOf(part.declaration)
            && ValueShape::of(part.declaration)
                   .fits(ValueShape::of(placeholder.declaration).asBound(placeholder.rule));
    });
}

bool DeclaredPlace::keeps(const ZuVideNode *child) const
{
    if (!child->hasInstanceDeclarationNode() || child->overridedNode() || partFor(child))
        return true;
    // A file that was changed elsewhere may use the NodeId of a former declaration for another one.
    const ZuVideNode *followed = leaderOfOtherName(child);
    // What is left is a copy without a place here. It stays if it follows an ordinary declaration
    // of another name; a copy with its declaration's name, or one made for a placeholder, does
    // not.
    return followed && !isPlaceholder(followed);
}

void DeclaredPlaces::clear()
{
    // The assumptions are kept, so several of them can be combined by calls in a row.
    m_mapInstances.clear();
    m_mapTypes.clear();
    m_mapCopies.clear();
    m_mapParts.clear();
    m_mapComplete.clear();
    m_mapNeedsItself.clear();
    // m_pLastPlace would point to a deleted place now; without this reset partOf() would use it
    // for the next child of the same parent.
    m_pLastParent = nullptr;
}

void DeclaredPlaces::assume(const ZuVideNode *node, const FollowedAttributes &attributes)
{
    clear();
    m_mapAssumed.insert(node, attributes);
}

void DeclaredPlaces::assumeType(const ZuVideNode *node, const UaNodeId &typeId)
{
    // Starting from what is already assumed keeps the other attributes of an earlier assume() for
    // the node.
    FollowedAttributes attributes = attributesOf(node);
    attributes.typeDefinition = typeId;
    assume(node, attributes);
}

void DeclaredPlaces::assumeParent(ZuVideNode *node, ZuVideNode *parent)
{
    clear();
    // The entry hides the node from partsOf() for its present holder. With a null parent that is
    // all, and the declaration counts as gone; otherwise m_setMoved lets it appear below the new
    // one. For a type the entry is its supertype.
    m_mapAssumedParents.insert(node, parent);
    if (parent)
        m_setMoved.insert(node);
}

void DeclaredPlaces::assumeGone(const UaNodeId &type, const UaNodeId &otherType)
{
    clear();
    m_mapGoneTypes.insert(type, otherType);
}

UaNodeId DeclaredPlaces::typeOf(const ZuVideNode *node) const
{
    const auto assumed = m_mapAssumed.constFind(node);
    const UaNodeId type
        = assumed == m_mapAssumed.cend() ? node->typeDefinitionId() : assumed->typeDefinition;
    // The replacement applies to an assumed type as well as to the real one.
    return m_mapGoneTypes.value(type, type);
}

FollowedAttributes DeclaredPlaces::attributesOf(const ZuVideNode *node) const
{
    const auto assumed = m_mapAssumed.constFind(node);
    return assumed == m_mapAssumed.cend() ? FollowedAttributes::of(node) : *assumed;
}

ZuVideNode *DeclaredPlaces::superTypeOf(const ZuVideNode *type) const
{
    const auto assumed = m_mapAssumedParents.constFind(const_cast<ZuVideNode *>(type));
    // A null entry is an answer of its own, a type without supertype, so presence is tested and
    // not the value.
    return assumed == m_mapAssumedParents.cend() ? type->superType() : *assumed;
}

QList<ZuVideNode *> DeclaredPlaces::withSuperTypes(ZuVideNode *type) const
{
    QList<ZuVideNode *> types;
    // The list runs from the type upwards. The test for repeats ends the loop should assumed
    // supertypes form a circle.
    for (; type && !types.contains(type); type = superTypeOf(type))
        types.append(type);
    return types;
}

const DeclaredPlace &DeclaredPlaces::placeOf(const ZuVideNode *node)
{
    if (!(node->nodeClass() & NodeClasses::Types))
        return placeIfTyped(node, typeOf(node));
    Place &place = m_mapTypes[node->nodeId()];
    if (!place) {
        const bool declares = node->nodeClass() & NodeClasses::InstanceTypes;
        // A type's own parts are left out by starting at its supertype: the place tells what is
        // declared before the type says anything itself. For other classes of types there is no
        // holder and the place is empty.
        place = create({}, declares ? superTypeOf(node) : nullptr);
    }
    return *place;
}

const DeclaredPlace &DeclaredPlaces::placeIfTyped(const ZuVideNode *node, const UaNodeId &typeId)
{
    const ZuVideNode *parent = node->modelParent();
    // Ends the climb that placeOf() and this method make by calling each other; a type among the
    // parents ends it in placeOf().
    if (!parent)
        return placeOfInstance(typeId);
    const DeclaredPlace &place = placeOf(parent);
    return placeOfChild(place, { place.indexFor(node), node->nodeClass(), typeId });
}

const DeclaredPlace &DeclaredPlaces::placeOfChild(const DeclaredPlace &place,
                                                  const ZuVideNode *child, UaNodeId typeId)
{
    typeId = m_mapGoneTypes.value(typeId, typeId);
    const qsizetype index = place.indexFor(child);
    if (index >= 0 && place.m_lstParts.at(index).isOfClass(child->nodeClass())) {
        // A type that does not fit a bound is replaced by that of the bound. With bounds of type X
        // and then its subtype Y, a child of an unrelated type becomes X first, and as X does not
        // fit Y, it ends as Y.
        for (const ZuVideNode *bound : place.m_lstParts.at(index).bounds())
            typeId = typeFits(typeId, typeOf(bound)) ? typeId : typeOf(bound);
    }
    return placeOfChild(place, { index, child->nodeClass(), typeId });
}

const DeclaredPlace &DeclaredPlaces::placeOfInstance(const UaNodeId &typeId)
{
    Place &place = m_mapInstances[typeId];
    // If no type node is found, the holders are empty and so is the place, but it is cached like
    // others.
    if (!place)
        place = create({}, ZuVideNode::findNode(typeId));
    return *place;
}

const DeclaredPlace &DeclaredPlaces::placeOfCopy(ZuVideNode *typeOrDeclaration)
{
    if (!typeOrDeclaration || (typeOrDeclaration->nodeClass() & NodeClasses::Types))
        return placeOfInstance(typeOrDeclaration ? typeOrDeclaration->nodeId() : UaNodeId());
    // std::map keeps references to its entries valid when others are inserted, so this one
    // survives the placeOf() call below.
    Place &place = m_mapCopies[typeOrDeclaration->nodeId()];
    if (!place) {
        // The declaration itself comes first, before those that it overrides, as it will be the
        // nearest for its copies. placeOf() alone would leave it out.
        place = create(QList{ typeOrDeclaration } + placeOf(typeOrDeclaration).declarations(),
                       ZuVideNode::findNode(typeOf(typeOrDeclaration)));
    }
    return *place;
}

const DeclaredPlace &DeclaredPlaces::placeOfChild(const DeclaredPlace &place,
                                                  const DeclaredPlace::Key &key)
{
    // Places below are owned by the place above them and go with it, so clearing the top maps
    // frees whole trees.
    Place &result = place.m_mapBelow[key];
    if (result)
        return *result;
    QList<ZuVideNode *> declarations;
    // A negative part means that nothing declares the child; its place then holds just what its
    // type has.
    if (key.part >= 0) {
        const DeclaredPlace::Part &part = place.m_lstParts.at(key.part);
        // The nearest part may hide declarations of another class. They say nothing about this
        // child's parts and are skipped, while the order from near to far is kept.
        for (ZuVideNode *declaration : QList{ part.declaration } + part.overridden) {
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
    place->m_lstDeclarations = { declarations.cbegin(), declarations.cend() };

    const ZuVideNode *nearest = place->nearest();
    const UaNodeId declaredType = nearest ? typeOf(nearest) : UaNodeId();
    DeclaredPlace::Source source = Nearest;
    QHash<const ZuVideNode *, qsizetype> renamed;
    for (const ZuVideNode *holder : declarations + withSuperTypes(type)) {
        // Take declarations D1 and D2, where D1 has type T1, and a node of its subtype T2. D1
        // gives Nearest, D2 Declaration, T2 NarrowerType and T1 DeclaredType, which then stays for
        // the supertypes of T1. Without a declaration, all holders count as Nearest.
        if (nearest && holder->nodeId() == declaredType)
            source = DeclaredType;
        else if (nearest && holder != nearest && source != DeclaredType)
            source = holder->nodeClass() & NodeClasses::Types ? NarrowerType : Declaration;
        // The copy is needed: partsOf() returns a cached list that other places use, too, and
        // there the same part can have another source.
        for (DeclaredPlace::Part part : partsOf(holder)) {
            if (!part.declaration)
                continue; // it has gone since, with an edit that goes on
            part.source = source;
            place->add(part, renamed);
        }
    }
    return place;
}

/// The nearest that both follow, or the declaration itself when the other one does. Null when that
/// one has no say. What is declared at its own place the declaration follows, too.
static const ZuVideNode *commonLeader(const ZuVideNode *declaration, const DeclaredPlace::Part *own,
                                      const ZuVideNode *other)
{
    const QList<ZuVideNode *> leaders = leadersOf(declaration);
    const QList<ZuVideNode *> others = leadersOf(other);
    const auto common = std::ranges::find_if(others, [&](const ZuVideNode *leader) {
        return leader == declaration || leaders.contains(leader)
            || (own && own->isDeclaredBy(leader));
    });
    return common == others.end() ? nullptr : *common;
}

std::shared_ptr<const FollowedAttributes> DeclaredPlaces::given(const DeclaredPlace::Part &part)
{
    // The result lives in the part of the place, so it goes when clear() drops the place, and
    // assumptions made later are not missed.
    if (part.given)
        return part.given;
    const ZuVideNode *declaration = part.declaration;
    FollowedAttributes given = attributesOf(declaration);
    // Without overridden declarations the loop below does nothing, so the search for the own place
    // is spared.
    const ZuVideNode *holder = part.overridden.isEmpty() ? nullptr : declaration->modelParent();
    // The declaration agrees with all that is declared at its own place.
    const DeclaredPlace::Part *own = holder ? placeOf(holder).partFor(declaration) : nullptr;
    for (const ZuVideNode *other : part.overridden) {
        const ZuVideNode *common
            = other && part.isOfClass(other->nodeClass()) && !(own && own->isDeclaredBy(other))
            ? commonLeader(declaration, own, other)
            : nullptr;
        if (!common)
            continue;
        const FollowedAttributes repeated = attributesOf(common);
        const FollowedAttributes narrower = attributesOf(other);
        // Compares three states, with the common leader as the base. If the other one changed
        // attributes 0b011 and the nearest 0b010, only 0b001 is taken, as the nearest keeps its
        // own say. What is taken counts as changed afterwards, so of two hidden declarations with
        // the same base the nearer wins.
        given.take(narrower.changesSince(repeated) & ~given.changesSince(repeated)
                       & AttributeInfo::followed(),
                   narrower);
    }
    ValueShape shape = ValueShape::of(given);
    // Type and shape are limits rather than plain values, so all bounds narrow them, whatever was
    // taken above.
    for (const ZuVideNode *bound : part.bounds()) {
        const FollowedAttributes narrower = attributesOf(bound);
        if (typeFits(narrower.typeDefinition, given.typeDefinition))
            given.typeDefinition = narrower.typeDefinition;
        shape = shape.within(ValueShape::of(narrower));
    }
    given.setShape(shape);
    // Shared ownership lets a caller keep the result beyond the life of the place.
    part.given = std::make_shared<const FollowedAttributes>(given);
    return part.given;
}

static bool lacksOwnType(const ZuVideNode *node)
{
    if (!AwaitedReferences::exist())
        return false;
    if (node->nodeClass() & NodeClasses::Types)
        return AwaitedReferences::lacksSupertype(node);
    return AwaitedReferences::lacksSupertype(ZuVideNode::findNode(node->typeDefinitionId()))
        || std::ranges::any_of(
               AwaitedReferences::ofNode(node),
               [](const AwaitedReference &awaited) { return awaited.standIn.has_value(); });
}

bool DeclaredPlaces::lacksType(const ZuVideNode *node)
{
    // Stops at the first node that lacks something; running past the topmost one leaves null,
    // which means that nothing is missing.
    while (node && !lacksOwnType(node))
        node = node->modelParent();
    return node;
}

bool DeclaredPlaces::isComplete(const ZuVideNode *node)
{
    const auto known = m_mapComplete.constFind(node);
    if (known != m_mapComplete.cend())
        return *known;
    const ZuVideNode *parent = node->modelParent();
    // Parents are asked first, because the place below an incomplete parent could lack parts. A
    // node without a leader needs no part to be complete. Types and nodes without parent depend on
    // nothing around them.
    const bool isComplete = !lacksOwnType(node)
        && (!parent || (node->nodeClass() & NodeClasses::Types)
            || (this->isComplete(parent) && (!hasLeader(node) || placeOf(parent).partFor(node))));
    m_mapComplete.insert(node, isComplete);
    return isComplete;
}

bool DeclaredPlaces::waitsForMove(const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    return parent && node->instanceDeclarationNode() && !placeOf(parent).partFor(node);
}

bool DeclaredPlaces::hasPlace(const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    const DeclaredPlace::Part *part = parent ? placeOf(parent).partFor(node) : nullptr;
    // A part whose declaration waits for a move itself is no proof that the place remains.
    return part && !waitsForMove(part->declaration);
}

const DeclaredPlace::Part *DeclaredPlaces::partOf(const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    if (!parent || lacksOwnType(node))
        return nullptr;
    // The parent's place is looked up again only when the parent changes. The check above is made
    // per node, since what is remembered covers the parent alone.
    if (std::exchange(m_pLastParent, parent) != parent)
        m_pLastPlace = isComplete(parent) ? &placeOf(parent) : nullptr;
    return m_pLastPlace ? m_pLastPlace->partFor(node) : nullptr;
}

bool DeclaredPlaces::needsItself(ZuVideNode *type)
{
    auto known = m_mapNeedsItself.constFind(type);
    if (known == m_mapNeedsItself.cend())
        known = m_mapNeedsItself.insert(type, NeededParts(type).needTypeBelow(type));
    return *known;
}

const DeclaredPlaces::Parts &DeclaredPlaces::partsOf(const ZuVideNode *holder)
{
    // The new entry is filled in place; it stays put in the std::map when other holders are added
    // later.
    const auto [known, isNew] = m_mapParts.try_emplace(holder);
    Parts &parts = known->second;
    if (!isNew)
        return parts;
    const auto add = [&parts](ZuVideNode *part, const UaNodeId &referenceType) {
        parts.append({ .declaration = part,
                       .rule = part->modellingRule(),
                       .referenceTypes = { referenceType } });
    };
    QHash<const ZuVideNode *, qsizetype> positions;
    for (const QPointer<UaReference> &reference : holder->outgoingReferences()) {
        ZuVideNode *target = reference->target();
        // Nodes with an assumed parent are left out here, whether they go or move; those that move
        // are added after the loop.
        if (!target || !(target->nodeClass() & NodeClasses::Members)
            || m_mapAssumedParents.contains(target))
            continue;
        const ZuVideNode *owner = target->modelParent();
        // A child of the holder counts by whatever reference leads to it, a node that belongs
        // elsewhere only by one that creates the address space.
        if (owner != holder && !reference->createsAddressSpace())
            continue; // some own children hang by other references
        const auto position = positions.constFind(target);
        // Two references to one target make one part with two reference types, so that
        // aggregatingType() can still find an aggregating one behind one that merely organizes.
        if (position != positions.cend()) {
            parts[*position].referenceTypes.append(reference->referenceType());
            continue;
        }
        positions.insert(target, parts.size());
        add(target, reference->referenceType());
        parts.last().isShared = owner && owner != holder;
    }
    for (ZuVideNode *node : std::as_const(m_setMoved)) {
        // Types are excluded because their assumed parent is a supertype and not a holder of
        // parts.
        if (m_mapAssumedParents.value(node) == holder && !(node->nodeClass() & NodeClasses::Types))
            add(node, BaseNodeId::HasComponent);
    }
    return parts;
}
