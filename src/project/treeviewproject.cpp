/*
 * Draws the project tree and chooses the context menu that suits the selected item. The menus are
 * shared by all items of a kind and get adjusted each time one is asked for, so an entry's
 * visibility is set anew and does not linger from the item before. Entries are found by the
 * Command in their data, so the menus must be complete before menuFor() runs. The model has to be
 * a ProjectModel, as the casts don't check it.
 */
#include "treeviewproject.h"

#include "core/availablefeatures.h"
#include "core/command.h"
#include "core/quorvanesettings.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"

#include <QContextMenuEvent>
#include <QMenu>

#include <algorithm>

// Looks entries up by their data, so their order in the menu does not matter. The result of the
// search is used without a test for the end, so the command must be in the menu.
static QAction *entry(const QMenu *menu, Command command)
{
    const QList<QAction *> entries = menu->actions();
    return *std::ranges::find(entries, QVariant::fromValue(command), &QAction::data);
}

TreeViewProject::TreeViewProject(QWidget *parent)
    : QTreeView(parent)
{
    setIndentation(14);
    // Opening or closing a branch changes which rows count for the width of the column.
    connect(this, &QTreeView::expanded, this, &TreeViewProject::sltResizeColumnToContents);
    connect(this, &QTreeView::collapsed, this, &TreeViewProject::sltResizeColumnToContents);
}

void TreeViewProject::setModel(QAbstractItemModel *model)
{
    // The base class needs the model first, since the width is measured from its contents.
    QTreeView::setModel(model);
    sltResizeColumnToContents();
}

ProjectModelNode *TreeViewProject::selectedNode() const
{
    // There is no selection model before a model is set; the list is then empty and the result
    // null.
    const QModelIndexList selected
        = selectionModel() ? selectionModel()->selectedIndexes() : QModelIndexList();
    return selected.isEmpty() ? nullptr : ProjectModel::node(selected.first());
}

ProjectModelNodeModel *TreeViewProject::selectedModel() const
{
    ProjectModelNode *node = selectedNode();
    return ProjectModel::isModel(node) ? static_cast<ProjectModelNodeModel *>(node) : nullptr;
}

void TreeViewProject::selectModel(const ProjectModelNodeModel *model)
{
    const auto *project = static_cast<const ProjectModel *>(this->model());
    // The models hang below the first child of the first top row, and a model's row there is its
    // position in models(): the third one has row 2.
    const QModelIndex models = project->index(0, 0, project->index(0, 0));
    setCurrentIndex(project->index(int(project->models().indexOf(model)), 0, models));
}

QMenu *TreeViewProject::menuFor(const ProjectModelNode *node) const
{
    if (!node)
        return nullptr;
    if (node->type() == ProjectModelNode::Models && m_pMenuModels) {
        adjustModelsMenu();
        return m_pMenuModels;
    }
    if (ProjectModel::isModel(node) && m_pMenuModel) {
        adjustModelMenu(static_cast<const ProjectModelNodeModel *>(node));
        return m_pMenuModel;
    }
    return nullptr;
}

void TreeViewProject::adjustModelsMenu() const
{
    entry(m_pMenuModels, Command::ExportModels)
        ->setVisible(AvailableFeatures::haveExportXmlFilesWithMultipleNamespaces());
    QAction *names = entry(m_pMenuModels, Command::EditNodeAccessInfoNames);
    names->setVisible(AvailableFeatures::isNodeAccessInfoEnabled());
    // Read at each opening, so a change of the mode shows the next time: 0 gives roles, any other
    // value users and groups.
    names->setText(QuorvaneSettingsAccess::NodeAccessInfo_Mode() != 0
                       ? tr("Edit Users and Groups for NodeAccessInfo...")
                       : tr("Edit Roles for NodeAccessInfo..."));
}

void TreeViewProject::adjustModelMenu(const ProjectModelNodeModel *model) const
{
    const auto *project = static_cast<const ProjectModel *>(this->model());
    // Needed for the call alone; nothing here reads it.
    QMap<QString, QString> variables;
    const bool isOwn = !project->isStandardModel(model->fileName(), variables);
    const auto index = quint16(model->namespaceIndex());
    const bool isBase = index == 0;
    const ModelLocking *locking = ModelLocking::createInstace();
    const bool canEdit = locking->canEditModel(index);

    using enum Command;
    // Generate and DontGenerate exclude each other. An own model with index 2 that is generated
    // shows only DontGenerate, and only Generate once it is not. Index 0 always offers Generate if
    // it is an own model, and a standard model offers neither.
    const QMap<Command, bool> visible{
        { Generate, isOwn && (isBase || !model->generate()) },
        { DontGenerate, isOwn && !isBase && model->generate() },
        { ModelSettings, !isBase },
        { UpdateFromFile, isOwn },
        { CompressNodeIds, canEdit && !isBase },
        { PublishModel, canEdit && AvailableFeatures::havePublishModel() },
        { ExportXml, isOwn },
        { ExportNodeIds, AvailableFeatures::haveNodeIdsExporter() },
        { ExportHtml, isOwn && AvailableFeatures::haveHtmlExporter() },
        { LockModel, locking->canLockModel(index) },
        { UnlockModel, locking->canUnlockModel(index) },
        { SetExtensions,
          canEdit
              && (AvailableFeatures::isNodeAccessInfoEnabled()
                  || AvailableFeatures::isSimpleExtensionViewEnabled()) },
        { CheckConsistency, isOwn },
    };
    // Each command of the map needs an entry in the menu. Entries that the map does not name keep
    // the visibility they have.
    for (auto it = visible.begin(); it != visible.end(); ++it)
        entry(m_pMenuModel, it.key())->setVisible(it.value());
}

void TreeViewProject::contextMenuEvent(QContextMenuEvent *event)
{
    // The selection decides, not the position of the click; the position only places the menu.
    if (QMenu *menu = menuFor(selectedNode()))
        menu->exec(event->globalPos());
}

void TreeViewProject::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    // Listeners hear of the new item before the base class handles the change.
    emit sigCurrentChanged(current);
    QTreeView::currentChanged(current, previous);
}

void TreeViewProject::sltResizeColumnToContents()
{
    resizeColumnToContents(0);
}

#include "moc_treeviewproject.cpp"
