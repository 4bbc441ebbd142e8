#pragma once

#include "tables/nodedocumentmodel.h"

/// The Children table of an instance; its rows are ModelNodeInstances.
class NodeDocumentModelInstance final : public NodeDocumentModel
{
    Q_OBJECT

public:
    /// With the empty row, if nodes of that class have children.
    NodeDocumentModelInstance(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex,
                              quint16 minNamespaceIndex, QObject *parent = nullptr);

    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;
};
