#pragma once

#include "core/command.h"

#include <QAction>
#include <QHash>

/// The actions of the main window, and which of them are possible now.
class WindowCommands : public QObject
{
    Q_OBJECT

public:
    /// Many commands wait for one of these.
    enum Condition : int {
        Always = 0,
        ProjectOpen = 1,
        ModelLoaded = 2, ///< nodes can be shown
        Unsaved = 4,
        ProjectSaving = 8,
        Generating = 16, ///< then nothing else is possible
        ExtensionsShown = 32, ///< nodes can be shown, and the settings offer their extensions
        CanGoBack = 64,
        CanGoForward = 128,
    };

    /// The actions belong to the window.
    explicit WindowCommands(QWidget *window);

    [[nodiscard]] QAction *action(Command command) const { return m_mapActions.value(command); }

    /// A command without a slot stays disabled.
    template <typename Receiver, typename Slot>
    void connectTo(Command command, const Receiver *receiver, Slot slot)
    {
        connect(action(command), &QAction::triggered, receiver, slot);
        m_setConnected.insert(command);
        updateAction(command);
    }

    void setCondition(Condition condition, bool isMet);

private:
    [[nodiscard]] bool isMet(Condition condition) const { return (m_iConditions & condition) != 0; }
    void updateAction(Command command) const;

    QHash<Command, QAction *> m_mapActions;
    QSet<Command> m_setConnected;
    int m_iConditions = Always;
};
