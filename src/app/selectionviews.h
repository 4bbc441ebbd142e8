#pragma once

#include <QObject>
#include <QPointer>

class AttributesModel;
class ModelView;
class ProjectModelNode;
class TreeView;
class TreeViewProject;
class ZuVideNode;

/// Lets the graphical view and the attributes panel follow what the user selects.
class SelectionViews : public QObject
{
    Q_OBJECT

public:
    SelectionViews(const TreeViewProject *projectTree, const TreeView *modelTree, ModelView *view,
                   QObject *parent);

    [[nodiscard]] AttributesModel *attributes() const { return m_pAttributes; }

    /// While it is false, the views don't follow the tree of the information model.
    void setConnectionsForInformationModels(bool connected) { m_bConnected = connected; }
    /// Shows the node in the attributes panel; nothing for null.
    void sltNodeSelecetd(ZuVideNode *node);
    /// The graphical view may have browsed away from the tree's node, which the other two views
    /// show. The attributes panel takes the node of the view that is in sight.
    void followCentralView();
    /// After nodes were deleted, replaced or renumbered wholesale: both views show theirs afresh.
    void refresh();
    /// The same for the attributes panel alone.
    void refreshAttributes();
    /// Also the breadcrumb bar and the history.
    void clear();

signals:
    /// Another row is current in the tree of the information model, and the views have followed.
    void sigCurrentChanged(const QModelIndex &index);

private:
    void sltCurrentChanged(const QModelIndex &index);
    void sltProjectClicked(const QModelIndex &index);

    const TreeView *m_pModelTree;
    ModelView *m_pView;
    AttributesModel *m_pAttributes;
    /// What the attributes panel shows: one of the two at most.
    QPointer<ZuVideNode> m_pNode;
    QPointer<ProjectModelNode> m_pProjectItem;
    bool m_bConnected = true;
};
