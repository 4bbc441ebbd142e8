#pragma once

#include <QList>
#include <QObject>
#include <QPersistentModelIndex>

class QAbstractItemView;
class QHelpEvent;
class QStyleOptionViewItem;

/// The texts that the cells of a table do not take. They stay there in red, and are in the editor
/// again when the cell is opened. A form that has one is refused, as it is for a wrong field.
class WrongTexts final : public QObject
{
    Q_OBJECT

public:
    /// Those of the table that shows the model. They belong to it.
    [[nodiscard]] static WrongTexts *of(const QAbstractItemModel *model);

    // --- For a form or dialog ---

    /// What is being typed into a cell does not count yet.
    [[nodiscard]] static bool isAnyIn(const QWidget *form);
    /// Takes what is being typed, and opens the first cell with a wrong text in a table that the
    /// form shows and lets edit; false when there is none.
    static bool reopen(const QWidget *form);
    /// For a dialog before it is accepted: false when a field or cell in it has a wrong text, of
    /// which it tells the user.
    [[nodiscard]] static bool check(const QWidget *dialog);

    // --- For the delegate of the table ---

    /// For an editor that is left: keeps what is wrong in it, and tells the user why. False when
    /// nothing is, or only a cell of a table in the editor.
    bool keep(const QWidget *editor, const QModelIndex &cell);
    /// For an editor that was filled: types the text again. False when there is none.
    bool restore(QWidget *editor, const QModelIndex &cell) const;
    void forget(const QModelIndex &cell);
    /// Takes the texts that an edit of this cell has made right, elsewhere in its row or below.
    void judgeRowOf(const QModelIndex &cell, QAbstractItemView *table);
    void show(QStyleOptionViewItem *option, const QModelIndex &cell) const;
    /// Shows the tool tip of a wrong text; false for other cells.
    bool showFault(const QHelpEvent *event, QWidget *table, const QModelIndex &cell) const;

    // --- For rows that go, and that take over what another one has ---

    void forgetRow(const QModelIndex &row);
    void copy(const QModelIndex &from, const QModelIndex &to);
    /// With the rows below.
    void copyRow(const QModelIndex &from, const QModelIndex &to);

private:
    /// What a field of an editor held.
    struct Entry
    {
        const QMetaObject *fieldClass;
        QString text;
        bool isEdited;
    };
    struct WrongText
    {
        QPersistentModelIndex cell;
        QString content; ///< that the cell has meanwhile
        QString shown;
        QString fault;
        QList<Entry> entries; ///< of all fields in the editor: another one gets none of them
        QList<WrongText> inner; ///< of a table in the editor, which goes with it
        // Where an inner one finds its cell in the next editor.
        QList<int> place; ///< its column, and its rows from the inside out
        QString title; ///< of its row
    };

    static void enter(const Entry &entry, QWidget *field);
    [[nodiscard]] const WrongText *find(const QModelIndex &cell) const;
    /// Opens the cell and leaves it, unseen. Only the editor knows what the cell takes, and its
    /// delegate does the rest: restore() types the text again, and what is right by now is written.
    void judge(const QModelIndex &cell, QAbstractItemView *table);
    void judgeAll(QAbstractItemView *table);

    QList<WrongText> m_lstTexts;
};
