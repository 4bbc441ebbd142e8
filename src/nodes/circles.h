#pragma once

#include <QHash>
#include <QList>

#include <functional>

class ZuVideNode;

/// Tells which nodes lead to each other, looking at each node once however much is asked.
class Circles
{
public:
    /// Gives the nodes to which one leads.
    using Successors = std::function<QList<const ZuVideNode *>(const ZuVideNode *)>;

    explicit Circles(Successors successors)
        : m_successors(std::move(successors))
    {}

    /// Also true for a node and itself.
    [[nodiscard]] bool leadToEachOther(const ZuVideNode *first, const ZuVideNode *second);
    [[nodiscard]] bool leadsBackToItself(const ZuVideNode *node);

private:
    [[nodiscard]] qsizetype circleOf(const ZuVideNode *node);
    void explore(const ZuVideNode *start);

    Successors m_successors;
    QHash<const ZuVideNode *, qsizetype> m_mapCircles;
};
