#pragma once

#include "tree/modelfind.h"

#include <QObject>

class DialogFindGraphicsNode;
class ModelView;
class TreeView;

/// Finds nodes and shows them in the graphical view, or in the tree while that is hidden.
class NodeSearch : public QObject
{
    Q_OBJECT

public:
    NodeSearch(TreeView *tree, ModelView *view, QWidget *window);

    /// Shows the dialog that asks what to find.
    void sltFind();
    void sltFindNode(const QString &text);
    /// Forgets the last search, and the nodes that it found.
    void clear();

signals:
    void statusChanged(const QString &text, int time);

private:
    /// Goes round the hits of the text until one can be shown. Returns what stands against it.
    QString showNextHit(const QString &text);
    /// False when it has no place to be shown in.
    bool show(ZuVideNode *node);

    TreeView *m_pTree;
    ModelView *m_pView;
    DialogFindGraphicsNode *m_pDialog = nullptr;
    ModelFind m_finder;
};
