#pragma once

#include "core/command.h"
#include "secondthoughts.h"

#include <QPointer>
#include <QWidget>

#include <functional>

class AbstractNodeDocument;
class Dice;
class Hands;
class Journal;
class MainWindow;
class QAbstractItemView;
class QModelIndex;
class ZuVideNode;

/// What takes several steps in the right order, which chance alone would hardly ever find: to run a
/// command on a node that has it, fill in the document and press OK. Which node, which fields and
/// what goes into them is still left to chance, as are the lists and dialogs that open on the way.
class Errands
{
public:
    Errands(MainWindow *window, Dice &dice, Hands &hands, Journal &journal);

    /// Takes the next step, if there is one and it is meant for that window.
    bool goOnIn(const QWidget *window);

    // These begin an errand.

    void workOnNode();
    /// Goes to any node, and may open its context menu.
    void visitNode();
    /// Opens the context menu of a model.
    void visitModel();
    /// Uses any widget of the area; in a table it edits a cell or fills in a new row.
    void editIn(QWidget *area);

private:
    struct Step
    {
        QPointer<QWidget> widget; ///< the step lapses when that is gone or hidden
        std::function<void()> take;
    };

    /// They come before those that were planned earlier.
    void plan(QWidget *widget, const QList<std::function<void()>> &steps);

    [[nodiscard]] ZuVideNode *anyNodeFor(Command command);
    bool goTo(ZuVideNode *node);
    void fillInDocument();
    void editField(QWidget *field);
    void addRow(QAbstractItemView *table);
    void editCell(QAbstractItemView *table, const QModelIndex &index);
    [[nodiscard]] AbstractNodeDocument *document() const;

    MainWindow *m_pWindow;
    Dice &m_dice;
    Hands &m_hands;
    Journal &m_journal;
    SecondThoughts m_secondThoughts;
    QList<Step> m_lstSteps;
};
