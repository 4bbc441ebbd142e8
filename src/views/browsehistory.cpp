/*
 * Keeps the visited nodes in a list with an index at the current one; the index starts at -1, so
 * the first append leaves it at 0.
 */
#include "browsehistory.h"

#include "nodes/zuvidenode.h"

void BrowseHistory::append(ZuVideNode *node)
{
    if (m_lstNodes.value(m_iIndex) == node)
        return;
    m_lstNodes.resize(++m_iIndex);
    m_lstNodes.append(node);
}

ZuVideNode *BrowseHistory::back()
{
    while (canGoBack()) {
        if (ZuVideNode *node = m_lstNodes.at(--m_iIndex))
            return node;
        // The current entry slides down into this place, so m_iIndex is right again.
        m_lstNodes.removeAt(m_iIndex);
    }
    return nullptr;
}

ZuVideNode *BrowseHistory::forward()
{
    while (canGoForward()) {
        if (m_lstNodes.at(m_iIndex + 1))
            return m_lstNodes.at(++m_iIndex);
        m_lstNodes.removeAt(m_iIndex + 1);
    }
    return nullptr;
}
