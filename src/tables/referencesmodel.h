#pragma once

#include "tables/abstractnodedocumentmodel.h"

class ReferenceNode;
class UaNodeId;
class ZuVideNode;

/// The References table of a node document: the references other than those to its children.
class ReferencesModel final : public AbstractNodeDocumentModel
{
    Q_OBJECT

public:
    /// With only the empty row.
    explicit ReferencesModel(quint16 namespaceIndex, QObject *parent = nullptr);
    /// With the references that a new instance in that namespace gets from the type and its
    /// supertypes.
    ReferencesModel(ZuVideNode *type, quint16 namespaceIndex, QObject *parent = nullptr);

    /// Before the empty row. The table stays unmodified.
    void addReference(const UaNodeId &referenceTypeId, ZuVideNode *target);
    /// The same for one to a node that is missing.
    void addAwaitedReference(const UaNodeId &referenceTypeId, const UaNodeId &targetId);
    /// The rows that have both a reference type and a target.
    [[nodiscard]] QList<ReferenceNode *> references() const;

    void addEmptyNode(const QModelIndex &index) override;
    [[nodiscard]] QList<int> smallColumns() const override { return { 2, 3, 4 }; }
    [[nodiscard]] int columnCount(const QModelIndex & /*parent*/ = {}) const override { return 5; }
    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;

protected:
    [[nodiscard]] QStringList columnTitles() const override;

private:
    void addReferenceFromBase(ZuVideNode *type);
    void addBeforeEmptyRow(ReferenceNode *row);

    quint16 m_iNamespaceIndex;
};
