#include "abstractprojectwizard.h"

#include <QScreen>

static constexpr int leastWidth = 800;
/// In lines of text. It has room for the file names and URIs of the official models.
static constexpr QSize startSize(76, 40);

AbstractProjectWizard::AbstractProjectWizard(QWidget *parent)
    : QWizard(parent)
{
    setWizardStyle(ClassicStyle);
    setMinimumWidth(leastWidth);
    resize((startSize * fontMetrics().height()).boundedTo(screen()->availableSize() * 0.95));
}

TemplateSetProject AbstractProjectWizard::templateSetProject() const
{
    const TemplateSetProject *set = m_templateSet.read(templateSet());
    return set ? *set : TemplateSetProject();
}

#include "moc_abstractprojectwizard.cpp"
