/*
 * Times how changes to a type reach its instances, with 2,500 and then 5,000 of them, so that a
 * cost growing faster than their number shows. Each pass builds its own model, creates the
 * instances and then changes the type step by step, with a call to the Instantiator for each
 * change. The steps build on each other, and the shared state is cleared at the end for the next
 * pass.
 */
#include "bench/instances.h"

#include "bench/measure.h"
#include "project/modellocking.h"
#include "services/instantiator.h"
#include "services/modifiednamespaces.h"
#include "tests/support/basemodel.h"

using namespace Qt::StringLiterals;

static ZuVideNode *addVariable(ZuVideNode *type, quint32 number)
{
    return BaseModel::addChild(type, ZuVideNode::Variable, { number, 1 }, QString::number(number),
                               BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
}

static void benchType(int instances)
{
    BaseModel::create();
    ZuVideNode *type
        = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"PumpType"_s);
    for (quint32 number = 1; number <= 20; ++number)
        addVariable(type, number);

    std::printf("A type with 20 parts and %d instances\n", instances);
    QElapsedTimer timer;
    timer.start();
    ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
    for (int i = 0; i < instances; ++i)
        Instantiator::createInstance(objects, type->nodeId(), 1, false, {});
    printLap("  create them", timer);
    ZuVideNode *added = addVariable(type, 21);
    Instantiator::modifyInstances(type, {});
    printLap("  one more part", timer);
    // The node itself is handed over, so it may only be deleted afterwards.
    Instantiator::modifyInstancesAfterDeletingInstance(added);
    delete added;
    printLap("  without it again", timer);

    // Node 1 is the first part from the loop above, made as a BaseDataVariableType, so its type
    // really changes here.
    ZuVideNode::findNode({ 1, 1 })->setTypeDefinitionId(BaseNodeId::PropertyType);
    Instantiator::modifyInstances(type, {});
    printLap("  a part of another type", timer);

    Instantiator::modifyTypeDefinitionsAfterDeletingType(type);
    delete type;
    printLap("  delete the type", timer);

    ZuVideNode::deleteAll();
    ModelLocking::deleteInstance();
    ModifiedNamespaces::deleteInstance();
}

void benchInstances()
{
    // The order matters, since the node ids above use namespace index 1 for the own model.
    for (const QString &uri : { u"urn:base"_s, u"urn:own"_s })
        UaNodeId::createNamespaces(uri);
    benchType(2'500);
    benchType(5'000);
    UaNodeId::deleteNamespaces();
}
