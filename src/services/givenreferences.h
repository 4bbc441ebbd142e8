#pragma once

#include "core/uanodeid.h"

#include <QList>

class ModifiedNamespaceList;

/// What nodes of other models refer to because a model's types and declarations do, before that
/// model is read from another file.
class GivenReferences
{
public:
    explicit GivenReferences(quint16 namespaceIndex);

    /// The nodes lose what nothing gives them any more, and refer to what took its place. Those
    /// whose type or declaration is gone keep all. Adds the models that change.
    void update(ModifiedNamespaceList &changed) const;

private:
    struct Reference
    {
        UaNodeId source;
        UaNodeId target;
        UaNodeId type;
        UaNodeId giver;
    };

    QList<Reference> m_lstReferences;
};
