/*
 * Connects the commands of the window to the slots that carry them out. Some slots belong to parts
 * that the window already holds, some to the window itself, and the rest to handler objects that
 * are created here and reached later through their connections alone. The signals of these
 * handlers are joined in the same place, so that a change made by a command reaches the window,
 * the selection views, the change propagation or the model tree. The parts, the menus and the
 * central views must exist before, because their pointers are used at once.
 */
#include "app/centralviews.h"
#include "app/changepropagation.h"
#include "app/codegeneration.h"
#include "app/exportcommands.h"
#include "app/help.h"
#include "app/mainwindow.h"
#include "app/modelcommands.h"
#include "app/modellistcommands.h"
#include "app/modelrepair.h"
#include "app/nodedocuments.h"
#include "app/nodeeditcommands.h"
#include "app/nodesearch.h"
#include "app/projectlifecycle.h"
#include "app/selectionviews.h"
#include "app/settingscommands.h"
#include "app/updatecheck.h"
#include "nodes/zuvidenode.h"
#include "tree/treeview.h"

#include <QMenu>
#include <QStatusBar>

// Must run once for a window: a second run would create the handlers again and double the plain
// connections, so that one click on a recent project would load it twice. The order of the calls
// is free, since none of them sets a member that another one uses.
void MainWindow::connectCommands()
{
    connectProjectCommands();
    connectEditCommands();
    connectHelpCommands();
    connectDocumentCommands();
    connectNodeEditCommands();
    connectModelCommands();
    connectModelListCommands();
    connectExportCommands();
    connectSettingsCommands();
}

void MainWindow::connectProjectCommands()
{
    using enum Command;
    // Goes through close() and not straight to the end of the program, so closeEvent() runs as it
    // does when the user closes the window.
    m_commands.connectTo(Quit, this, &QWidget::close);
    m_commands.connectTo(NewProject, m_pLifeCycle, &ProjectLifeCycle::sltNewProjectWizard);
    m_commands.connectTo(ProjectSettings, m_pLifeCycle, &ProjectLifeCycle::sltChangeTemplateSet);
    m_commands.connectTo(OpenProject, m_pLifeCycle, &ProjectLifeCycle::sltLoadProject);
    m_commands.connectTo(SaveProjectAs, m_pLifeCycle, &ProjectLifeCycle::sltSaveProjectAs);
    m_commands.connectTo(SaveAll, m_pLifeCycle, &ProjectLifeCycle::sltSaveAll);
    // One connection serves the whole menu: QMenu::triggered hands over the chosen action, so
    // entries can come and go without being connected one by one.
    connect(m_menus->recentProjects(), &QMenu::triggered, m_pLifeCycle,
            &ProjectLifeCycle::sltLoadProjectAction);

    m_commands.connectTo(Compile, m_pGeneration, &CodeGeneration::sltCompile);
    m_commands.connectTo(CancelGeneration, m_pGeneration, &CodeGeneration::sltCancel);
    m_commands.connectTo(SetOutputPath, m_pGeneration, &CodeGeneration::sltSetOutputPath);
    m_commands.connectTo(OpenOutputPath, m_pGeneration, &CodeGeneration::sltOpenOutputPath);
    m_commands.connectTo(OverwriteFiles, m_pGeneration, &CodeGeneration::sltCopyTempFiles);
}

void MainWindow::connectEditCommands()
{
    using enum Command;
    m_commands.connectTo(FindNode, m_pSearch, &NodeSearch::sltFind);
    // Not kept in a member. The window is passed along, and from here on the connections are the
    // way to the object.
    auto *repair = new ModelRepair(m_pLifeCycle, m_pDocuments, this);
    // A repair can touch nodes in many places, so the window's general slot for changed nodes is
    // told, not a single view.
    connect(repair, &ModelRepair::repaired, this, &MainWindow::sltNodesChanged);
    // Default arguments don't count when a slot is given as a member pointer, so statusChanged has
    // to carry both the text and the timeout that showMessage() takes.
    connect(repair, &ModelRepair::statusChanged, statusBar(), &QStatusBar::showMessage);
    m_commands.connectTo(UpdateInstances, repair, &ModelRepair::sltUpdateInstances);
    m_commands.connectTo(FindUnreferencedNodes, repair, &ModelRepair::sltFindUnreferencedNodes);
    m_commands.connectTo(RemoveUnreferencedNodes, repair, &ModelRepair::sltRemoveUnreferencedNodes);
    m_commands.connectTo(RemoveTypesOfMethods, repair,
                         &ModelRepair::sltRemoveHasTypeDefinitionMethod);
}

