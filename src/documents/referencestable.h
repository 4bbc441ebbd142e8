#pragma once

#include "core/uanodeid.h"
#include "documents/documenttable.h"

#include <QPointer>

#include <utility>

class NodeEdit;
class ReferenceNode;
class ReferencesModel;
struct PlannedChild;
class UaReference;
class ZuVideNode;

/// The table of the References page: what a node refers to beside its children.
class ReferencesTable final : public DocumentTable
{
    Q_OBJECT

public:
    explicit ReferencesTable(QWidget *parent = nullptr);

    /// Takes the model over, as not modified.
    void setReferencesModel(ReferencesModel *model);
    /// A new model with what a new instance gets from the type, and with what was entered before.
    void showReferencesOfType(ZuVideNode *type, quint16 namespaceIndex);
    /// A new model with the references of the node. The namespace limits the targets of new rows.
    void showAdditionalReferences(const ZuVideNode *node, quint16 namespaceIndex);

    /// What the rows will make of the children of the node, which may be null.
    void addChangesTo(QList<PlannedChild> &children, const ZuVideNode *node) const;
    /// Why a new reference of the node cannot be, or a shown one cannot go, as a sentence; empty
    /// when all can. The namespace is the one that the node will have.
    [[nodiscard]] QString refusal(const PlannedChild &source, quint16 namespaceIndex) const;
    /// Asks about abstract types that were typed, as the tree of types does.
    [[nodiscard]] bool confirmTypes() const;
    /// Deletes the shown references that have no row any more, and makes those of the new rows.
    /// False when that changes nothing.
    bool apply(ZuVideNode *node, NodeEdit &edit) const;

private:
    void sltReferenceClicked(const QModelIndex &index);
    void removeAwaited(ZuVideNode *node) const;
    [[nodiscard]] QList<ReferenceNode *> rows() const;

    QList<QPointer<UaReference>> m_lstShownReferences;
    QList<std::pair<UaNodeId, UaNodeId>> m_lstGiven; ///< by the type: reference types and targets
};
