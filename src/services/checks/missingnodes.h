#pragma once

#include "core/uanodeid.h"

#include <QList>

#include <map>
#include <set>

class ZuVideNode;

/// The NodeIds that a model names and no loaded model has.
class MissingNodes
{
public:
    explicit MissingNodes(quint16 namespaceIndex);

    /// Nothing can be made from a model without the types that it or those below it build on. Says
    /// in a sentence which are missing; empty when none are.
    [[nodiscard]] static QString missingTypes(quint16 namespaceIndex);

    /// Once models were loaded: no new node gets a NodeId that one of them names, and the log says
    /// for each model what it lacks. Some go on without references to models that are missing: of
    /// those it has told.
    static void report(const std::set<quint16> &withLostReferences = {});

private:
    /// With the nodes that name each.
    using Missing = std::map<UaNodeId, QList<const ZuVideNode *>>;

    void addNamedBy(const ZuVideNode *node);
    void addNamedInValue(const ZuVideNode *node);
    void addWaiting(quint16 namespaceIndex);
    void addType(const UaNodeId &id, const ZuVideNode *user);
    /// Short, however many there are.
    [[nodiscard]] static QString textOf(const Missing &missing);

    Missing m_mapTypes;
    Missing m_mapOthers;
    /// Loaded or not: values may also name what only a server has.
    std::set<UaNodeId> m_setInValues;
};
