#include "childdelegate.h"

#include "core/uaextensionobject.h"
#include "tables/columnfit.h"
#include "tables/modelnode.h"
#include "tables/opencell.h"
#include "tables/propertynode.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/dialogwidgetvalue2.h"
#include "widgets/wrongtexts.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTreeView>

#include <algorithm>
#include <functional>

/// The child whose Value row the index lies in; null for all other rows.
static const ModelNode *ownerOfValueRow(const QModelIndex &index)
{
    const auto *row = AbstractModelNode::of<PropertyNode>(index);
    return row && row->type() == PropertyNode::Value ? row->child() : nullptr;
}

/// What the cells beside a row's name are called in messages, such as "Value of Speed".
static QString titleOf(const AbstractModelNode *row)
{
    const QString owner = row->parentNode() ? row->parentNode()->name() : QString();
    return owner.isEmpty() ? row->name() : ChildDelegate::tr("%1 of %2").arg(row->name(), owner);
}

/// The cell after or before this one in reading order; invalid at the ends of the table.
static QModelIndex neighbour(const QTreeView *view, const QModelIndex &cell, bool forward)
{
    const int lastColumn = view->header()->count() - 1;
    if (cell.column() != (forward ? lastColumn : 0))
        return cell.siblingAtColumn(cell.column() + (forward ? 1 : -1));
    const QModelIndex row = cell.siblingAtColumn(0);
    return forward ? view->indexBelow(row) : view->indexAbove(row).siblingAtColumn(lastColumn);
}

ChildDelegate::ChildDelegate(bool editable, QTreeView *view)
    : AbstractNodeDelegate(view)
    , m_bEditable(editable)
{
    view->installEventFilter(this);
    view->viewport()->installEventFilter(this);
}

QWidget *ChildDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem & /*option*/,
                                     const QModelIndex &index) const
{
    const AbstractModelNode *row = AbstractModelNode::of(index);
    QWidget *editor = row && m_bEditable ? row->editor(index.column(), parent) : nullptr;
    if (!editor)
        return nullptr;
    prepare(editor, titleOf(row));
    auto *self = const_cast<ChildDelegate *>(this);
    const auto *cell = new OpenCell(editor);
    connect(
        cell, &OpenCell::sigLeft, self,
        std::bind_front(&ChildDelegate::sltEditorLeft, self, editor, QPersistentModelIndex(index)));
    connect(cell, &OpenCell::sigTabbedOut, self, &ChildDelegate::sltTabbedOut);
    return editor;
}

// The base class notices this only for editors that hold the focus themselves.
void ChildDelegate::sltEditorLeft(QWidget *editor, const QModelIndex &index)
{
    if (!view() || view()->indexWidget(index) != editor) // the view goes, or is closing it
        return;
    emit commitData(editor);
    emit closeEditor(editor);
}

// A tree would go on to the next row.
void ChildDelegate::sltTabbedOut(bool forward)
{
    view()->setFocus(); // writes and closes the editor
    const QPersistentModelIndex start = view()->currentIndex();
    for (QModelIndex cell = neighbour(view(), start, forward); cell.isValid();
         cell = neighbour(view(), cell, forward)) {
        if (view()->isColumnHidden(cell.column()) || !cell.flags().testFlag(Qt::ItemIsEnabled))
            continue;
        view()->setCurrentIndex(cell);
        if (view()->indexWidget(cell))
            return;
    }
    const QAbstractItemView::EditTriggers triggers = view()->editTriggers();
    view()->setEditTriggers(QAbstractItemView::NoEditTriggers);
    view()->setCurrentIndex(start); // what is typed next opens it
    view()->setEditTriggers(triggers);
    if (forward)
        m_lastCell = start;
}

bool ChildDelegate::comeBack(const QEvent *event)
{
    if (event->type() != QEvent::KeyPress
        || static_cast<const QKeyEvent *>(event)->key() != Qt::Key_Backtab)
        return false;
    const QPersistentModelIndex cell = std::exchange(m_lastCell, {});
    if (!cell.isValid() || cell != view()->currentIndex())
        return false;
    view()->edit(cell);
    return true;
}

