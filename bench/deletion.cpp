/*
 * Times the planning and carrying out of deletions in a store that also holds 60,000 other nodes.
 * It needs no project: benchDeletion sets up namespaces and base model itself and has to take them
 * down again. Each subject is built as an argument of the call that deletes it, so building is
 * finished before the timer starts.
 */
#include "bench/deletion.h"

#include "bench/measure.h"
#include "project/modellocking.h"
#include "services/deletionplan.h"
#include "tests/support/basemodel.h"

static ZuVideNode *add(ZuVideNode::NodeClass nodeClass, ZuVideNode *parent, BaseNodeId reference)
{
    ZuVideNode *node = ZuVideNode::createInstance(nodeClass, ZuVideNode::nextNodeId(nodeClass, 1));
    parent->addReference(node, reference);
    return node;
}

static ZuVideNode *addFolder(int nodes)
{
    using enum BaseNodeId;
    ZuVideNode *folder = add(ZuVideNode::Object, ZuVideNode::findNode(ObjectsFolder), Organizes);
    // Each pass makes two nodes, an object and its property, hence the step of two. For 5,000
    // there are 2,500 pairs, and the folder itself comes on top. An odd number is rounded up.
    for (int i = 0; i < nodes; i += 2) {
        ZuVideNode *object = add(ZuVideNode::Object, folder, Organizes);
        object->setTypeDefinitionId(BaseObjectType);
        ZuVideNode *property = add(ZuVideNode::Variable, object, HasProperty);
        property->setTypeDefinitionId(PropertyType);
        property->setModelParent(object);
    }
    return folder;
}

// The count includes the parent: 500 gives one type with 499 direct subtypes, and 1 gives a type
// with none.
static ZuVideNode *addDataTypes(int count)
{
    using enum BaseNodeId;
    ZuVideNode *type = add(ZuVideNode::DataType, ZuVideNode::findNode(BaseDataType), HasSubtype);
    for (int i = 1; i < count; ++i)
        add(ZuVideNode::DataType, type, HasSubtype);
    return type;
}

static void benchDeleting(const char *name, ZuVideNode *node)
{
    QElapsedTimer timer;
    timer.start();
    // Making the plan and carrying it out are timed together.
    DeletionPlan(node).carryOut();
    printLap(name, timer);
}

void benchDeletion()
{
    for (const char *uri : { "urn:base", "urn:own" })
        UaNodeId::createNamespaces(QLatin1StringView(uri));
    BaseModel::create();
    // The folder that is returned is not needed. It is there only as the bulk beside which the
    // others are deleted.
    addFolder(60'000);
    std::printf("Deleting, beside 60,000 nodes\n");
    benchDeleting("  a folder of 5,000 nodes", addFolder(5'000));
    benchDeleting("  a folder of 10,000 nodes", addFolder(10'000));
    benchDeleting("  one data type", addDataTypes(1));
    benchDeleting("  500 data types", addDataTypes(500));

    // All this state is global. The nodes go first, while the namespaces that their NodeIds point
    // to still exist.
    ZuVideNode::deleteAll();
    ModelLocking::deleteInstance();
    ModifiedNamespaces::deleteInstance();
    UaNodeId::deleteNamespaces();
}
