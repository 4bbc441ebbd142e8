/*
 * Lets the user pick a template set and an output folder with two inputs that initLayout() builds
 * on its first call and reuses later. Until then the getters give empty strings and the page is
 * incomplete. A change in either input is passed on as completeChanged(), on which QWizard asks
 * isComplete() again.
 */
#include "abstracttemplatesetpage.h"

#include "widgets/darklabel.h"
#include "widgets/dialogwidgetdirectory.h"
#include "wizards/wizardwidgettemplateset.h"

#include <QVBoxLayout>

using namespace Qt::StringLiterals;

QString AbstractTemplateSetPage::templateSet() const
{
    return m_pChooser ? m_pChooser->templateSet() : QString();
}

QString AbstractTemplateSetPage::outputPath() const
{
    return m_pOutput ? m_pOutput->absolutePath() : QString();
}

bool AbstractTemplateSetPage::isComplete() const
{
    // The output field needs no check of its own, since initLayout() creates it before the
    // chooser.
    return m_pChooser && m_pChooser->isComplete() && m_pOutput->exists();
}

void AbstractTemplateSetPage::initLayout(const QString &templateSet, const QString &outputPath,
                                         const QString &projectFolder)
{
    if (!m_pOutput)
        m_pOutput = new DialogWidgetDirectory(outputPath.isEmpty() ? projectFolder : outputPath);
    m_pOutput->setBaseFolder(projectFolder);
    // On a later call only the base folder is renewed; building again would connect the signals
    // twice.
    if (m_pChooser)
        return;
    m_pChooser = new WizardWidgetTemplateSet(templateSet);
    m_pOutput->setObjectName(u"outputPath"_s);
    m_pOutput->setWhatsThis(tr("Choose the target directory of the generated code."));

    auto *layout = renewLayout<QVBoxLayout>();
    layout->addWidget(m_pChooser);
    layout->addWidget(new DarkLabel(tr("Output Directory for Generated Code"), this));
    layout->addWidget(m_pOutput);
    connect(m_pChooser, &WizardWidgetTemplateSet::completeChanged, this,
            &QWizardPage::completeChanged);
    connect(m_pOutput, &DialogWidgetFilename::sigFileChanged, this, &QWizardPage::completeChanged);
}

bool AbstractTemplateSetPage::hasProjectVariables() const
{
    return !projectWizard()->templateSetProject().projectVariables.isEmpty();
}

#include "moc_abstracttemplatesetpage.cpp"
