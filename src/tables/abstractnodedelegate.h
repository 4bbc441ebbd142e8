#pragma once

#include "widgets/celldelegate.h"

class QTreeView;

/// The delegate of a table in which every cell that becomes current opens its editor. It gives the
/// editors the room that they need.
class AbstractNodeDelegate : public CellDelegate
{
    Q_OBJECT

public:
    /// Becomes the view's delegate, and belongs to it.
    explicit AbstractNodeDelegate(QTreeView *view);

    [[nodiscard]] QSize sizeHint(const QStyleOptionViewItem &option,
                                 const QModelIndex &index) const override;
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const override;

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override;
    /// Null while the view is being deleted.
    [[nodiscard]] QTreeView *view() const;

private:
    int m_iRowHeight;
};