void MainWindow::connectHelpCommands()
{
    using enum Command;
    // The window is no Help, so these three functions need no Help object, and the window only
    // serves as the receiver. The check for updates has an object of its own.
    m_commands.connectTo(WhatsThis, this, &Help::sltHelpWhatsThis);
    m_commands.connectTo(OpenHandbook, this, &Help::sltHelpContents);
    m_commands.connectTo(About, this, &Help::sltHelpAbout);
    m_commands.connectTo(CheckForUpdates, m_pUpdateCheck, &UpdateCheck::sltHelpCheckForUpdates);
}

void MainWindow::connectDocumentCommands()
{
    using enum Command;
    // Five kinds of type share one slot: AddUnionDataType ends in sltAddType() just as AddType
    // does. A new kind that needs other steps gets a slot of its own, as instances, option sets
    // and historical configurations have below.
    for (const Command command : { AddType, AddReferenceType, AddEnumeratedDataType,
                                   AddStructuredDataType, AddUnionDataType })
        m_commands.connectTo(command, m_pDocuments, &NodeDocuments::sltAddType);
    m_commands.connectTo(AddInstance, m_pDocuments, &NodeDocuments::sltAddInstance);
    m_commands.connectTo(AddOptionSetDataType, m_pDocuments, &NodeDocuments::sltAddBitfieldType);
    m_commands.connectTo(AddHistoricalConfiguration, m_pDocuments, &NodeDocuments::sltAddHistory);
    // Modifying is less divided than adding: instances, option sets and historical configurations
    // have their own slots for adding, but share sltModifyType() with the other kinds here.
    for (const Command command :
         { ModifyType, ModifyInstanceDeclaration, ModifyInstance, ModifyReferenceType,
           ModifyEnumeratedDataType, ModifyStructuredDataType, ModifyUnionDataType,
           ModifyOptionSetDataType, ModifyHistoricalConfiguration })
        m_commands.connectTo(command, m_pDocuments, &NodeDocuments::sltModifyType);
    // Keeps the documents in step with the selection, whichever way it was changed, because they
    // listen to the selection views and not to a command.
    connect(m_pSelection, &SelectionViews::sigCurrentChanged, m_pDocuments,
            &NodeDocuments::sltInformationModelClicked);
}

void MainWindow::connectNodeEditCommands()
{
    using enum Command;
    // modelView() is asked once, while connecting. The central views must have their model view by
    // now, and the handler goes on with the one it gets here.
    auto *edits = new NodeEditCommands(m_pDocuments, m_pChanges, m_pViews->modelView(), this);
    m_commands.connectTo(AddNode, edits, &NodeEditCommands::sltAddNode);
    m_commands.connectTo(AddReference, edits, &NodeEditCommands::sltAddReference);
    m_commands.connectTo(ChangeNode, edits, &NodeEditCommands::sltChangeNode);
    m_commands.connectTo(AddArguments, edits, &NodeEditCommands::sltAddArguments);
    m_commands.connectTo(SelectAggregates, edits, &NodeEditCommands::sltSelectAggregates);
    m_commands.connectTo(AdditionalReferences, edits,
                         &NodeEditCommands::sltSelectAdditionalReferences);
    m_commands.connectTo(CheckChildren, edits, &NodeEditCommands::sltCheckChildren);
    // The one command in this group that the window carries out itself.
    m_commands.connectTo(RecalculateNodeIds, this, &MainWindow::sltRecalculateNodeIds);
    m_commands.connectTo(DeleteNode, edits, &NodeEditCommands::sltDeleteNode);
    // Documents can ask for a deletion too. They name the node in the signal, so this leads to
    // deleteNode() and not to the slot of the command.
    connect(m_pDocuments, &NodeDocuments::nodeToBeDeleted, edits, &NodeEditCommands::deleteNode);
}

