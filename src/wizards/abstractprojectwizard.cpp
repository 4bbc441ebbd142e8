#include "abstractprojectwizard.h"

#include <QScreen>

AbstractProjectWizard::AbstractProjectWizard(QWidget *parent)
    : QWizard(parent)
{
    setWizardStyle(ClassicStyle);
    constexpr int leastWidth = 800;
    setMinimumWidth(leastWidth);
    // In lines of text. It has room for the file names and URIs of the official models.
    constexpr QSize startSize(84, 40);
    resize((startSize * fontMetrics().height()).boundedTo(screen()->availableSize() * 0.95));
    connect(this, &QWizard::currentIdChanged, this, &AbstractProjectWizard::focusFirstInput);
}

TemplateSetProject AbstractProjectWizard::templateSetProject() const
{
    const TemplateSetProject *set = m_templateSet.read(templateSet());
    return set ? *set : TemplateSetProject();
}

/// QWizard would take a disabled one, and gives up looking behind a long list of models.
void AbstractProjectWizard::focusFirstInput()
{
    const QWizardPage *page = currentPage();
    if (!page)
        return;
    for (QWidget *input = page->nextInFocusChain(); input != page;
         input = input->nextInFocusChain()) {
        if (page->isAncestorOf(input) && input->isEnabled()
            && (input->focusPolicy() & Qt::TabFocus) != 0) {
            input->setFocus();
            return;
        }
    }
}

#include "moc_abstractprojectwizard.cpp"
