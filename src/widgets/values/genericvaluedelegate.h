#pragma once

#include "widgets/values/valuecelldelegate.h"

/// The cell editors of a GenericValueModel: values, "Null" for optional arrays and structures, and
/// the choice of a union's field.
class GenericValueDelegate final : public ValueCellDelegate
{
public:
    explicit GenericValueDelegate(QObject *parent = nullptr);

    /// For the editors that open from now on.
    void setMaxNamespaceIndex(quint16 index) { m_iMaxNamespaceIndex = index; }

    [[nodiscard]] QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                                        const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;

protected:
    [[nodiscard]] UaValue cellValue(const QModelIndex &index) const override;
    void setCellValue(QAbstractItemModel *model, const QModelIndex &index, const UaValue &value,
                      bool isEntered) const override;
    [[nodiscard]] bool isEntered(const QModelIndex &index) const override;

private:
    [[nodiscard]] QWidget *createNullBox(QWidget *parent, const QModelIndex &index) const;
    [[nodiscard]] QWidget *createFieldChooser(QWidget *parent, const QModelIndex &index) const;

    quint16 m_iMaxNamespaceIndex;
};
