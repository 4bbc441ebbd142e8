#pragma once

#include "nodes/zuvidenode.h"

#include <optional>

class NodeEdit;
class NodeForm;

/// What the fields of a form return at one moment.
struct FormValues
{
    [[nodiscard]] static FormValues of(const NodeForm &form);

    QPointer<ZuVideNode> parent;
    UaNodeId referenceType;
    quint16 namespaceIndex = 0;
    UaNodeId identifier; ///< in namespace 0
    QString name;
    UaLocalizedText displayName;
    UaQualifiedName browseName;
    UaLocalizedText description;
    UaNodeId typeDefinition;
    UaNodeId modellingRule;
    bool isAbstract = false;
    bool symmetric = false;
    UaLocalizedText inverseName;
    quint8 eventNotifier = 0;
    UaNodeId dataType;
    UaValue value;
    int valueRank = -1;
    QList<quint32> arrayDimensions;
    quint8 accessLevel = 0;
    quint8 userAccessLevel = 0;
    bool historizing = false;
    QString minimumSamplingInterval;
};

/// What the user changed in a form since it was loaded with a node.
///
/// Not every field can give back what it was shown: a chooser may lack the entry, a value may have
/// no editor. So a field is compared with what it returned after loading, never with the node, and
/// only what differs is written. In the form of a new node everything differs.
class FormChanges
{
public:
    FormChanges(FormValues now, std::optional<FormValues> loaded);

    [[nodiscard]] const FormValues &now() const { return m_now; }

    /// As in has(&FormValues::parent).
    template <typename Value>
    [[nodiscard]] bool has(Value FormValues::*field) const
    {
        return !m_loaded || m_now.*field != (*m_loaded).*field;
    }
    [[nodiscard]] bool has(UaValue FormValues::*field) const;

    /// Those of the node's class that were changed; neither NodeId nor references.
    void writeAttributes(ZuVideNode *node, NodeEdit &edit) const;

private:
    template <typename Value, typename Setter>
    bool write(Value FormValues::*field, ZuVideNode *node, Setter setter) const;
    void writeNames(ZuVideNode *node, NodeEdit &edit) const;
    void writeValue(ZuVideNode *node, NodeEdit &edit) const;
    void writeAccess(ZuVideNode *node) const;

    FormValues m_now;
    std::optional<FormValues> m_loaded;
};
