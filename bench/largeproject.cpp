/*
 * Fills the first own model of a test project with about as many nodes as asked for. Data types
 * come first because the signals refer to one of them, then pumps, signals and a folder, and last
 * the types, which take up whatever is left of the number. Nodes that are looked up later have
 * fixed numbers from the Node enum, through idOf(); the rest take the next free number, through
 * freeId(). The static lookups work on the project that is open at the time.
 */
#include "bench/largeproject.h"

#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/enumerations.h"
#include "services/datatypes/structures.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"

using namespace Qt::StringLiterals;
using enum BaseNodeId;

namespace {

UaNodeId idOf(LargeProject::Node node)
{
    return { node, TestProject::own() };
}

UaNodeId freeId(ZuVideNode::NodeClass nodeClass)
{
    return ZuVideNode::nextNodeId(nodeClass, TestProject::own());
}

// Makes a scalar Double, as value rank -1 means in OPC UA; addSignals() changes the data type of
// some afterwards. An empty modelling rule is for variables that are not parts of a type.
ZuVideNode *addVariable(ZuVideNode *parent, const QString &name, BaseNodeId type,
                        const UaNodeId &modellingRule)
{
    ZuVideNode *variable = BaseModel::addChild(
        parent, ZuVideNode::Variable, freeId(ZuVideNode::Variable), name, type, modellingRule);
    variable->setDataTypeId(Double);
    variable->setValueRank(-1);
    return variable;
}

UaDataType *addDataType(BaseNodeId supertype, LargeProject::Node node, const QString &name)
{
    return static_cast<UaDataType *>(BaseModel::addSubtype(supertype, idOf(node), name));
}

void addDataTypes(int nodes)
{
    UaDataType *reading = addDataType(Structure, LargeProject::Reading, u"Reading"_s);
    Structures::setFields(reading, { { u"Level"_s } }, false);
    Instantiator::addEncodingNodes(reading);

    QList<EnumEntry> codes;
    // Integer division: 3,000 nodes give 100 entries, Code0 to Code99 with the values 0 to 99, and
    // fewer than 30 nodes give none.
    for (int value = 0; value < nodes / 30; ++value)
        codes.append({ { u"Code%1"_s.arg(value), QString() }, value });
    NodeEdit edit;
    Enumerations::setValues(addDataType(Enumeration, LargeProject::ErrorCode, u"ErrorCode"_s),
                            codes, edit);
    edit.report();

    const UaDataType *quantity = addDataType(Double, LargeProject::Quantity, u"Quantity"_s);
    for (int number = 0; number < nodes / 100; ++number)
        BaseModel::addSubtype(quantity->nodeId(), freeId(ZuVideNode::DataType),
                              u"Quantity%1"_s.arg(number));
}

// The reference type and the pump type with its three parts must exist before the loop, because
// each pump refers to them by id.
void addPumps(int count)
{
    BaseModel::addSubtype(NonHierarchicalReferences, idOf(LargeProject::Feeds), u"Feeds"_s)
        ->setInverseName({ u"IsFedBy"_s, QString() });
    ZuVideNode *type
        = BaseModel::addSubtype(BaseObjectType, idOf(LargeProject::PumpType), u"PumpType"_s);
    addVariable(type, u"Flow"_s, BaseDataVariableType, Mandatory);
    addVariable(type, u"MaximumFlow"_s, PropertyType, Mandatory);
    addVariable(type, u"Weight"_s, PropertyType, Mandatory);

    ZuVideNode *previous = nullptr;
    for (int number = 0; number < count; ++number) {
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, freeId(ZuVideNode::Object),
                                          u"Pump%1"_s.arg(number));
        pump->setTypeDefinitionId(type->nodeId());
        LargeProject::node(ObjectsFolder)->addReference(pump, Organizes);
        Instantiator::createComponents(pump, type->nodeId(), false, false);
        // The first pump has no predecessor, so a chain of 1,000 pumps has 999 of these
        // references.
        if (previous)
            previous->addReference(pump, idOf(LargeProject::Feeds));
        previous = pump;
    }
}

ZuVideNode *addFolder(const UaNodeId &nodeId, const QString &name)
{
    ZuVideNode *folder = BaseModel::add(ZuVideNode::Object, nodeId, name);
    folder->setTypeDefinitionId(FolderType);
    LargeProject::node(ObjectsFolder)->addReference(folder, Organizes);
    return folder;
}

void addSignals(int count)
{
    ZuVideNode *folder = addFolder(idOf(LargeProject::Signals), u"Signals"_s);
    for (int number = 0; number < count; ++number) {
        ZuVideNode *signal
            = addVariable(folder, u"Signal%1"_s.arg(number), BaseDataVariableType, {});
        // Signal1, Signal3 and so on become structures, while the even ones stay Double.
        if (number % 2 == 1)
            signal->setDataTypeId(idOf(LargeProject::Reading));
    }
}

void addTypes(int nodes)
{
    ZuVideNode *type = nullptr;
    for (int number = 0; number < nodes; ++number) {
        // Each run of 21 numbers is one type and its properties: 0 gives Sensor0Type, 1 to 20 its
        // Property1 to Property20, and 21 starts Sensor21Type. As 0 is a multiple too, type is set
        // before a property needs it. The last type may get fewer properties.
        if (number % 21 == 0)
            type = BaseModel::addSubtype(BaseObjectType, freeId(ZuVideNode::ObjectType),
                                         u"Sensor%1Type"_s.arg(number));
        else
            addVariable(type, u"Property%1"_s.arg(number % 21), PropertyType, Mandatory);
    }
}

} // namespace

LargeProject::LargeProject(int nodes, int emptyModels)
    : TestProject({ .installed = companionModels(), .own = 1 + emptyModels })
{
    addDataTypes(nodes);
    // With 6,000 nodes these are 1,000 pumps, which make 4,000 nodes with their parts, and then
    // 1,000 signals.
    addPumps(nodes / 6);
    addSignals(nodes / 6);
    // The base model gives it no place in the tree.
    addFolder(freeId(ZuVideNode::Object), u"Rules"_s)->addReference(node(Mandatory), Organizes);
    // Must stay last, because it counts what the model holds by now. If that is already more than
    // asked for, the number is negative and no type is added.
    addTypes(nodes - int(nodesOfModel(own()).size()));
}

ZuVideNode *LargeProject::node(Node node)
{
    return ZuVideNode::findNode(idOf(node));
}

ZuVideNode *LargeProject::node(const UaNodeId &nodeId)
{
    return ZuVideNode::findNode(nodeId);
}

// Needs at least one pump, so a project of six nodes or more: constLast() must not be called on an
// empty list.
ZuVideNode *LargeProject::lastPump()
{
    return Instantiator::findInstances(node(PumpType)).constLast();
}

ProjectModelNodeModel *LargeProject::largeModel()
{
    return ProjectModel::current()->modelOfNamespace(own());
}
