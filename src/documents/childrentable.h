#pragma once

#include "documents/documenttable.h"

class ModelNode;

/// The table of the Children page. It handles the icons of child rows and argument rows; a
/// document with rows of another kind connects to clicked() itself.
class ChildrenTable final : public DocumentTable
{
    Q_OBJECT

public:
    explicit ChildrenTable(QWidget *parent = nullptr);

    /// The child rows, with the empty last one.
    [[nodiscard]] QList<ModelNode *> rows() const;
    /// Both take the row over. The first puts it before the empty last row.
    void appendRow(ModelNode *row);
    void insertRow(ModelNode *row, int position);
    /// Deletes the row.
    void removeRow(ModelNode *row);
    /// Whether the user may remove it.
    [[nodiscard]] bool isRemovable(ModelNode *row) const;
    /// Deletes the first one, and takes the second one over.
    void replaceRow(ModelNode *row, ModelNode *by);

    /// Puts a copy of a row of any kind, under the next name, before the empty last row.
    void addChild(const QModelIndex &index);

private:
    void sltClicked(const QModelIndex &index);
    void removeChild(const QModelIndex &index);
    void showArguments(const QModelIndex &index);
};
