/*
 * Builds the main window and connects its parts: trees, docks, central views, saving, crash
 * recovery and code generation. The parts do the work; the window mostly reacts to their signals
 * by setting command conditions, attaching models to the trees and refreshing views.
 * ProjectLifeCycle drives the main path, where sltProjectOpened() fills the trees and
 * sltProjectClosing() empties them again. Code generation locks most of the window while it runs
 * and can delay closing. The parts depend on one another, so the order in the constructor and
 * destructor matters.
 */
#include "mainwindow.h"

#include "app/centralviews.h"
#include "app/changepropagation.h"
#include "app/codegeneration.h"
#include "app/crashrecovery.h"
#include "app/extensionsview.h"
#include "app/modelsaving.h"
#include "app/nodedocuments.h"
#include "app/nodesearch.h"
#include "app/outputedit.h"
#include "app/projectlifecycle.h"
#include "app/selectionviews.h"
#include "app/statusprogress.h"
#include "app/statustime.h"
#include "app/updatecheck.h"
#include "core/availablefeatures.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogselectnamespaces.h"
#include "nodes/categoryfactory.h"
#include "nodes/datatypeidchangedsignaler.h"
#include "project/projectupdate.h"
#include "project/treeviewproject.h"
#include "services/checks/modelrefusals.h"
#include "services/instances/instantiator.h"
#include "services/models/modifiednamespaces.h"
#include "tree/boldnodesdelegate.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "views/attributesmodel.h"
#include "views/modelview.h"
#include "views/smallmodelview.h"
#include "views/treeviewattributes.h"
#include "widgets/taborder.h"
#include "widgets/waitcursor.h"

#include <QApplication>
#include <QCloseEvent>
#include <QDockWidget>
#include <QFileInfo>
#include <QMenu>
#include <QMenuBar>
#include <QScreen>
#include <QStatusBar>

#include <algorithm>

using namespace Qt::StringLiterals;

static constexpr auto productName = "Velmora Quorvane"_L1;

// Each part is made after those it receives: the trees first, then the central views, the
// selection, the change propagation and the documents. The docks need the selection and the views,
// and the trace needs the output pane from the docks.
MainWindow::MainWindow(QWidget *parent)
    : QMainWindow(parent)
    , m_commands(this)
{
    UserMessageDisplay::setDisplay(&m_messageBoxes);
    setObjectName(u"MainWindow"_s);
    setWindowTitle(productName);
    constexpr QSize startSize(1169, 874);
    // With 1280 x 800 available, 90 percent is 1152 x 720, so the window is cut to that and then
    // maximized. With 1920 x 1040 the limit is 1728 x 936 and the start size stays.
    resize(startSize.boundedTo(screen()->availableSize() * 0.9));
    if (size() != startSize) // a small screen has no room to spare
        setWindowState(Qt::WindowMaximized);
    setStatusBar(new QStatusBar);
    m_pProgress = std::make_unique<StatusProgress>(statusBar());
    createTrees();
    m_pViews = new CentralViews(this, &m_commands, &m_settings);
    m_pSelection = new SelectionViews(m_pProjectTree, m_pModelTree, m_pViews->modelView(), this);
    m_pViews->setFocusHome(m_pModelTree);
    connect(m_pViews, &CentralViews::sigEntered, m_pSelection, &SelectionViews::followCentralView);
    m_pChanges = new ChangePropagation(m_pModelTree, m_pViews->modelView(), m_pSelection, this);
    m_pDocuments = new NodeDocuments(m_pModelTree, m_pViews, m_pChanges, this);
    createDocks();
    Trace::init(m_pOutput, Trace::Info);
    m_menus.emplace(this, m_commands);
    m_menus->projectMenu()->setEnabled(false);
    m_pProjectTree->setModelsMenu(m_menus->modelsMenu());
    m_pProjectTree->setModelMenu(m_menus->modelMenu());
    m_pModelTree->setContextMenu(m_menus->nodeMenu());

    m_pRecovery = new CrashRecovery(this);
    m_pSaving = new ModelSaving(this);
    m_pLifeCycle = new ProjectLifeCycle(m_pSaving, m_pRecovery, &m_settings, this);
    // The life cycle does not know the documents, so it gets this question as a function.
    m_pLifeCycle->setDocumentsQuestion([this] { return m_pDocuments->checkDocuments(); });
    m_pGeneration = new CodeGeneration(m_pLifeCycle, m_pRecovery, m_pDocuments, this);
    m_pSearch = new NodeSearch(m_pModelTree, m_pViews->modelView(), this);
    m_pUpdateCheck = new UpdateCheck(this);
    connectCommands();
    connectParts();
    // Comes after the docks and menus exist, as there would be nothing to apply the stored state
    // to before.
    m_settings.read(this);
    m_pViews->applyDocks(); // those that were restored may be another view's
    setModelActionsEnabled(false);
    sltProjectNamed();
    sltSettingsChanged();
    installEventFilter(m_pRecovery);
}

