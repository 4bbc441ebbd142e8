#pragma once

#include "core/uavalue.h"

#include <QList>
#include <QPointer>

#include <functional>
#include <set>

class EnteredWork;
class ModifiedNamespaceList;
class NodeEdit;
class ZuVideNode;

/// What an edit of data types makes of the values that variables hold. It is found out first, so
/// that the user can be asked, and written with the edit.
class ValueUpdate
{
public:
    enum Effect : int {
        None,
        Changed,
        LostBits, ///< which the output tells
        Cleared, ///< the whole value of the variable
    };
    /// Gets each value of a variable, and each one in a field, with its data type.
    using Change = std::function<Effect(UaValue &value, const UaNodeId &dataTypeId)>;

    ValueUpdate() = default;
    /// Makes these changes in their order, in all variables or in those that the function chooses.
    /// Walks all nodes once, if there are any changes.
    explicit ValueUpdate(const QList<Change> &changes,
                         const std::function<bool(const ZuVideNode *)> &isChosen = {});

    /// The variables that lose a value other than a default one.
    [[nodiscard]] EnteredWork lostWork() const;
    /// Locked models keep their values, and the output tells which.
    void write(NodeEdit &edit) const;
    /// Adds the models that it changes.
    void write(ModifiedNamespaceList &changed) const;

private:
    struct Entry
    {
        QPointer<ZuVideNode> variable;
        UaValue value;
        Effect effect;
    };
    QList<Entry> m_lstEntries;
};

/// For the data type and its subtypes, when it gets that supertype.
[[nodiscard]] ValueUpdate::Change carriedBelow(const UaNodeId &supertypeId,
                                               const UaNodeId &dataTypeId);
/// For structures of which no value would be read rightly any more.
[[nodiscard]] ValueUpdate::Change clearedStructures(const std::set<UaNodeId> &dataTypes);
/// For a data type whose values are about to mean something else: structures that wait for missing
/// data types can't follow, and would be read wrongly.
[[nodiscard]] ValueUpdate::Change clearedWhereWaiting(const UaNodeId &dataTypeId);
