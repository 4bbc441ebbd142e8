/*
 * Gathers the choices of five pages and builds a loaded project from them. accept() settles
 * whether an existing model file may be overwritten; projectModel() then closes the open project,
 * creates the new one, loads the ticked base models and adds the user's own model last. The pages
 * reach each other's choices through the getters here, so that a new model can be checked against
 * the base models. The destructor stores the choices for the next run.
 */
#include "wizardproject.h"

#include "core/filepaths.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "project/loadedmodels.h"
#include "project/modelloader.h"
#include "project/modelnames.h"
#include "project/nodesetconversion.h"
#include "project/projectmodel.h"
#include "services/models/modifiednamespaces.h"
#include "widgets/waitcursor.h"
#include "wizards/wizardpagecode.h"
#include "wizards/wizardpageexistingmodels.h"
#include "wizards/wizardpageflags.h"
#include "wizards/wizardpagenewmodel.h"
#include "wizards/wizardpageprojectname.h"
#include "wizards/wizardwidgetmodel.h"

#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

// Members are initialised in the order of their declaration, so m_settings must stay declared
// before the pages: the name page takes its project path, and the models page gets a pointer to
// it.
WizardProject::WizardProject(std::function<bool()> clearProject, QWidget *parent)
    : AbstractProjectWizard(parent)
    , m_clearProject(std::move(clearProject))
    , m_settings(WizardSettings::read())
    , m_pNamePage(new WizardPageProjectName(m_settings.projectPath, this))
    , m_pCodePage(new WizardPageCode(this))
    , m_pFlagsPage(new WizardPageFlags(this))
    , m_pModelsPage(new WizardPageExistingModels(&m_settings, this))
    , m_pNewModelPage(new WizardPageNewModel(this))
{
    setWindowTitle(tr("New Quorvane Project"));
    setPixmap(WatermarkPixmap, QPixmap(u":/icons/velmora.ico"_s));
    setPage(ProjectNamePage, m_pNamePage);
    setPage(CodePage, m_pCodePage);
    setPage(FlagsPage, m_pFlagsPage);
    setPage(ExistingModelsPage, m_pModelsPage);
    setPage(NewModelPage, m_pNewModelPage);
}

WizardProject::~WizardProject()
{
    // The pages are children of the wizard and are deleted after this body, so they can still be
    // asked here.
    writeSettings();
}

std::unique_ptr<ProjectModel> WizardProject::projectModel()
{
    if (!m_clearProject())
        return nullptr;
    const WaitCursor cursor;
    std::unique_ptr<ProjectModel> project = createProject();
    if (!loadBaseModels(project.get())) {
        // Drops the half-filled project first and then the models that were loaded before the
        // failure.
        project.reset();
        clearLoadedModels();
        return nullptr;
    }
    // Comes after the base models so that the new model's namespace gets an index above theirs.
    addNewModel(project.get());
    return project;
}

void WizardProject::accept()
{
    using enum UserMessage::Answer;
    // Without a new model no file would be written over, so the list stays empty and no question
    // is asked.
    const QStringList taken = m_pNewModelPage->newModel()
        ? ModelNames::takenNames(m_pNewModelPage->modelFilename())
        : QStringList();
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = tr("Model already exists"),
        .text = tr("The model file %1 already exists. Do you want to overwrite this file?")
                    .arg(taken.join(", "_L1)),
        .answers = { Yes, No },
        .harmlessAnswer = No
    };
    // After any other answer the base class is not called, and the wizard stays open.
    if (taken.isEmpty() || question.show() == Yes)
        AbstractProjectWizard::accept();
}

QString WizardProject::templateSet() const
{
    return m_pCodePage->templateSet();
}

QString WizardProject::projectPath() const
{
    return m_pNamePage->projectPath();
}

int WizardProject::numberOfNonStandardModels() const
{
    return m_pModelsPage->numberOfNonStandardModels();
}

