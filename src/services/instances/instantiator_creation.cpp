/*
 * Makes new instances from types, decides when copying declarations has to stop, picks free
 * NodeIds for children, and carries references over to a copied subtree. createInstance() links
 * the new node to its type and its parent before ComponentBuilder fills in the children. The
 * checks for repetition rest on the chain that withDeclarations() collects, from a node back to
 * the declaration that came first. The two functions for references find counterparts by browse
 * names, so the copied nodes must stand in place with their names before these run.
 */
#include "core/trace.h"
#include "nodes/formernodeids.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodechanges.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/instances/componentbuilder.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"

#include <QSet>
#include <QUuid>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// An instance has the class that belongs to the class of its type.
ZuVideNode::NodeClass instanceClass(const ZuVideNode *type)
{
    switch (type->nodeClass()) {
    case ZuVideNode::ObjectType:
        return ZuVideNode::Object;
    case ZuVideNode::VariableType:
        return ZuVideNode::Variable;
    // Other classes have no separate class for instances here, so the node's own class comes back
    // unchanged.
    default:
        return type->nodeClass();
    }
}

/// The node, the declaration it was made from, the declaration of that one and so on.
QList<const ZuVideNode *> withDeclarations(const ZuVideNode *node)
{
    QList<const ZuVideNode *> chain;
    // The check for a node already in the chain ends the walk if declarations lead back to each
    // other. A null node gives an empty list, so callers that take last() must pass a real node.
    for (; node && !chain.contains(node); node = node->instanceDeclarationNode())
        chain.append(node);
    return chain;
}

/// The type for which a declaration was made first; null when it stands below another declaration.
ZuVideNode *declaringType(const ZuVideNode *declaration)
{
    // The last link is the first declaration. Its parent is a type only if it was declared
    // directly there; for a nested one the parent is another declaration, and the result is null.
    ZuVideNode *parent = withDeclarations(declaration).last()->modelParent();
    return parent && (parent->nodeClass() & NodeClasses::InstanceTypes) ? parent : nullptr;
}

/// Without a rule of its own it has that of what it repeats.
bool hasMandatoryRule(const ZuVideNode *declaration)
{
    if (!declaration)
        return false;
    // A rule of its own decides alone, even when it is not a mandatory one; the leaders are not
    // asked then.
    if (declaration->hasModellingRule())
        return Placeholders::isMandatoryRule(declaration->modellingRule());
    const auto leaders = leadersOf(declaration);
    // The first leader that has a rule settles it. With none, the declaration counts as not
    // mandatory.
    const auto leader = std::ranges::find_if(leaders, &ZuVideNode::hasModellingRule);
    return leader != leaders.end() && Placeholders::isMandatoryRule((*leader)->modellingRule());
}

/// The declaration itself or something below it.
bool holdsInstanceOf(const ZuVideNode *type, const ZuVideNode *declaration)
{
    // Subtypes count as well, since an instance of a subtype brings along what the type declares.
    const auto isInstance = [type](const ZuVideNode *node) {
        return ZuVideNode::isTypeOrSubtype(node->typeDefinitionId(), type->nodeId());
    };
    return isInstance(declaration)
        || std::ranges::any_of(declaration->modelChildrenAll(), isInstance);
}

/// Whether the parts lead on to themselves: each is first declared in a type of one of them.
bool declareEachOther(const QList<const ZuVideNode *> &parts)
{
    return std::ranges::all_of(parts, [&parts](const ZuVideNode *part) {
        // The first declaration may be nested, so findType() climbs from its parent to the type
        // around it. A part that was first declared outside types makes the whole answer false.
        const ZuVideNode *type
            = Instantiator::findType(withDeclarations(part).last()->modelParent());
        return type && std::ranges::any_of(parts, [type](const ZuVideNode *other) {
                   return ZuVideNode::isTypeOrSubtype(other->typeDefinitionId(), type->nodeId());
               });
    });
}

/// Whether the type of one needs itself.
bool haveNoEnd(const QList<const ZuVideNode *> &parts, DeclaredPlaces &places)
{
    return std::ranges::any_of(parts, [&places](const ZuVideNode *part) {
        return places.needsItself(ZuVideNode::findNode(part->typeDefinitionId()));
    });
}

