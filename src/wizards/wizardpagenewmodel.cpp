/*
 * Lets the user describe a new model and turns the fields into a model node with its namespace.
 * enter() builds the form anew, so the fields exist from the first visit on and are replaced at
 * the next. A typed model name runs through sltModelNameChanged() into the file name and the URI,
 * whose changes emit completeChanged, which refreshes the required marks. The page is complete in
 * two states: left empty where that is allowed, or with a model that newModel() accepts.
 */
#include "wizardpagenewmodel.h"

#include "core/namespaceglobals.h"
#include "core/uanodeid.h"
#include "project/modelnames.h"
#include "project/projectmodelnodemodel.h"
#include "widgets/dialogwidgetdirectory.h"
#include "widgets/fieldstyle.h"
#include "widgets/variableeditors.h"
#include "wizards/wizardproject.h"

#include <QDir>
#include <QGridLayout>
#include <QLineEdit>
#include <QPushButton>

using namespace Qt::StringLiterals;

WizardPageNewModel::WizardPageNewModel(WizardProject *wizard)
    : AbstractWizardPage(wizard)
    , m_pWizard(wizard)
{
    setTitle(tr("New Model"));
    // Made once here because the page outlives its fields; in enter() each visit would add another
    // connection.
    connect(this, &QWizardPage::completeChanged, this, &WizardPageNewModel::sltShowRequired);
}

bool WizardPageNewModel::newModel() const
{
    // isVisited() comes first, since the field pointers are null until enter() has run.
    if (!isVisited() || m_pFilename->text().trimmed().isEmpty() || namespaceUri().isEmpty())
        return false;
    // The folder is checked as well as the location because the file name may hold a folder of its
    // own: with "sub/pump" the location can exist while "sub" in it does not.
    return m_pLocation->exists() && QFileInfo(modelFilename()).dir().exists()
        && !m_pWizard->exists(namespaceUri()) && !m_pWizard->isBaseModelFile(modelFilename())
        && m_pVariables->isComplete();
}

QString WizardPageNewModel::namespaceUri() const
{
    return m_pUri->text().trimmed();
}

QString WizardPageNewModel::modelFilename() const
{
    const QString name = m_pFilename->text().trimmed(); // as a project file gives it back
    return QDir::cleanPath(m_pLocation->absolutePath() + ModelNames::withSuffix(name));
}

std::unique_ptr<ProjectModelNodeModel> WizardPageNewModel::modelNode() const
{
    if (!newModel())
        return nullptr;
    // The first index is that of the base model, with or without it.
    for (const QString &uri : { QString(NamespaceGlobals::OPC_UA), namespaceUri() }) {
        if (UaNodeId::namespaceIndex(uri) < 0)
            UaNodeId::createNamespaces(uri);
    }
    auto model = std::make_unique<ProjectModelNodeModel>(QFileInfo(modelFilename()).fileName(),
                                                         modelFilename(), namespaceUri());
    model->addVariables(m_pVariables->values());
    return model;
}

bool WizardPageNewModel::isDeclined() const
{
    // A file name of blanks alone is not empty here, yet newModel() trims it to nothing, so the
    // page then stays incomplete.
    return isVisited() && m_pFilename->text().isEmpty() && namespaceUri().isEmpty()
        && m_pWizard->numberOfNonStandardModels() > 0;
}

bool WizardPageNewModel::isComplete() const
{
    return isDeclined() || newModel();
}

