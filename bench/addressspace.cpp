#include "bench/addressspace.h"

#include "bench/measure.h"
#include "nodes/zuvidenode.h"

#include <QElapsedTimer>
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
        const QString name = QString::number(i * 7919 % count);
        variable->setBrowseName({ name, s_namespace });
        variable->setDisplayName({ name, {} });
    }
    QRandomGenerator random(1);
    for (quint32 i = 0; i < count; ++i) {
        node(i)->addReference(type, BaseNodeId::HasTypeDefinition);
        if (i % 3 == 0)
            node(i)->addReference(rule, BaseNodeId::HasModellingRule);
        if (i > 0)
            node(i / 10)->addReference(node(i), BaseNodeId::HasComponent);
        node(i)->addReference(node(random.bounded(count)), BaseNodeId::Organizes);
    }
}

/// Prints the seconds since the last call.
void printLap(const char *name, quint32 count, QElapsedTimer &timer)
{
    std::printf("%-32s %8u nodes %14.3f s\n", name, count, timer.restart() / 1000.0);
}

void benchAddressSpace(quint32 count)
{
    QElapsedTimer total;
    total.start();
    QElapsedTimer lap;
    lap.start();
    buildNodes(count);
    printLap("Address space: build", count, lap);
    for (quint32 i = 0; i < count; i += 3)
        delete node(i);
    printLap("Address space: delete a third", count, lap);
    ZuVideNode::deleteAll();
    printLap("Address space: delete the rest", count, lap);
    printLap("Address space: all of it", count, total);
}

} // namespace

void benchAddressSpace()
{
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    benchAddressSpace(20'000);
    benchAddressSpace(60'000);
    qInstallMessageHandler(nullptr);
}