void ChildDelegate::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    if (const AbstractModelNode *row = AbstractModelNode::of(index))
        row->setEditorData(editor, index);
    OpenCell::of(editor)->keepValue();
    WrongTexts::of(index.model())->restore(editor, index);

    // Typing replaces the name of a type, as it replaces the text in other cells.
    const auto *box = qobject_cast<QComboBox *>(editor->focusProxy());
    if (box && box->isEditable())
        box->lineEdit()->selectAll();
}

void ChildDelegate::setModelData(QWidget *editor, QAbstractItemModel * /*model*/,
                                 const QModelIndex &index) const
{
    AbstractModelNode *row = AbstractModelNode::of(index);
    if (!row)
        return;
    if (auto *type = qobject_cast<DialogWidgetType *>(editor))
        type->takeTypedText(); // a list of completions keeps the loss of the focus from its field
    WrongTexts *wrongTexts = WrongTexts::of(index.model());
    if (wrongTexts->keep(editor, index))
        return;
    OpenCell *cell = OpenCell::of(editor);
    const bool tookProposal = cell->isConfirmed() && row->showsProposal(index.column());
    if (!cell->isEdited() && !tookProposal)
        return;

    const bool wasNamed = !row->name().isEmpty();
    if (cell->isLeftByClick())
        const_cast<ChildDelegate *>(this)->noteSeenCells();
    row->setModelData(editor, index);
    cell->keepValue();
    if (wasNamed && row->name().isEmpty()) // the row goes with OK
        wrongTexts->forgetRow(index);
    wrongTexts->judgeRowOf(index, view());
    // One attribute changes others, and with them the height of the Value row. The view lays
    // itself out and repaints later.
    emit const_cast<ChildDelegate *>(this)->sizeHintChanged(index);
}

static bool hasIcon(const QModelIndex &cell)
{
    return !cell.data(Qt::DecorationRole).isNull();
}

void ChildDelegate::noteSeenCells()
{
    m_seenCells.clear();
    const int columns = view()->header()->count();
    for (QModelIndex row = view()->indexAt({}); row.isValid(); row = view()->indexBelow(row)) {
        const QRect place = view()->visualRect(row);
        if (place.top() > view()->viewport()->height())
            break;
        for (int column = 0; column < columns; ++column) {
            const QRect cellPlace(view()->columnViewportPosition(column), place.top(),
                                  view()->columnWidth(column), place.height());
            const QModelIndex cell = row.siblingAtColumn(column);
            m_seenCells.append({ cellPlace, cell, hasIcon(cell) });
        }
    }
    QMetaObject::invokeMethod(
        this, [this] { m_seenCells.clear(); }, Qt::QueuedConnection);
}

// The focus closes a cell when it leaves. But some desktops tell of the click that comes back from
// another program before the window is active: then the cell is still open.
void ChildDelegate::closeCellForPress(const QPoint &place)
{
    QWidget *open = view()->indexWidget(view()->currentIndex());
    if (!open || open->geometry().contains(place))
        return;
    noteSeenCells();
    sltEditorLeft(open, view()->currentIndex());
}

bool ChildDelegate::isPressOnMovedCell(const QPoint &place)
{
    closeCellForPress(place);
    const QList<SeenCell> cells = std::exchange(m_seenCells, {});
    const auto seen = std::ranges::find_if(
        cells, [place](const SeenCell &cell) { return cell.place.contains(place); });
    m_clicked = view()->indexAt(place);
    m_movedFrom = {};
    if (seen == cells.end())
        return false;
    const bool isNewIcon = !seen->hasIcon && hasIcon(seen->cell); // nobody meant that one
    if (seen->cell == m_clicked && !isNewIcon)
        return false;
    m_clicked = isNewIcon ? QPersistentModelIndex() : seen->cell;
    m_movedFrom = seen->place;
    view()->setCurrentIndex({}); // and leaves it so when that one is gone or disabled
    const int begin = seen->cell.column() == 0 ? view()->visualRect(seen->cell).left() : 0;
    if (place.x() >= begin) // not on the row's arrow
        view()->setCurrentIndex(seen->cell);
    return true;
}