// Messages and trace are detached first, because their targets, a member and a child widget of
// this window, are about to go.
MainWindow::~MainWindow()
{
    UserMessageDisplay::setDisplay(nullptr);
    Trace::init(nullptr, Trace::Info);
    m_pViews->clear();
    // The trees go before the models that they show.
    delete m_pModelTree;
    delete m_pProjectTree;
    CategoryFactory::deleteInstance();
    ProjectUpdate::deleteInstance();
}

void MainWindow::start(const QString &projectFile)
{
    // Asked before the window is shown. The answer may name the project whose models were brought
    // back.
    const QString unsavedProject = m_pRecovery->restoreModel();
    show();
    // It would stay empty while the project is read.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    // A file given by the caller wins over the project of the restored models.
    m_pLifeCycle->loadProject(projectFile.isEmpty() ? unsavedProject : projectFile);
    m_pUpdateCheck->checkForAutomaticUpdate();
}

/// For everything that needs nodes.
void MainWindow::setModelActionsEnabled(bool enabled)
{
    m_commands.setCondition(WindowCommands::ModelLoaded, enabled);
    // Takes both a loaded model and a setting that asks for the view, so sltSettingsChanged() has
    // to come through here again.
    m_commands.setCondition(WindowCommands::ExtensionsShown,
                            enabled && ExtensionsView::customExtensionsEnabled());
    m_pOverview->setInteractive(enabled);
    if (!enabled)
        m_pSelection->clear();
}

void MainWindow::setModelSavingEnabled(bool enabled)
{
    m_commands.setCondition(WindowCommands::Unsaved, enabled);
}

// Sets two conditions together, while setModelSavingEnabled() changes just the second. So after
// everything was saved, the project can still be saved although no model is waiting.
void MainWindow::setProjectSavingEnabled(bool enabled)
{
    m_commands.setCondition(WindowCommands::ProjectSaving, enabled);
    setModelSavingEnabled(enabled);
}

// Closing may take two passes. While code is being generated, the event is refused, the run is
// aborted and m_bClosing remembers the wish; sltGenerationFinished() then calls close() again, and
// this time the models are checked and saved.
void MainWindow::closeEvent(QCloseEvent *event)
{
    if (m_pGeneration->isRunning()) { // it still walks the models
        m_bClosing = true;
        m_pGeneration->abort();
        event->ignore();
        return;
    }
    const bool isAccepted = m_pLifeCycle->checkAndSaveModels();
    // The layout is stored even if the user cancels and the window stays open.
    m_pViews->storeDocks();
    m_settings.write(this);
    event->setAccepted(isAccepted);
    if (!isAccepted)
        return;
    // Waits for the accepted close: until then the copies may still be needed for unsaved changes.
    m_pRecovery->clear();
    DataTypeIdChangedSignaler::deleteInstance();
}

