#pragma once

#include "core/uanodeid.h"

#include <QList>

class ModifiedNamespaceList;
class UaReference;
class ZuVideNode;

/// What nodes refer to because types and declarations do, before these change.
class GivenReferences
{
public:
    /// For the nodes of other models, before this one is read from another file.
    explicit GivenReferences(quint16 namespaceIndex);
    GivenReferences() = default;
    /// For a node that may get other declarations.
    void note(ZuVideNode *node);
    /// For one that a declaration or type gave before it was changed elsewhere.
    void note(const UaReference *reference);

    /// The nodes lose what nothing gives them any more, and refer to what took its place. Those
    /// whose type or declaration is gone keep all. Adds the models that change.
    void update(ModifiedNamespaceList &changed) const;

private:
    struct Reference
    {
        UaNodeId source;
        UaNodeId target;
        UaNodeId type;
        UaNodeId giver; ///< null: its declaration, whichever that is by then
    };

    QList<Reference> m_lstReferences;
};
