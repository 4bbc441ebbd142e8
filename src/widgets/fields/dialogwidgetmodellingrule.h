#pragma once

#include "core/uanodeid.h"

#include <QComboBox>

class ZuVideNode;

/// Chooses a modelling rule. A new box starts with the rule that the last one ended with.
class DialogWidgetModellingRule : public QComboBox
{
    Q_OBJECT

public:
    explicit DialogWidgetModellingRule(QWidget *parent = nullptr);
    ~DialogWidgetModellingRule() override;

    /// Offers all rules and "None".
    void resetModellingRules();
    /// Offers Mandatory and Optional.
    void setOptionalBox();
    /// Chooses the rule used last, at first Mandatory.
    void readSettings();

    /// The null NodeId is "None". A rule that is not offered changes nothing.
    void setModellingRule(const UaNodeId &ruleId);
    [[nodiscard]] UaNodeId modellingRuleId() const;
    /// Null for "None".
    [[nodiscard]] ZuVideNode *modellingRuleBase() const;

protected:
    /// Replaces the entries by those of the rules that are loaded.
    void offer(const QList<UaNodeId> &ruleIds);

private:
    void choose(const QString &data);
};
