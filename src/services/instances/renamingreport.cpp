/*
 * Compares the names of nodes and their declarations at two moments and traces what was settled in
 * between. The constructor notes both names by NodeId, and the destructor looks the nodes up
 * again, so the changes to report must happen during the object's life. Nodes that are gone, or
 * whose names still differ, get no line.
 */
#include "renamingreport.h"

#include "core/trace.h"
#include "nodes/leaders.h"
#include "nodes/placeholders.h"
#include "nodes/zuvidenode.h"

#include <map>

using namespace Qt::StringLiterals;

/// Null for what was made for a placeholder, and where the names differ by their namespaces alone.
static const ZuVideNode *renamedLeader(const ZuVideNode *node)
{
    const ZuVideNode *leader = leaderOfOtherName(node);
    return leader && leader->browseName().name() != node->browseName().name()
            && !Placeholders::isRule(leader->modellingRule())
        ? leader
        : nullptr;
}

static QString lineFor(const QString &former, const QString &declared, const QString &now)
{
    // A node noted as Pump under the declaration Motor gets the first text if it is still Pump,
    // the second if it is Motor now.
    return now == former
        ? u"%1 stays %1, although %2 has the NodeId of its former declaration now."_s.arg(former,
                                                                                          declared)
        : u"%1 is %2 now, like its declaration."_s.arg(former, now);
}

RenamingReport::RenamingReport()
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (const ZuVideNode *declaration = renamedLeader(node)) {
            m_mapBefore.insert(node->nodeId(),
                               { node->browseName().name(), declaration->browseName().name() });
        }
    }
}

RenamingReport::~RenamingReport()
{
    // The finished line is the key, so nodes with the same names share one line.
    std::map<QString, int> counts;
    for (const auto &[id, names] : m_mapBefore.asKeyValueRange()) {
        const ZuVideNode *node = ZuVideNode::findNode(id);
        if (node && !renamedLeader(node))
            ++counts[lineFor(names.own, names.declared, node->browseName().name())];
    }
    for (const auto &[line, count] : counts) {
        Trace::writeLine(u"%1 Number of nodes: %2"_s.arg(line, QString::number(count)),
                         Trace::Info);
    }
}
