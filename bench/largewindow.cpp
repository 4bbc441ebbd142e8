/*
 * Plays a user at the main window and times each action. The constructor writes a large project to
 * a temporary folder and shows the window without opening it; open() has to come before the steps
 * that need nodes or documents. The timed actions go through step(), which lets earlier work
 * finish, starts the watch, does the work and paints. When an action has no effect, the program
 * ends with qFatal(), so that no time is reported for work that was not done.
 */
#include "bench/largewindow.h"

#include "app/centralviews.h"
#include "app/crashrecovery.h"
#include "app/projectlifecycle.h"
#include "bench/largeproject.h"
#include "documents/abstractnodedocument.h"
#include "project/modeloutput.h"
#include "project/treeviewproject.h"
#include "support/user.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "views/modelview.h"

#include <QScrollBar>

using namespace Qt::StringLiterals;

static constexpr auto s_projectFile = "test.tt2pro"_L1;

LargeWindow::LargeWindow(int nodes, int emptyModels)
{
    writeProject(nodes, emptyModels);
    m_window.resize(1920, 1080);
    User::show(&m_window);
}

// Closes the project first, so that messages which come up while closing are printed as well.
LargeWindow::~LargeWindow()
{
    close();
    for (const QString &text : std::as_const(m_messages.texts))
        std::printf("  The window said: %s\n", qPrintable(text));
}

void LargeWindow::writeProject(int nodes, int emptyModels) const
{
    // Lives only in this function: on return the project is gone from memory, and the window has
    // just the files to load.
    const LargeProject project(nodes, emptyModels);
    for (ProjectModelNodeModel *model : project.model()->models())
        model->addVariable(u"NamespacePrefix"_s, u"Model%1"_s.arg(model->namespaceIndex()));
    LargeProject::largeModel()->setGenerate(true);
    // Both paths are needed before the loop below, since saving a model writes the project file as
    // well.
    project.model()->setOutputPath(m_folder.path());
    project.model()->setProjectFile(path(s_projectFile));
    for (int number = 1; number <= 1 + emptyModels; ++number) {
        ProjectModelNodeModel *model = project.model()->modelOfNamespace(TestProject::own(number));
        // This saves the project, too.
        keep(ModelOutput::saveModelAs(model, path(QFileInfo(model->fileName()).fileName())));
    }
}

TreeView *LargeWindow::tree() const
{
    return User::field<TreeView>(&m_window, "tvInformationModel");
}

// Documents can stay behind as hidden widgets, so the first one that is not hidden counts.
AbstractNodeDocument *LargeWindow::document() const
{
    for (auto *document : m_window.findChildren<AbstractNodeDocument *>()) {
        if (!document->isHidden())
            return document;
    }
    qFatal("No document is shown.");
}

double LargeWindow::step(const Work &work)
{
    // Clearing and painting come before the watch starts, so that what earlier steps left waiting
    // is not counted here.
    m_window.findChild<CrashRecovery *>()->clear();
    paint();
    const Stopwatch watch;
    work();
    paint();
    return watch.milliseconds();
}

double LargeWindow::open()
{
    return step([this] {
        if (!m_window.lifeCycle()->loadProject(path(s_projectFile)))
            qFatal("The project could not be opened.");
    });
}

double LargeWindow::close()
{
    return step([this] { m_window.lifeCycle()->clearProject(false); });
}

double LargeWindow::click(ZuVideNode *node)
{
    const QModelIndex row = m_window.lifeCycle()->informationModel()->provideRow(node);
    tree()->scrollTo(row);
    m_window.centralViews()->modelView()->finishAnimations();
    paint();
    QScrollBar *sideways = tree()->horizontalScrollBar(); // deep rows start beyond the right edge
    // Moves the row's start to 20 pixels from the left edge: with its left side at 1,500, the bar
    // goes on by 1,480.
    sideways->setValue(sideways->value() + tree()->visualRect(row).left() - 20);
    QWidget *viewport = tree()->viewport();
    // Takes the centre of the visible part only, because the centre of a long row may lie outside
    // the viewport.
    const QPoint place = (tree()->visualRect(row) & viewport->rect()).center();
    const double time = step([&] { QTest::mouseClick(viewport, Qt::LeftButton, {}, place); });
    if (m_window.centralViews()->currentView() == CentralViews::Types && document()->node() != node)
        qFatal("The click did not open %s.", qPrintable(node->nodeId().toString()));
    return time;
}

double LargeWindow::pressOk()
{
    const double time
        = step([this] { User::click(User::field<QAbstractButton>(document(), "okButton")); });
    // A document that is still modified was not accepted, and the collected messages tell why.
    if (document()->modified())
        qFatal("OK was refused. %s", qPrintable(m_messages.texts.join(u' ')));
    return time;
}

double LargeWindow::trigger(Command command)
{
    // Triggering a disabled action does nothing, which would pass for a very fast command.
    QAction *action = m_window.commands().action(command);
    if (!action->isEnabled())
        qFatal("\"%s\" is disabled.", qPrintable(action->text()));
    return step([action] { action->trigger(); });
}

double LargeWindow::confirm(Command command, const std::function<void(QDialog *)> &fill)
{
    // Has to be set up before the command is triggered, because the dialog opens while that runs.
    const User::NextDialog<> next([&fill](QDialog *dialog) {
        if (fill)
            fill(dialog);
        User::click(User::okButton(dialog));
    });
    m_messages.answers = { UserMessage::Answer::Yes }; // "Delete Node" may ask what goes with it
    const double time = trigger(command);
    // An answer that was not asked for must not be left for a later step.
    m_messages.answers.clear();
    return time;
}

void LargeWindow::selectModel(quint16 namespaceIndex)
{
    auto *projectTree = User::field<TreeViewProject>(&m_window);
    const QAbstractItemModel *rows = projectTree->model();
    // The models are the rows below the first child of the first top row, in the order of their
    // namespace index, which therefore serves as the row number.
    const QModelIndex models = rows->index(0, 0, rows->index(0, 0));
    projectTree->setCurrentIndex(rows->index(namespaceIndex, 0, models));
}
