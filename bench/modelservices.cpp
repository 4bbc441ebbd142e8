/*
 * Times questions and changes that concern a whole stack of models: which ones depend on each
 * other, and what it costs to put a namespace in near the bottom and take it out again. The models
 * form a chain through their types, so the lowest and the highest are the extreme cases. The
 * removal undoes the insertion before it, and the shared state is cleared at the end.
 */
#include "bench/modelservices.h"

#include "bench/measure.h"
#include "nodes/zuvidenode.h"
#include "project/projectupdate.h"
#include "services/modeldependencies.h"
#include "services/modifiednamespaces.h"

using namespace Qt::StringLiterals;

static constexpr int s_models = 31;
static constexpr quint32 s_nodesPerModel = 2'000;

/// Types that derive from those of the model below, and variables of a data type of their own.
static void buildModels()
{
    for (int model = 0; model < s_models; ++model) {
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:%1"_s.arg(model)));
        ZuVideNode *dataType = ZuVideNode::createInstance(ZuVideNode::DataType, { 3001, index });
        for (quint32 i = 0; i < s_nodesPerModel; ++i) {
            const bool isType = i % 10 == 0;
            ZuVideNode *node = ZuVideNode::createInstance(
                isType ? ZuVideNode::ObjectType : ZuVideNode::Variable, { 10'000 + i, index });
            node->setBrowseName({ QString::number(i), index });
            // The supertype has the same number in the model below, which is complete by now
            // because the models are built from the lowest up.
            if (isType && index > 0) {
                ZuVideNode::findNode({ 10'000 + i, quint16(index - 1) })
                    ->addReference(node, BaseNodeId::HasSubtype);
            }
            if (isType)
                continue;
            node->setDataTypeId(dataType->nodeId());
            node->setValue(UaValue(UaQualifiedName(u"Default"_s, index)));
            // Rounds down to the type of this group of ten: for i = 27 it is node 10,020, created
            // seven rounds earlier.
            ZuVideNode::findNode({ 10'000 + i - i % 10, index })
                ->addReference(node, BaseNodeId::HasComponent);
        }
    }
}

void benchModelServices()
{
    buildModels();
    ProjectUpdate *update = ProjectUpdate::createInstance();
    QElapsedTimer timer;
    timer.start();
    const QList<quint16> users = ModelDependencies::usedByModels(0);
    const QList<quint16> required = ModelDependencies::requiredModels(s_models - 1);
    printLap("31 models: who uses whom", timer);
    // Index 1 lies right above the lowest model, so the other thirty are above the new one.
    update->insertNamespace(1, u"urn:new"_s);
    printLap("31 models: one more below thirty", timer);
    update->removeModel(1);
    printLap("31 models: out again", timer);
    std::printf("%lld users, %lld required models\n", qlonglong(users.size()),
                qlonglong(required.size()));

    ZuVideNode::deleteAll();
    UaNodeId::deleteNamespaces();
    ModifiedNamespaces::deleteInstance();
    ProjectUpdate::deleteInstance();
}
