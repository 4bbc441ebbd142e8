#pragma once

#include <QMap>
#include <QObject>
#include <QPointer>

#include <functional>

class ModelView;
class QDockWidget;
class QMainWindow;
class QVBoxLayout;
class ViewSettings;
class WindowCommands;
class WindowSettings;

/// The centre of the window. It shows one of three views, each with the docks that the user last
/// had beside it. The graphical view is always there; the panes of the others come and go.
class CentralViews : public QObject
{
    Q_OBJECT

public:
    enum View : int { Types = 1, Graphical = 2, Extensions = 3 };

    /// Gives the window its central widget.
    CentralViews(QMainWindow *window, WindowCommands *commands, WindowSettings *settings);

    [[nodiscard]] ModelView *modelView() const { return m_pModelView; }
    /// Those that are shown or hidden with the views.
    void setDocks(QDockWidget *attributes, QDockWidget *overview);
    /// Gets the focus when a view goes that has it.
    void setFocusHome(QWidget *widget) { m_pFocusHome = widget; }
    /// Shows the pane of the types or extensions view. Its maker removes it when that is left.
    void addPane(QWidget *pane);
    /// Until addPane() shows it again.
    void hidePane(QWidget *pane);
    /// Hides it, and deletes it later: it may be the one who asks for this.
    void removePane(QWidget *pane);
    /// Enters the graphical view without a question, and deletes all panes at once.
    void clear();
    /// Asked before the view is left; false keeps it.
    void setLeaveQuestion(View view, const std::function<bool()> &mayLeave);

    [[nodiscard]] View currentView() const { return m_eCurrent; }
    /// Asks the question of the current view.
    [[nodiscard]] bool mayLeave() const;
    /// False when the current view may not be left. That is asked also for the view itself, which
    /// is left and entered again.
    bool switchTo(View view);
    /// The same without the question.
    void enter(View view);

    /// Shows and hides the docks as the current view had them.
    void applyDocks();
    /// Notes them for the current view.
    void storeDocks();

signals:
    void sigLeft(CentralViews::View view);
    void sigEntered(CentralViews::View view);

private:
    [[nodiscard]] ViewSettings &currentSettings() const;
    void updateActions();

    WindowCommands *m_pCommands;
    WindowSettings *m_pSettings;
    QVBoxLayout *m_pLayout;
    ModelView *m_pModelView;
    QDockWidget *m_pAttributesDock = nullptr;
    QDockWidget *m_pOverviewDock = nullptr;
    QWidget *m_pFocusHome = nullptr;
    QMap<View, std::function<bool()>> m_mapQuestions;
    QList<QPointer<QWidget>> m_lstRemovedPanes;
    View m_eCurrent = Graphical;
};
