#include "randomuser.h"

#include "app/mainwindow.h"
#include "app/modelsaving.h"
#include "app/projectlifecycle.h"
#include "journal.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "project/treeviewproject.h"
#include "support/user.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

#include <QAbstractEventDispatcher>
#include <QDockWidget>
#include <QMenuBar>
#include <QToolBar>

using namespace Qt::StringLiterals;

static constexpr int stepsBetweenReopenings = 300;
/// For what a step leaves to timers and posted events: layouts, painting, focus.
static constexpr int idleRoundsBetweenSteps = 3;

RandomUser::RandomUser(MainWindow *window, const QDir &folder, quint32 seed, Journal &journal)
    : m_pWindow(window)
    , m_journal(journal)
    , m_dice(seed)
    , m_hands(m_dice, journal, folder)
    , m_watch(journal, folder.filePath(u"watched.export"_s))
    , m_strFirstProject(ProjectModel::current()->projectFile())
{
    connect(window->lifeCycle(), &ProjectLifeCycle::projectOpened, this,
            [this] { m_watch.forget(); });
}

void RandomUser::run(int steps)
{
    m_iLastStep = steps;
    m_iNextReopening = std::min(steps, stepsBetweenReopenings);
    const auto idle
        = connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock,
                  this, &RandomUser::sltIdle, Qt::QueuedConnection);
    m_loop.exec();
    disconnect(idle);
}

void RandomUser::sltIdle()
{
    if (++m_iIdleRounds < idleRoundsBetweenSteps)
        return;
    m_iIdleRounds = 0;
    ++m_iUnfinishedSteps;
    act();
    --m_iUnfinishedSteps;
}

void RandomUser::act()
{
    if (QWidget *popup = QApplication::activePopupWidget())
        return m_hands.usePopup(popup);
    QWidget *dialog = QApplication::activeModalWidget();
    if (QWidget *front = dialog ? dialog : m_pWindow; !front->isActiveWindow()) {
        front->activateWindow(); // there is no window manager to do it
        QCoreApplication::processEvents();
    }
    if (dialog)
        return actInDialog(dialog);
    if (m_iUnfinishedSteps > 1)
        return;
    if (!m_pWindow->isVisible() || m_iNextReopening > m_iLastStep)
        return m_loop.quit();
    if (!ProjectModel::current()) {
        m_journal.step(u"open the first project again"_s);
        m_pWindow->lifeCycle()->loadProject(m_strFirstProject);
    }
    m_watch.check();
    if (m_journal.steps() >= m_iNextReopening)
        saveAndReopen();
    else if (m_next)
        std::exchange(m_next, {})();
    else
        actInWindow();
}

void RandomUser::actInDialog(QWidget *dialog)
{
    if (auto *files = qobject_cast<QFileDialog *>(dialog))
        m_hands.chooseFile(files);
    else if (m_dice.percent(isTired() ? 50 : 3))
        m_hands.press(dialog, Qt::Key_Escape);
    else
        actInArea(dialog, 25);
}

void RandomUser::actInWindow()
{
    const int roll = m_dice.below(100);
    if (roll < 9)
        goToNode();
    else if (roll < 11)
        goToModel();
    else if (roll < 13)
        m_hands.use(m_pWindow->menuBar());
    else if (roll < 15)
        m_hands.use(m_hands.anyWidgetIn(m_dice.oneOf(m_pWindow->findChildren<QToolBar *>())));
    else if (roll < 17)
        m_hands.use(
            m_hands.anyWidgetIn(m_dice.oneOf(m_pWindow->findChildren<QDockWidget *>())->widget()));
    else
        actInArea(m_pWindow->centralWidget(), 12);
}

void RandomUser::actInArea(QWidget *area, int confirmPercent)
{
    QWidget *focus = area->window()->focusWidget();
    // The editor of a cell is gone after a click elsewhere.
    for (QWidget *part = focus; part && !part->isWindow(); part = part->parentWidget()) {
        const auto *view = qobject_cast<QAbstractItemView *>(part->parentWidget()->parentWidget());
        if (view && view->viewport() == part->parentWidget() && m_dice.percent(60))
            return m_hands.use(m_hands.anyWidgetIn(part));
    }
    QWidget *button = m_dice.percent(confirmPercent) ? m_hands.confirmingButtonIn(area) : nullptr;
    if (button)
        m_hands.use(button);
    else if (m_dice.percent(10))
        m_hands.pressAnyKey(area->window());
    else
        m_hands.use(m_hands.anyWidgetIn(area));
}

/// Clicking through the tree at random would hardly ever leave the base model.
void RandomUser::goToNode()
{
    const auto anyModel
        = [this] { return quint16(m_dice.below(std::max(UaNodeId::namespaceNumber(), 1))); };
    quint16 model = anyModel();
    if (!ModelLocking::createInstace()->canEditModel(model))
        model = anyModel();
    QList<ZuVideNode *> nodes = modelNodes(model);
    if (m_dice.percent(50)) // most nodes are parts of others
        nodes.removeIf([](const ZuVideNode *node) { return node->hasModelParent(); });
    ZuVideNode *node = m_dice.oneOf(nodes);
    auto *tree = User::field<TreeView>(m_pWindow, "tvInformationModel");
    if (!node || !tree->isVisible())
        return;
    m_journal.step(u"go to %1 %2 %3"_s.arg(ZuVideNode::nodeClassToString(node->nodeClass()),
                                           node->nodeId().toString(), node->symbolicName()));
    tree->setFocus();
    if (tree->showNode(node) && m_dice.percent(60))
        m_next = [this, tree] { m_hands.openContextMenu(tree, {}); };
}

void RandomUser::goToModel()
{
    auto *tree = User::field<TreeViewProject>(m_pWindow);
    const QAbstractItemModel *project = tree->model();
    if (!project || !tree->isVisible())
        return;
    const QModelIndex models = project->index(0, 0, project->index(0, 0));
    const QModelIndex model
        = project->index(m_dice.below(project->rowCount(models) + 1), 0, models);
    m_next = [this, tree] { m_hands.openContextMenu(tree, {}); };
    m_hands.clickItem(tree, model.isValid() ? model : models);
}

void RandomUser::saveAndReopen()
{
    m_iNextReopening = isTired()
        ? m_iLastStep + 1
        : std::min(m_journal.steps() + stepsBetweenReopenings, m_iLastStep);
    m_watch.checkNow();
    m_journal.step(u"save"_s);
    m_pWindow->commands().action(Command::SaveAll)->trigger();
    const ProjectModel *project = ProjectModel::current();
    if (!project || project->isModified() || !ModelSaving::unsavedModels().isEmpty())
        return; // the user chose a place that cannot be written
    const ModelWatch::Exports saved = m_watch.exportWritableModels();
    const QString file = project->projectFile();
    m_journal.step(u"open the project again"_s);
    m_pWindow->lifeCycle()->clearProject(false);
    m_pWindow->lifeCycle()->loadProject(file);
    m_watch.compareWith(saved);
}

bool RandomUser::isTired() const
{
    return m_journal.steps() >= m_iLastStep;
}
