/*
 * Switches the centre of the window between its views and keeps docks, focus and menu actions in
 * step. A switch asks the question of the current view first; enter() then does the work and tells
 * others through sigLeft and sigEntered, upon which they can add or remove their panes. The
 * current view also selects the settings in which the visibility of the docks is kept. Removed
 * panes are remembered until they are really deleted, so that clear() can delete them at once.
 */
#include "centralviews.h"

#include "app/windowcommands.h"
#include "app/windowsettings.h"
#include "views/modelview.h"

#include <QDockWidget>
#include <QMainWindow>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

CentralViews::CentralViews(QMainWindow *window, WindowCommands *commands, WindowSettings *settings)
    : QObject(window)
    , m_pCommands(commands)
    , m_pSettings(settings)
    , m_pLayout(new QVBoxLayout)
    , m_pModelView(new ModelView)
{
    auto *center = new QWidget;
    center->setObjectName(u"centralwidget"_s);
    center->setLayout(m_pLayout);
    m_pLayout->setObjectName(u"vboxLayout"_s);
    m_pLayout->setSpacing(0);
    m_pLayout->setContentsMargins({});
    m_pLayout->addWidget(m_pModelView);
    window->setCentralWidget(center);

    commands->connectTo(Command::ViewModel, this, [this] { switchTo(Graphical); });
    commands->connectTo(Command::ViewTypes, this, [this] { switchTo(Types); });
    commands->connectTo(Command::ViewExtensions, this, [this] { switchTo(Extensions); });
    commands->connectTo(Command::Back, m_pModelView, &ModelView::sltBack);
    commands->connectTo(Command::Forward, m_pModelView, &ModelView::sltForward);
    connect(m_pModelView, &ModelView::sigHistoryChanged, this, &CentralViews::updateActions);
    updateActions();
}

// Has to be called before the first change of view, since storeDocks() and applyDocks() use both
// docks without a check.
void CentralViews::setDocks(QDockWidget *attributes, QDockWidget *overview)
{
    m_pAttributesDock = attributes;
    m_pOverviewDock = overview;
}

void CentralViews::addPane(QWidget *pane)
{
    m_pLayout->addWidget(pane);
    pane->show();
}

void CentralViews::removePane(QWidget *pane)
{
    hidePane(pane);
    m_pLayout->removeWidget(pane);
    pane->deleteLater();
    // Entries turn null once Qt has deleted their pane. Dropping them here keeps the list from
    // growing with every change of view.
    m_lstRemovedPanes.removeAll(nullptr);
    m_lstRemovedPanes.append(pane);
}

void CentralViews::hidePane(QWidget *pane)
{
    // Qt would hand the focus to the project tree, which then selects its first row. Where a filter
    // hides the selected node, this tree does so, too, unless the focus comes as by a click.
    if (m_pFocusHome && pane->isAncestorOf(pane->window()->focusWidget()))
        m_pFocusHome->setFocus(Qt::MouseFocusReason);
    pane->hide();
}

void CentralViews::clear()
{
    // Leaving the other view first gives the owner of its pane the chance to remove it, so that it
    // is in the list by the time the loop runs.
    if (m_eCurrent != Graphical)
        enter(Graphical);
    // The list is emptied before the first pane is deleted, so it cannot change under the loop.
    // Panes that deleteLater() has already removed are null here, and deleting null does nothing.
    for (const QPointer<QWidget> &pane : std::exchange(m_lstRemovedPanes, {}))
        delete pane;
}

void CentralViews::setLeaveQuestion(View view, const std::function<bool()> &mayLeave)
{
    m_mapQuestions.insert(view, mayLeave);
}

bool CentralViews::mayLeave() const
{
    // A view without a question yields an empty function and may be left.
    const std::function<bool()> question = m_mapQuestions.value(m_eCurrent);
    return !question || question();
}

bool CentralViews::switchTo(View view)
{
    if (!mayLeave()) {
        updateActions(); // the action of the other view has checked itself
        return false;
    }
    enter(view);
    return true;
}

// The order matters. The docks are stored and sigLeft is sent while m_eCurrent still names the old
// view; only then does it change, so that applyDocks() reads the settings of the new one. When
// sigEntered is sent, the docks, the graphical view and the actions are already as they should be.
void CentralViews::enter(View view)
{
    storeDocks();
    emit sigLeft(m_eCurrent);
    m_eCurrent = view;
    applyDocks();
    // The graphical view is hidden and not removed, so it keeps its nodes and history for the next
    // time.
    if (view == Graphical)
        m_pModelView->show();
    else
        hidePane(m_pModelView);
    updateActions();
    emit sigEntered(view);
}

void CentralViews::applyDocks()
{
    m_pAttributesDock->setVisible(currentSettings().viewAttributes());
    m_pOverviewDock->setVisible(currentSettings().viewSmallWindow());
}

void CentralViews::storeDocks()
{
    // No dock is visible while the window is not.
    currentSettings().setViewAttributes(!m_pAttributesDock->isHidden());
    currentSettings().setViewSmallWindow(!m_pOverviewDock->isHidden());
}

// Returns a reference into the window settings, so what storeDocks() sets is kept there per view.
ViewSettings &CentralViews::currentSettings() const
{
    if (m_eCurrent == Graphical)
        return m_pSettings->modelView;
    return m_eCurrent == Types ? m_pSettings->typesView : m_pSettings->extensionsView;
}

// Runs after a change of view, after a refused one and whenever the history changes. Back and
// Forward need both the graphical view and a step in its history to go to, so they are off in the
// other views even if there is one.
void CentralViews::updateActions()
{
    m_pCommands->action(Command::ViewTypes)->setChecked(m_eCurrent == Types);
    m_pCommands->action(Command::ViewModel)->setChecked(m_eCurrent == Graphical);
    m_pCommands->action(Command::ViewExtensions)->setChecked(m_eCurrent == Extensions);

    const BrowseHistory &history = m_pModelView->history();
    const bool isBrowsing = m_eCurrent == Graphical;
    m_pCommands->setCondition(WindowCommands::CanGoBack, isBrowsing && history.canGoBack());
    m_pCommands->setCondition(WindowCommands::CanGoForward, isBrowsing && history.canGoForward());
}

#include "moc_centralviews.cpp"