bool WizardProject::exists(const QString &namespaceUri) const
{
    return std::ranges::any_of(
        m_pModelsPage->chosenModelWidgets(),
        [&](const WizardWidgetModel *row) { return row->namespaceUri() == namespaceUri; });
}

bool WizardProject::isBaseModelFile(const QString &path) const
{
    // Both paths are made canonical, so two spellings of the same file match. The rows are
    // compared by the file that holds the model after conversion, which is the one a new model
    // would collide with.
    const QString file = FilePaths::canonicalPath(path);
    return std::ranges::any_of(
        m_pModelsPage->chosenModelWidgets(), [&](const WizardWidgetModel *row) {
            return FilePaths::canonicalPath(NodeSetConversion::modelFileBeside(row->filename()))
                == file;
        });
}

std::unique_ptr<ProjectModel> WizardProject::createProject() const
{
    auto project = std::make_unique<ProjectModel>();
    project->setProjectFile(m_pNamePage->projectFileame());
    project->setName(m_pNamePage->projectName());
    project->setOutputPath(m_pCodePage->outputPath());
    project->useTemplateSet(templateSetProject());
    project->setTemplateSet(templateSet()); // also one that can't be read any more
    project->setProjectVariables(m_pFlagsPage->variables());
    return project;
}

bool WizardProject::loadBaseModels(ProjectModel *project) const
{
    const QList<WizardWidgetModel *> rows = m_pModelsPage->chosenModelWidgets();
    QStringList files;
    for (const WizardWidgetModel *row : rows)
        files.append(row->filename());
    // The files are loaded in one call, and the variables follow in a second pass because the
    // models don't exist before.
    ModelLoader loader(project);
    if (!loader.load(files))
        return false;
    for (const WizardWidgetModel *row : rows) {
        // A row for which the loader has no model is passed over.
        if (ProjectModelNodeModel *model = loader.model(row->filename()))
            model->addVariables(row->variables());
    }
    loader.lockIncompleteModels();
    return true;
}

void WizardProject::addNewModel(ProjectModel *project) const
{
    std::unique_ptr<ProjectModelNodeModel> created = m_pNewModelPage->modelNode();
    ProjectModelNodeModel *model = created ? project->addModel(std::move(created)) : nullptr;
    // Null when the page describes no new model, and also when the project did not take it.
    if (!model)
        return;
    Trace::writeLine(u"Model %1 created"_s.arg(model->fileName()), Trace::Info);
    model->setGenerate(true);
    model->setColor(Qt::darkGreen);
    ModifiedNamespaces::createInstance()->namespaceMofified(quint16(model->namespaceIndex()));
}

void WizardProject::writeSettings()
{
    // Cuts off the last part of the path: "/home/a/plant" gives "/home/a".
    m_settings.projectPath = m_pNamePage->projectFileame().section(u'/', 0, -2);
    // If the page was not reached, the values of the last run are kept.
    if (m_pCodePage->isVisited()) {
        m_settings.outputPath = m_pCodePage->outputPath();
        m_settings.lastTemplateSet = templateSet();
    }
    if (m_pNewModelPage->newModel())
        m_settings.lastModelPath = QFileInfo(m_pNewModelPage->modelFilename()).path();
    // Variables are remembered after "Finish" only. insert() merges them into the stored ones:
    // values of the same name are replaced, others stay.
    if (result() == Accepted) {
        for (const WizardWidgetModel *row : m_pModelsPage->chosenModelWidgets())
            m_settings.modelVariables[row->filename()].insert(row->variables());
    }
    const ProjectModel *project = ProjectModel::current();
    // Changes the list in place, so that the next run offers the converted file, unless the
    // current project uses the listed file itself.
    for (QString &file : m_settings.userModels) {
        if (!project
            || !project->isModelFile(file)) // the user may have kept an older file beside it
            file = NodeSetConversion::modelFileBeside(file);
    }
    m_settings.write();
}

#include "moc_wizardproject.cpp"
