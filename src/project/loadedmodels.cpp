/*
 * Holds the steps that follow the loading of models and those that wipe them out.
 * completeLoadedModels() collects the namespace indices of models marked with lost references,
 * passes them on for the report on missing nodes, and then completes the type dictionaries.
 * clearLoadedModels() empties the shared registries, nodes before the categories and users they
 * refer to.
 */
#include "loadedmodels.h"

#include "core/knownfiles.h"
#include "nodes/awaitedreferences.h"
#include "nodes/categoryfactory.h"
#include "nodes/uadatatype.h"
#include "nodes/usermanagerment.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/typedictionaries.h"
#include "services/checks/missingnodes.h"
#include "services/models/modifiednamespaces.h"

void completeLoadedModels()
{
    std::set<quint16> withLostReferences;
    // Without a current project the set stays empty, and the report still runs.
    if (const ProjectModel *project = ProjectModel::current()) {
        for (const ProjectModelNodeModel *model : project->models()) {
            if (model->hasLostReferences())
                withLostReferences.insert(quint16(model->namespaceIndex()));
        }
    }
    MissingNodes::report(withLostReferences);
    TypeDictionaries::completeModels();
}

void clearLoadedModels()
{
    AwaitedReferences::clear();
    ZuVideNode::deleteAll();
    UaNodeId::deleteNamespaces();
    UaDataType::ms_lstNamespaces.clear();
    // Nodes know their categories, and their access rights the users.
    CategoryFactory::createInstace()->deleteCategories();
    UserManagerment::deleteInstances();
    ModelLocking::deleteInstance();
    ModifiedNamespaces::deleteInstance();
    KnownFiles::forgetAll();
}
