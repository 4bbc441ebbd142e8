#pragma once

#include "tables/abstractmodelnode.h"

#include <QAbstractItemModel>

/// The item model of a document's table. Its only top-level row is the root, which views take as
/// their root index; the rows of the table stand below it, and the last of them is an empty one
/// for the next entry. Cells are written by ChildDelegate, never by setData().
class AbstractNodeDocumentModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    explicit AbstractNodeDocumentModel(QObject *parent = nullptr);

    [[nodiscard]] bool isModified() const { return m_bModified; }
    virtual void setModified(bool modified);

    /// Rows that are added to it directly leave the table unmodified.
    [[nodiscard]] AbstractModelNode *root() { return &m_root; }
    [[nodiscard]] const AbstractModelNode *root() const { return &m_root; }
    /// The rows of the table that are of the class, the empty one included.
    template <typename Row = AbstractModelNode>
    [[nodiscard]] QList<Row *> children() const
    {
        return m_root.childRows<Row>();
    }
    [[nodiscard]] int childrenCount() const { return m_root.rows(); }
    [[nodiscard]] QModelIndex indexOf(const AbstractModelNode *row, int column = 0) const;

    // These mark the table as modified.

    /// A negative position appends. Takes ownership unless the parent is invalid.
    void addModelNode(AbstractModelNode *row, const QModelIndex &parent, int position);
    /// A negative position counts from the end: -1 is before the empty row.
    void addModelNodeToRoot(AbstractModelNode *row, int position);
    /// Puts a copy of the row under the next name before the empty one, and returns it.
    AbstractModelNode *addCopyOf(AbstractModelNode *row);
    /// Deletes the row.
    void removeModelNode(const QModelIndex &index);
    /// Deletes all rows but the empty one.
    void removeChildren();

    /// For a row that was just filled: sees to it that an empty one follows.
    virtual void addEmptyNode(const QModelIndex & /*index*/) {}
    /// For a row that was just filled: gives it what it takes over from the row above.
    virtual void copyFromTop(const QModelIndex & /*index*/) {}
    /// The columns that hold only an icon.
    [[nodiscard]] virtual QList<int> smallColumns() const = 0;

    /// The column is not tested: rows have icons beyond the columns that their parents report.
    [[nodiscard]] QModelIndex index(int row, int column,
                                    const QModelIndex &parent = {}) const override;
    using QObject::parent;
    [[nodiscard]] QModelIndex parent(const QModelIndex &index) const override;
    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] bool hasChildren(const QModelIndex &parent = {}) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    /// The titles of columnTitles().
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role = Qt::DisplayRole) const override;

signals:
    /// With every setModified(true). Views that got the model from TableView repaint then.
    void sigModified();

protected:
    /// From the first column on; those that follow have no title.
    [[nodiscard]] virtual QStringList columnTitles() const = 0;

    // For the decoration role.
    [[nodiscard]] static QVariant copyIcon();
    [[nodiscard]] static QVariant removeIcon();

private:
    friend class AbstractModelNode;

    AbstractModelNode m_root;
    bool m_bModified = false;
};
