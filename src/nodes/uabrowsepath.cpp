/*
 * Follows a list of browse names from a start node along Aggregates references, one name per step,
 * and orders, prints and compares such lists. The translating methods share one walk and differ in
 * where it stops and in what a failure leaves in the result.
 */
#include "uabrowsepath.h"

#include "nodes/forwardreferences.h"
#include "nodes/zuvidenode.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// The node that the first names lead to; null when there is no such node.
ZuVideNode *follow(ZuVideNode *start, const QList<UaQualifiedName> &names, qsizetype count)
{
    // A null start comes back as null, and a count of zero or less gives the start itself.
    ZuVideNode *node = start;
    for (qsizetype i = 0; i < count && node; ++i)
        node = forwardTarget(node, BaseNodeId::Aggregates, names.at(i));
    return node;
}

} // namespace

bool UaBrowsePath::operator<(const UaBrowsePath &other) const
{
    // Length decides before any name does: the path b sorts before a, a.
    if (m_lstNames.size() != other.m_lstNames.size())
        return m_lstNames.size() < other.m_lstNames.size();
    return std::ranges::lexicographical_compare(m_lstNames, other.m_lstNames, std::less<>());
}

QString UaBrowsePath::toString() const
{
    QString text = u"- "_s;
    // Both arguments go into one arg() call, so a %1 or %2 inside a name is not taken for a
    // placeholder.
    for (const UaQualifiedName &name : m_lstNames)
        text += u" %1:%2 -"_s.arg(QString::number(name.namespaceIndex()), name.name());
    return text;
}

// A failure overwrites the result with null, whereas the two methods below leave it untouched.
bool UaBrowsePath::translateToBaseNode(ZuVideNode *start, ZuVideNode **result) const
{
    *result = follow(start, m_lstNames, m_lstNames.size());
    return *result;
}

bool UaBrowsePath::translateToOneBeforeEnd(ZuVideNode *start, ZuVideNode **result) const
{
    // For an empty path the count is -1, and the start itself is the result.
    ZuVideNode *node = follow(start, m_lstNames, m_lstNames.size() - 1);
    if (node)
        *result = node;
    return node;
}

bool UaBrowsePath::translateToNodeId(const UaNodeId &startId, UaNodeId &result) const
{
    const ZuVideNode *node = follow(ZuVideNode::findNode(startId), m_lstNames, m_lstNames.size());
    if (node)
        result = node->nodeId();
    return node;
}

int firstEqualBrowseName(const UaBrowsePath &a, const UaBrowsePath &b)
{
    // Names are compared at equal positions only: x, y, z and p, y give 1, but x, y and y, x give
    // -1.
    const int length = std::min(a.browsePathLength(), b.browsePathLength());
    for (int i = 0; i < length; ++i) {
        if (a.at(i) == b.at(i))
            return i;
    }
    return -1;
}
