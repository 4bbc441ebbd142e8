#pragma once

#include "wizards/wizardwidgetmodel.h"

#include <QCheckBox>

/// A row whose check box the user can't change.
class WizardWidgetModelNoCheck final : public WizardWidgetModel
{
public:
    explicit WizardWidgetModelNoCheck(const QList<TemplateSetVariable> &variables,
                                      QWidget *parent = nullptr)
        : WizardWidgetModel(variables, parent)
    {
        checkBox()->setEnabled(false);
    }
};
