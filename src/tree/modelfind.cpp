/*
 * Steps through the nodes that match a search text, one per call, and starts over after the last.
 * The hits are kept between calls together with the revision of the models, so a repeated search
 * gathers them again only when that revision has changed.
 */
#include "modelfind.h"

#include "nodes/zuvidenode.h"
#include "services/models/modifiednamespaces.h"

#include <utility>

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
    const quint32 revision = ModifiedNamespaces::createInstance()->revision();
    const bool isOutdated = std::exchange(m_iRevision, revision) != revision;
    if (text == m_strText) {
        if (isOutdated)
            findAgain();
        if (ZuVideNode *node = nextHit())
            return node;
    }
    m_strText = text;
    m_lstHits = nodesWith(text);
    m_iCurrent = -1;
    return nextHit();
}

void ModelFind::findAgain()
{
    const QPointer<ZuVideNode> last = m_lstHits.value(m_iCurrent);
    m_lstHits = nodesWith(m_strText);
    const qsizetype place = m_lstHits.indexOf(last);
    // When the last hit is gone, the position steps back by one, so that nextHit() lands on what
    // moved into its place: from 2 to 1, then on to 2.
    m_iCurrent = place < 0 ? qMax<qsizetype>(m_iCurrent - 1, -1) : place;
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
