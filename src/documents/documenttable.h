#pragma once

#include "widgets/celltree.h"

#include <memory>

class AbstractNodeDocumentModel;

/// A table of a node document. It owns its model.
class DocumentTable : public CellTree
{
    Q_OBJECT

public:
    explicit DocumentTable(QWidget *parent = nullptr);

    /// Null until one is set.
    [[nodiscard]] AbstractNodeDocumentModel *tableModel() const { return m_pModel; }
    /// Deletes the one before.
    void setTableModel(AbstractNodeDocumentModel *model);
    /// The table shows it until it gets another one, which has to follow at once.
    [[nodiscard]] std::unique_ptr<AbstractNodeDocumentModel> takeTableModel();

    /// A table without a model is not, and cannot be made so.
    [[nodiscard]] bool isModified() const;
    void setModified(bool modified);

protected:
    /// Whether the cell's icon takes clicks.
    [[nodiscard]] static bool isClickable(const QModelIndex &index);

private:
    AbstractNodeDocumentModel *m_pModel = nullptr;
};
