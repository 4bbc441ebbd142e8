/*
 * Plays the part of the user's hands: it draws a usable widget and turns what is to be done with
 * it into mouse, key and context menu events. use() passes a widget on by its class to a method
 * such as useButton or useItemView, while usePopup and chooseFile deal with what has opened.
 * Clicks go through clickAt, which scrolls the place into view first. The choices come from
 * m_dice, and a deed is told to the journal before it is done.
 */
#include "hands.h"

#include "dice.h"
#include "journal.h"
#include "nodes/nodesofmodel.h"
#include "tree/uainformationmodel.h"
#include "widgets/choosers/typecompletermodel.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QCompleter>
#include <QContextMenuEvent>
#include <QFileDialog>
#include <QGraphicsItem>
#include <QGraphicsView>
#include <QLineEdit>
#include <QMenu>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QPointer>
#include <QRegularExpression>
#include <QScrollArea>
#include <QTabBar>
#include <QTest>
#include <QTextEdit>
#include <QToolButton>
#include <QTreeView>

using namespace Qt::StringLiterals;

namespace {

/// The classes that are used, and how often: a hundred check boxes must not hide one table.
const Dice::Odds<const char *> usedClasses{
    { "QHeaderView", 0 },     { "QAbstractItemView", 8 }, { "QGraphicsView", 8 },
    { "QLineEdit", 6 },       { "QComboBox", 4 },         { "QPushButton", 2 },
    { "QAbstractButton", 3 }, { "QAbstractSpinBox", 1 },  { "QTextEdit", 1 },
    { "QPlainTextEdit", 1 },  { "QTabBar", 2 },           { "QMenuBar", 1 },
};

bool isUsable(const QWidget *widget, const QWidget *area)
{
    // A widget without a readOnly property gives an invalid value, which counts as false. The last
    // test leaves out children that are windows of their own, such as dialogs.
    return widget->isVisible() && widget->isEnabled() && !widget->property("readOnly").toBool()
        && widget->window() == area->window();
}

bool holdsValue(const QWidget *field)
{
    return field && (field->inherits("DialogWidgetValue2") || holdsValue(field->parentWidget()));
}

QString plain(QString text)
{
    return text.remove(u'&');
}

void scrollTo(QWidget *widget, QPoint position)
{
    // Goes from the inside out and maps the position anew for each area, because scrolling an
    // inner one moves the widget within the outer ones.
    for (QWidget *parent = widget; !parent->isWindow(); parent = parent->parentWidget()) {
        auto *area = qobject_cast<QScrollArea *>(parent);
        if (area && area->widget() && area->widget()->isAncestorOf(widget)) {
            const QPoint inArea = widget->mapTo(area->widget(), position);
            area->ensureVisible(inArea.x(), inArea.y());
        }
    }
}

/// What lies outside the window is not clicked.
void clickAt(QWidget *widget, QPoint position, int times = 1)
{
    // Scrolling comes first, as it changes where the position lies in the window. The guarded
    // pointer ends the loop below if a click destroys the window.
    scrollTo(widget, position);
    const QPointer window = widget->window()->windowHandle();
    position = widget->mapTo(widget->window(), position);
    if (position.isNull() || !widget->window()->rect().contains(position))
        return;
    // A click is a press and a release, so times = 2 gives the events 0 to 3. The clock is set
    // back after event 1, and the press in event 2 then makes the double click.
    for (int i = 0; i < 2 * times && window; ++i) {
        QTest::mouseEvent(i % 2 == 0 ? QTest::MousePress : QTest::MouseRelease, window.data(),
                          Qt::LeftButton, {}, position, i == 0 ? -1 : 0);
        if (i == 1 && times > 1) // QTest lets time pass after a release, against double clicks
            QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;
    }
}

/// In place of what the field with the focus holds.
void type(const QString &text)
{
    const auto send = [](int key, Qt::KeyboardModifiers modifiers, const QString &character) {
        QKeyEvent press(QEvent::KeyPress, key, modifiers, character);
        if (QWidget *focus = QApplication::focusWidget())
            QApplication::sendEvent(focus, &press);
    };
    // Selects all, so that the first character replaces the old content; an empty text needs
    // Backspace for that. The focus widget is looked up for each key, since typing may move the
    // focus.
    send(Qt::Key_A, Qt::ControlModifier, {});
    if (text.isEmpty())
        send(Qt::Key_Backspace, {}, {});
    for (const QChar character : text)
        send(Qt::Key_unknown, {}, character);
}

QPoint pointIn(const QAbstractItemView *view, const QModelIndex &index, bool atCheckBox)
{
    // Cut to the visible part, so that the centre of a partly hidden cell can still be clicked.
    const QRect cell = view->visualRect(index) & view->viewport()->rect();
    return atCheckBox ? QPoint(cell.left() + 9, cell.center().y()) : cell.center();
}

QString describe(const QModelIndex &index)
{
    const QString header = index.model()->headerData(index.column(), Qt::Horizontal).toString();
    return u"row %1, %2 \"%3\""_s.arg(QString::number(index.row()), header,
                                      index.data().toString().left(60));
}

} // namespace

