#include "declaredchildren.h"

#include "nodes/forwardreferences.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/declaredplaces.h"
#include "services/instantiator.h"
#include "services/nodedeletion.h"
#include "services/referenceediting.h"

#include <set>

static void markWithChildren(ZuVideNode *node)
{
    ReferenceEditing::markWithReferences(node);
    for (const ZuVideNode *child : Instantiator::childNodes(node))
        ReferenceEditing::markWithReferences(child);
    for (const QPointer<ZuVideNode> &child : node->modelChildrenAll())
        ReferenceEditing::markWithReferences(child); // some are held by other kinds of reference
}

QList<DeclaredChildren::Child> DeclaredChildren::of(ZuVideNode *holder)
{
    QList<Child> children;
    std::set<UaQualifiedName> names;
    for (const ZuVideNode *type : withSuperTypes(holder)) {
        for (const auto &reference : forwardReferences(type, BaseNodeId::Aggregates)) {
            if (names.insert(reference->target()->browseName()).second)
                children.append({ reference->target(), reference->referenceType() });
        }
    }
    return children;
}

ZuVideNode *DeclaredChildren::holderFor(ZuVideNode *instance)
{
    return instance->hasModelParent() ? DeclaredPlaces().of(instance).nearest()
                                      : ZuVideNode::findNode(instance->typeDefinitionId());
}

ZuVideNode *DeclaredChildren::find(const ZuVideNode *instance, const ZuVideNode *declaration)
{
    ZuVideNode *child
        = forwardTarget(instance, BaseNodeId::Aggregates, Placeholders::partName(declaration));
    return child ? child
                 : forwardTarget(instance, BaseNodeId::Aggregates, declaration->browseName());
}

void DeclaredChildren::add(ZuVideNode *instance, const Child &child)
{
    if (find(instance, child.declaration))
        return;
    Instantiator::createComponentsRecursive(instance, child.declaration, child.referenceType, false,
                                            false);
    if (ZuVideNode *created = find(instance, child.declaration))
        markWithChildren(created);
}

void DeclaredChildren::remove(ZuVideNode *instance, const ZuVideNode *declaration)
{
    const ZuVideNode *child = find(instance, declaration);
    for (const auto &reference : forwardReferences(instance, BaseNodeId::Aggregates)) {
        if (reference->target() != child)
            continue;
        if (NodeDeletion::goesWithHolder(reference)) {
            markWithChildren(reference->target());
            NodeDeletion::deleteWithChildren(reference->target());
            return;
        }
        ReferenceEditing::remove(reference);
    }
}