/// Whether required parts alone lead from a copy of the same first declaration to this one, and on
/// without end. A copy that got a narrower type does not count: what the declared type requires may
/// have an end.
bool closesCircleInInstance(const ZuVideNode *parent, const ZuVideNode *declaration,
                            DeclaredPlaces &places)
{
    // An optional part can be left out, so a circle through it has an end.
    if (!hasMandatoryRule(declaration))
        return false;
    const ZuVideNode *first = withDeclarations(declaration).last();
    bool hasRules = declaration->hasModellingRule();
    // Example: type A requires b of type B, and B requires a of type A. In an instance of A with b
    // and b.a, the parent is b.a and the declaration is b. The walk collects b.a, then b, which
    // has the same first declaration. As b.a was declared in B and b in A, the parts declare each
    // other, and a second b is refused.
    QList<const ZuVideNode *> parts;
    // The walk ends at the first node that was not made from a mandatory declaration, such as the
    // top of the instance: whoever chose that part broke the chain of requirements.
    for (const ZuVideNode *node = parent; node && hasMandatoryRule(node->instanceDeclarationNode());
         node = node->modelParent()) {
        // Stays false from the first declaration on that only takes its rule from a leader. Then
        // needsItself() is not consulted, and only parts that declare each other close the circle.
        hasRules = hasRules && node->instanceDeclarationNode()->hasModellingRule();
        parts.append(node);
        if (withDeclarations(node).last() == first
            && ZuVideNode::isTypeOrSubtype(declaration->typeDefinitionId(),
                                           node->typeDefinitionId())
            && (declareEachOther(parts) || (hasRules && haveNoEnd(parts, places))))
            return true;
    }
    return false;
}

// Tries the base first, then the base with 1, 2 and so on: "Boiler.Drum", "Boiler.Drum1",
// "Boiler.Drum2". Each number is put after the unchanged base, so digits do not pile up.
UaNodeId freeStringId(const QString &base, quint16 namespaceIndex)
{
    UaNodeId id(base, namespaceIndex);
    for (int number = 1; !FormerNodeIds::isUnused(id); ++number)
        id.setString(base + QString::number(number));
    return id;
}

// Tries the base itself, then the base with one more byte from 0x00 to 0xFF.
UaNodeId freeByteStringId(QByteArray base, quint16 namespaceIndex)
{
    UaNodeId id(base, namespaceIndex);
    for (int suffix = 0; !FormerNodeIds::isUnused(id); ++suffix) {
        // All 256 endings are taken, so the base grows by a zero byte and the count starts again.
        // The candidates get longer and cannot repeat earlier ones.
        if (suffix > 0xFF) {
            base.append('\0');
            suffix = 0;
        }
        id.setByteString(base + static_cast<char>(suffix));
    }
    return id;
}

/// What tells the next child of the parent from its siblings.
QByteArray byteStringPart(const UaNodeId &parentId, const QString &name)
{
    const ZuVideNode *parent = ZuVideNode::findNode(parentId);
    if (!parent)
        return name.toLatin1();
    // The count is cut to one byte, so 256 children give the same byte as none. It need not be
    // unique: freeByteStringId() goes on from there when the identifier is in use.
    const auto children
        = std::ranges::count_if(parent->outgoingReferences(), &UaReference::createsAddressSpace);
    return QByteArray(1, static_cast<char>(children));
}

/// The names below the scope's root down to the node.
QList<UaQualifiedName> browsePathInScope(const ZuVideNode *node, const ZuVideNode *scopeRoot)
{
    QList<UaQualifiedName> path;
    // The root's own name is left out, so the root itself has an empty path. Without the root
    // among its parents, the walk ends at the topmost node, whose name is left out too.
    for (; node != scopeRoot && node->modelParent(); node = node->modelParent())
        path.prepend(node->browseName());
    return path;
}

// Takes the first match in the order of the references. Targets of references that do not create
// the address space are passed over, even with the right name.
ZuVideNode *childWithBrowseName(const ZuVideNode *node, const UaQualifiedName &name)
{
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        ZuVideNode *target = reference->target();
        if (target && target->browseName() == name && reference->createsAddressSpace())
            return target;
    }
    return nullptr;
}