Hands::Hands(Dice &dice, Journal &journal, const QDir &folder)
    : m_dice(dice)
    , m_journal(journal)
    , m_folder(folder)
{}

QWidget *Hands::anyWidgetIn(QWidget *area)
{
    QList<QWidget *> widgets = area->findChildren<QWidget *>() << area;
    widgets.removeIf([area](const QWidget *widget) { return !isUsable(widget, area); });
    QList<QList<QWidget *>> lots;
    // Each widget goes to the first class that it inherits and is then taken out. QHeaderView has
    // to stand before QAbstractItemView, its base: with weight 0 it adds no lot, so headers are
    // not drawn.
    for (const auto &[className, weight] : usedClasses) {
        QList<QWidget *> ofClass;
        for (QWidget *&widget : widgets) {
            if (widget && widget->inherits(className))
                ofClass.append(std::exchange(widget, nullptr));
        }
        // A class is entered as often as it weighs, whatever its number of widgets: with 100 check
        // boxes (3) and one table (8), the table is drawn in 8 of 11 cases.
        if (!ofClass.isEmpty())
            lots.insert(0, weight, ofClass);
    }
    return m_dice.oneOf(m_dice.oneOf(lots));
}

QAbstractButton *Hands::confirmingButtonIn(const QWidget *area)
{
    static const QRegularExpression confirming(u"^(OK|Ok|Next.*|Finish|Close)$"_s);
    QList<QAbstractButton *> buttons = area->findChildren<QAbstractButton *>();
    buttons.removeIf([area](const QAbstractButton *button) {
        return !isUsable(button, area) || !plain(button->text()).contains(confirming);
    });
    return m_dice.oneOf(buttons);
}

void Hands::use(QWidget *widget)
{
    // Spin boxes and text fields match none of the casts and end in useTextField. Null matches
    // none either, and nothing is done.
    if (auto *button = qobject_cast<QAbstractButton *>(widget))
        useButton(button);
    else if (auto *box = qobject_cast<QComboBox *>(widget))
        useComboBox(box);
    else if (auto *tabs = qobject_cast<QTabBar *>(widget))
        useTabBar(tabs);
    else if (auto *menuBar = qobject_cast<QMenuBar *>(widget))
        useMenuBar(menuBar);
    else if (auto *items = qobject_cast<QAbstractItemView *>(widget))
        useItemView(items);
    else if (auto *graphics = qobject_cast<QGraphicsView *>(widget))
        useGraphicsView(graphics);
    else if (widget)
        useTextField(widget);
}

void Hands::usePopup(QWidget *popup)
{
    if (auto *menu = qobject_cast<QMenu *>(popup))
        return useMenu(menu);
    auto *list = qobject_cast<QAbstractItemView *>(popup);
    // The list is the popup itself or lies inside it, as with a combo box. Without a valid index,
    // or in one case of ten, Escape is pressed instead.
    list = list ? list : popup->findChild<QAbstractItemView *>();
    const QModelIndex index = list && m_dice.percent(90) ? anyIndex(list) : QModelIndex();
    if (!index.isValid())
        return press(popup, Qt::Key_Escape);
    tell("take "_L1 + describe(index), popup);
    list->setCurrentIndex(index); // a list ignores clicks that come as soon as it opens
    QTest::keyClick(popup->windowHandle(), Qt::Key_Return);
}

