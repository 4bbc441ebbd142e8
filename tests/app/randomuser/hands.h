#pragma once

#include <QDir>

class Dice;
class Journal;
class QAbstractButton;
class QAbstractItemView;
class QAction;
class QComboBox;
class QCompleter;
class QFileDialog;
class QGraphicsView;
class QMenu;
class QMenuBar;
class QModelIndex;
class QTabBar;
class QWidget;

/// Does one thing at random with a widget, knowing little more of it than its Qt class. Clicks and
/// keys go through its window, as those of a display do. Each function is one step of the journal.
class Hands
{
public:
    /// Files are chosen in the folder.
    Hands(Dice &dice, Journal &journal, const QDir &folder);

    /// One of the enabled widgets that show in the area, or the area itself; null without any.
    [[nodiscard]] QWidget *anyWidgetIn(QWidget *area);
    /// The "OK", "Next", "Finish" or "Close" of the area; null when none can be pressed.
    [[nodiscard]] QAbstractButton *confirmingButtonIn(const QWidget *area);
    /// Goes down a tree, opening it on the way. Likes last rows: there tables get new ones.
    [[nodiscard]] QModelIndex anyIndex(QAbstractItemView *view);

    void use(QWidget *widget);
    void click(QAbstractButton *button);
    /// False when the open menu does not offer it; then that stays open.
    bool takeFromMenu(QAction *entry);
    void usePopup(QWidget *popup);
    void chooseFile(QFileDialog *dialog);
    void clickItem(QAbstractItemView *view, const QModelIndex &index);
    void openContextMenu(QWidget *widget, QPoint position);
    void press(QWidget *widget, QKeyCombination key);
    void pressAnyKey(QWidget *window);

private:
    void useButton(QAbstractButton *button);
    void useTextField(QWidget *field);
    void useComboBox(QComboBox *box);
    void useTabBar(QTabBar *bar);
    void useMenuBar(QMenuBar *bar);
    void useMenu(QMenu *menu);
    void useItemView(QAbstractItemView *view);
    void useGraphicsView(QGraphicsView *view);

    [[nodiscard]] QString anyText(const QWidget *field);
    [[nodiscard]] QString anyCompletion(const QCompleter *completer);
    /// Mostly true for what ends the work on the project or hides a part of the window.
    [[nodiscard]] bool shiesAwayFrom(const QAction *action);
    void tell(const QString &deed, const QWidget *widget);

    Dice &m_dice;
    Journal &m_journal;
    QDir m_folder;
};
