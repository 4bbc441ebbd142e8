/*
 * Gives a new child its starting values, reads a child from a node and compares two of them. of()
 * builds on the constructor's values, so what it does not read keeps them.
 */
#include "childattributes.h"

#include "nodes/nodeclasses.h"

#include <tuple>

ChildAttributes::ChildAttributes()
{
    dataTypeId = BaseNodeId::Double;
    valueRank = -1;
    accessLevel = 3;
    userAccessLevel = 3;
    executable = true;
    userExecutable = true;
    containsNoLoops = true;
}

ChildAttributes ChildAttributes::of(const ZuVideNode *node)
{
    ChildAttributes child;
    child.read(node);
    child.nodeClass = node->nodeClass();
    child.namespaceIndex = node->nodeId().namespaceIndex();
    if (node->symbolicName() != node->browseName().name())
        child.storedSymbolicName = node->symbolicName();
    // The classes are bit flags, so one mask tests for several.
    if (child.nodeClass & NodeClasses::Instances)
        child.typeDefinitionId = node->typeDefinitionId();
    if (child.nodeClass & NodeClasses::Members)
        child.modellingRuleId = node->modellingRule();
    return child;
}

bool ChildAttributes::isSameAs(const ChildAttributes &other) const
{
    const auto others = [](const ChildAttributes &child) {
        // Fields added to this struct have to be listed here, or a change in them goes unnoticed;
        // changesSince() covers the inherited ones.
        return std::tie(child.nodeClass, child.namespaceIndex, child.storedSymbolicName,
                        child.referenceTypeId, child.typeDefinitionId, child.modellingRuleId);
    };
    return !changesSince(other) && others(*this) == others(other);
}
