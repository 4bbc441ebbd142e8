#pragma once

#include <QStyledItemDelegate>

/// Shows the nodes of the user's own models in bold: of those that are not locked for good.
class BoldNodesDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override;
};
