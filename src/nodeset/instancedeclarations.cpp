/*
 * Links an instance to its declaration by walking down from the topmost instance and matching each
 * level, first by name and then by placeholder. Type definitions, supertype chains and children
 * are looked up once per node and kept in three hashes, which all calls on the same object share.
 */
#include "instancedeclarations.h"

#include "core/trace.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/values/variableshape.h"

using namespace Qt::StringLiterals;

void InstanceDeclarations::addInstanceDeclarationReference(ZuVideNode *node)
{
    ZuVideNode *parent = node->modelParent();
    if (!parent || !(parent->nodeClass() & NodeClasses::Members))
        return;
    const QList<ZuVideNode *> path = pathToTop(node);
    ZuVideNode *current = nullptr;
    bool areHoldersDeclared = true;
    // The path runs upwards, so its last entry is the topmost instance, whose type is searched
    // first. For C in B in A it is C, B, A: i = 1 looks for B in the type of A, i = 0 for C below
    // the B that was found, or else in the type of B.
    for (qsizetype i = path.size() - 2; i >= 0; --i) {
        // What nothing declares still has the parts of its own type. Only by name, though: what
        // would fill a placeholder there, or deeper, may as well be the user's own.
        const ZuVideNode *part = path.at(i);
        ZuVideNode *type = ZuVideNode::findNode(typeDefinition(path.at(i + 1)));
        current = current ? findChild(current, part->browseName()) : nullptr;
        if (!current)
            current = declarationInType(type, part->browseName());
        if (!current && areHoldersDeclared)
            current = placeholderInType(type, part);
        // Updated after the search, so a level without a declaration bars placeholders only for
        // the levels below it.
        areHoldersDeclared &= current != nullptr;
    }
    // A match of another node class is not linked. The log line is kept for a parent whose type
    // isn't loaded; an instance that simply has no declaration passes silently.
    if (current && current->nodeClass() == node->nodeClass())
        node->setInstanceDeclarationNode(current);
    else if (!typeDefinition(parent).isNull() && !ZuVideNode::findNode(typeDefinition(parent)))
        Trace::writeLine(
            u"Could not find InstanceDeclaration Node for %1"_s.arg(node->nodeId().toString()),
            Trace::Info);
}

QList<ZuVideNode *> InstanceDeclarations::pathToTop(ZuVideNode *node)
{
    constexpr qsizetype longestPath = 100; // a circle, or deeper than any type goes
    QList<ZuVideNode *> path;
    for (; node && (node->nodeClass() & NodeClasses::Members) && path.size() < longestPath;
         node = node->modelParent())
        path.append(node);
    return path;
}

ZuVideNode *InstanceDeclarations::declarationInType(ZuVideNode *type, const UaQualifiedName &name)
{
    for (ZuVideNode *superType : withSuperTypes(type)) {
        if (ZuVideNode *child = findChild(superType, name))
            return child;
    }
    return nullptr;
}

ZuVideNode *InstanceDeclarations::placeholderInType(ZuVideNode *type, const ZuVideNode *part)
{
    // The shape counts for variables only. Parts of other classes pass on their type alone.
    const auto takesShape = [part](const ZuVideNode *placeholder) {
        return part->nodeClass() != ZuVideNode::Variable
            || ValueShape::of(part).fits(
                ValueShape::of(placeholder).asBound(placeholder->modellingRule()));
    };
    for (ZuVideNode *superType : withSuperTypes(type)) {
        for (ZuVideNode *child : childrenOf(superType).placeholders) {
            // A placeholder without a type definition never matches. When several fit, the first
            // one found wins, even if a later one has a closer type.
            const UaNodeId childType = typeDefinition(child);
            if (!childType.isNull() && ZuVideNode::isTypeOrSubtype(typeDefinition(part), childType)
                && takesShape(child))
                return child;
        }
    }
    return nullptr;
}

UaNodeId InstanceDeclarations::typeDefinition(const ZuVideNode *node)
{
    auto it = m_mapTypeDefinitions.find(node);
    if (it == m_mapTypeDefinitions.end())
        it = m_mapTypeDefinitions.insert(node, node->typeDefinitionId());
    return *it;
}

const QList<ZuVideNode *> &InstanceDeclarations::withSuperTypes(ZuVideNode *type)
{
    // The reference returned points into the hash and may dangle after the next insertion. Callers
    // that loop over it may use `childrenOf` and `typeDefinition`, which fill other hashes, but
    // must not ask for the chain of another type meanwhile.
    QList<ZuVideNode *> &chain = m_mapSuperTypes[type];
    if (chain.isEmpty())
        chain = ::withSuperTypes(type);
    return chain;
}

ZuVideNode *InstanceDeclarations::findChild(ZuVideNode *parent, const UaQualifiedName &name)
{
    return childrenOf(parent).byName.value(name);
}

const InstanceDeclarations::Children &InstanceDeclarations::childrenOf(ZuVideNode *parent)
{
    const auto known = m_mapChildren.constFind(parent);
    if (known != m_mapChildren.cend())
        return *known;
    Children children;
    for (const QPointer<ZuVideNode> &child : parent->modelChildren()) {
        // Without this check a later child of the same name would replace the first.
        if (!children.byName.contains(child->browseName()))
            children.byName.insert(child->browseName(), child);
        // A placeholder stands in both collections, so a part that bears its very name is found by
        // name.
        if (Placeholders::isRule(child->modellingRule()))
            children.placeholders.append(child);
    }
    return *m_mapChildren.insert(parent, children);
}
