#pragma once

#include "noderecords.h"

#include <QList>

#include <functional>

class AbstractNodeDocument;
class Dice;
class DialogWidgetParent;
class Hands;
class Journal;
class NodeForm;
class QAbstractButton;
class QModelIndex;
class QTreeView;
class QWidget;

/// Edits of a document that the user takes back before OK, which must change nothing then.
class SecondThoughts
{
public:
    SecondThoughts(Dice &dice, Hands &hands, Journal &journal);

    /// From the first edit to the comparison of the models after OK.
    [[nodiscard]] QList<std::function<void()>> stepsIn(AbstractNodeDocument *document);

private:
    /// Takes an edit back. False when the document does not let it.
    using Opposite = std::function<bool()>;

    // Each makes an edit. They return null when there is nothing to edit.

    [[nodiscard]] Opposite editAnything(NodeForm *form);
    [[nodiscard]] Opposite changeField(QWidget *field);
    [[nodiscard]] Opposite changeParent(DialogWidgetParent *field);
    [[nodiscard]] Opposite tickOptionalPart(QAbstractButton *button);
    [[nodiscard]] Opposite changeCell(QTreeView *table);
    [[nodiscard]] Opposite removeRow(QTreeView *table);

    void enterAnother(QWidget *input);
    /// False when it was not taken.
    bool enter(QTreeView *table, const QModelIndex &cell, const QString &text);
    bool typeRow(QTreeView *table, const QStringList &texts);
    void compare(const AbstractNodeDocument *document);

    Dice &m_dice;
    Hands &m_hands;
    Journal &m_journal;
    NodeRecords m_before;
    QList<Opposite> m_lstOpposites; ///< of the edits that were not taken back yet
    bool m_bTakenBack = true;
};
