#pragma once

#include "widgets/furtherclicks.h"

#include <QTreeView>

/// A tree that is filled in cell by cell.
class CellTree : public QTreeView
{
    Q_OBJECT

public:
    explicit CellTree(QWidget *parent = nullptr);

    /// Finds nothing. A letter that a cell does not take has no effect: other trees would look for
    /// a row that begins with it, and open that one.
    void keyboardSearch(const QString &text) override;

    using QTreeView::edit;

protected:
    bool edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) override;
    /// The form scrolls to a cell that opens, but not under a press of the mouse.
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    /// Tab leads to a cell: else what is typed next would have no effect.
    void focusInEvent(QFocusEvent *event) override;
    [[nodiscard]] static bool comesByTab(const QFocusEvent *event);
    void keyPressEvent(QKeyEvent *event) override;
    /// A text that is composed on a closed cell arrives there, also when a click ends it.
    void inputMethodEvent(QInputMethodEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    /// A disabled cell becomes current, too: else what is typed next would go into the one before.
    void mousePressEvent(QMouseEvent *event) override;

private:
    void sltClicked(const QModelIndex &cell);

    FurtherClicks m_furtherClicks;
    bool m_bComposing = false; ///< a text on a cell that was closed
};
