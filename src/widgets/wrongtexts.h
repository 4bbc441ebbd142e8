#pragma once

#include <QList>
#include <QMap>
#include <QObject>
#include <QPersistentModelIndex>
#include <QPointer>

class QAbstractItemView;
class QStyleOptionViewItem;

/// The texts that the cells of a table do not take. They stay there in red, and are in the editor
/// again when the cell is opened. An edit with such a text is refused, like one with a wrong field.
class WrongTexts final : public QObject
{
    Q_OBJECT

public:
    /// Belongs to the delegate that makes the editors.
    explicit WrongTexts(QObject *delegate);

    [[nodiscard]] static bool isAnyIn(const QWidget *form);
    /// Opens the first cell in the form whose text is still wrong; false when there is none. What
    /// another edit has made right is taken.
    static bool reopen(const QWidget *form);

    /// For an editor that is left: false when it holds no wrong text. Else the user is told why it
    /// is not taken; the title names what it is for.
    bool keep(const QWidget *editor, const QModelIndex &index, const QString &title);
    void forget(const QModelIndex &index);
    /// For an editor that was filled.
    void restore(QWidget *editor, const QModelIndex &index) const;
    void show(QStyleOptionViewItem *option, const QModelIndex &index) const;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct Cell
    {
        QPersistentModelIndex index;
        QMap<qsizetype, QString> texts; ///< of the editor's fields that were edited
        QString shown;
        QString fault;
        QList<Cell> inner; ///< of the tables in the editor, by their places
        QList<int> place; ///< the column, and the rows from the inside out
    };

    [[nodiscard]] const Cell *find(const QModelIndex &index) const;
    /// Gives up those that went with their rows, or can no longer be edited.
    void prune();
    bool reopen();
    void watch(QAbstractItemView *view);
    /// For a table in an editor that was filled anew.
    void take(const QList<Cell> &cells);

    QPointer<QAbstractItemView> m_pView;
    QList<Cell> m_lstCells;
};
