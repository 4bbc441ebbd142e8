/*
 * Recognises the configuration object among a node's references and switches the HistoryRead bit
 * in both access levels, on the node itself and, for a mandatory configuration, on its followers.
 */
#include "historyconfiguration.h"

#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "services/models/editablemodel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

UaQualifiedName HistoryConfiguration::standardName()
{
    return { u"HA Configuration"_s, 0 };
}

bool HistoryConfiguration::isConfigured(const ZuVideNode *node)
{
    return std::ranges::any_of(node->outgoingReferences(), [](const UaReference *reference) {
        return reference->target()
            && Instantiator::isHistoricalDataConfiguration(reference->target(),
                                                           reference->referenceType());
    });
}

void HistoryConfiguration::setHistoryRead(ZuVideNode *node, bool readable, NodeEdit &edit)
{
    // Followers are not filtered before they get here, so this test must stay: it keeps locked
    // models and other node classes untouched.
    if (node->nodeClass() != ZuVideNode::Variable || !isInEditableModel(node))
        return;
    // 0x01 becomes 0x05 when set, and 0x05 becomes 0x01 when cleared; other bits stay.
    const auto adjusted = [=](quint8 level) {
        return quint8(readable ? level | historyRead : level & ~historyRead);
    };
    node->setAccessLevel(adjusted(node->accessLevel()));
    node->setUserAccessLevel(adjusted(node->userAccessLevel()));
    edit.touch(node);
}

void HistoryConfiguration::allowHistoryRead(const ZuVideNode *configuration, NodeEdit &edit)
{
    ZuVideNode *configured = configuration->modelParent();
    if (!configured)
        return;
    setHistoryRead(configured, true, edit);
    if (configuration->modellingRule() != BaseNodeId::Mandatory)
        return;
    for (ZuVideNode *follower : NodeEdit::followersOf(configured))
        setHistoryRead(follower, true, edit);
}