QDockWidget *MainWindow::addDock(Qt::DockWidgetArea area, const QString &name, const QString &title,
                                 QWidget *widget)
{
    auto *dock = new QDockWidget(title, this);
    // QMainWindow recognises docks in a saved state by their object name, so a changed name loses
    // the stored position.
    dock->setObjectName(name);
    dock->setWidget(widget);
    addDockWidget(area, dock);
    return dock;
}

void MainWindow::createTrees()
{
    m_pProjectTree = new TreeViewProject(this);
    m_pProjectTree->setObjectName(u"tvProject"_s);
    m_pProjectTree->setWhatsThis(
        tr("View of the projects containing models and template set.\n\nSelect a model to view the "
           "information about the model in the atributes window"));
    m_pModelTree = new TreeView(this);
    m_pModelTree->setObjectName(u"tvInformationModel"_s);
    m_pModelTree->setItemDelegate(new BoldNodesDelegate(m_pModelTree));
    m_pModelTree->setWhatsThis(
        tr("View of the currently loaded UA information models.\n\nSelect a node to view its "
           "attributes in the attributes window."));
}

// Expects the trees, the central views and the selection to exist already, since the docks show
// their widgets and models.
void MainWindow::createDocks()
{
    auto *attributesTree = new TreeViewAttributes;
    attributesTree->setModel(m_pSelection->attributes());
    m_pOverview = new SmallModelView(m_pViews->modelView()->modelScene());
    m_pOutput = new OutputEdit(this);

    constexpr auto left = Qt::LeftDockWidgetArea;
    constexpr auto right = Qt::RightDockWidgetArea;
    auto *project = addDock(left, u"dwProject"_s, tr("Project"), m_pProjectTree);
    auto *model = addDock(left, u"dwInformationModel"_s, tr("Information Model"), m_pModelTree);
    auto *attributes = addDock(right, u"AttributesWidow"_s, tr("Attributes"), attributesTree);
    auto *overview = addDock(right, u"View"_s, tr("View"), m_pOverview);
    auto *output = addDock(Qt::BottomDockWidgetArea, u"dwErrorWindow"_s, tr("Output"), m_pOutput);
    overview->setAllowedAreas(left | right);
    m_pViews->setDocks(attributes, overview);
    // Tab goes round: from the trees to the center, whose forms come last, and on to the output.
    moveInTabOrder(m_pOutput, m_pProjectTree);
    moveInTabOrder(m_pViews->modelView(), attributesTree);

    setCorner(Qt::BottomLeftCorner, left); // the trees need the height, the output does not
    // On a small screen, a form beside the attributes needs the room more than these.
    const int attributesWidth
        = std::min(attributesTree->sizeHint().width(), screen()->availableSize().width() / 4);
    resizeDocks({ model, attributes }, { 320, attributesWidth }, Qt::Horizontal);
    // Sizes match the docks by position in the two lists. Qt treats them as weights when they do
    // not add up to the space there is, so project and model share the left side at about 210 to
    // 570.
    resizeDocks({ project, model, attributes, overview, output }, { 210, 570, 470, 200, 100 },
                Qt::Vertical);
}

void MainWindow::connectParts()
{
    connect(m_pLifeCycle, &ProjectLifeCycle::projectOpened, this, &MainWindow::sltProjectOpened);
    connect(m_pLifeCycle, &ProjectLifeCycle::projectClosing, this, &MainWindow::sltProjectClosing);
    connect(m_pLifeCycle, &ProjectLifeCycle::projectNamed, this, &MainWindow::sltProjectNamed);
    connect(m_pLifeCycle, &ProjectLifeCycle::projectModified, this, &MainWindow::sltModified);
    // Leaves the project condition alone, as the project is still open.
    connect(m_pLifeCycle, &ProjectLifeCycle::everythingSaved, this,
            [this] { setModelSavingEnabled(false); });
    connect(m_pGeneration, &CodeGeneration::projectModified, this, &MainWindow::sltModified);
    connect(m_pGeneration, &CodeGeneration::started, this, &MainWindow::sltGenerationStarted);
    connect(m_pGeneration, &CodeGeneration::finished, this, &MainWindow::sltGenerationFinished);
    // Four parts write to the same status bar, so a later message replaces an earlier one.
    connect(m_pLifeCycle, &ProjectLifeCycle::statusChanged, statusBar(), &QStatusBar::showMessage);
    connect(m_pSaving, &ModelSaving::statusChanged, statusBar(), &QStatusBar::showMessage);
    connect(m_pSearch, &NodeSearch::statusChanged, statusBar(), &QStatusBar::showMessage);
    connect(m_pGeneration, &CodeGeneration::statusChanged, statusBar(), &QStatusBar::showMessage);
}

