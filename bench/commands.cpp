/*
 * Times commands that touch a whole model, and changes of roles and namespaces that reach all its
 * nodes. The first table goes through a real window: commands are triggered or confirmed in a
 * fixed order, and later ones work on what earlier ones have changed, saved or exported. The
 * second table calls the services directly on a project without a window. Calls whose result is
 * not added to the figures only prepare the next step.
 */
#include "app/nodesearch.h"
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/largeproject.h"
#include "bench/largewindow.h"
#include "nodes/nodesofmodel.h"
#include "nodes/usermanagerment.h"
#include "project/modeloutput.h"
#include "project/projectupdate.h"
#include "services/edits/accessnames.h"
#include "support/user.h"

#include <QCheckBox>

using namespace Qt::StringLiterals;
using enum Command;

namespace {

// benchMenus hands this to the consistency check, so that no test in its dialog is left out of the
// figure.
void tickAll(QDialog *dialog)
{
    for (QCheckBox *box : dialog->findChildren<QCheckBox *>())
        box->setChecked(true);
}

// The slot is called directly, so the figure holds the search and what follows from it, but no
// typing.
double find(LargeWindow &window, const QString &name)
{
    return window.step([&] { window.window()->findChild<NodeSearch *>()->sltFindNode(name); });
}

double updateFromExport(LargeWindow &window)
{
    // The answer has to be prepared before the command is triggered, and the object has to live
    // until the command is through. It names the file that ExportXml has written just before.
    const User::NextDialog<QFileDialog> next(
        User::choosingFile(ModelOutput::exportFile(LargeProject::largeModel())));
    return window.trigger(UpdateFromFile);
}

void benchMenus(Comparison &figures)
{
    LargeWindow window(figures.nodes());
    window.open();
    figures.add("find a node", find(window, u"Signal999"_s));
    figures.add("find unreferenced nodes", window.trigger(FindUnreferencedNodes));
    figures.add("update the instances", window.trigger(UpdateInstances));
    window.click(LargeProject::node(LargeProject::Signals));
    figures.add("recalculate the NodeIds of a folder", window.trigger(RecalculateNodeIds));

    // The folder was the last thing clicked, so the own model is selected again for the commands
    // that follow.
    window.selectModel(TestProject::own());
    figures.add("all consistency tests", window.confirm(CheckConsistency, tickAll));
    figures.add("publish", window.confirm(PublishModel));
    figures.add("save", window.trigger(SaveAll));
    figures.add("compress the NodeIds", window.confirm(CompressNodeIds));
    // This save is not timed. It stores the model with its compressed NodeIds before the export.
    window.trigger(SaveAll);
    figures.add("export XML", window.trigger(ExportXml));
    figures.add("update from that file", updateFromExport(window));
    // Neither call is timed. They set the view and the selection for the commands below.
    window.trigger(ViewTypes);
    window.selectModel(TestProject::own());
    figures.add("export the NodeIds", window.trigger(ExportNodeIds));
    figures.add("generate code", window.trigger(Compile));
    figures.add("lock", window.trigger(LockModel));
    figures.add("click on a locked node", window.click(LargeProject::lastPump()));
    figures.add("unlock", window.trigger(UnlockModel));
    figures.add("remove the model", window.trigger(RemoveModel));

    // The project is closed and opened again without being timed, so that the last figure is for
    // closing a freshly opened project.
    window.close();
    window.open();
    figures.add("close the project", window.close());
}

// The full list of roles is handed back with one entry changed, and an empty name is how the
// caller asks for deletion. The row must exist, since indexing a list does not extend it.
void changeRole(int row, const QString &name)
{
    UserManagerment *roles = UserManagerment::createGroupInstace();
    QStringList rows = roles->users();
    rows[row] = name;
    AccessNames(roles, rows).apply();
}

void benchRenumbering(Comparison &figures)
{
    const LargeProject project(figures.nodes());
    NodeAccessInfo rights;
    rights.setGroup({ Permissions::Readable, 2 });
    // Each node of the own model gets access rights of its own, so that a change of the roles has
    // nodes to follow it.
    for (ZuVideNode *node : nodesOfModel(TestProject::own()))
        node->setNodeAccessInfo(rights);
    figures.add("rename a role", timeOf([] { changeRole(1, u"Gardener"_s); }));
    figures.add("delete a role", timeOf([] { changeRole(0, {}); }));

    ProjectUpdate *update = ProjectUpdate::createInstance();
    // Inserting at index 1 moves the models above it up by one, and removing index 1 afterwards
    // brings them down again. The two figures therefore belong together and need this order.
    figures.add("one more model below all others",
                timeOf([update] { update->insertNamespace(1, u"urn:new"_s); }));
    figures.add("out again", timeOf([update] { update->removeModel(1); }));
}

} // namespace

void benchCommands()
{
    Comparison::print("Commands for the large model", benchMenus);
    Comparison::print("Changes that all nodes follow", benchRenumbering);
}
