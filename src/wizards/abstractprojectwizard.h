#pragma once

#include "project/templatesetcache.h"
#include "project/templatesetproject.h"

#include <QWizard>

/// A wizard in which a template set is chosen.
class AbstractProjectWizard : public QWizard
{
    Q_OBJECT

public:
    explicit AbstractProjectWizard(QWidget *parent = nullptr);

    /// The file of the chosen set; empty while there is none.
    [[nodiscard]] virtual QString templateSet() const = 0;
    /// The one that the wizard started from.
    [[nodiscard]] virtual QString lastTemplateSet() const = 0;

    /// What the chosen file says. When it can't be read, a set without a file name that declares
    /// nothing.
    [[nodiscard]] TemplateSetProject templateSetProject() const;

private:
    void focusFirstInput();

    mutable TemplateSetCache m_templateSet;
};
