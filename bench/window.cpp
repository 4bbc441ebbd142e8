/*
 * Times what a user waits for in the main window of a large project and holds most figures against
 * limits. benchLimits() keeps one window through the whole run: it opens the project, clicks nodes
 * while documents are shown, changes a description, waits for the recovery copy, and then clicks
 * the same nodes again in the graphical view. The order matters, as the current view decides what
 * a click has to bring up.
 */
#include "app/centralviews.h"
#include "app/recoveryfolder.h"
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/largeproject.h"
#include "bench/largewindow.h"
#include "documents/abstractnodedocument.h"
#include "project/modeloutput.h"
#include "support/user.h"

#include <QDockWidget>
#include <QElapsedTimer>
#include <QRandomGenerator>
#include <QThread>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

namespace {

void benchOpening(Comparison &figures, LargeWindow &window)
{
    const double open = bestTimeOf([&] { window.open(); }, [&] { window.close(); });

    const ProjectModelNodeModel *model = LargeProject::largeModel();
    // The large model has to be written out first, since xmllint reads files. Its export then
    // joins the nodesets of the installed models in the list.
    keep(ModelOutput::exportXml(model));
    QStringList files{ ModelOutput::exportFile(model) };
    for (const QFileInfo &file : QDir(QUORVANE_NODESETS ""_L1).entryInfoList({ u"*.xml"_s }))
        files.append(file.filePath());
    const double xmllint = timeOfXmllint(files);

    figures.add("open the project", open);
    figures.add("xmllint on the same models", xmllint);
    // A ratio depends less on the speed of the machine than a time does. Opening in 3000 ms
    // against 2000 ms for xmllint gives 1.5, the limit passed here.
    figures.addRatio("opening against xmllint", open / xmllint, 1.5);
}

/// Of all models, but only those that have a place in the tree.
QList<ZuVideNode *> randomNodes(int count)
{
    QList<ZuVideNode *> nodes = LargeProject::node(RootFolder)->hierarchicalReferencedNodes();
    // The fixed seed below picks the same nodes in the next run only if the shuffle starts from
    // the same order, so the nodes are sorted by id first.
    std::ranges::sort(nodes, std::less(), &ZuVideNode::nodeId);
    std::ranges::shuffle(nodes, QRandomGenerator(1));
    // There must be at least count nodes, since first() does not accept more than the list holds.
    return nodes.first(count);
}

// Takes both measures from one window: the median over a random choice, and the slowest of five
// chosen nodes. It runs once per view, each time with that view's limits.
void benchClicks(Comparison &figures, LargeWindow &window, double medianLimit, double limit)
{
    User::field<QDockWidget>(window.window(), "AttributesWidow")->show();
    QList<double> times;
    for (ZuVideNode *node : randomNodes(200))
        times.append(window.click(node));
    std::ranges::sort(times);
    // The times are sorted, so for 200 nodes this is index 100, the upper of the two in the
    // middle.
    figures.add("  median of 200 nodes", times.at(times.size() / 2), medianLimit);
    figures.add("  slowest of them", times.constLast());

    // The five times are listed without a limit; only the slowest of them is held against one.
    double slowest = 0;
    for (ZuVideNode *node : { LargeProject::node(PropertyType), LargeProject::node(Mandatory),
                              LargeProject::node(HasComponent), LargeProject::node(Double),
                              LargeProject::node(LargeProject::PumpType) }) {
        const double time = window.click(node);
        figures.add(qPrintable(u"    "_s + node->browseName().name()), time);
        slowest = std::max(slowest, time);
    }
    figures.add("  slowest of these five", slowest, limit);
}

// Waits in rounds of a 10 ms sleep and one run of the event loop, in which the window does its
// work. The longest single run is the time for which a user would find the window blocked. If no
// copy appears, the loop ends after 60 seconds, and the waiting time reported is then far above
// its limit of 10 seconds.
void benchRecoveryCopy(Comparison &figures)
{
    constexpr int patience = 60'000;
    double longestBlock = 0;
    QElapsedTimer waited;
    waited.start();
    while (!RecoveryFolder(RecoveryFolder::root()).hasCopies() && !waited.hasExpired(patience)) {
        QThread::msleep(10);
        // A click waits for one round at most.
        longestBlock = std::max(longestBlock, timeOf([] { QCoreApplication::processEvents(); }));
    }
    figures.add("  the recovery copy is there after", double(waited.elapsed()), 10'000);
    figures.add("  it blocks the window for", longestBlock, 40);
}

void benchLimits(Comparison &figures)
{
    LargeWindow window(figures.nodes());
    benchOpening(figures, window);

    figures.addHeading("click in the tree until the document stands");
    benchClicks(figures, window, 50, 200);

    window.click(LargeProject::lastPump());
    User::type(User::field(window.document(), "description"), "text", u"Drains the cellar"_s);
    figures.add("OK for the Description of an instance", window.pressOk(), 200);
    benchRecoveryCopy(figures);

    // From here on a click has to bring up the graphical view instead of a document, so the same
    // measurement runs again with 100 ms for both limits.
    window.trigger(Command::ViewModel);
    figures.addHeading("click in the tree until the graphical view stands");
    benchClicks(figures, window, 100, 100);
}

} // namespace

void benchWindow()
{
    Comparison::print("The window, beside all official models", benchLimits);
}
