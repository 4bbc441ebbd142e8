#pragma once

#include "widgets/fields/dialogwidgetmodellingrule.h"

/// Chooses among the modelling rules that may take the place of a declaration's rule.
class DialogWidgetModellingRuleOptional : public DialogWidgetModellingRule
{
    Q_OBJECT

public:
    /// Offers nothing unless the rule is Mandatory or Optional.
    explicit DialogWidgetModellingRuleOptional(const UaNodeId &baseRule, QWidget *parent = nullptr);
};