/// For the model that is selected in the project tree.
void MainWindow::connectModelCommands()
{
    using enum Command;
    // The window becomes the QObject parent of this handler, which therefore lives on after the
    // local pointer is gone and is deleted with the window.
    auto *modelCommands = new ModelCommands(m_pProjectTree, m_pDocuments, this);
    m_commands.connectTo(Generate, modelCommands, &ModelCommands::sltSetGenerate);
    m_commands.connectTo(DontGenerate, modelCommands, &ModelCommands::sltUnsetGenerate);
    m_commands.connectTo(ModelSettings, modelCommands, &ModelCommands::sltRenameProjectNode);
    m_commands.connectTo(SetColor, modelCommands, &ModelCommands::sltSetColor);
    m_commands.connectTo(PublishModel, modelCommands, &ModelCommands::sltPublishModel);
    m_commands.connectTo(SetExtensions, modelCommands, &ModelCommands::sltModelExtensions);
    m_commands.connectTo(CheckConsistency, modelCommands, &ModelCommands::sltCheckConsistency);
    m_commands.connectTo(LockModel, modelCommands, &ModelCommands::sltLockModel);
    m_commands.connectTo(UnlockModel, modelCommands, &ModelCommands::sltUnlockModel);
    connect(modelCommands, &ModelCommands::projectModified, this, &MainWindow::sltModified);
    // Comes after a changed colour or changed model settings; the views are refreshed without the
    // nodes being treated as modified.
    connect(modelCommands, &ModelCommands::modelSettingsChanged, m_pSelection,
            &SelectionViews::refresh);
    // Sent with Server_Namespaces after a model was published or got another URI. The window is
    // the context object, so the lambda can't run once the window is gone.
    connect(modelCommands, &ModelCommands::nodeModified, this, [this](const UaNodeId &nodeId) {
        if (ZuVideNode *node = ZuVideNode::findNode(nodeId))
            m_pChanges->modelModified(node, node, true);
        // Done even if the node was not found, and after the propagation, so that the documents
        // are read again from the changed state.
        m_pDocuments->reloadDocuments();
    });
}

void MainWindow::connectModelListCommands()
{
    using enum Command;
    auto *listCommands = new ModelListCommands(m_pProjectTree, m_pLifeCycle, m_pDocuments, this);
    m_commands.connectTo(AddStandardModel, listCommands, &ModelListCommands::sltAddStandardModel);
    m_commands.connectTo(AddExistingModel, listCommands, &ModelListCommands::sltAddExistingModel);
    m_commands.connectTo(AddNewModel, listCommands, &ModelListCommands::sltAddNewModel);
    m_commands.connectTo(CompressNodeIds, listCommands, &ModelListCommands::sltCompress);
    m_commands.connectTo(RemoveModel, listCommands, &ModelListCommands::sltRemoveModel);
    m_commands.connectTo(UpdateFromFile, listCommands, &ModelListCommands::sltExternalUpdate);
    // The project's life cycle can ask for a first model; the user then gets the same steps as
    // with the command AddExistingModel.
    connect(m_pLifeCycle, &ProjectLifeCycle::firstModelWanted, listCommands,
            &ModelListCommands::sltAddExistingModel);
    connect(listCommands, &ModelListCommands::nodesChanged, m_pChanges,
            &ChangePropagation::sltUpdateInformationModelTreeViews);
    // When the selected node was replaced by another one, the model tree has to be led to the new
    // one.
    connect(listCommands, &ModelListCommands::selectedNodeReplaced, m_pModelTree,
            &TreeView::showNode);
    connect(listCommands, &ModelListCommands::modelAdded, this, &MainWindow::sltModelAdded);
    // Not the same slot as for ModelCommands::projectModified, which goes to sltModified(): here
    // the list of models may have changed, not just the settings of one model.
    connect(listCommands, &ModelListCommands::projectModified, this,
            &MainWindow::afterUpdateModelsInProject);
}

void MainWindow::connectExportCommands()
{
    using enum Command;
    // No signal is connected back.
    auto *exports = new ExportCommands(m_pProjectTree, m_pDocuments, this);
    m_commands.connectTo(ExportXml, exports, &ExportCommands::sltSaveXML);
    m_commands.connectTo(ExportNodeIds, exports, &ExportCommands::sltExportNodeIds);
    m_commands.connectTo(ExportHtml, exports, &ExportCommands::sltExportHtml);
    m_commands.connectTo(ExportModels, exports, &ExportCommands::sltExportMultipleModels);
}

void MainWindow::connectSettingsCommands()
{
    using enum Command;
    auto *settings = new SettingsCommands(m_pDocuments, this);
    m_commands.connectTo(EditSettings, settings, &SettingsCommands::sltEditSettings);
    m_commands.connectTo(EditNodeAccessInfoNames, settings,
                         &SettingsCommands::sltEditNodeAccessInfoGroups);
    m_commands.connectTo(SelectNamespaces, this, &MainWindow::sltSelectNamespacesForTreeView);
    m_commands.connectTo(SelectNodeIds, settings, &SettingsCommands::sltSelectNodeIdNumbers);
    m_commands.connectTo(ImportDocumentation, settings, &SettingsCommands::sltImportDocumentation);
    // Two separate paths: changed settings of the program go to sltSettingsChanged(), while a
    // change that belongs to the project marks it through sltModified().
    connect(settings, &SettingsCommands::settingsChanged, this, &MainWindow::sltSettingsChanged);
    connect(settings, &SettingsCommands::projectModified, this, &MainWindow::sltModified);
}
