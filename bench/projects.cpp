/*
 * Times work on whole projects: putting a new one together in the wizard, and opening, querying
 * and saving one that holds copies of the companion models. The two parts run one after the other
 * and print their figures as they go. Both release their project first and clear the loaded models
 * after it, so the second part does not start with the models of the first.
 */
#include "bench/groups.h"
#include "bench/measure.h"
#include "project/modellocking.h"
#include "support/testproject.h"
#include "wizards/wizardproject.h"
#include "wizards/wizardwidgetmodel.h"

using namespace Qt::StringLiterals;

namespace {

void benchWizard()
{
    std::puts("A new project with all official models");
    WizardProject wizard([] { return true; });
    wizard.show();
    wizard.setField(u"ProjectName"_s, u"all"_s);
    wizard.setField(u"FileName"_s, u"all"_s);
    wizard.next();
    paint();
    // Starts after the first page has been left and painted, so the figure covers only the change
    // to the page of base models.
    const Stopwatch watch;
    wizard.next();
    paint();
    printTime("show the page of base models", watch.milliseconds());

    for (WizardWidgetModel *row : wizard.findChildren<WizardWidgetModel *>())
        row->setChosen(true);
    // Declared outside the timed function, so the project outlives it and its destruction is not
    // counted.
    std::unique_ptr<ProjectModel> project;
    printTime("put the project together", timeOf([&] { project = wizard.projectModel(); }));
    project.reset();
    clearLoadedModels();
}

void askForEveryNode()
{
    const ModelLocking *locking = ModelLocking::createInstace();
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes())
        keep(locking->canEditNode(node));
}

/// Copies are not locked for good.
void benchCopies()
{
    std::puts("A project with copies of the companion models");
    const QTemporaryDir folder;
    const QString file
        = TestProject::writeProject(folder.path(), { .copies = TestProject::companionModels() });
    std::unique_ptr<ProjectModel> project;
    printTime("open", timeOf([&] { project = ProjectReader().readProjectFile(file); }));

    // Namespace 0 is left out. The locks have to be set before the nodes are queried, since the
    // next figure is about nodes below locked models.
    for (int index = 1; index < UaNodeId::namespaceNumber(); ++index)
        keep(ModelLocking::createInstace()->lockModel(quint16(index)));
    printTime("ask for every node below locked models", timeOf(askForEveryNode));
    printTime("save", timeOf([&] { keep(project->save()); }));
    project.reset();
    clearLoadedModels();
}

} // namespace

void benchProjects()
{
    benchWizard();
    benchCopies();
}
