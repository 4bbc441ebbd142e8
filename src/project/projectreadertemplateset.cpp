/*
 * Builds a project in memory from a template set. createProject() makes an empty ProjectModel,
 * passes it through the static steps, which fill it from the set, and hands it to the caller as
 * its owner. The steps share no state but that project. Models are read through an importer, and
 * the project keeps an item even for a model whose reading failed.
 */
#include "projectreadertemplateset.h"

#include "core/usermessage.h"
#include "modelfiles/abstractimporter.h"
#include "project/projectmodel.h"
#include "project/templatesetproject.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

std::unique_ptr<ProjectModel> ProjectReaderTemplateSet::createProject(const TemplateSetProject &set,
                                                                      const QString &fileName) const
{
    auto project = std::make_unique<ProjectModel>();
    readVariables(project.get(), set);
    readStandardModels(project.get(), set);
    setDescription(project.get(), set);
    project->setDefaultTemplate(set.absoluteFilename(set.masterTemplate));

    // "demo.tt2setpro" becomes "demo_tmp.tt2pro". A name with another ending, or the same one in
    // capitals, is kept as it is.
    static constexpr auto suffix = ".tt2setpro"_L1;
    project->setProjectFile(
        fileName.endsWith(suffix) ? fileName.chopped(suffix.size()) + "_tmp.tt2pro"_L1 : fileName);
    return project;
}

void ProjectReaderTemplateSet::readVariables(ProjectModel *project, const TemplateSetProject &set)
{
    for (const TemplateSetVariable &variable : set.modelVariables)
        project->addVariable(variable);
}

void ProjectReaderTemplateSet::readStandardModels(ProjectModel *project,
                                                  const TemplateSetProject &set)
{
    // The position also picks the default variables of the model, so it must count the skipped
    // files, too.
    for (qsizetype i = 0; i < set.standardModels.size(); ++i) {
        const QString path = set.absoluteFilename(set.standardModels.at(i));
        if (!path.endsWith(".xml"_L1) && !path.endsWith(".ua"_L1))
            continue;
        const std::unique_ptr<AbstractImporter> reader = AbstractImporter::createReader(path);
        if (!reader) {
            UserMessage::showWarning(
                QCoreApplication::translate("ProjectReaderTemplateSet", "Invalid File"),
                QCoreApplication::translate("ProjectReaderTemplateSet", "Could not read file %1")
                    .arg(path));
            return;
        }

        const bool isLoaded = reader->readFile(path);
        auto item = std::make_unique<ProjectModelNodeModel>(path.section(u'/', -1), path,
                                                            reader->namespaceUri());
        // value() gives an empty map when the set has fewer maps than models.
        item->addVariables(set.defaultVariables.value(i));
        // A model that failed goes behind those listed so far: with two listed ones, its position
        // is 2.
        if (isLoaded)
            project->addStandardModel(std::move(item));
        else
            project->addUnloadedModel(int(project->listedModels().size()), std::move(item));
    }
}

void ProjectReaderTemplateSet::setDescription(ProjectModel *project, const TemplateSetProject &set)
{
    project->setDescription(set.description);
}
