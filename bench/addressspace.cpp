/*
 * Times the node store by itself, with no project and no window. Nodes are made and linked,
 * deleted in part, then deleted altogether, and last of all gathered in one sorted folder. The
 * steps share the global set of nodes and each one starts from what the step before has left, so
 * their order in benchNodes matters. Nodes are not handed from step to step but found again by
 * their number, which is added to a fixed first identifier.
 */
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/measure.h"
#include "nodes/zuvidenode.h"

#include <QRandomGenerator>

namespace {

constexpr quint16 s_namespace = 2;
constexpr quint32 s_firstNumber = 1000;

ZuVideNode *node(quint32 number)
{
    return ZuVideNode::findNode({ s_firstNumber + number, s_namespace });
}

/// Ten references for three nodes, four of them to the two nodes that everything refers to.
void buildNodes(quint32 count)
{
    auto *type = ZuVideNode::createInstance(ZuVideNode::VariableType, BaseNodeId::PropertyType);
    auto *rule = ZuVideNode::createInstance(ZuVideNode::Object, BaseNodeId::Mandatory);
    for (quint32 i = 0; i < count; ++i) {
        auto *variable
            = ZuVideNode::createInstance(ZuVideNode::Variable, { s_firstNumber + i, s_namespace });
        // 7919 is a prime, so for these sizes the products modulo count give each name once, but
        // scattered: for 20,000 nodes 0, 7919, 15838, 3757 and so on. With 60,000 nodes the
        // largest product is about 475 million, which still fits into 32 bits.
        const QString name = QString::number(i * 7919 % count);
        variable->setBrowseName({ name, s_namespace });
        variable->setDisplayName({ name, {} });
    }
    // The fixed seed gives the same random targets in each run, so that figures from different
    // runs can be compared.
    QRandomGenerator random(1);
    for (quint32 i = 0; i < count; ++i) {
        node(i)->addReference(type, BaseNodeId::HasTypeDefinition);
        if (i % 3 == 0)
            node(i)->addReference(rule, BaseNodeId::HasModellingRule);
        // This makes a tree with up to ten children for a node: node 57 hangs below node 5, and
        // that below node 0. Node 0 is left out because 0 / 10 would make it its own parent.
        if (i > 0)
            node(i / 10)->addReference(node(i), BaseNodeId::HasComponent);
        node(i)->addReference(node(random.bounded(count)), BaseNodeId::Organizes);
    }
}

/// Everything in one folder, whose list is kept in the order of the names. The folder has a type
/// and stands in another one, as in every model.
void buildFolder(quint32 count)
{
    auto *type = ZuVideNode::createInstance(ZuVideNode::ObjectType, BaseNodeId::FolderType);
    type->setDisplayName({ QStringLiteral("5 type"), {} });
    auto *folder = ZuVideNode::createInstance(ZuVideNode::Object, { 1, s_namespace });
    folder->setDisplayName({ QStringLiteral("4 folder"), {} });
    folder->addReference(type, BaseNodeId::HasTypeDefinition);
    ZuVideNode::createInstance(ZuVideNode::Object, BaseNodeId::ObjectsFolder)
        ->addReference(folder, BaseNodeId::Organizes);
    for (quint32 i = 0; i < count; ++i) {
        auto *variable
            = ZuVideNode::createInstance(ZuVideNode::Variable, { s_firstNumber + i, s_namespace });
        variable->setDisplayName({ QString::number(i * 7919 % count), {} });
        folder->addReference(variable, BaseNodeId::Organizes);
    }
}

void deleteEveryThird(quint32 count)
{
    // The numbers 0, 3, 6 and so on are just the nodes that buildNodes gave a modelling rule. Node
    // 0, the root of the component tree, is the first to go.
    for (quint32 i = 0; i < count; i += 3)
        delete node(i);
}

void benchNodes(Comparison &figures)
{
    const auto count = quint32(figures.nodes());
    figures.add("build", timeOf([count] { buildNodes(count); }));
    figures.add("delete a third", timeOf([count] { deleteEveryThird(count); }));
    figures.add("delete the rest", timeOf(ZuVideNode::deleteAll));
    // The folder takes the same NodeIds as buildNodes did, so the store has to be emptied before
    // this step.
    figures.add("all of them in one folder", timeOf([count] { buildFolder(count); }));
    // The nodes are global and would otherwise still be there when the larger size begins.
    ZuVideNode::deleteAll();
}

} // namespace

void benchAddressSpace()
{
    Comparison::print("The address space alone", benchNodes);
}
