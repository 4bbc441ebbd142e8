#include "childattributes.h"

#include "core/samevalue.h"
#include "nodes/nodeclasses.h"

static void readAttributesOfClass(ChildAttributes &child, const ZuVideNode *node)
{
    switch (node->nodeClass()) {
    case ZuVideNode::Object:
        child.eventNotifier = node->eventNotifier();
        break;
    case ZuVideNode::Variable:
        child.accessLevel = node->accessLevel();
        child.userAccessLevel = node->userAccessLevel();
        child.minimumSamplingInterval = node->minimumSamplingInterval();
        child.historizing = node->historizing();
        break;
    case ZuVideNode::Method:
        child.executable = node->executable();
        child.userExecutable = node->userExecutable();
        break;
    case ZuVideNode::ReferenceType:
        child.symmetric = node->symmetric();
        child.inverseName = node->inverseName();
        break;
    case ZuVideNode::View:
        child.containsNoLoops = node->containsNoLoops();
        child.eventNotifier = node->eventNotifier();
        break;
    default:
        break;
    }
}

ChildAttributes ChildAttributes::of(const ZuVideNode *node)
{
    ChildAttributes child;
    child.nodeClass = node->nodeClass();
    child.namespaceIndex = node->nodeId().namespaceIndex();
    child.displayName = node->displayName();
    child.browseName = node->browseName();
    if (node->symbolicName() != node->browseName().name())
        child.storedSymbolicName = node->symbolicName();
    child.description = node->description();
    child.writeMask = node->writeMask();
    child.userWriteMask = node->userWriteMask();
    child.value = node->value();

    if (child.nodeClass & NodeClasses::Instances)
        child.typeDefinitionId = node->typeDefinitionId();
    if (child.nodeClass & NodeClasses::Members)
        child.modellingRuleId = node->modellingRule();
    if (child.nodeClass & NodeClasses::Types)
        child.isAbstract = node->isAbstract();
    if (child.nodeClass & NodeClasses::Values) {
        child.dataTypeId = node->dataTypeId();
        child.valueRank = node->valueRank();
        child.arrayDimensions = node->arrayDimensions();
    }
    readAttributesOfClass(child, node);
    return child;
}

bool ChildAttributes::isSameAs(const ChildAttributes &other) const
{
    if (!isSameValue(value, other.value)
        || !isSameValue(UaValue(minimumSamplingInterval), UaValue(other.minimumSamplingInterval)))
        return false;

    const auto withoutNumbers = [](ChildAttributes child) {
        child.value = UaValue();
        child.minimumSamplingInterval = 0.0;
        return child;
    };
    return withoutNumbers(*this) == withoutNumbers(other);
}
