#pragma once

#include "nodes/zuvidenode.h"
#include "tables/abstractnodedocumentmodel.h"

#include <QPointer>

class PlaceHolderModelNode;

/// The table of the children that stand for one placeholder.
class PlaceHolderModel final : public AbstractNodeDocumentModel
{
    Q_OBJECT

public:
    /// With only the empty row. The namespace is that of the children.
    PlaceHolderModel(ZuVideNode *placeholderType, const UaNodeId &modellingRule,
                     quint16 namespaceIndex, QObject *parent = nullptr);

    [[nodiscard]] ZuVideNode *placeholderType() const { return m_pPlaceholderType; }
    [[nodiscard]] quint16 namespaceIndex() const { return m_iNamespaceIndex; }

    /// Before the empty row. Without a type it is that of the placeholder.
    void addChild(const QString &name, ZuVideNode *typeDefinition, bool isLocked = false);
    /// Null outside the rows.
    [[nodiscard]] PlaceHolderModelNode *rowAt(int position) const;
    /// The rows that have a name.
    [[nodiscard]] int validChildrenCount() const;

    void addEmptyNode(const QModelIndex &index) override;
    [[nodiscard]] QList<int> smallColumns() const override;
    [[nodiscard]] int columnCount(const QModelIndex & /*parent*/ = {}) const override { return 5; }
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;

protected:
    [[nodiscard]] QStringList columnTitles() const override;

private:
    void appendEmptyRow();

    QPointer<ZuVideNode> m_pPlaceholderType;
    UaNodeId m_modellingRule;
    quint16 m_iNamespaceIndex;
};
