#pragma once

#include <QList>
#include <QPointer>

class ZuVideNode;

/// The nodes that were the centre of the view, and the user's place among them.
class BrowseHistory
{
public:
    /// Drops what lay ahead. The current node is not entered again.
    void append(ZuVideNode *node);

    [[nodiscard]] bool canGoBack() const { return m_iIndex > 0; }
    [[nodiscard]] bool canGoForward() const { return m_iIndex + 1 < m_lstNodes.size(); }
    // Both pass over deleted nodes, and forget them. Null when no other one is left.
    ZuVideNode *back();
    ZuVideNode *forward();

private:
    QList<QPointer<ZuVideNode>> m_lstNodes;
    qsizetype m_iIndex = -1;
};
