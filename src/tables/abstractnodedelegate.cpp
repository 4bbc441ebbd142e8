#include "abstractnodedelegate.h"

#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>
#include <QTreeView>

#include <algorithm>

using namespace Qt::StringLiterals;

static int heightOfEditors()
{
    return std::max({ QComboBox().sizeHint().height(), QLineEdit().sizeHint().height(),
                      QPushButton(u"..."_s).sizeHint().height() });
}

AbstractNodeDelegate::AbstractNodeDelegate(QTreeView *view)
    : CellDelegate(view)
    , m_iRowHeight(heightOfEditors())
{
    view->setItemDelegate(this);
}

QSize AbstractNodeDelegate::sizeHint(const QStyleOptionViewItem &option,
                                     const QModelIndex &index) const
{
    // A view that wants only the height, which it does for all its rows, gives a negative width.
    const bool needsWidth = option.rect.width() >= 0;
    return { needsWidth ? CellDelegate::sizeHint(option, index).width() : 0, m_iRowHeight };
}

// An editor that needs more than its cell covers the neighbours, and stays inside the view.
void AbstractNodeDelegate::updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                                                const QModelIndex & /*index*/) const
{
    const QRect cell = option.rect;
    const QSize room = editor->parentWidget()->size();
    QSize needed(editor->minimumSizeHint().width(), editor->sizeHint().height());
    if (needed.height() > 5 * m_iRowHeight) // a table of its own
        needed = needed.expandedTo({ 520, 0 });
    const QSize size = needed.boundedTo(room).expandedTo(cell.size());

    const QSize extra = size - cell.size();
    const int left = std::clamp(room.width() - size.width(), cell.x() - extra.width(), cell.x());
    const int top = std::clamp(room.height() - size.height(), cell.y() - extra.height(), cell.y());
    editor->setGeometry(QRect(QPoint(left, top), size));
}

// What a type or a lock fixes, such as the names of an instance's children, still has to be read.
void AbstractNodeDelegate::initStyleOption(QStyleOptionViewItem *option,
                                           const QModelIndex &index) const
{
    CellDelegate::initStyleOption(option, index);
    QColor fixed = option->palette.color(QPalette::Active, QPalette::Text);
    fixed.setAlphaF(0.55F);
    option->palette.setColor(QPalette::Disabled, QPalette::Text, fixed);
}

QTreeView *AbstractNodeDelegate::view() const
{
    return qobject_cast<QTreeView *>(parent());
}

#include "moc_abstractnodedelegate.cpp"
