/*
 * Declares a table that is a Qt model and a data source for templates at once, with both sides
 * reading the same list.
 */
#pragma once

#include "generator/datamodelinterface.h"
#include "modelfiles/nodeiddata.h"

#include <QAbstractTableModel>

/// A list of NodeIds for views, and for templates as their list "NodeIds".
class NodeIdModel : public QAbstractTableModel, public DataModelInterface
{
    Q_OBJECT

public:
    explicit NodeIdModel(const QList<NodeIdData> &nodeIds, QObject *parent = nullptr);

    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    // The role has no default here, so calls through this type have to name it.
    [[nodiscard]] QVariant data(const QModelIndex &index, int role) const override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role) const override;

    // Takes "NodeIds.Length" or a row with a property, such as "0.NodeClass"; a property it does
    // not know gives an empty text.
    [[nodiscard]] QString getVariable(const QString &name) override;
    [[nodiscard]] QStringList getList(const QString &name) override;
    /// Nothing to browse: a list of NodeIds holds no nodes.
    [[nodiscard]] QList<BrowseResult> browse(const UaNodeId &node, QString &direction,
                                             const UaNodeId &referenceType, bool withSubtypes,
                                             int nodeClasses) override;
    [[nodiscard]] QList<BrowseResult> browse(const UaNodeId &node, const QString &keyword) override;

private:
    // The position in this list is the row in views and also the number in template keys.
    QList<NodeIdData> m_lstNodeIds;
};
