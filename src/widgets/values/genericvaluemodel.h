#pragma once

#include "core/uavalue.h"

#include <QAbstractItemModel>
#include <QList>

#include <memory>

class AbstractGenericValueNode;
class DaField;

/// A structure, a union or a list of them as a tree, with the whole value as its one top row. One
/// that no longer fits its data type shows the present fields, empty, and stays until something is
/// entered.
class GenericValueModel final : public QAbstractItemModel
{
    Q_OBJECT

public:
    enum Column : int { NameColumn, ValueColumn, ButtonColumn, EmptyColumn, ColumnCount };

    GenericValueModel(const UaValue &value, const UaNodeId &dataTypeId, QObject *parent = nullptr);
    ~GenericValueModel() override;

    /// Null for the invalid index.
    [[nodiscard]] static AbstractGenericValueNode *node(const QModelIndex &index);
    [[nodiscard]] UaValue value() const;

    /// Whether a field holds what the user entered, be it a 0, or a list was emptied.
    [[nodiscard]] bool isEntered() const;
    /// The same for a field that has no rows below it.
    [[nodiscard]] bool isEntered(const QModelIndex &leaf) const;

    // Each changes nothing in a row of another kind, and otherwise emits valueChanged().
    void setValue(const QModelIndex &leaf, const UaValue &value, bool isEntered);
    void setNullValue(const QModelIndex &optional, bool isNull);
    void addValue(const QModelIndex &array);
    void removeValue(const QModelIndex &element);
    /// No field selects none.
    void setUnionField(const QModelIndex &genericUnion, const DaField *field);

    [[nodiscard]] QModelIndex index(int row, int column,
                                    const QModelIndex &parent = {}) const override;
    [[nodiscard]] QModelIndex parent(const QModelIndex &index) const override;
    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index, int role) const override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role) const override;

signals:
    void valueChanged();

private:
    void setModified(const QModelIndex &row);

    std::unique_ptr<AbstractGenericValueNode> m_pRoot;
    UaValue m_given;
    UaValue m_shown;
    QList<QPersistentModelIndex> m_lstEntered; ///< fields, some of which may be gone
    bool m_bEmptied = false; ///< a list, by removing its last entry
};
