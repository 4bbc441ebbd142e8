#pragma once

#include <QTreeView>

class ProjectModelNode;
class ProjectModelNodeModel;
class QMenu;

/// Shows the tree of the open project and opens the context menus of its items.
class TreeViewProject : public QTreeView
{
    Q_OBJECT

public:
    /// The positions in the two menus, which the main window fills in this order.
    explicit TreeViewProject(QWidget *parent = nullptr);

    /// For the item "Models". The menus stay the caller's; each entry has its Command as data.
    void setModelsMenu(QMenu *menu) { m_pMenuModels = menu; }
    /// For the models below it.
    void setModelMenu(QMenu *menu) { m_pMenuModel = menu; }
    /// The menu of an item with the entries that fit it; null when it has none.
    [[nodiscard]] QMenu *menuFor(const ProjectModelNode *node) const;

    void setModel(QAbstractItemModel *model) override;
    /// Null when nothing is selected.
    [[nodiscard]] ProjectModelNode *selectedNode() const;
    /// Null when something else is selected.
    [[nodiscard]] ProjectModelNodeModel *selectedModel() const;
    void selectModel(const ProjectModelNodeModel *model);

signals:
    void sigCurrentChanged(const QModelIndex &index);

protected:
    void contextMenuEvent(QContextMenuEvent *event) override;
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;

private:
    void adjustModelsMenu() const;
    void adjustModelMenu(const ProjectModelNodeModel *model) const;
    void sltResizeColumnToContents();

    QMenu *m_pMenuModels = nullptr;
    QMenu *m_pMenuModel = nullptr;
};
