#include "instancedeclarations.h"

#include "core/trace.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"

using namespace Qt::StringLiterals;

void InstanceDeclarations::addInstanceDeclarationReference(ZuVideNode *node)
{
    ZuVideNode *parent = node->modelParent();
    if (!parent || !(parent->nodeClass() & NodeClasses::Members))
        return;
    QList<Step> path;
    const ZuVideNode *top = pathToTop(node, path);
    qsizetype first = path.size() - 2;
    if (top->nodeClass() & NodeClasses::InstanceTypes)
        --first; // from the declaration directly below the type
    else if (!(top->nodeClass() & NodeClasses::Instances))
        return;

    ZuVideNode *current = ZuVideNode::findNode(path.at(first + 1).typeDefinition);
    for (qsizetype i = first; current && i >= 0; --i) {
        const Step &step = path.at(i);
        current = declarationBelow(current, step);
        if (current)
            continue;
        ZuVideNode *type = ZuVideNode::findNode(path.at(i + 1).typeDefinition);
        if (!type) {
            Trace::writeLine(
                u"Could not find InstanceDeclaration Node for %1"_s.arg(node->nodeId().toString()),
                Trace::Info);
            return;
        }
        current = declarationInType(type, step);
    }
    if (current)
        node->setInstanceDeclarationNode(current);
}

ZuVideNode *InstanceDeclarations::pathToTop(ZuVideNode *node, QList<Step> &path)
{
    constexpr qsizetype longestPath = 100; // a circle, or deeper than any type goes
    ZuVideNode *top = node;
    path.append({ top->browseName(), typeDefinition(top) });
    while ((top->nodeClass() & NodeClasses::Members) && path.size() < longestPath) {
        ZuVideNode *parent = top->modelParent();
        if (!parent)
            break;
        top = parent;
        path.append({ top->browseName(), typeDefinition(top) });
    }
    return top;
}

ZuVideNode *InstanceDeclarations::declarationBelow(ZuVideNode *parent, const Step &step)
{
    if (parent->nodeClass() & NodeClasses::Members)
        return findChild(parent, step.name);
    for (ZuVideNode *type : withSuperTypes(parent)) {
        if (ZuVideNode *child = findChild(type, step.name))
            return child;
        if (ZuVideNode *child = placeholder(type, step.typeDefinition))
            return child;
    }
    return nullptr;
}

ZuVideNode *InstanceDeclarations::declarationInType(ZuVideNode *type, const Step &step)
{
    for (ZuVideNode *superType : withSuperTypes(type)) {
        if (ZuVideNode *child = findChild(superType, step.name))
            return child;
    }
    for (ZuVideNode *superType : withSuperTypes(type)) {
        if (ZuVideNode *child = placeholder(superType, step.typeDefinition))
            return child;
    }
    return nullptr;
}

ZuVideNode *InstanceDeclarations::placeholder(ZuVideNode *type, const UaNodeId &typeDefinition)
{
    for (ZuVideNode *child : childrenOf(type).placeholders) {
        const UaNodeId &childType = this->typeDefinition(child);
        if (!childType.isNull() && ZuVideNode::isTypeOrSubtype(typeDefinition, childType))
            return child;
    }
    return nullptr;
}

const UaNodeId &InstanceDeclarations::typeDefinition(ZuVideNode *node)
{
    auto it = m_mapTypeDefinitions.find(node);
    if (it == m_mapTypeDefinitions.end())
        it = m_mapTypeDefinitions.insert(node, node->typeDefinitionId());
    return *it;
}

const QList<ZuVideNode *> &InstanceDeclarations::withSuperTypes(ZuVideNode *type)
{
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
        if (!children.byName.contains(child->browseName()))
            children.byName.insert(child->browseName(), child);
        if (Placeholders::isRule(child->modellingRule()))
            children.placeholders.append(child);
    }
    return *m_mapChildren.insert(parent, children);
}
