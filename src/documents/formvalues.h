#pragma once

#include "nodes/nodeattributes.h"

#include <optional>

class NodeEdit;
class NodeForm;

/// What the fields of a form return at one moment. Attributes without a field keep their defaults.
struct FormValues : NodeAttributes
{
    [[nodiscard]] static FormValues of(const NodeForm &form);

    QPointer<ZuVideNode> parent;
    UaNodeId referenceType;
    quint16 namespaceIndex = 0;
    UaNodeId identifier; ///< in namespace 0
    QString name;
    UaNodeId typeDefinition;
    UaNodeId modellingRule;
    bool addVariableType = false;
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

    [[nodiscard]] bool hasAny() const;
    /// As in has(&FormValues::parent).
    template <typename Value, typename Values>
    [[nodiscard]] bool has(Value Values::*field) const
    {
        return !m_loaded || m_now.*field != (*m_loaded).*field;
    }
    [[nodiscard]] bool has(UaValue NodeAttributes::*field) const;

    /// Those of the node's class that were changed; neither NodeId nor references.
    void writeAttributes(ZuVideNode *node, NodeEdit &edit) const;

private:
    void writeSymbolicName(ZuVideNode *node) const;

    FormValues m_now;
    std::optional<FormValues> m_loaded;
};
