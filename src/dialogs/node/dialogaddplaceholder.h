#pragma once

#include "services/instances/instantiator.h"

#include <QDialog>

class ModelNode;
class PlaceHolderModel;
class PlaceHolderModelNode;
class QBoxLayout;
class QTreeView;

/// Lets the user name the children that stand for the placeholders of a type. It changes no node:
/// after OK the document asks once for the rows that were added, changed and removed.
class DialogAddPlaceholder final : public QDialog
{
    Q_OBJECT

public:
    /// The rows of the Children table, by the BrowseName of the placeholder for which they stand.
    using ExistingRows = QMap<UaQualifiedName, QList<ModelNode *>>;

    /// New children lie in that namespace, and get no type of a higher one. A placeholder without a
    /// type gets no table.
    DialogAddPlaceholder(const QList<Instantiator::Placeholder> &placeholders,
                         const ExistingRows &existingRows, quint16 namespaceIndex,
                         QWidget *parent = nullptr);

    /// New rows, which the caller owns.
    [[nodiscard]] QList<ModelNode *> addedPlaceHolders() const;
    /// Gives existing rows their new names and types, and returns those. Removed rows lose their
    /// names.
    QList<ModelNode *> modifiedPlaceHolders() const;
    [[nodiscard]] QList<ModelNode *> deletedPlaceHolders() const;

    void accept() override;

private:
    /// Its first rows stand for the existing ones, in their order; removed rows are only hidden.
    struct Table
    {
        Instantiator::Placeholder placeholder;
        QList<ModelNode *> existingRows;
        PlaceHolderModel *model = nullptr;
        QTreeView *view = nullptr;
    };
    /// An existing row of the Children table, and its row here.
    using RowPair = std::pair<ModelNode *, const PlaceHolderModelNode *>;

    [[nodiscard]] QList<RowPair> existingPairs() const;
    void addTable(const Instantiator::Placeholder &placeholder,
                  const QList<ModelNode *> &existingRows, QBoxLayout *layout);
    void sltClicked(const QModelIndex &index);

    QList<Table> m_lstTables;
    quint16 m_iNamespaceIndex;
};