void MainWindow::sltProjectOpened()
{
    ProjectModel *project = m_pLifeCycle->project();
    m_pProjectTree->setModel(project);
    m_pProjectTree->expand(project->index(0, 0));
    m_pProjectTree->expand(project->index(0, 0, project->index(0, 0))); // the models
    // A project can be open without an information model. Then the project tree is filled, but the
    // commands that need nodes are not enabled here.
    if (UaInformationModel *model = m_pLifeCycle->informationModel()) {
        m_pModelTree->setModel(model);
        // Selected before the view is entered, so that the view finds a node to show.
        selectFirstNode();
        setModelActionsEnabled(true);
        m_pViews->enter(CentralViews::Types);
        m_pModelTree->setFocus();
    }
    m_menus->projectMenu()->setEnabled(true);
    m_commands.setCondition(WindowCommands::ProjectOpen, true);
    setProjectSavingEnabled(true);
    // Connected here and not in connectParts(), because the instance is created when a project
    // opens.
    connect(ModifiedNamespaces::createInstance(), &ModifiedNamespaces::changed, this,
            &MainWindow::sltModified);
}

// Takes back the conditions and models that sltProjectOpened() has set. Views and search are
// cleared first, while the trees still have their models.
void MainWindow::sltProjectClosing()
{
    m_pViews->clear();
    m_pSearch->clear();
    m_pModelTree->setModel(nullptr);
    m_pProjectTree->setModel(nullptr);
    m_menus->projectMenu()->setEnabled(false);
    m_commands.setCondition(WindowCommands::ProjectOpen, false);
    setModelActionsEnabled(false);
    setProjectSavingEnabled(false);
}

// Also called once by the constructor, when there is no project yet; then the recent projects are
// listed and the title stays the bare product name. A project without a name is shown by its file.
void MainWindow::sltProjectNamed()
{
    updateRecentProjectsMenu();
    if (const ProjectModel *project = m_pLifeCycle->project()) {
        const QString name = project->name().isEmpty() ? project->projectFile() : project->name();
        setWindowTitle(name + " - "_L1 + productName);
    }
}

void MainWindow::sltModified()
{
    setModelSavingEnabled(true);
}

// A reset invalidates the indexes of the tree, and with them selection and expansion. So the first
// node is selected again, and the current view is entered anew to show it.
void MainWindow::sltModelAdded()
{
    m_pLifeCycle->informationModel()->reset();
    selectFirstNode();
    m_pViews->enter(m_pViews->currentView());
}

// Needs an information model, so callers have to make sure that there is one.
void MainWindow::selectFirstNode()
{
    const QModelIndex first = m_pLifeCycle->informationModel()->index(0, 0);
    m_pModelTree->expand(first);
    m_pModelTree->setCurrentIndex(first);
}

void MainWindow::sltSettingsChanged()
{
    m_commands.action(Command::ImportDocumentation)
        ->setVisible(AvailableFeatures::isDocumentationEnabled());
    // Repeated because the extensions condition depends on the settings. Without a model this also
    // clears the selection.
    setModelActionsEnabled(m_pLifeCycle->informationModel() != nullptr);
    if (m_pViews->currentView() == CentralViews::Extensions) // it may have other pages now
        m_pViews->enter(ExtensionsView::customExtensionsEnabled() ? CentralViews::Extensions
                                                                  : CentralViews::Types);
    else
        m_pDocuments->reloadDocuments(); // its NodeIds may be editable now
}