void Hands::chooseFile(QFileDialog *dialog)
{
    static const QRegularExpression pattern(uR"(\*(\.\w+))"_s);
    // A filter such as "Text (*.txt)" gives ".txt". One without a suffix gives an empty text, and
    // the pattern below then lists all files.
    const QString suffix = pattern.match(dialog->selectedNameFilter()).captured(1);
    QString name = m_dice.oneOf(m_folder.entryList({ u'*' + suffix }, QDir::Files));
    // When saving, only the names file0 to file4 are made up, so that existing files are soon met
    // again.
    if (dialog->fileMode() == QFileDialog::Directory)
        name = u"generated"_s;
    else if (dialog->acceptMode() == QFileDialog::AcceptSave && m_dice.percent(80))
        name = u"file%1%2"_s.arg(m_dice.below(5)).arg(suffix);
    if (name.isEmpty() || m_dice.percent(15)) {
        tell(u"cancel"_s, dialog);
        return dialog->reject();
    }
    tell("choose "_L1 + name, dialog);
    // This line edit exists in Qt's own dialog, not in a native one. QFileDialog protects
    // accept(), so the call goes through QDialog and still reaches the override.
    dialog->findChild<QLineEdit *>(u"fileNameEdit"_s)->setText(m_folder.filePath(name));
    static_cast<QDialog *>(dialog)->accept();
}

void Hands::clickItem(QAbstractItemView *view, const QModelIndex &index)
{
    const bool atCheckBox = index.flags().testFlag(Qt::ItemIsUserCheckable) && m_dice.percent(70);
    const int times = !atCheckBox && m_dice.percent(25) ? 2 : 1;
    tell((times == 2 ? "double-click "_L1 : "click "_L1) + describe(index), view);
    // Has to come before pointIn, whose rectangle depends on the scroll position.
    view->scrollTo(index);
    clickAt(view->viewport(), pointIn(view, index, atCheckBox), times);
}

void Hands::openContextMenu(QWidget *widget, QPoint position)
{
    auto *area = qobject_cast<QAbstractScrollArea *>(widget);
    tell(u"open the context menu"_s, widget);
    // In a scroll area the position is one of the viewport, so the event goes there.
    // Errands::workOnNode takes an entry right after this returns, and so counts on the menu still
    // being open.
    QWidget *target = area ? area->viewport() : widget;
    QContextMenuEvent event(QContextMenuEvent::Mouse, position, target->mapToGlobal(position));
    QApplication::sendEvent(target, &event);
}

void Hands::press(QWidget *widget, QKeyCombination key)
{
    tell("press "_L1 + QKeySequence(key).toString(), widget);
    // The key goes to the window, which passes it to its focus widget. The given widget only
    // determines the window and the place told to the journal.
    QTest::keyClick(widget->window()->windowHandle(), key.key(), key.keyboardModifiers());
}

void Hands::pressAnyKey(QWidget *window)
{
    static const QList<QKeyCombination> keys{
        Qt::Key_Tab, Qt::Key_Tab,   Qt::Key_Backtab, Qt::Key_Return, Qt::Key_Return,
        Qt::Key_Up,  Qt::Key_Down,  Qt::Key_Left,    Qt::Key_Right,  Qt::Key_Delete,
        Qt::Key_F2,  Qt::Key_Space, Qt::Key_Escape,  Qt::Key_End,    Qt::Key_Backspace,
    };
    press(window->focusWidget() ? window->focusWidget() : window, m_dice.oneOf(keys));
}

void Hands::useButton(QAbstractButton *button)
{
    const auto *tool = qobject_cast<QToolButton *>(button);
    if (tool && tool->defaultAction() && shiesAwayFrom(tool->defaultAction()))
        return;
    if (plain(button->text()) == "Cancel"_L1 && m_dice.percent(80))
        return;
    click(button);
}

void Hands::click(QAbstractButton *button)
{
    tell(u"click \"%1\""_s.arg(plain(button->text())), button);
    // Near the left edge, because a check box that is wider than its text ignores clicks beyond
    // it. A button 10 wide is hit at 5.
    clickAt(button, QPoint(std::min(8, button->width() / 2), button->height() / 2));
}

void Hands::useTextField(QWidget *field)
{
    const QString text = anyText(field);
    tell(u"type \"%1\""_s.arg(text), field);
    const QPointer<QWidget> guard(field);
    field->setFocus(Qt::MouseFocusReason);
    // Taking the focus makes another field lose it, and what this sets off may delete the field,
    // so the guard is asked first.
    if (!guard || !field->hasFocus())
        return;
    type(text);
    // A field may look for its completions only when the first character is typed.
    const auto *line = qobject_cast<QLineEdit *>(guard);
    // The second text replaces the first, as type() selects all again.
    if (line && line->completer() && m_dice.percent(90))
        type(anyCompletion(line->completer()));
}

