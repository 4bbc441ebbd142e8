/*
 * Drives the main window with random input, one step each time the event loop falls idle, until
 * the given number of steps is reached or the window is closed. act() decides who gets the step:
 * an open popup first, then a modal dialog, then the window. Before a step in the window the
 * models are checked, an errand under way goes on, and saving, reopening or an export check may
 * take the turn. A step that opens a dialog stays on the stack while further steps, run from the
 * dialog's event loop, work in that dialog.
 */
#include "randomuser.h"

#include "app/mainwindow.h"
#include "app/modelsaving.h"
#include "app/projectlifecycle.h"
#include "journal.h"
#include "project/projectmodel.h"

#include <QAbstractButton>
#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QDockWidget>
#include <QFileDialog>
#include <QMenuBar>
#include <QToolBar>

using namespace Qt::StringLiterals;

static constexpr int stepsBetweenReopenings = 400;
/// For what a step leaves to timers and posted events: layouts, painting, focus.
static constexpr int idleRoundsBetweenSteps = 3;

RandomUser::RandomUser(MainWindow *window, const QDir &folder, quint32 seed, Journal &journal)
    : m_pWindow(window)
    , m_journal(journal)
    , m_dice(seed)
    , m_hands(m_dice, journal, folder)
    , m_errands(window, m_dice, m_hands, journal)
    , m_watch(window, journal, folder.filePath(u"watched.export"_s))
    , m_strFirstProject(ProjectModel::current()->projectFile())
{
    // Also reached when a random step opens a project, not only by saveAndReopen().
    connect(window->lifeCycle(), &ProjectLifeCycle::projectOpened, this,
            [this] { m_watch.forget(); });
}

void RandomUser::run(int steps)
{
    m_iLastStep = steps;
    m_iNextReopening = std::min(steps, stepsBetweenReopenings);
    // Queued, so that a step runs as an event of its own and not inside the dispatcher that is
    // about to wait. The queued call also wakes the loop, which then falls idle again and brings
    // the next round.
    const auto idle
        = connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock,
                  this, &RandomUser::sltIdle, Qt::QueuedConnection);
    m_loop.exec();
    disconnect(idle);
    Journal::print("Steps that changed nodes - "_L1 + tally().summary());
}

void RandomUser::sltIdle()
{
    if (++m_iIdleRounds < idleRoundsBetweenSteps)
        return;
    // Reset before act(), because a dialog opened there runs this slot again and has to count its
    // own rounds.
    m_iIdleRounds = 0;
    ++m_iUnfinishedSteps;
    act();
    --m_iUnfinishedSteps;
}

void RandomUser::act()
{
    // An open popup takes the input, so nothing else could be used before it is closed.
    if (QWidget *popup = QApplication::activePopupWidget())
        return m_hands.usePopup(popup);
    QWidget *dialog = QApplication::activeModalWidget();
    if (QWidget *front = dialog ? dialog : m_pWindow; !front->isActiveWindow()) {
        front->activateWindow(); // there is no window manager to do it
        QCoreApplication::processEvents();
    }
    if (dialog)
        return actInDialog(dialog);
    // The count includes this call. Above 1, an earlier step still waits on the stack without a
    // modal dialog, and the window is left alone until it returns.
    if (m_iUnfinishedSteps > 1)
        return;
    // The second condition holds once the last reopening is done, as saveAndReopen() then sets the
    // next one to a step past the end.
    if (!m_pWindow->isVisible() || m_iNextReopening > m_iLastStep)
        return m_loop.quit();
    if (!ProjectModel::current()) {
        m_journal.step(u"open the first project again"_s);
        m_pWindow->lifeCycle()->loadProject(m_strFirstProject);
    }
    m_watch.check();
    // Comes before saving and reopening, which would otherwise cut into an errand that takes
    // several steps.
    if (m_errands.goOnIn(m_pWindow))
        return;
    if (m_journal.steps() >= m_iNextReopening)
        saveAndReopen();
    else if (m_watch.isExportDue())
        checkExports();
    else
        actInWindow();
}

void RandomUser::actInDialog(QWidget *dialog)
{
    if (auto *files = qobject_cast<QFileDialog *>(dialog))
        m_hands.chooseFile(files);
    else if (m_dice.percent(isTired() ? 50 : 2))
        m_hands.press(dialog, Qt::Key_Escape);
    else if (!m_errands.goOnIn(dialog))
        actInArea(dialog, 30);
}

void RandomUser::actInWindow()
{
    const int roll = m_dice.below(100);
    if (roll < 60)
        m_errands.workOnNode();
    else if (roll < 65)
        m_errands.visitNode();
    else if (roll < 79)
        m_errands.visitModel();
    else if (roll < 73)
        m_hands.use(m_pWindow->menuBar());
    else if (roll < 76)
        m_hands.use(m_hands.anyWidgetIn(m_dice.oneOf(m_pWindow->findChildren<QToolBar *>())));
    else if (roll < 70)
        m_hands.use(
            m_hands.anyWidgetIn(m_dice.oneOf(m_pWindow->findChildren<QDockWidget *>())->widget()));
    else
        actInArea(m_pWindow->centralWidget(), 12);
}

void RandomUser::actInArea(QWidget *area, int confirmPercent)
{
    // With 30 percent and such a button there, 30 of 100 steps press it, 7 press a key, about 38
    // edit and about 25 use some other widget. Without the button its share falls to the others.
    QWidget *button = m_dice.percent(confirmPercent) ? m_hands.confirmingButtonIn(area) : nullptr;
    if (button)
        m_hands.use(button);
    else if (m_dice.percent(10))
        m_hands.pressAnyKey(area->window());
    else if (m_dice.percent(60))
        m_errands.editIn(area);
    else
        m_hands.use(m_hands.anyWidgetIn(area));
}

/// An unmarked change is only found while no other change has marked that model.
void RandomUser::checkExports()
{
    if (m_watch.checkExports())
        saveAndReopen();
    else if (save())
        m_watch.noteSavedModels();
}

bool RandomUser::save()
{
    m_journal.step(u"save"_s);
    m_pWindow->commands().action(Command::SaveAll)->trigger();
    // Asked for only now, since dialogs that come up while saving are served by further steps
    // before trigger() returns.
    const ProjectModel *project = ProjectModel::current();
    // The user may have chosen a place that cannot be written.
    return project && !project->isModified() && ModelSaving::unsavedModels().isEmpty();
}

void RandomUser::saveAndReopen()
{
    // Set before saving, so that a failed save is not tried again at each step. With 1000 steps it
    // goes from 400 to about 800, then to 1000, and at the end to 1001, which lets act() quit.
    m_iNextReopening = isTired()
        ? m_iLastStep + 1
        : std::min(m_journal.steps() + stepsBetweenReopenings, m_iLastStep);
    m_watch.checkNow();
    if (!save())
        return;
    // Exports and file name have to be taken while the project is still open.
    const ModelWatch::Exports saved = m_watch.exportWritableModels();
    const QString file = ProjectModel::current()->projectFile();
    m_journal.step(u"open the project again"_s);
    m_pWindow->lifeCycle()->clearProject(false);
    m_pWindow->lifeCycle()->loadProject(file);
    // Has to follow the loading: projectOpened makes the watch forget its exports, and this call
    // fills them again.
    m_watch.compareWith(saved);
}

bool RandomUser::isTired() const
{
    return m_journal.steps() >= m_iLastStep;
}
