#pragma once

#include <QStyledItemDelegate>

/// The delegate of a table whose cells keep the texts that they do not take, as WrongTexts has
/// them: shows them with their faults, and drops those that Escape takes back.
class CellDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    bool helpEvent(QHelpEvent *event, QAbstractItemView *view, const QStyleOptionViewItem &option,
                   const QModelIndex &index) override;

protected:
    /// For an editor that was just made. The title says in messages what the cell is for.
    static void prepare(QWidget *editor, const QString &title);
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override;
    bool eventFilter(QObject *editor, QEvent *event) override;
};
