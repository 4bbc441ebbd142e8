/*
 * Follows a project with all offered base models from the wizard to the disk and back, and prints
 * a time for the page of models, for putting the project together and for opening it. The steps
 * depend on each other: the project has to be saved before there is a file to read.
 */
#include "bench/wizards.h"

#include "bench/measure.h"
#include "project/loadedmodels.h"
#include "project/projectreader.h"
#include "wizards/wizardproject.h"
#include "wizards/wizardwidgetmodel.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

void benchWizards()
{
    WizardProject wizard([] { return true; });
    wizard.show();
    wizard.setField(u"ProjectName"_s, u"all"_s);
    wizard.setField(u"FileName"_s, u"all"_s);
    wizard.next();
    QCoreApplication::processEvents();
    QElapsedTimer lap;
    lap.start();
    wizard.next();
    QCoreApplication::processEvents();
    const QList<WizardWidgetModel *> rows = wizard.findChildren<WizardWidgetModel *>();
    std::printf("New project with %d base models\n", int(rows.size()));
    printLap("  show the page of base models", lap);

    for (WizardWidgetModel *row : rows)
        row->setChosen(true);
    // Started again, so choosing the rows does not count.
    lap.start();
    std::unique_ptr<ProjectModel> project = wizard.projectModel();
    printLap("  put the project together", lap);
    // Without a saved project there is nothing to open, so the last figure is left out.
    if (!project || !project->save())
        return;

    const QString file = project->projectFile();
    // The project goes before the loaded models are cleared, and both before the file is read, so
    // that the models have to be loaded anew.
    project.reset();
    clearLoadedModels();
    lap.start();
    project = ProjectReader().readProjectFile(file);
    printLap("  open it", lap);
    project.reset();
    clearLoadedModels();
}
