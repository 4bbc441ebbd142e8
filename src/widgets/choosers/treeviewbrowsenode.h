#pragma once

#include <QTreeView>

/// The tree of a browse dialog. Its owner sets the model, the header and the kind of selection.
class TreeViewBrowseNode : public QTreeView
{
    Q_OBJECT

public:
    explicit TreeViewBrowseNode(QWidget *parent = nullptr);

signals:
    /// The first of the newly selected items; invalid when there is none.
    void sigCurrentChanges(const QModelIndex &index);

protected:
    void selectionChanged(const QItemSelection &selected,
                          const QItemSelection &deselected) override;
};
