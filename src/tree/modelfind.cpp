#include "modelfind.h"

#include "nodes/zuvidenode.h"

namespace {

QList<QPointer<ZuVideNode>> nodesWith(const QString &text)
{
    if (ZuVideNode *node = ZuVideNode::findNode(UaNodeId::fromString(text)))
        return { node };
    QList<QPointer<ZuVideNode>> result;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (node && node->browseName().name() == text)
            result.append(node);
    }
    return result;
}

} // namespace

ZuVideNode *ModelFind::findNode(const QString &text)
{
    if (text == m_strText) {
        if (ZuVideNode *node = nextHit())
            return node;
    }
    m_strText = text;
    m_lstHits = nodesWith(text);
    m_iCurrent = -1;
    return nextHit();
}

ZuVideNode *ModelFind::nextHit()
{
    for (qsizetype i = 0; i < m_lstHits.size(); ++i) {
        m_iCurrent = (m_iCurrent + 1) % m_lstHits.size();
        if (ZuVideNode *node = m_lstHits.at(m_iCurrent)) // it may be deleted by now
            return node;
    }
    return nullptr;
}

void ModelFind::clear()
{
    *this = {};
}
