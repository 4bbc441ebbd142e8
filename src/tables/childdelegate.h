#pragma once

#include "tables/abstractnodedelegate.h"

#include <QPersistentModelIndex>
#include <QRect>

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
    struct SeenCell
    {
        QRect place;
        QPersistentModelIndex cell;
        bool hasIcon;
    };

    void sltTabbedOut(bool forward);
    /// Shift+Tab after a Tab that found no further cell.
    [[nodiscard]] bool comeBack(const QEvent *event);
    void sltEditorLeft(QWidget *editor, const QModelIndex &index);
    /// Where the cells are seen, before what is written into one of them moves the others.
    void noteSeenCells();
    /// Unless that is the place of the press.
    void closeCellForPress(const QPoint &place);
    /// The click that wrote a cell was meant for another one than that under the mouse now, or for
    /// none of the icons. What was seen there becomes current, and an icon that was seen counts as
    /// clicked with the release.
    [[nodiscard]] bool isPressOnMovedCell(const QPoint &place);
    /// Also the second half of a double click, when the first has removed the row or moved it.
    [[nodiscard]] bool isIgnoredClick(const QEvent *event);
    /// Widens the column where the editor needs that, and returns how many lines the row takes.
    [[nodiscard]] int makeRoomForValue(const ChildAttributes &child) const;

    bool m_bEditable;
    QPersistentModelIndex m_lastCell; ///< behind which Tab found none
    QList<SeenCell> m_seenCells; ///< when the event came that is being handled
    bool m_bClickIgnored = false;
    QPersistentModelIndex m_clicked;
    QRect m_movedFrom; ///< where that one was seen, while it is pressed and lies elsewhere
};
