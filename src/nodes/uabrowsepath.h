#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"

#include <QList>

class ZuVideNode;

/// The browse names on the way from a node down to one of its components or properties.
class UaBrowsePath
{
public:
    UaBrowsePath() = default;
    explicit UaBrowsePath(const QList<UaQualifiedName> &names)
        : m_lstNames(names)
    {}

    [[nodiscard]] int browsePathLength() const { return int(m_lstNames.size()); }
    /// The first name is the one next to the start node.
    [[nodiscard]] UaQualifiedName at(int index) const { return m_lstNames.at(index); }
    void appendBrowseName(const UaQualifiedName &name) { m_lstNames.append(name); }

    bool operator==(const UaBrowsePath &other) const = default;
    /// Shorter paths first.
    bool operator<(const UaBrowsePath &other) const;
    [[nodiscard]] QString toString() const;

    // Follow the path; false when the start is missing or a name leads nowhere.
    bool translateToBaseNode(ZuVideNode *start, ZuVideNode **result) const;
    /// Stops at the node that holds, or would hold, the last name.
    bool translateToOneBeforeEnd(ZuVideNode *start, ZuVideNode **result) const;
    bool translateToNodeId(const UaNodeId &startId, UaNodeId &result) const;

private:
    QList<UaQualifiedName> m_lstNames;
};

/// The first position at which both paths hold the same name; -1 when there is none.
[[nodiscard]] int firstEqualBrowseName(const UaBrowsePath &a, const UaBrowsePath &b);