// An empty path gives the start node. Once a name is not found, the result stays null for the rest
// of the path.
ZuVideNode *nodeWithBrowsePath(ZuVideNode *start, const QList<UaQualifiedName> &path)
{
    ZuVideNode *node = start;
    for (const UaQualifiedName &name : path) {
        if (node)
            node = childWithBrowseName(node, name);
    }
    return node;
}

/// Whether every node has its own reference of this type.
bool belongsToOneNode(const UaNodeId &referenceType)
{
    return referenceType == BaseNodeId::HasTypeDefinition
        || referenceType == BaseNodeId::HasModellingRule
        || referenceType == BaseNodeId::HasModelParent;
}

} // namespace

// The parent must not be null. Until the caller sets a name, the node keeps what copy() took from
// the type.
ZuVideNode *Instantiator::createInstance(ZuVideNode *parent, const UaNodeId &typeId,
                                         quint16 namespaceIndex, bool includeOptional,
                                         const UaNodeId &referenceTypeId, const QString &name)
{
    ZuVideNode *type = ZuVideNode::findNode(typeId);
    if (!type)
        return nullptr;

    const ZuVideNode::NodeClass nodeClass = instanceClass(type);
    ZuVideNode *instance = ZuVideNode::createInstance(
        nodeClass, FormerNodeIds::findOrNext(parent->nodeId(), namespaceIndex, nodeClass, name));
    ZuVideNode::copy(type, instance); // its parent sorts it by its name
    addReference(instance, type, BaseNodeId::HasTypeDefinition);
    // A property is held by HasProperty whatever reference type was asked for, and gets no
    // components.
    if (typeId == BaseNodeId::PropertyType) {
        addReference(parent, instance, BaseNodeId::HasProperty);
    } else {
        addReference(parent, instance,
                     referenceTypeId.isNull() ? BaseNodeId::Organizes : referenceTypeId);
        // Comes after the reference from the parent, so that the children are made below a node
        // that already has its place and its type.
        createComponents(instance, typeId, false, includeOptional);
    }
    return instance;
}

void Instantiator::createComponents(ZuVideNode *instance, const UaNodeId &typeId,
                                    bool copyModellingRules, bool includeOptional)
{
    ComponentBuilder(copyModellingRules, includeOptional).createComponents(instance, typeId);
}

void Instantiator::createComponentsRecursive(ZuVideNode *parent, ZuVideNode *declaration,
                                             const UaNodeId &referenceTypeId,
                                             bool copyModellingRules, bool includeOptional,
                                             DeclaredPlaces *places)
{
    // The copies go into the namespace of the parent, not into that of the declaration.
    ComponentBuilder(copyModellingRules, includeOptional, places)
        .createComponent(parent, declaration, referenceTypeId, parent->nodeId().namespaceIndex());
}

bool Instantiator::isMadeFrom(const ZuVideNode *node, const ZuVideNode *declaration)
{
    return withDeclarations(node).contains(declaration);
}

// Two different tests, because parts inside a type are themselves declarations that get copied
// again, while in an instance a circle matters only if required parts keep it going.
bool Instantiator::wouldRepeatType(const ZuVideNode *parent, const ZuVideNode *declaration,
                                   DeclaredPlaces &places)
{
    if (!standsInType(parent))
        return closesCircleInInstance(parent, declaration, places);
    const ZuVideNode *type = declaringType(declaration);
    // Example: type T declares x of type T. A copy of x below T's own x is refused, because x
    // holds a T and the parent already stands inside T. The whole chain of the parent is checked,
    // so a copy of x in another type is recognised too.
    return type && holdsInstanceOf(type, declaration)
        && std::ranges::any_of(withDeclarations(parent),
                               [type](const ZuVideNode *link) { return type->isParentOf(link); });
}

// Only aggregated children take up a name; a node that the parent merely organizes does not.
bool Instantiator::canBrowseNameBeAdded(ZuVideNode *parent, const UaQualifiedName &browseName)
{
    return !forwardTarget(parent, BaseNodeId::Aggregates, browseName);
}

