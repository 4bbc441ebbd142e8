#include "followedattributes.h"

#include "core/samevalue.h"
#include "services/historyconfiguration.h"
#include "services/holdingreference.h"

#include <tuple>

FollowedAttributes FollowedAttributes::of(const ZuVideNode *node)
{
    const UaReference *holder = node->hasModelParent() ? holdingReference(node) : nullptr;
    return {
        .referenceType = holder ? holder->referenceType() : UaNodeId(),
        .typeDefinition = node->typeDefinitionId(),
        .modellingRule = node->modellingRule(),
        .description = node->description(),
        .writeMask = node->writeMask(),
        .userWriteMask = node->userWriteMask(),
        .eventNotifier = node->eventNotifier(),
        .executable = node->executable(),
        .userExecutable = node->userExecutable(),
        .shape = ValueShape::of(node),
        .value = node->value(),
        .accessLevel = node->accessLevel(),
        .userAccessLevel = node->userAccessLevel(),
        .minimumSamplingInterval = node->minimumSamplingInterval(),
        .historizing = node->historizing(),
    };
}

FollowedAttributes FollowedAttributes::declaredFor(const ZuVideNode *node)
{
    const ZuVideNode *declaration = node->instanceDeclarationNode();
    const FollowedAttributes own = of(node);
    if (!declaration)
        return own;
    FollowedAttributes declared = of(declaration);
    declared.referenceType = own.referenceType;
    declared.typeDefinition = own.typeDefinition;
    declared.modellingRule = own.modellingRule;
    if (declared.shape.dataType != BaseNodeId::Argument) {
        declared.value = own.value;
        if (own.shape.isLengthOf(own.value))
            declared.shape.arrayDimensions = own.shape.arrayDimensions;
    }
    if (HistoryConfiguration::isConfigured(node)) {
        declared.accessLevel |= own.accessLevel & HistoryConfiguration::historyRead;
        declared.userAccessLevel |= own.userAccessLevel & HistoryConfiguration::historyRead;
    }
    return declared;
}

void FollowedAttributes::writeTo(ZuVideNode *node) const
{
    node->setDescription(description);
    node->setWriteMask(writeMask);
    node->setUserWriteMask(userWriteMask);
    node->setEventNotifier(eventNotifier);
    node->setExecutable(executable);
    node->setUserExecutable(userExecutable);
    if (node->nodeClass() != ZuVideNode::Variable)
        return;
    node->setValue(value);
    reshape(node, shape, {});
    node->setAccessLevel(accessLevel);
    node->setUserAccessLevel(userAccessLevel);
    node->setMinimumSamplingInterval(minimumSamplingInterval);
    node->setHistorizing(historizing);
}

bool FollowedAttributes::isSameAs(const FollowedAttributes &other) const
{
    const auto attributes = [](const FollowedAttributes &a) {
        return std::tie(a.referenceType, a.typeDefinition, a.modellingRule, a.description,
                        a.writeMask, a.userWriteMask, a.eventNotifier, a.executable,
                        a.userExecutable, a.shape, a.accessLevel, a.userAccessLevel,
                        a.minimumSamplingInterval, a.historizing);
    };
    return attributes(*this) == attributes(other) && isSameValue(value, other.value);
}
