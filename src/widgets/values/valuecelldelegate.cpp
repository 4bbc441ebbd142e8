/*
 * Follows one open editor in m_cell, from openEditor() to destroyEditor(). openValueEditor() notes
 * the cell's value and what the editor made of it; each change then emits commitData(), and
 * setModelData() chooses between the entered value and the noted one. Escape sets a mark and takes
 * the same path, which writes the original back. While a tall editor is open, its row grows to
 * make room for it below the text.
 */
#include "valuecelldelegate.h"

#include "core/samevalue.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/dialogwidgetvalue2.h"
#include "widgets/wrongtexts.h"

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QTimer>

namespace {

/// Has room for an editor of one line, so that rows don't jump when one opens.
int rowHeight(const QStyleOptionViewItem &option)
{
    return option.fontMetrics.height() + 10;
}

} // namespace

void ValueCellDelegate::setEditorData(QWidget * /*editor*/, const QModelIndex & /*index*/) const
{
    // Editors are filled when they open. Doing it after each edit would disturb the typing.
}

void ValueCellDelegate::setModelData(QWidget *editor, QAbstractItemModel *model,
                                     const QModelIndex &index) const
{
    const auto *valueEditor = qobject_cast<DialogWidgetValue2 *>(editor);
    if (!valueEditor || editor != m_cell.editor)
        return;
    const bool isDropped = m_cell.isTakenBack || !FieldStyle::wrongFields(editor).isEmpty();
    const UaValue entered = valueEditor->value();
    // An editor may show less than the value has. If it makes 1.23 of 1.2345 and still holds 1.23,
    // nothing was changed and 1.2345 stays.
    const UaValue value
        = isDropped || isSameValue(entered, m_cell.shown) ? m_cell.original : entered;
    // A 0 that is typed over a 0 counts: the structure around it may have had no value.
    const bool isTyped = std::exchange(m_cell.isTyped, false) && !isDropped;
    // Typing counts unless it left the editor blank, a dropped edit returns to the state at
    // opening, and a mere visit keeps what the model says.
    const bool counts = isTyped ? !valueEditor->isBlank()
        : isDropped             ? m_cell.wasEntered
                                : isEntered(index);
    if (isTyped || counts != isEntered(index) || !isSameValue(value, cellValue(index)))
        setCellValue(model, index, value, counts);
}

void ValueCellDelegate::destroyEditor(QWidget *editor, const QModelIndex &index) const
{
    // Has to come before m_cell is emptied below. After Escape there is no text to keep.
    if (editor == m_cell.editor && index.isValid() && !m_cell.isTakenBack)
        WrongTexts::of(index.model())->keep(editor, index);
    // m_cell is emptied before the signal, so that a view asking for the size hint gets the normal
    // height again.
    if (editor == m_cell.editor && std::exchange(m_cell, {}).isTall)
        emit emitter()->sizeHintChanged(index);
    CellDelegate::destroyEditor(editor, index);
}

void ValueCellDelegate::updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                                             const QModelIndex &index) const
{
    if (!isInTallRow(index))
        return CellDelegate::updateEditorGeometry(editor, option, index);
    // The width is counted from the left margin: with a margin of 26 and a right edge at 400, the
    // editor starts at 26 and is 374 wide.
    const int margin = rowHeight(option);
    editor->setGeometry(margin, option.rect.top() + margin, option.rect.right() - margin,
                        editor->sizeHint().height());
}

QSize ValueCellDelegate::sizeHint(const QStyleOptionViewItem &option,
                                  const QModelIndex &index) const
{
    const int below = isInTallRow(index) ? m_cell.editor->sizeHint().height() : 0;
    return { CellDelegate::sizeHint(option, index).width(), rowHeight(option) + below };
}

QWidget *ValueCellDelegate::openValueEditor(DialogWidgetValue2 *editor,
                                            const QStyleOptionViewItem &option,
                                            const QModelIndex &index) const
{
    const UaValue original = cellValue(index);
    editor->setValue(original);
    openEditor(editor, option, index);
    // These follow openEditor(), which replaces the whole of m_cell.
    m_cell.original = original;
    m_cell.shown = editor->value();
    m_cell.wasEntered = isEntered(index);
    // A wrong text kept from an earlier visit returns after the shown value was noted, and before
    // the connection, so that it is not committed at once.
    m_cell.isTyped = WrongTexts::of(index.model())->restore(editor, index);
    connect(editor, &DialogWidgetValue2::valueChanged, this, [this, editor] {
        m_cell.isTyped = true;
        emit emitter()->commitData(editor);
    });
    return editor;
}

QWidget *ValueCellDelegate::openEditor(QWidget *editor, const QStyleOptionViewItem &option,
                                       const QModelIndex &index) const
{
    prepare(editor, index.siblingAtColumn(0).data().toString());
    // With a font height of 16 a row is 26 high, and an editor counts as tall from 40 on.
    m_cell = { editor, index, editor->sizeHint().height() > rowHeight(option) * 3 / 2 };
    if (m_cell.isTall) {
        emit emitter()->sizeHintChanged(index);
        // Scrolling waits for the event loop, so that the view can take up the new row height
        // first; it is dropped if the editor is deleted before.
        if (QAbstractItemView *view = FieldStyle::tableOf(editor))
            QTimer::singleShot(0, editor, [this, view] { view->scrollTo(m_cell.index); });
    }
    return editor;
}

ValueCellDelegate *ValueCellDelegate::emitter() const
{
    return const_cast<ValueCellDelegate *>(this);
}

void ValueCellDelegate::initStyleOption(QStyleOptionViewItem *option,
                                        const QModelIndex &index) const
{
    CellDelegate::initStyleOption(option, index);
    if (isInTallRow(index))
        option->rect.setHeight(rowHeight(*option));
}

/// The view knows the way on from a cell, whether its editor is one field or holds several.
static bool isTab(const QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return false;
    const int key = static_cast<const QKeyEvent *>(event)->key();
    return key == Qt::Key_Tab || key == Qt::Key_Backtab;
}

bool ValueCellDelegate::eventFilter(QObject *editor, QEvent *event)
{
    if (editor == m_cell.editor && event->type() == QEvent::KeyPress
        && static_cast<QKeyEvent *>(event)->matches(QKeySequence::Cancel)) {
        // The mark stays set until the editor is destroyed, so destroyEditor() does not keep the
        // text either.
        m_cell.isTakenBack = true;
        if (qobject_cast<DialogWidgetValue2 *>(editor)) // the others have written nothing yet
            emit commitData(m_cell.editor);
    }
    return !isTab(event) && CellDelegate::eventFilter(editor, event);
}

bool ValueCellDelegate::isInTallRow(const QModelIndex &index) const
{
    // Compares within the column of the editor, so the answer is the same for each cell of its
    // row.
    return m_cell.editor && m_cell.isTall
        && m_cell.index == index.siblingAtColumn(m_cell.index.column());
}