void WizardPageNewModel::enter()
{
    auto *grid = renewLayout<QGridLayout>();
    addModelRows(grid);
    m_pVariables
        = new VariableEditors(m_pWizard->templateSetProject().modelVariables, grid->parentWidget());
    for (const auto &[variable, editor] : m_pVariables->editors())
        addRow(grid, variable.shortDescription().trimmed(), editor, variable.description);
    addNoModelButton(grid);

    // Must come before the model name is set: setText() emits textChanged, and a flag left from
    // the last visit would keep sltModelNameChanged() from filling in the proposals.
    m_bFilenameEdited = false;
    m_bUriEdited = false;
    m_pModelName->setText(field(u"ProjectName"_s).toString());
    m_pModelName->selectAll();
    // Connected after the fields are filled, so the marks are set once, by the call at the end.
    connect(m_pFilename, &QLineEdit::textChanged, this, &QWizardPage::completeChanged);
    connect(m_pLocation, &DialogWidgetFilename::sigFileChanged, this,
            &QWizardPage::completeChanged);
    connect(m_pUri, &QLineEdit::textChanged, this, &QWizardPage::completeChanged);
    connect(m_pVariables, &VariableEditors::edited, this, &QWizardPage::completeChanged);
    sltShowRequired();
}

void WizardPageNewModel::addModelRows(QGridLayout *grid)
{
    m_pModelName = new QLineEdit;
    m_pModelName->setObjectName(u"modelName"_s);
    addRow(grid, tr("Model Name"), m_pModelName,
           tr("Name of the Model. When this field is edited, the file name and the Namespace URI "
              "are generated automatically"));
    m_pFilename = new QLineEdit;
    m_pFilename->setObjectName(u"fileName"_s);
    addRow(grid, tr("File Name"), m_pFilename, tr("File name of the new model"));
    m_pLocation = new DialogWidgetDirectory(m_pWizard->projectPath());
    m_pLocation->setObjectName(u"location"_s);
    addRow(grid, tr("Location"), m_pLocation, tr("Location of the new model file"));
    m_pUri = new QLineEdit;
    m_pUri->setObjectName(u"namespaceUri"_s);
    addRow(grid, tr("Namespace URI"), m_pUri, tr("Unique Resource Identifier"));

    connect(m_pModelName, &QLineEdit::textChanged, this, &WizardPageNewModel::sltModelNameChanged);
    // textEdited comes from typing and not from setText(), so a proposal does not count as the
    // user's own input.
    connect(m_pFilename, &QLineEdit::textEdited, this, [this] { m_bFilenameEdited = true; });
    connect(m_pFilename, &QLineEdit::textChanged, this,
            [this] { FieldStyle::showFolderOf(m_pFilename, modelFilename()); });
    connect(m_pUri, &QLineEdit::textEdited, this, [this] { m_bUriEdited = true; });
}

/// Only a project with a model beyond those of its template set can do without a new one.
void WizardPageNewModel::addNoModelButton(QGridLayout *grid)
{
    if (m_pWizard->numberOfNonStandardModels() == 0)
        return;
    auto *button = new QPushButton(tr("No new model"));
    // Otherwise Enter in a field could press this button and empty the form.
    button->setAutoDefault(false);
    button->setWhatsThis(tr("Do not create a new model"));
    grid->addWidget(button, grid->rowCount(), 1, Qt::AlignRight);
    connect(button, &QPushButton::clicked, this, &WizardPageNewModel::sltNoNewModel);
}

void WizardPageNewModel::sltModelNameChanged(const QString &name)
{
    // The two fields stop following separately: once the user has typed a file name, a new model
    // name still changes the URI.
    if (!m_bFilenameEdited)
        m_pFilename->setText(ModelNames::proposedFileName(name));
    if (!m_bUriEdited)
        m_pUri->setText(ModelNames::proposedUri(name));
}

void WizardPageNewModel::sltShowRequired()
{
    const bool isRequired = !isDeclined();
    FieldStyle::showRequired(m_pFilename, isRequired);
    FieldStyle::showRequired(m_pUri, isRequired);
    m_pVariables->setRequired(isRequired);
}

void WizardPageNewModel::sltNoNewModel()
{
    // The model name goes first: emptying it makes sltModelNameChanged() write proposals into the
    // other two, which are then emptied in turn.
    for (QLineEdit *field : { m_pModelName, m_pFilename, m_pUri })
        field->setText({});
}

#include "moc_wizardpagenewmodel.cpp"