void MainWindow::updateRecentProjectsMenu()
{
    QMenu *menu = m_menus->recentProjects();
    menu->clear();
    // Projects whose files are gone are dropped before the menu is filled.
    m_settings.dropMissingProjects();
    for (const QString &path : m_settings.recentProjects()) {
        // A single ampersand would mark a shortcut key and vanish from the menu text, so "R&D" is
        // written as "R&&D". The data keeps the path unchanged, for opening it.
        QAction *action = menu->addAction(QString(path).replace(u'&', "&&"_L1));
        action->setData(path);
    }
    menu->setEnabled(!menu->isEmpty());
}

/// After a model was added, removed, updated or renumbered.
void MainWindow::afterUpdateModelsInProject()
{
    // Views first, then the condition: the project now differs from its file, so saving is offered
    // even if no single model was reported as modified.
    sltNodesChanged();
    setProjectSavingEnabled(true);
}

/// After a change of many nodes that were not reported one by one.
void MainWindow::sltNodesChanged()
{
    m_pChanges->refreshViews();
    m_pDocuments->reloadDocuments();
    if (m_pLifeCycle->informationModel() && !m_pDocuments->selectedNode())
        selectFirstNode(); // the selected one went with its model
}

void MainWindow::sltRecalculateNodeIds()
{
    // Guarded, because answering the question about the edits may remove the node. The pointer is
    // null then, as it is without a selection, and the command ends.
    const QPointer node = m_pDocuments->selectedNode();
    if (!m_pDocuments->checkDocuments() || !node)
        return;
    const WaitCursor cursor;
    // Asked first, so that NodeIds which fit already are not touched and no model is changed for
    // nothing.
    if (Instantiator::hasFittingNodeIds(node)) {
        statusBar()->showMessage(
            tr("All NodeIds below %1 fit already.").arg(node->displayName().text()),
            StatusTime::Long);
        return;
    }
    // A value means refusal and says what is locked; an empty result means that the NodeIds were
    // recalculated.
    if (const auto locked = Instantiator::recalculateNodeIds(node)) {
        UserMessage::showWarning(tr("The edit is not possible"),
                                 ModelRefusals::locked(node, *locked));
        return;
    }
    sltNodesChanged();
}

void MainWindow::sltSelectNamespacesForTreeView()
{
    UaInformationModel *model = m_pLifeCycle->informationModel();
    DialogSelectNamespaces dialog(this);
    if (!model || dialog.exec() != QDialog::Accepted)
        return;
    bool all = false;
    QList<quint16> namespaces;
    dialog.selectedNamespaces(all, namespaces);
    const auto filter
        = all ? UaInformationModel::AllNamespaces : UaInformationModel::ListedNamespaces;
    // Changing the filter rebuilds what the tree shows, so it runs inside keepingSelection(), and
    // the root is expanded again afterwards.
    m_pChanges->keepingSelection([&] {
        model->setModelFilter(filter, namespaces);
        m_pModelTree->expand(model->index(0, 0));
    });
}

// Locks commands, menus and documents, because the generator walks the models and they must not
// change under it. sltGenerationFinished() undoes this.
void MainWindow::sltGenerationStarted()
{
    menuBar()->setEnabled(false); // the entries without a command, too
    m_commands.setCondition(WindowCommands::Generating, true);
    m_pModelTree->setFocus(); // a disabled document would pass it on to the project tree
    m_pDocuments->setEnabled(false);
}

void MainWindow::sltGenerationFinished()
{
    menuBar()->setEnabled(true);
    m_commands.setCondition(WindowCommands::Generating, false);
    m_pDocuments->setEnabled(true);
    // The flag is reset before close() runs. If the user cancels the saving there, the window
    // stays open, and the end of a later generation does not close it unasked.
    if (std::exchange(m_bClosing, false))
        close();
}

#include "moc_mainwindow.cpp"
