#pragma once

#include <QCoreApplication>

class UaNodeId;
class ZuVideNode;
struct PlannedChild;

/// The sentences that tell the user which node keeps an edit from being applied.
class ModelRefusals
{
    Q_DECLARE_TR_FUNCTIONS(ModelRefusals)

public:
    /// The node needs the other model.
    [[nodiscard]] static QString tooLow(const QString &node, quint16 model, quint16 lowest);
    /// The other model needs the node.
    [[nodiscard]] static QString tooHigh(const QString &node, quint16 model, quint16 highest);
    /// For what only a model at or above that one could hold. Empty when one of these can be
    /// edited.
    [[nodiscard]] static QString noRoomAbove(quint16 model);
    /// The owner would have two entries or arguments of that name.
    [[nodiscard]] static QString repeated(const QString &owner, const QString &name);
    [[nodiscard]] static QString locked(const ZuVideNode *node, quint16 model);
    /// For a drawn reference of a type for which hasFieldOfItsOwn().
    [[nodiscard]] static QString hasField(const ZuVideNode *referenceType);
    /// For a reference that OPC UA does not let join the nodes. Empty when it does.
    [[nodiscard]] static QString misplaced(const PlannedChild &source, const PlannedChild &target,
                                           const UaNodeId &referenceType);

    /// For a node that cannot be edited because the user locked a model: its own, or one that
    /// builds on it. Empty for others.
    [[nodiscard]] static QString unlockFirst(ZuVideNode *node);

    // These are empty when no locked model would change.

    /// For a node that gets another NodeId.
    [[nodiscard]] static QString lockedUser(ZuVideNode *node);
    /// For a node that gets another name or type, or another value. Its copies and overrides
    /// follow, but a value only where they have the same.
    [[nodiscard]] static QString lockedFollower(ZuVideNode *node, bool isRenamed, bool hasNewValue);
    /// For a part that all instances of the holder, a type or declaration, need from now on.
    [[nodiscard]] static QString lockedInstance(const ZuVideNode *part, const ZuVideNode *holder);
};
