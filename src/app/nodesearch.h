#pragma once

#include "tree/modelfind.h"

#include <QObject>

class DialogFindGraphicsNode;
class TreeView;

/// Finds nodes and selects them in the tree.
class NodeSearch : public QObject
{
    Q_OBJECT

public:
    NodeSearch(TreeView *tree, QWidget *window);

    /// Shows the dialog that asks what to find.
    void sltFind();
    void sltFindNode(const QString &text);
    /// Forgets the last search, and the nodes that it found.
    void clear();

signals:
    void statusChanged(const QString &text, int time);

private:
    TreeView *m_pTree;
    QWidget *m_pWindow;
    DialogFindGraphicsNode *m_pDialog = nullptr;
    ModelFind m_finder;
};
