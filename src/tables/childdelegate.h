#pragma once

#include "tables/abstractnodedelegate.h"

#include <QPersistentModelIndex>

struct ChildAttributes;

/// Lets the rows of a document's table make, fill and read their cell editors.
///
/// A cell that was only passed writes nothing: not every editor can give back what it was shown.
/// For that the class of each editor has to be known to OpenCell. Text that is not valid is not
/// written, either, and stays in its cell.
class ChildDelegate final : public AbstractNodeDelegate
{
    Q_OBJECT

public:
    ChildDelegate(bool editable, QTreeView *view);

    [[nodiscard]] QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                                        const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;
    [[nodiscard]] QSize sizeHint(const QStyleOptionViewItem &option,
                                 const QModelIndex &index) const override;
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void sltTabbedOut(bool forward);
    /// Shift+Tab after a Tab that found no further cell.
    [[nodiscard]] bool comeBack(const QEvent *event);
    void sltEditorLeft(QWidget *editor, const QModelIndex &index);
    /// The row below has moved with what was written: the click that did that was meant for another
    /// row than the one under the mouse now, and only ends the cell.
    void ignoreCurrentClick();
    /// Also the second half of a double click, when the first has removed the row or moved it.
    [[nodiscard]] bool isIgnoredClick(const QEvent *event);
    /// Widens the column where the editor needs that, and returns how many lines the row takes.
    [[nodiscard]] int makeRoomForValue(const ChildAttributes &child) const;

    bool m_bEditable;
    QPersistentModelIndex m_lastCell; ///< behind which Tab found none
    bool m_bRowsMoved = false; ///< since the event that is being handled came
    bool m_bClickIgnored = false;
    QPersistentModelIndex m_clicked;
};