UaNodeId Instantiator::nodeIdFromParentNodeId(const UaNodeId &parentId, quint16 namespaceIndex,
                                              ZuVideNode::NodeClass nodeClass, const QString &name)
{
    // Asked first, so that a node that was deleted and is made again under its name gets its
    // former identifier back instead of a numbered one.
    const UaNodeId former = FormerNodeIds::find(parentId, namespaceIndex, nodeClass, name);
    if (!former.isNull())
        return former;
    switch (parentId.identifierType()) {
    case UaNodeId::String:
        return freeStringId(parentId.string() + u'.' + name, namespaceIndex);
    case UaNodeId::Guid:
        return UaNodeId(QUuid::createUuid(), namespaceIndex);
    case UaNodeId::ByteString:
        return freeByteStringId(parentId.byteString() + byteStringPart(parentId, name),
                                namespaceIndex);
    default:
        return ZuVideNode::nextNodeId(nodeClass, namespaceIndex);
    }
}

bool Instantiator::addReference(ZuVideNode *source, ZuVideNode *target,
                                const UaNodeId &referenceTypeId)
{
    if (source == target
        && ZuVideNode::isTypeOrSubtype(referenceTypeId, BaseNodeId::HierarchicalReferences)) {
        const QString message = u"Ignored hierarchical reference from %1 to itself"_s;
        Trace::writeLine(message.arg(source->browseName().name()), Trace::Info);
        return false;
    }
    source->addReference(target, referenceTypeId);
    const bool isEventSource = referenceTypeId == BaseNodeId::HasEventSource
        || referenceTypeId == BaseNodeId::HasNotifier;
    // The bit is added to those already set, and the change is noted only when it was missing.
    if (isEventSource && !(source->eventNotifier() & 1)) {
        source->setEventNotifier(source->eventNotifier() | 1);
        NodeChanges::note(source->nodeId());
    }
    return true;
}

void Instantiator::addNonHierarchicalReferencesWithinScope(ZuVideNode *copyRoot,
                                                           ZuVideNode *sourceRoot, bool includeRoot)
{
    QList<ZuVideNode *> nodes = sourceRoot->childNodes();
    QSet<const ZuVideNode *> scope(nodes.begin(), nodes.end());
    // The root belongs to the scope in either case, so references from its children to it are
    // carried over. Only those that start at the root depend on includeRoot.
    scope.insert(sourceRoot);
    if (includeRoot)
        nodes.append(sourceRoot);

    const auto counterpart = [&](ZuVideNode *node) {
        return nodeWithBrowsePath(copyRoot, browsePathInScope(node, sourceRoot));
    };
    for (ZuVideNode *node : nodes) {
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            // Targets outside the subtree are left alone. References that build the tree are
            // skipped as well, as the copy has its own.
            if (!scope.contains(reference->target()) || reference->createsAddressSpace()
                || belongsToOneNode(reference->referenceType()))
                continue;
            ZuVideNode *source = counterpart(node);
            ZuVideNode *target = counterpart(reference->target());
            // A node that was not copied, or has another name in the copy, has no counterpart, and
            // its reference is dropped.
            if (source && target)
                addReference(source, target, reference->referenceType());
        }
    }
}

void Instantiator::addAdditionalHierarchicalReferencesWithinScope(ZuVideNode *copyRoot,
                                                                  ZuVideNode *sourceRoot)
{
    ZuVideNode *top = topInstance(sourceRoot);
    ZuVideNode *copyTop = topInstance(copyRoot);
    for (const auto &reference :
         forwardReferences(sourceRoot, BaseNodeId::HierarchicalReferences)) {
        ZuVideNode *target = reference->target();
        // A target without a parent is a top itself, and a child of the source root is not an
        // additional reference but part of its own subtree.
        if (!target->hasModelParent() || target->modelParent() == sourceRoot)
            continue;
        ZuVideNode *targetTop = topInstance(target);
        // The target must stand in the same tree or in a supertype of its top. For a supertype the
        // path starts at that type and is followed from the copy's top, which is expected to hold
        // inherited parts under the same names.
        if (targetTop != top && !isSuperType(top, targetTop))
            continue;
        if (ZuVideNode *copy = nodeWithBrowsePath(copyTop, browsePathInScope(target, targetTop)))
            addReference(copyRoot, copy, reference->referenceType());
    }
}
