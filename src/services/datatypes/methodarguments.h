#pragma once

#include "core/uaargument.h"
#include "core/uaqualifiedname.h"
#include "core/uavalue.h"

class NodeEdit;
class UaNodeId;
class ZuVideNode;

/// The input or the output arguments of a method, which a property of it holds.
class MethodArguments
{
public:
    /// The name is that of the property: "InputArguments" or "OutputArguments".
    MethodArguments(ZuVideNode *method, const QString &name);

    [[nodiscard]] const UaQualifiedName &name() const { return m_name; }
    /// Null when there is none.
    [[nodiscard]] ZuVideNode *property() const;
    [[nodiscard]] QList<UaArgument> arguments() const;
    /// The first name that two arguments would get in place of the former ones; empty when none do.
    [[nodiscard]] static QString repeatedArgument(const QList<UaArgument> &arguments,
                                                  const QList<UaArgument> &former);
    /// Returns the property; null when none is left, because there are no arguments. One that is
    /// missing is made with the NodeId. It gets the rule, if that is one, unless it has another.
    ZuVideNode *setArguments(const QList<UaArgument> &arguments, NodeEdit &edit,
                             const UaNodeId &newNodeId, const UaNodeId &modellingRule) const;
    /// The arguments as a value. Those of the former value hand on their documentation by name.
    [[nodiscard]] static UaValue changedValue(const UaValue &former,
                                              const QList<UaArgument> &arguments);

private:
    ZuVideNode *m_pMethod;
    UaQualifiedName m_name;
};
