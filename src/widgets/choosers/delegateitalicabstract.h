#pragma once

#include <QStyledItemDelegate>

/// Shows what can have no instances in italics, and the nodes of other than the standard models in
/// bold.
class DelegateItalicAbstract final : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override;
};
