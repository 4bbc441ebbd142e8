#pragma once

#include "nodes/zuvidenode.h"
#include "services/models/modifiednamespaces.h"

#include <set>

/// What names DataTypes and ReferenceTypes that are about to be deleted.
class TypeUsers
{
public:
    /// Walks all nodes once, and only when there are such types among these.
    explicit TypeUsers(const QList<QPointer<ZuVideNode>> &deleted);

    /// Also the structures that hold one of these at any depth: their values do not fit when it
    /// changes.
    [[nodiscard]] static std::set<UaNodeId> withHolders(const std::set<UaNodeId> &dataTypes);

    /// Those that release() changes.
    [[nodiscard]] const QList<QPointer<ZuVideNode>> &nodes() const { return m_lstNodes; }
    /// Those whose value release() takes away.
    [[nodiscard]] const QList<QPointer<ZuVideNode>> &emptiedVariables() const
    {
        return m_lstEmptied;
    }
    /// Those from which release() takes a reference.
    [[nodiscard]] QList<const ZuVideNode *> nodesLosingReferences() const;
    /// The models that store all these.
    [[nodiscard]] const ModifiedNamespaceList &models() const { return m_models; }

    /// Variables, fields and arguments get BaseDataType, or that of their type or declaration,
    /// references the nearest type that stays and is not abstract. Those without such a type go,
    /// unless they give a node its only place.
    void release() const;

private:
    void add(ZuVideNode *node);
    void findDataTypeUsers();
    void findReferences();
    /// False when the value has no argument of a deleted type.
    bool retypeArguments(UaValue &value) const;
    /// Null for a reference that goes.
    [[nodiscard]] UaNodeId remainingType(const UaReference *reference) const;
    /// The missing one above the deleted types of the reference; null when none is missing.
    [[nodiscard]] UaNodeId missingType(const UaReference *reference) const;
    void retype(UaReference *reference) const;

    std::set<UaNodeId> m_setDataTypes;
    std::set<UaNodeId> m_setReferenceTypes;
    QList<QPointer<ZuVideNode>> m_lstNodes;
    QList<QPointer<ZuVideNode>> m_lstEmptied;
    QList<QPointer<UaReference>> m_lstReferences;
    ModifiedNamespaceList m_models;
};
