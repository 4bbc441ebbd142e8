#pragma once

#include "core/uanodeid.h"

#include <QList>
#include <QObject>

#include <map>
#include <optional>

class ZuVideNode;

/// Knows which models may be changed, and which nodes without breaking a locked model.
///
/// The user locks and unlocks models. Those that came with the program are locked for good.
class ModelLocking : public QObject
{
    Q_OBJECT

public:
    static ModelLocking *createInstace();
    static void deleteInstance();

    [[nodiscard]] bool canLockModel(quint16 namespaceIndex) const;
    [[nodiscard]] bool canUnlockModel(quint16 namespaceIndex) const;
    [[nodiscard]] bool canEditModel(quint16 namespaceIndex) const;
    /// Not for a model that the project lacks: no file would hold them.
    [[nodiscard]] bool takesNewNodes(quint16 namespaceIndex) const;
    /// Whether the model is shown as locked: by the user or as a standard model.
    [[nodiscard]] bool isLocked(quint16 namespaceIndex) const;
    /// The first of these models that cannot be edited.
    [[nodiscard]] std::optional<quint16> firstLocked(const QList<quint16> &namespaceIndexes) const;
    /// The base model does not count.
    [[nodiscard]] bool allModelsLocked() const;
    [[nodiscard]] bool allModelsLockedWithEqualOrHigherNamespace(quint16 namespaceIndex) const;

    /// Those that the user locked, in the order of locking.
    [[nodiscard]] const QList<quint16> &lockedModels() const { return m_lstLockedModels; }
    [[nodiscard]] const QList<quint16> &permanentlyLockedModels() const
    {
        return m_lstPermanentlyLockedModels;
    }

    void setPermanentlyLockedModel(quint16 namespaceIndex);
    void removePermanentLock(quint16 namespaceIndex);
    /// False when the model is locked already.
    bool lockModel(quint16 namespaceIndex);
    bool unlockModel(quint16 namespaceIndex);

    /// Cheap enough to be asked for every item of a view.
    [[nodiscard]] bool canEditNode(ZuVideNode *node) const;
    /// Whether a model that the user locked uses the node.
    [[nodiscard]] bool hasDependeciesToLockedModels(ZuVideNode *node) const
    {
        return lockedModelUsing(node).has_value();
    }
    /// The first such model.
    [[nodiscard]] std::optional<quint16> lockedModelUsing(const ZuVideNode *node) const;

    /// Finds out what the locked models use. Else the first question above does, and the user
    /// waits.
    void prepare() const;

signals:
    void modelLocked(quint16 namespaceIndex);
    void modelUnlocked(quint16 namespaceIndex);
    void lockingChanged(quint16 namespaceIndex);

private:
    ModelLocking();

    void sltModelRemoved(quint16 namespaceIndex);
    void sltModelAdded(quint16 namespaceIndex);

    /// The nodes that the user's locked models name as declaration, type, data type or reference
    /// type, each with the first model that does.
    [[nodiscard]] const std::map<UaNodeId, quint16> &usedNodes() const;

    /// There has to be a locked model.
    [[nodiscard]] bool hasEditableModelBelowLocked() const;

    QList<quint16> m_lstLockedModels;
    QList<quint16> m_lstPermanentlyLockedModels;
    mutable std::map<UaNodeId, quint16> m_mapUsedNodes;
    mutable quint32 m_iUsedNodesRevision = 0;
    mutable bool m_bUsedNodesValid = false;

    static ModelLocking *s_pInstance;
};