bool ChildDelegate::isIgnoredClick(const QEvent *event)
{
    const auto mouse = [&] { return static_cast<const QMouseEvent *>(event); };
    const auto place = [&] { return mouse()->position().toPoint(); };
    switch (event->type()) {
    case QEvent::MouseButtonPress:
        return m_bClickIgnored = isPressOnMovedCell(place());
    case QEvent::MouseButtonDblClick:
        return m_bClickIgnored = view()->indexAt(place()) != m_clicked;
    case QEvent::MouseMove: // a hand trembles
        return m_bClickIgnored;
    case QEvent::MouseButtonRelease:
        if (std::exchange(m_movedFrom, {}).contains(place()) && mouse()->button() == Qt::LeftButton
            && m_clicked.isValid())
            emit view()->clicked(m_clicked); // a second click there would hit another row's icon
        return std::exchange(m_bClickIgnored, false);
    default:
        return false;
    }
}

QSize ChildDelegate::sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const
{
    QSize size = AbstractNodeDelegate::sizeHint(option, index);
    if (const ModelNode *child = ownerOfValueRow(index))
        size.setHeight(makeRoomForValue(child->attributes())
                       * (size.height() + FieldStyle::spacing));
    return size;
}

void ChildDelegate::updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                                         const QModelIndex &index) const
{
    // The cells beside an attribute are empty, and a description is longer than a name. A click
    // there leaves a check box.
    QStyleOptionViewItem room = option;
    if (AbstractModelNode::of<PropertyNode>(index) && !qobject_cast<QCheckBox *>(editor)) {
        const int end = std::min(view()->columnViewportPosition(ModelNode::DataTypeColumn),
                                 view()->viewport()->width());
        room.rect.setRight(std::max(option.rect.right(), end - 1));
    }
    AbstractNodeDelegate::updateEditorGeometry(editor, room, index);
}

int ChildDelegate::makeRoomForValue(const ChildAttributes &child) const
{
    constexpr int wideColumn = 300;

    const UaValue &value = child.value;
    const auto content = value.type() == UaValue::ExtensionObject ? value.extensionObject().type()
                                                                  : UaExtensionObject::NoContent;
    const bool isUnit = content == UaExtensionObject::EUInformation
        || (value.type() == UaValue::Null && child.dataTypeId == BaseNodeId::EUInformation);
    const bool isStructure
        = content == UaExtensionObject::GenericValue || content == UaExtensionObject::Union;
    const bool isTextList
        = value.type() == UaValue::LocalizedText && value.arrayType() == UaValue::Array;

    if (isUnit || isStructure)
        ColumnFit::makeWider(view(), PropertyNode::ValueColumn, wideColumn);
    if (isStructure || isTextList)
        return 9;
    return isUnit ? 4 : 2;
}

bool ChildDelegate::eventFilter(QObject *watched, QEvent *event)
{
    if (!view())
        return false;
    if (watched == view())
        return comeBack(event);
    if (watched == view()->viewport())
        return isIgnoredClick(event);
    OpenCell *cell = event->type() == QEvent::KeyPress || event->type() == QEvent::FocusOut
        ? OpenCell::of(watched)
        : nullptr;
    if (cell)
        cell->noteFocus(event);
    if (cell && event->type() == QEvent::KeyPress) {
        const auto *press = static_cast<QKeyEvent *>(event);
        if (OpenCell::isEnter(press))
            cell->confirm();
        if (OpenCell::isTab(press)) {
            sltTabbedOut(press->key() == Qt::Key_Tab);
            return true;
        }
    }
    return AbstractNodeDelegate::eventFilter(watched, event);
}

#include "moc_childdelegate.cpp"
