#pragma once

#include "project/templatesetchooser.h"

class QWidget;

/// While it lives, the user mends a project whose template set is gone with the wizard.
class WizardTemplateSetChooser final : public TemplateSetChooser
{
public:
    explicit WizardTemplateSetChooser(QWidget *window);
    ~WizardTemplateSetChooser() override;
    Q_DISABLE_COPY_MOVE(WizardTemplateSetChooser)

    bool chooseTemplateSet(ProjectModel *project, const QMap<QString, QString> &variables) override;

private:
    QWidget *m_pWindow;
};
