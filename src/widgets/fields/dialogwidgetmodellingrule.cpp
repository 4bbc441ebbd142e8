/*
 * Offers modelling rules in a combo box, each with the text of its NodeId as item data, and
 * remembers the choice in the settings. The constructor fills the box and then selects the stored
 * rule, or Mandatory if none is stored. The destructor stores the current one, so the box that is
 * destroyed last decides.
 */
#include "dialogwidgetmodellingrule.h"

#include "core/quorvanesettings.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

static constexpr auto lastRuleKey = "ModellingRule/ModellingRuleId"_L1;
/// Not the text of the null NodeId, so that a new box never starts with "None".
static constexpr auto noRule = "0:0"_L1;

DialogWidgetModellingRule::DialogWidgetModellingRule(QWidget *parent)
    : QComboBox(parent)
{
    setMinimumContentsLength(8); // else a long entry makes it cover the next cells
    resetModellingRules();
    readSettings();
}

DialogWidgetModellingRule::~DialogWidgetModellingRule()
{
    SettingsStore settings;
    const QString rule = modellingRuleId().toString();
    if (settings.value(lastRuleKey).toString() != rule) // writing costs more than the whole box
        settings.setValue(lastRuleKey, rule);
}

void DialogWidgetModellingRule::resetModellingRules()
{
    offer({ BaseNodeId::Mandatory, BaseNodeId::Optional, BaseNodeId::MandatoryPlaceholder,
            BaseNodeId::OptionalPlaceholder });
    addItem(tr("None"), QString(noRule));
}

void DialogWidgetModellingRule::setOptionalBox()
{
    // Replaces all entries, "None" too. The earlier choice is lost, and the first entry added
    // becomes the current one.
    offer({ BaseNodeId::Mandatory, BaseNodeId::Optional });
}

void DialogWidgetModellingRule::readSettings()
{
    choose(
        SettingsStore().value(lastRuleKey, UaNodeId(BaseNodeId::Mandatory).toString()).toString());
}

void DialogWidgetModellingRule::setModellingRule(const UaNodeId &ruleId)
{
    // The text of a null NodeId is in no entry, so choose() would ignore it.
    choose(ruleId.isNull() ? noRule : ruleId.toString());
}

UaNodeId DialogWidgetModellingRule::modellingRuleId() const
{
    return currentIndex() < 0 ? UaNodeId() : UaNodeId::fromString(currentData().toString());
}

ZuVideNode *DialogWidgetModellingRule::modellingRuleBase() const
{
    return ZuVideNode::findNode(modellingRuleId());
}

void DialogWidgetModellingRule::offer(const QList<UaNodeId> &ruleIds)
{
    clear();
    for (const UaNodeId &ruleId : ruleIds) {
        // A rule without a node is left out, so a row says nothing about the rule.
        if (const ZuVideNode *rule = ZuVideNode::findNode(ruleId))
            addItem(rule->displayName().text(), ruleId.toString());
    }
}

void DialogWidgetModellingRule::choose(const QString &data)
{
    // For a missing entry, findData() gives -1, which would clear the selection.
    if (const int row = findData(data); row >= 0)
        setCurrentIndex(row);
}

#include "moc_dialogwidgetmodellingrule.cpp"
