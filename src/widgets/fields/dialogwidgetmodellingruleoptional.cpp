/*
 * Narrows the offered rules to those that may replace the base rule; readSettings() must run last,
 * because it can choose only among entries already present.
 */
#include "dialogwidgetmodellingruleoptional.h"

DialogWidgetModellingRuleOptional::DialogWidgetModellingRuleOptional(const UaNodeId &baseRule,
                                                                     QWidget *parent)
    : DialogWidgetModellingRule(parent)
{
    if (baseRule == BaseNodeId::Optional)
        setOptionalBox();
    else if (baseRule == BaseNodeId::Mandatory)
        offer({ BaseNodeId::Mandatory });
    else
        clear();
    readSettings();
}

#include "moc_dialogwidgetmodellingruleoptional.cpp"
