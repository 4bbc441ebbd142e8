#pragma once

#include "nodes/zuvidenode.h"

/// What a row of the Children table says about its child. The defaults are those of a new child.
struct ChildAttributes
{
    ZuVideNode::NodeClass nodeClass = ZuVideNode::NoClass;
    quint16 namespaceIndex = 0;
    UaLocalizedText displayName;
    UaQualifiedName browseName;
    /// Empty when it is the text of the BrowseName.
    QString storedSymbolicName;
    UaLocalizedText description;
    quint32 writeMask = 0;
    quint32 userWriteMask = 0;

    /// From the parent to the child.
    UaNodeId referenceTypeId = BaseNodeId::HasComponent;
    UaNodeId typeDefinitionId = BaseNodeId::BaseObjectType;
    UaNodeId modellingRuleId = BaseNodeId::Mandatory;

    UaNodeId dataTypeId = BaseNodeId::Double;
    UaValue value;
    int valueRank = -1;
    QList<quint32> arrayDimensions;
    quint8 accessLevel = 3;
    quint8 userAccessLevel = 3;
    double minimumSamplingInterval = 0.0;
    bool historizing = false;

    quint8 eventNotifier = 0;
    bool executable = true;
    bool userExecutable = true;
    bool isAbstract = false;
    bool symmetric = false;
    UaLocalizedText inverseName;
    bool containsNoLoops = true;

    /// What the node's class lacks keeps its default, and so does the reference type.
    [[nodiscard]] static ChildAttributes of(const ZuVideNode *node);
    /// Equal, where NaN is the same as NaN.
    [[nodiscard]] bool isSameAs(const ChildAttributes &other) const;

private:
    bool operator==(const ChildAttributes &other) const = default;
};
