/*
 * Times commands that go over a whole model, with 20,000 and then 60,000 nodes, to show how their
 * cost grows. Each pass opens a fresh project with two models and runs the commands one after the
 * other on the same nodes, so the later ones see what the earlier ones changed.
 */
#include "bench/modelcommands.h"

#include "bench/measure.h"
#include "nodes/usermanagerment.h"
#include "services/accessnames.h"
#include "services/modelupdate.h"
#include "support/testproject.h"

using namespace Qt::StringLiterals;

/// Properties with rights and gaps between their numbers, and a second model that refers to each.
static void buildModels(quint32 count)
{
    NodeAccessInfo rights;
    rights.setGroup({ Permissions::Readable, 2 });
    ZuVideNode *user = nullptr;
    for (quint32 i = 0; i < count; ++i) {
        // Each object in the second model refers to ten properties: object 1 to the first ten,
        // object 11 to the next ten.
        if (i % 10 == 0)
            user = ZuVideNode::createInstance(ZuVideNode::Object, { i + 1, TestProject::own(2) });
        // Steps of two leave the gaps: 1000, 1002, 1004 and so on, so compressing has numbers to
        // change.
        ZuVideNode *node = ZuVideNode::createInstance(ZuVideNode::Variable,
                                                      { 1000 + 2 * i, TestProject::own() });
        node->addReference(BaseNodeId::PropertyType, BaseNodeId::HasTypeDefinition);
        node->addReference(BaseNodeId::Mandatory, BaseNodeId::HasModellingRule);
        node->setNodeAccessInfo(rights);
        user->addReference(node, BaseNodeId::HasProperty);
    }
}

// Replaces one row in a copy of the role names and applies the whole list; the benchmark passes an
// empty name to delete a role.
static void changeRole(int row, const QString &name)
{
    UserManagerment *roles = UserManagerment::createGroupInstace();
    QStringList rows = roles->users();
    rows[row] = name;
    AccessNames(roles, rows).apply();
}

void benchModelCommands()
{
    for (const quint32 count : { 20'000, 60'000 }) {
        const TestProject project({ .own = 2 });
        buildModels(count);
        const QByteArray nodes = QByteArray::number(count) + " nodes: ";
        QElapsedTimer timer;
        timer.start();
        ModelUpdate::compressModel(TestProject::own(), 1, ModelUpdate::FromOne);
        printLap((nodes + "compress NodeIds"_ba).constData(), timer);
        changeRole(1, u"Gardener"_s);
        printLap((nodes + "rename a role"_ba).constData(), timer);
        changeRole(0, {});
        printLap((nodes + "delete a role"_ba).constData(), timer);
    }
}
