#pragma once

#include "nodes/zuvidenode.h"
#include "tables/abstractnodedocumentmodel.h"

#include <memory>

class ModelNode;

/// The Children table of a node document; its rows are ModelNodes.
class NodeDocumentModel : public AbstractNodeDocumentModel
{
    Q_OBJECT

public:
    /// Without rows, for a document that fills it and ends it with an empty row.
    explicit NodeDocumentModel(QObject *parent = nullptr);
    /// With the empty row, if nodes of that class have children.
    NodeDocumentModel(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex,
                      quint16 minNamespaceIndex, QObject *parent = nullptr);

    /// Appends a row that is linked to the node. The table stays unmodified.
    ModelNode *addNode(ZuVideNode *node, bool isOverride);
    /// After loading or applying: neither the table nor any of its rows counts as changed.
    void markUnchanged();
    /// How many rows stand for the placeholder.
    [[nodiscard]] int mandatoryPlaceholderChildren(const ZuVideNode *placeholder) const;

    void addEmptyNode(const QModelIndex &index) override;
    void copyFromTop(const QModelIndex &index) override;
    [[nodiscard]] QList<int> smallColumns() const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;

signals:
    /// The user chose the name or the class of a new child.
    void sigRowNamed(ModelNode *row);

protected:
    [[nodiscard]] QStringList columnTitles() const override;
    /// Takes the row, and drops it where its parent cannot have children.
    void startWith(std::unique_ptr<ModelNode> emptyRow, quint16 minNamespaceIndex);

private:
    [[nodiscard]] static QString text(const AbstractModelNode *row, int column);
    [[nodiscard]] static QVariant icon(const AbstractModelNode *row, int column);
};
