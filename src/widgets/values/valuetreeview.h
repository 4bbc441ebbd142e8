#pragma once

#include "widgets/celltree.h"

#include <QPersistentModelIndex>

/// The rows of a value in a form. It grows with them up to a limit: a form that scrolls gives each
/// field no more than its least height.
class ValueTreeView final : public CellTree
{
    Q_OBJECT

public:
    explicit ValueTreeView(QWidget *parent);

    [[nodiscard]] QSize minimumSizeHint() const override;

protected:
    void updateGeometries() override;
    /// Tab leads to the first cell that takes a text, backwards to the last one.
    void focusInEvent(QFocusEvent *event) override;
    /// Tab leads from an open cell to the next one, and from the last one on through the form.
    bool focusNextPrevChild(bool next) override;
    void mousePressEvent(QMouseEvent *event) override;
    /// The press may have closed a tall cell, so that another row is below the mouse now: what was
    /// pressed is clicked all the same.
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    [[nodiscard]] int neededHeight() const;
    // Invalid when there is none. The rows around the cell open: structures in structures and lists
    // are closed at first.

    /// The first or last one that takes a text.
    [[nodiscard]] QModelIndex outermostCell(bool first);
    /// The one after or before this cell in reading order.
    [[nodiscard]] QModelIndex nextEditableCell(QModelIndex cell, bool forward);

    int m_iNeededHeight = 0;
    QPersistentModelIndex m_pressedCell;
    QPersistentModelIndex m_clickedCell;
    QPoint m_pressedPlace;
    bool m_bHasMovedAway = false; ///< what was clicked last, which may be gone since
};
