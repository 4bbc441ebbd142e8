/*
 * Carries one exported entry, a name, a number and a node class, as a plain value that can be
 * copied into lists and sorted there. The exporter fills it from a node and reads it back when it
 * writes the text, so no entry keeps a pointer to its node.
 */
#pragma once

#include "nodes/zuvidenode.h"

/// A line of a list of NodeIds. Compares by the identifier alone.
class NodeIdData
{
public:
    NodeIdData() = default;
    NodeIdData(const QString &symbolicName, quint32 identifier, ZuVideNode::NodeClass nodeClass)
        : m_strSymbolicName(symbolicName)
        , m_iIdentifier(identifier)
        , m_eNodeClass(nodeClass)
    {}

    [[nodiscard]] QString symbolicName() const { return m_strSymbolicName; }
    void setSymbolicName(const QString &name) { m_strSymbolicName = name; }
    [[nodiscard]] quint32 identifier() const { return m_iIdentifier; }
    void setIdentifier(quint32 identifier) { m_iIdentifier = identifier; }
    [[nodiscard]] ZuVideNode::NodeClass nodeClass() const { return m_eNodeClass; }
    void setNodeClass(ZuVideNode::NodeClass nodeClass) { m_eNodeClass = nodeClass; }

    // Two entries with different names and the same identifier are equal here, so a sort by name
    // needs its own comparison.
    bool operator==(const NodeIdData &other) const { return m_iIdentifier == other.m_iIdentifier; }
    bool operator<(const NodeIdData &other) const { return m_iIdentifier < other.m_iIdentifier; }

private:
    QString m_strSymbolicName;
    quint32 m_iIdentifier = 0;
    ZuVideNode::NodeClass m_eNodeClass = ZuVideNode::NoClass;
};