void Hands::useComboBox(QComboBox *box)
{
    tell(u"open \"%1\""_s.arg(box->currentText()), box);
    // At the right edge, where the arrow is: a click into the text of an editable box would not
    // open it.
    clickAt(box, QPoint(box->width() - 8, box->height() / 2));
}

void Hands::useTabBar(QTabBar *bar)
{
    if (bar->count() == 0)
        return;
    const int tab = m_dice.below(bar->count());
    tell(u"click \"%1\""_s.arg(bar->tabText(tab)), bar);
    clickAt(bar, bar->tabRect(tab).center());
}

void Hands::useMenuBar(QMenuBar *bar)
{
    QAction *menu = m_dice.oneOf(bar->actions());
    tell(u"open \"%1\""_s.arg(plain(menu->text())), bar);
    clickAt(bar, bar->actionGeometry(menu).center());
}

void Hands::useMenu(QMenu *menu)
{
    QList<QAction *> entries = menu->actions();
    entries.removeIf([this](const QAction *entry) {
        return entry->isSeparator() || !entry->isVisible() || !entry->isEnabled()
            || shiesAwayFrom(entry);
    });
    if (!takeFromMenu(m_dice.oneOf(entries)))
        press(menu, Qt::Key_Escape);
}

bool Hands::takeFromMenu(QAction *entry)
{
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    // A null entry is refused too, as no menu lists it, and useMenu then presses Escape.
    if (!menu || !menu->actions().contains(entry) || !entry->isVisible() || !entry->isEnabled())
        return false;
    tell(u"take \"%1\""_s.arg(plain(entry->text())), menu);
    menu->setActiveAction(entry);
    if (!entry->menu()) // that one is open now
        QTest::keyClick(menu->windowHandle(), Qt::Key_Return);
    return true;
}

void Hands::useItemView(QAbstractItemView *view)
{
    const QModelIndex current = view->currentIndex();
    if (current.isValid() && m_dice.percent(8))
        return openContextMenu(view, pointIn(view, current, false));
    if (current.flags().testFlag(Qt::ItemIsEditable) && view->hasFocus() && m_dice.percent(40))
        return press(view, Qt::Key_F2);
    if (const QModelIndex index = anyIndex(view); index.isValid())
        clickItem(view, index);
}

void Hands::useGraphicsView(QGraphicsView *view)
{
    const QGraphicsItem *item = view->scene() ? m_dice.oneOf(view->scene()->items()) : nullptr;
    if (!item)
        return;
    // The drawn share lies between 0 and 0.99, so the point stays within the bounds: with a width
    // of 200, a draw of 25 gives 50 from the left.
    const QRectF bounds = item->sceneBoundingRect();
    const QPointF target(bounds.left() + bounds.width() * m_dice.below(100) / 100,
                         bounds.top() + bounds.height() * m_dice.below(100) / 100);
    view->ensureVisible(QRectF(target, QSizeF(1, 1)));
    if (m_dice.percent(25))
        return openContextMenu(view, view->mapFromScene(target));
    const int times = m_dice.percent(30) ? 2 : 1;
    tell(times == 2 ? u"double-click an item"_s : u"click an item"_s, view);
    clickAt(view->viewport(), view->mapFromScene(target), times);
}

QModelIndex Hands::anyIndex(QAbstractItemView *view)
{
    // Going down at random would hardly ever leave the base model.
    auto *nodes = qobject_cast<UaInformationModel *>(view->model());
    // A null node, or one without a row, costs an attempt; after four the random descent below
    // takes over. Views of other models skip this loop.
    for (int attempt = 0; nodes && attempt < 4; ++attempt) {
        ZuVideNode *node = m_dice.oneOf(nodesOfModel(m_dice.below(UaNodeId::namespaceNumber())));
        if (const QModelIndex row = node ? nodes->provideRow(node) : QModelIndex(); row.isValid())
            return row;
    }

    const QAbstractItemModel *model = view->model();
    auto *tree = qobject_cast<QTreeView *>(view);
    QModelIndex index = view->rootIndex();
    // In a tree this goes down level by level and stops at a leaf, or on the way in a quarter of
    // the cases; other views stop after one level. The last row is favoured, which in the tables
    // of a document is the empty one for new entries.
    while (model && model->rowCount(index) > 0) {
        const int rows = model->rowCount(index);
        index = model->index(m_dice.percent(25) ? rows - 1 : m_dice.below(rows), 0, index);
        if (!tree || !model->hasChildren(index) || m_dice.percent(25))
            break;
        // A click can reach the children only once their parent is expanded.
        tree->expand(index);
    }
    return index.isValid() ? index.siblingAtColumn(m_dice.below(model->columnCount(index.parent())))
                           : index;
}

