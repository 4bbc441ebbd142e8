#pragma once

#include "core/uavalue.h"
#include "widgets/celldelegate.h"

#include <QPersistentModelIndex>
#include <QPointer>

class DialogWidgetValue2;

/// Edits the values of cells with DialogWidgetValue2.
///
/// Every edit is written at once, as nothing tells when the user leaves such an editor for good;
/// Escape takes the edits back. A cell that was only visited is never written: not every value
/// survives its editor. A text that is not valid stays in its cell.
class ValueCellDelegate : public CellDelegate
{
public:
    using CellDelegate::CellDelegate;

    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override;
    void destroyEditor(QWidget *editor, const QModelIndex &index) const override;
    /// An editor of several lines stands below its row's text, and across the columns before it.
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const override;
    [[nodiscard]] QSize sizeHint(const QStyleOptionViewItem &option,
                                 const QModelIndex &index) const override;

protected:
    [[nodiscard]] virtual UaValue cellValue(const QModelIndex &index) const = 0;
    /// What is not entered was taken back, or cleared.
    virtual void setCellValue(QAbstractItemModel *model, const QModelIndex &index,
                              const UaValue &value, bool isEntered) const = 0;
    /// Whether the cell got its value so, for a model that remembers it.
    [[nodiscard]] virtual bool isEntered(const QModelIndex & /*index*/) const { return false; }

    /// For createEditor(): fills the editor and takes care of it from here on.
    QWidget *openValueEditor(DialogWidgetValue2 *editor, const QStyleOptionViewItem &option,
                             const QModelIndex &index) const;
    /// The same for other editors, which the subclass fills and writes.
    QWidget *openEditor(QWidget *editor, const QStyleOptionViewItem &option,
                        const QModelIndex &index) const;
    /// For the editors' connections, since Qt makes editors in const functions.
    [[nodiscard]] ValueCellDelegate *emitter() const;

    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override;
    bool eventFilter(QObject *editor, QEvent *event) override;

private:
    struct EditedCell
    {
        QPointer<QWidget> editor;
        QPersistentModelIndex index;
        bool isTall = false;
        UaValue original = {};
        /// What the editor made of the original.
        UaValue shown = {};
        bool wasEntered = false;
        bool isTyped = false; ///< since the last write
        bool isTakenBack = false;
    };

    [[nodiscard]] bool isInTallRow(const QModelIndex &index) const;

    mutable EditedCell m_cell;
};
