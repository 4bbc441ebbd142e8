#pragma once

#include "core/uavalue.h"
#include "widgets/values/arraymodelnode.h"

#include <QAbstractItemModel>

/// An array whose entries can be edited, moved and removed. They lie below the one top row, and
/// the last of them is the empty row through which the array grows.
class ArrayModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    enum Column : int { ValueColumn, UpColumn, DownColumn, RemoveColumn, EmptyColumn, ColumnCount };
    enum Role : int {
        DataTypeRole = Qt::UserRole, ///< the NodeId as text
        ValueRole ///< a UaValue
    };

    using QAbstractItemModel::QAbstractItemModel;

    /// The parent of the entries.
    [[nodiscard]] QModelIndex rootIndex() const { return index(0, 0); }
    /// Without the empty row.
    [[nodiscard]] int arrayLength() const { return m_root.childrenCount() - 1; }
    /// Whether the user last removed the only entry by its icon.
    [[nodiscard]] bool isEmptied() const { return m_bEmptied; }

    [[nodiscard]] QModelIndex index(int row, int column,
                                    const QModelIndex &parent = {}) const override;
    [[nodiscard]] QModelIndex parent(const QModelIndex &index) const override;
    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index, int role) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role) const override;

    /// Does what the cell's icon stands for, unless the cell is disabled.
    void sltClicked(const QModelIndex &index);
    void sltUp(const QModelIndex &index);
    void sltDown(const QModelIndex &index);
    void sltRemoveChild(const QModelIndex &index);

signals:
    /// An entry was edited, moved or removed.
    void valueChanged();

protected:
    virtual void addEmptyNode() = 0;
    [[nodiscard]] virtual QVariant displayData(const QModelIndex &index) const = 0;
    [[nodiscard]] virtual UaNodeId dataType() const = 0;
    [[nodiscard]] virtual UaValue value(int row) const = 0;
    virtual void setValue(int row, const UaValue &value) = 0;

    [[nodiscard]] ArrayModelNode *entry(int row) const { return m_root.child(row); }
    // The caller announces these two changes.
    void addNode(std::unique_ptr<ArrayModelNode> node) { m_root.addChild(std::move(node)); }
    void clear() { m_root.clear(); }

private:
    [[nodiscard]] bool isEntry(const QModelIndex &index) const;
    [[nodiscard]] bool isEnabled(int row, int column) const;
    void moveUp(int row);

    ArrayModelNode m_root;
    bool m_bEmptied = false;
};
