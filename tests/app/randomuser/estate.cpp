/*
 * Builds types in the model typeModel, and instances of them in a new model instanceModel.
 * addEstate registers the new namespace first, since the helpers find a model's index by its URI.
 * Then it adds types with addType and their parts with declare, creates the instances, enters
 * values and at last marks both models as modified. estateModels looks the indexes up anew on each
 * call.
 */
#include "estate.h"

#include "nodes/nodesofmodel.h"
#include "project/projectmodel.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/reported.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

using enum ZuVideNode::NodeClass;

const QString typeModel = u"http://example.org/Greenhouse/"_s;
const QString instanceModel = u"urn:estate"_s;

quint16 modelOf(const QString &uri)
{
    // An unknown URI gives -1, which would become 65535 here, so the namespace has to exist
    // before.
    return quint16(UaNodeId::namespaceIndex(uri));
}

/// The part of that name, also one that the supertypes declare.
ZuVideNode *part(const ZuVideNode *node, const QString &name)
{
    // The search goes upwards from the node itself, so the nearest declaration wins. A null node
    // gives null.
    for (; node; node = node->superType()) {
        for (const UaReference *reference : node->outgoingReferences()) {
            if (reference->isHierarchical() && reference->target()->browseName().name() == name)
                return reference->target();
        }
    }
    return nullptr;
}

// Null if the model has no node of that name. Callers use the result unchecked, so the types they
// name must be in the project.
ZuVideNode *existing(const char *name)
{
    for (ZuVideNode *node : nodesOfModel(modelOf(typeModel))) {
        if (node->browseName().name() == QLatin1StringView(name))
            return node;
    }
    return nullptr;
}

ZuVideNode *addType(const ZuVideNode *supertype, const QString &name)
{
    const quint16 model = modelOf(typeModel);
    return BaseModel::addSubtype(supertype->nodeId(),
                                 ZuVideNode::nextNodeId(supertype->nodeClass(), model), name);
}

ZuVideNode *declare(ZuVideNode *type, const QString &name, const UaNodeId &partType,
                    BaseNodeId rule = BaseNodeId::Mandatory)
{
    // Looked up from the supertype, so that it is the part to be overridden and not one of the
    // type itself.
    ZuVideNode *inherited = part(type->superType(), name);
    const bool isObject = ZuVideNode::findNode(partType)->nodeClass() == ObjectType;
    const ZuVideNode::NodeClass nodeClass = isObject ? Object : Variable;
    ZuVideNode *node = BaseModel::addChild(
        type, nodeClass, ZuVideNode::nextNodeId(nodeClass, type->nodeId().namespaceIndex()), name,
        partType, rule);
    if (!isObject) {
        // An override keeps the data type of what it replaces. A new variable gets Double, one of
        // the two types that enterValues fills in.
        node->setDataTypeId(inherited ? inherited->dataTypeId() : BaseNodeId::Double);
        node->setValueRank(-1);
    }
    Instantiator::createComponents(node, partType, true, false);
    Reported<NodeEdit>().addAdditionalForwardReferences(node);
    if (inherited)
        node->setOverridedNode(inherited);
    return node;
}

/// With all optional parts.
ZuVideNode *instantiate(const ZuVideNode *type, const QString &name)
{
    const quint16 model = modelOf(instanceModel);
    ZuVideNode *node = Instantiator::createInstance(ZuVideNode::findNode(BaseNodeId::ObjectsFolder),
                                                    type->nodeId(), model, true, {});
    Reported<NodeEdit>().addAdditionalForwardReferences(node);
    node->setBrowseName({ name, model });
    node->setDisplayName({ name, QString() });
    node->setDescription({ name + " of the estate"_L1, QString() });
    return node;
}

/// Each number and text gets a value and a description of its own.
void enterValues(quint16 model)
{
    // One counter serves both kinds: if the first node holds a Double it gets 21, and a String
    // after it gets "Place 22" and the description "Entered 22".
    double value = 20;
    for (ZuVideNode *node : nodesOfModel(model)) {
        if (node->dataTypeId() == BaseNodeId::Double)
            node->setValue(UaValue(value += 1));
        else if (node->dataTypeId() == BaseNodeId::String)
            node->setValue(UaValue(u"Place %1"_s.arg(value += 1)));
        else
            continue;
        node->setDescription({ u"Entered %1"_s.arg(value), QString() });
    }
}

} // namespace

void addEstate(const QDir &folder)
{
    UaNodeId::createNamespaces(instanceModel);
    ProjectModel::current()->addModel(std::make_unique<ProjectModelNodeModel>(
        u"estate.ua"_s, folder.filePath(u"estate.ua"_s), instanceModel));
    // Types come before those that use them: the house below has parts of the types vent and door.
    ZuVideNode *vent = addType(existing("VentType"), u"SmartVentType"_s);
    declare(vent, u"Position"_s, BaseNodeId::BaseDataVariableType);
    declare(vent, u"Speed"_s, existing("ClimateValueType")->nodeId());

    constexpr quint32 finiteStateMachineType = 2771;
    constexpr quint32 stateType = 2307;
    constexpr quint32 transitionType = 2310;
    constexpr quint32 fromState = 51;
    constexpr quint32 toState = 52;
    ZuVideNode *door = addType(ZuVideNode::findNode({ finiteStateMachineType, 0 }), u"DoorType"_s);
    ZuVideNode *shut = declare(door, u"Shut"_s, { stateType, 0 });
    ZuVideNode *open = declare(door, u"Open"_s, { stateType, 0 });
    ZuVideNode *opening = declare(door, u"Opening"_s, { transitionType, 0 });
    // Both states must exist by now, as the transition refers to them: it leads from Shut to Open.
    opening->addReference(shut, { fromState, 0 });
    opening->addReference(open, { toState, 0 });

    ZuVideNode *house = addType(existing("GreenhouseType"), u"PalmHouseType"_s);
    declare(house, u"Temperature"_s, existing("ClimateValueType")->nodeId());
    declare(house, u"RoofVent"_s, vent->nodeId());
    declare(house, u"Door"_s, door->nodeId());
    declare(house, u"Area"_s, BaseNodeId::BaseDataVariableType, BaseNodeId::Optional);
    declare(house, u"<Fan>"_s, vent->nodeId(), BaseNodeId::OptionalPlaceholder);

    // Instances come after all declarations, as their parts are made from the types. SouthHouse is
    // of the supertype, without the overrides of the palm house.
    instantiate(house, u"PalmHouse"_s);
    instantiate(existing("GreenhouseType"), u"SouthHouse"_s);
    instantiate(door, u"Gate"_s);
    enterValues(modelOf(instanceModel));
    for (const int model : estateModels())
        ModifiedNamespaces::createInstance()->namespaceMofified(quint16(model));
}

QList<int> estateModels()
{
    QList<int> models{ UaNodeId::namespaceIndex(typeModel),
                       UaNodeId::namespaceIndex(instanceModel) };
    // A model that is not in the project has the index -1 and is left out, so the list may be
    // empty.
    models.removeAll(-1);
    return models;
}
