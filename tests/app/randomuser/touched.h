#pragma once

#include "addressspace.h"
#include "core/command.h"

#include <QSet>

class MainWindow;

/// What the user had hands on since the models were last compared. What becomes of that was asked
/// for; all else that changes is a side effect.
class Touched : public QObject
{
public:
    explicit Touched(MainWindow *window);

    /// After a comparison, before the next step. What was filled in for the same node still counts
    /// until OK has changed something.
    void goOn(bool hasChanged);

    /// The node that was selected, as it is for each command and document.
    [[nodiscard]] AddressSpace::Key selected() const { return m_pSelected; }
    /// Whether it was selected, or its own row was clicked or edited.
    [[nodiscard]] bool isNode(AddressSpace::Key key) const
    {
        return key == m_pSelected || m_setRows.contains(key);
    }
    /// Whether its row in a table or list was clicked or edited.
    [[nodiscard]] bool isRow(AddressSpace::Key key, const AddressSpace::Node &node) const;
    /// Whether the selected node's field of that object name was clicked or edited.
    [[nodiscard]] bool isField(const char *objectName) const;
    [[nodiscard]] bool hasRun(const QList<Command> &commands) const;

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void touchRow(const QModelIndex &index);

    MainWindow *m_pWindow;
    AddressSpace::Key m_pSelected = nullptr;
    QSet<AddressSpace::Key> m_setRows;
    QSet<QString> m_setTexts; ///< of check boxes and of rows that stand for no node
    QSet<QString> m_setFields;
    QSet<Command> m_setCommands;
};