/// Mostly of the kind that the field holds, so that forms can be accepted.
QString Hands::anyText(const QWidget *field)
{
    static const QStringList oddTexts
        = u"|0|-1|2|3,4|1.5|1e99|4294967296|true| |a b|Größe %1 %2|"
          "<a b='&'>|<a>b</a>|\"|1:Name|ns=1;i=5001|i=85|Int32|Double|"
          "String|BaseObjectType|FolderType|PropertyType|Range|"
          "Identification|InputArguments|<Name>|urn:other|other.ua"_s.split(u'|');
    if (m_dice.percent(15))
        return m_dice.oneOf(oddTexts);
    // The present text decides the kind: "12" gives a number, "/a/b" a path in m_folder, "a:b"
    // something like "urn:Name7", and other texts a plain name. An empty field gets a number if it
    // belongs to a value.
    const QString present = field->property("text").toString();
    bool isNumber = false;
    present.toDouble(&isNumber);
    if (isNumber || (present.isEmpty() && holdsValue(field)))
        return QString::number(m_dice.below(m_dice.percent(50) ? 5 : 7000));
    const QString name = u"Name%1"_s.arg(m_dice.below(100));
    if (present.startsWith(u'/'))
        return m_folder.filePath(m_dice.percent(50) ? QString() : name);
    return present.contains(u':') ? "urn:"_L1 + name : name;
}

/// Often a type that is not of the base model. A second type or rule of a node, drawn as a plain
/// reference, would only make the rest of the run meaningless.
QString Hands::anyCompletion(const QCompleter *completer)
{
    static const QStringList avoided{ u"HasTypeDefinition"_s, u"HasModellingRule"_s,
                                      u"HasSubtype"_s };
    const QAbstractItemModel *model = completer->model();
    QStringList all;
    QStringList own;
    for (int row = 0; model && row < model->rowCount(); ++row) {
        const QModelIndex index = model->index(row, 0);
        if (avoided.contains(index.data().toString()))
            continue;
        all.append(index.data().toString());
        // Ids of namespace 0 are written without "ns=", so this collects what the other models
        // define.
        if (index.data(TypeCompleterModel::NodeIdRole).toString().startsWith("ns="_L1))
            own.append(all.last());
    }
    const QString text = m_dice.oneOf(!own.isEmpty() && m_dice.percent(65) ? own : all);
    m_journal.step(u"type \"%1\" instead"_s.arg(text));
    return text;
}

bool Hands::shiesAwayFrom(const QAction *action)
{
    static const QRegularExpression drastic(
        u"^(New Project|Open Project|Recent Projects|What's this|Compile)"_s);
    const QObject *owner = action->parent();
    // Triggering a checked action of a dock widget or tool bar hides it, and the widgets in it are
    // then out of reach until it is shown again.
    const bool hides = action->isChecked() && owner
        && (owner->inherits("QDockWidget") || owner->inherits("QToolBar"));
    if (plain(action->text()) == "Quit"_L1)
        return m_dice.percent(98);
    return (hides || plain(action->text()).contains(drastic)) && m_dice.percent(85);
}

void Hands::tell(const QString &deed, const QWidget *widget)
{
    const QWidget *window = widget->window();
    QStringList path;
    // Parts with an object name appear by it. Unnamed ones of Qt's classes are left out between
    // the widget and its window: a field "name" in a plain QWidget of an unnamed MainWindow gives
    // "MainWindow/name".
    for (const QWidget *part = widget; part;
         part = part->isWindow() ? nullptr : part->parentWidget()) {
        const QString className = QString::fromLatin1(part->metaObject()->className());
        if (!part->objectName().isEmpty() && !part->objectName().startsWith("qt_"_L1))
            path.prepend(part->objectName());
        else if (part == widget || part->isWindow() || !className.startsWith(u'Q'))
            path.prepend(className);
    }
    const QString title = window->inherits("QMessageBox") ? window->property("text").toString()
        : window->isModal()                               ? window->windowTitle()
                                                          : QString();
    m_journal.step(u"%1 in %2 %3"_s.arg(deed, path.join(u'/'), title.left(160)));
}
