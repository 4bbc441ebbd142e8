/*
 * Runs one chosen test on the nodes of a namespace and appends a message to the caller's text for
 * what it finds. Simple tests are functions that go through the nodes; the two that compare nodes
 * with types and declarations are classes, of which runForNodes() makes one object per run, so
 * that it can keep what it looked up. start() judges by the length of the text alone, so a test
 * has to write something for a finding to count. The test for incomplete references covers all
 * namespaces, and the one for reference types also deletes references whose type cannot be found.
 */
#include "consistencycheck.h"

#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "nodes/circles.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"
#include "services/values/valuefit.h"

#include <QHash>
#include <QMap>
#include <QSet>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Nodes = QList<ZuVideNode *>;

// The classes are a mask of NodeClass bits, so several can be asked for at once, and ~0 sets no
// limit. The list is a copy: taking nodes out of it does not touch the model.
Nodes nodesOfNamespace(quint16 namespaceIndex, int nodeClasses)
{
    Nodes nodes = nodesOfModel(namespaceIndex);
    nodes.removeIf([=](const ZuVideNode *node) { return !(node->nodeClass() & nodeClasses); });
    return nodes;
}

QString browseNameOf(const ZuVideNode *node)
{
    return node->browseName().name();
}

QString id(const ZuVideNode *node)
{
    return node->nodeId().toString();
}

// Compares the whole qualified name, not only its text as browseNameOf() gives it. The list may
// hold guarded pointers as well as plain ones.
template <typename NodeList>
bool containsName(const NodeList &nodes, const UaQualifiedName &name)
{
    return std::ranges::find(nodes, name, &ZuVideNode::browseName) != nodes.end();
}

/// Whether instances follow their types and their instance declarations.
class CongruenceTest
{
public:
    explicit CongruenceTest(QString &text)
        : m_strText(text)
    {}

    void check(ZuVideNode *node)
    {
        // The place of the node decides what it is measured by. One without a parent, or a
        // declaration directly below a type, has its type definition as the model. What stands
        // deeper is compared with the declaration that it was made from; if it has none, nothing
        // is tested.
        const bool declaration = Instantiator::isInstanceDeclaration(node);
        const ZuVideNode *parent = node->modelParent();
        if (!parent)
            compareWithType(node, u"Instance %1 (%2) has invalid type definition\n"_s);
        else if (declaration && !parent->hasModelParent())
            compareWithType(node, u"InstanceDeclaration %1 (%2) has invalid type definition\n"_s);
        else if (ZuVideNode *own = node->instanceDeclarationNode())
            compareWithDeclaration(node, own);
    }

private:
    // The message is for a type definition that cannot be found. Children that are missing
    // compared with the type are reported by checkChildren().
    void compareWithType(ZuVideNode *node, const QString &message)
    {
        if (ZuVideNode *type = ZuVideNode::findNode(node->typeDefinitionId()))
            checkChildren(node, type);
        else
            m_strText += message.arg(node->symbolicName(), id(node));
    }

    void compareWithDeclaration(ZuVideNode *node, ZuVideNode *declaration)
    {
        // Only these two rules fix the name. What was made for a placeholder bears a name of its
        // own.
        const UaNodeId rule = declaration->modellingRule();
        if ((rule == BaseNodeId::Mandatory || rule == BaseNodeId::Optional)
            && !(node->browseName() == declaration->browseName())) {
            report(u"Browsenames of node %1 (%2) and its instance declarations %3 (%4) are "
                   u"different"_s,
                   node, declaration);
        }
        // The types may differ as long as one is derived from the other in the way that
        // isSuperType() tests. A type that is merely different is reported.
        const UaNodeId type = node->typeDefinitionId();
        const UaNodeId declaredType = declaration->typeDefinitionId();
        if (!(type == declaredType)
            && !Instantiator::isSuperType(ZuVideNode::findNode(type),
                                          ZuVideNode::findNode(declaredType))) {
            report(u"TypeDefitions from %1 (%2) and %3 (%4) are not equivalent\n"_s, node,
                   declaration);
        }
        // Goes on after a finding, so one node can give several messages.
        checkChildren(node, declaration);
    }

    void checkChildren(ZuVideNode *node, ZuVideNode *typeOrDeclaration)
    {
        const QList<QPointer<ZuVideNode>> children = node->modelChildren();
        for (const DeclaredPlace::Part &part : m_places.placeOfCopy(typeOrDeclaration).parts()) {
            // Only what a node gets without being asked for can be missing. Other parts, and those
            // that are shared, are left out.
            if (!part.comesWithNode(false) || part.isShared)
                continue;
            // A node may share a part with another one, or a method with its type.
            const ZuVideNode *declaration = part.declaration;
            if (!containsName(children, declaration->browseName())
                && !forwardTarget(node, BaseNodeId::Aggregates, declaration->browseName())
                && !Instantiator::wouldRepeatType(node, declaration, m_places))
                report(u"Child %1 (%2) is missing at %3 (%4)\n"_s, declaration, node);
        }
    }

    void report(const QString &message, const ZuVideNode *first, const ZuVideNode *second)
    {
        // Passing all values in one call replaces the markers in a single pass. With one call
        // after another, a name that contains %2 itself would be filled in by mistake.
        m_strText
            += message.arg(first->symbolicName(), id(first), second->symbolicName(), id(second));
    }

    // Belongs to the caller and has to outlive the test.
    QString &m_strText;
    DeclaredPlaces m_places;
};

/// Whether the types declare everything that stands below the instances in other types.
class StrongTypingTest
{
public:
    explicit StrongTypingTest(QString &text)
        : m_strText(text)
    {}

    void check(const ZuVideNode *type)
    {
        // The direct children of the type are its own declarations and need no other. The
        // comparison begins one level below them, where the types of these children have to
        // declare what is there.
        for (ZuVideNode *child : addressChildren(type)) {
            if (child->nodeClass() & NodeClasses::Instances)
                checkComponents(child);
        }
    }

private:
    struct TypeContent
    {
        Instantiator::TypeComponents components;
        bool hasPlaceholders = false;
    };

    static Nodes addressChildren(const ZuVideNode *node)
    {
        Nodes children;
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            // Leaves out references without a target, and those that do not build the address
            // space.
            if (reference->target() && reference->createsAddressSpace())
                children.append(reference->target());
        }
        return children;
    }

    void checkComponents(ZuVideNode *node)
    {
        // The node is marked before its children are visited, so that a circle of references comes
        // to an end. The set lasts for the whole run: a node that is reached from several types is
        // examined only once.
        if (m_setChecked.contains(node))
            return;
        m_setChecked.insert(node);
        ZuVideNode *type = ZuVideNode::findNode(node->typeDefinitionId());
        // Without a type there is nothing to compare with, and the search does not go deeper at
        // this node. This test says nothing about it; the missing type definition is a matter for
        // the test of congruence.
        if (!type)
            return;
        const TypeContent content = contentOf(type);
        // Children with names that the type does not know are accepted only if both hold: the node
        // stands for a placeholder, and its type has placeholders among its children. An ordinary
        // node of the same type still gets a message for each unknown child.
        const bool acceptsAll = content.hasPlaceholders
            && (Instantiator::isOptionalPlaceHolder(node)
                || Instantiator::isMandatoryPlaceHolder(node));
        for (ZuVideNode *child : addressChildren(node)) {
            if ((child->nodeClass() & NodeClasses::Members) && !acceptsAll
                && !content.components.contains(child->browseName())) {
                const QString message
                    = u"InstanceDeclaration %1 (%2) cannot be found in Type %3 (%4)\n"_s;
                m_strText
                    += message.arg(browseNameOf(child), id(child), browseNameOf(type), id(type));
            }
            // Goes deeper even if the child itself was reported. What stands below it is compared
            // with the child's own type, not with this one.
            if (child->nodeClass() & NodeClasses::Instances)
                checkComponents(child);
        }
    }

    TypeContent contentOf(ZuVideNode *type)
    {
        // Collected once for each type, as many nodes can share one.
        auto content = m_mapContents.constFind(type);
        if (content == m_mapContents.cend()) {
            content = m_mapContents.insert(type,
                                           { Instantiator::findTypeComponents(type),
                                             Instantiator::hasPlaceholderChildren(type) });
        }
        // Returned as a copy, because checkComponents() still uses it after it has called itself.
        // The types found there are inserted into the hash, which may move its entries and would
        // leave a reference dangling.
        return *content;
    }

    QString &m_strText;
    QSet<const ZuVideNode *> m_setChecked;
    QHash<const ZuVideNode *, TypeContent> m_mapContents;
};

void testNames(quint16 namespaceIndex, QString &text)
{
    QHash<QString, const ZuVideNode *> names;
    QHash<QString, const ZuVideNode *> symbolicNames;
    for (const ZuVideNode *type : nodesOfNamespace(namespaceIndex, NodeClasses::Types)) {
        // The entry is null for a name not met before, and then keeps the first type. So three
        // types of one name give two messages, each against the first. The NodeClass plays no
        // part: an ObjectType and a DataType must not share a name, either.
        const ZuVideNode *&first = names[browseNameOf(type)];
        if (first) {
            text += u"Type Name %1 exists twice (%2 and %3)\n"_s.arg(
                browseNameOf(type), browseNameOf(first), browseNameOf(type));
        } else {
            first = type;
        }
        // Tested apart from the BrowseName, so a pair of types that agree in both gives two
        // messages.
        const QString symbolicName = type->symbolicName();
        const ZuVideNode *&firstSymbolic = symbolicNames[symbolicName];
        if (firstSymbolic) {
            text += u"Type SymbolicName %1 exists twice (%2 and %3)\n"_s.arg(
                symbolicName, firstSymbolic->symbolicName(), symbolicName);
        } else {
            firstSymbolic = type;
        }
    }
}

void testNamesAreNotEmpty(quint16 namespaceIndex, QString &text)
{
    for (const ZuVideNode *node : nodesOfNamespace(namespaceIndex, ~0)) {
        // One message for a node, even if both names are empty.
        if (node->displayName().text().isEmpty() || browseNameOf(node).isEmpty())
            text += u"Name of node %1 is empty\n"_s.arg(id(node));
    }
}

void testVariablesHaveValues(quint16 namespaceIndex, QString &text)
{
    // Takes Variables only; a VariableType may do without a value.
    for (const ZuVideNode *node : nodesOfNamespace(namespaceIndex, ZuVideNode::Variable)) {
        if (node->value().type() == UaValue::Null)
            text += u"Variable %1 (%2)has no value\n"_s.arg(browseNameOf(node), id(node));
    }
}

/// What a browse from the Objects folder finds.
QSet<const ZuVideNode *> nodesBelowObjects()
{
    const ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
    QSet<const ZuVideNode *> found;
    // Nodes whose references are still to be followed. A node is noted as found before it gets
    // here, so it is expanded just once and circles come to an end. The order does not matter for
    // the result.
    QList<const ZuVideNode *> open;
    // Without an Objects folder the result is empty, and testInstancesAreOrganized() then reports
    // nothing.
    if (objects)
        open.append(objects);
    while (!open.isEmpty()) {
        const ZuVideNode *node = open.takeLast();
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            const ZuVideNode *target = reference->target();
            if (target && !found.contains(target) && reference->createsAddressSpace()) {
                found.insert(target);
                open.append(target);
            }
        }
    }
    return found;
}

bool isInFolder(const ZuVideNode *node)
{
    // The references of a node include those that start from it, so the target has to be compared
    // to get the incoming ones. The source may be of a type derived from FolderType.
    return std::ranges::any_of(node->references(), [node](const QPointer<UaReference> &reference) {
        return reference->target() == node && reference->source()
            && ZuVideNode::isTypeOrSubtype(reference->source()->typeDefinitionId(),
                                           BaseNodeId::FolderType)
            && reference->createsAddressSpace();
    });
}

void testInstancesAreOrganized(quint16 namespaceIndex, QString &text)
{
    // Found once for all nodes, since it takes a walk through the whole tree below Objects.
    const QSet<const ZuVideNode *> belowObjects = nodesBelowObjects();
    for (const ZuVideNode *node : nodesOfNamespace(namespaceIndex, NodeClasses::Instances)) {
        // Nodes with a parent have their place by that, and those out of reach from Objects are
        // not considered here.
        if (!node->modelParent() && belowObjects.contains(node) && !isInFolder(node)) {
            const QString message = u"Node %1 (%2) is neither a similar node to an instance "
                                    u"declaration nor referenced by a folder\n"_s;
            text += message.arg(node->symbolicName(), id(node));
        }
    }
}

UaNodeId rootTypeId(const ZuVideNode *type)
{
    QSet<const ZuVideNode *> visited;
    // At the top there is no supertype, so the type stays the same, is found among the visited
    // ones, and ends the loop. From a subtype of BaseObjectType it takes two rounds to get there.
    // A circle of supertypes ends likewise, at the first node that is met again.
    while (!visited.contains(type)) {
        visited.insert(type);
        if (const ZuVideNode *superType = type->superType())
            type = superType;
    }
    return type->nodeId();
}

void testBaseTypes(quint16 namespaceIndex, QString &text)
{
    const QHash<int, std::pair<BaseNodeId, QString>> baseTypes{
        { ZuVideNode::ObjectType, { BaseNodeId::BaseObjectType, u"BaseObjectType"_s } },
        { ZuVideNode::VariableType, { BaseNodeId::BaseVariableType, u"BaseVariableType"_s } },
        { ZuVideNode::ReferenceType, { BaseNodeId::References, u"References"_s } },
        { ZuVideNode::DataType, { BaseNodeId::BaseDataType, u"BaseDataType"_s } },
    };
    for (const ZuVideNode *type : nodesOfNamespace(namespaceIndex, NodeClasses::Types)) {
        const auto [baseType, baseTypeName] = baseTypes.value(type->nodeClass());
        // A base type is its own root and passes. A type whose chain breaks off early has some
        // other root and is reported.
        if (!(rootTypeId(type) == baseType)) {
            text += u"%1 %2 (%3) is not inherited from %4\n"_s.arg(
                ZuVideNode::nodeClassToString(type->nodeClass()), browseNameOf(type), id(type),
                baseTypeName);
        }
    }
}

void testReferenceTypes(quint16 namespaceIndex, QString &text)
{
    QMap<UaNodeId, const ZuVideNode *> types; // few, for very many references
    for (const ZuVideNode *node : nodesOfNamespace(namespaceIndex, ~0)) {
        // A list of its own, because deleting a reference below may change that of the node during
        // the loop. The guarded pointers become null for references that are gone, which is why
        // each is tested first.
        const QList<QPointer<UaReference>> references = node->references();
        for (const QPointer<UaReference> &reference : references) {
            if (!reference)
                continue;
            // An entry stays null if the type was not found, so that one is looked up again for
            // its next reference.
            const ZuVideNode *&type = types[reference->referenceType()];
            if (!type)
                type = ZuVideNode::findNode(reference->referenceType());
            if (type && type->nodeClass() == ZuVideNode::ReferenceType)
                continue;
            // Has to be put together before the reference is deleted, as it reads the ids from it.
            text += u"Reference from %1 to %2 has invalid ReferenceType (%3)"_s.arg(
                reference->sourceNodeId().toString(), reference->targetNodeId().toString(),
                reference->referenceType().toString());
            // With a node of the wrong NodeClass the reference stays. Without any node it is
            // removed from the model, so this test does more than report, and another run does not
            // find that reference again.
            if (type)
                text += u". NodeClass of ReferenceTypeId != NodeClass ReferenceType"_s;
            else
                delete reference;
            text += u'\n';
        }
    }
}

void testDataTypes(quint16 namespaceIndex, QString &text)
{
    for (const ZuVideNode *node : nodesOfNamespace(namespaceIndex, NodeClasses::Values)) {
        const ZuVideNode *dataType = ZuVideNode::findNode(node->dataTypeId());
        if (dataType && dataType->nodeClass() == ZuVideNode::DataType)
            continue;
        // Both messages take the same two values, the node and the id of its DataType, so that the
        // id is shown even if no node belongs to it.
        const QString message = dataType ? u"DataType of %1 is invalid: %2 has wrong NodeClass.\n"_s
                                         : u"DataType of %1 is invalid: %2 cannot be found.\n"_s;
        text += message.arg(id(node), node->dataTypeId().toString());
    }
}

/// What is wrong with the value of a variable, or nothing.
QString valueFault(const UaValue &value, UaValue::ValueType expected, const ZuVideNode *node)
{
    // Enumerations are stored as numbers, too.
    const bool isNumber = expected == UaValue::Enumeration && value.type() == UaValue::Int32;
    // Another type than expected is accepted only for a DataType that allows any value, and only
    // if fitsAbstractType() agrees. The ValueRank is not looked at in that case. An enumeration
    // stored as Int32 goes on to the tests below.
    if (value.type() != expected && !isNumber) {
        const bool fits
            = expected == UaValue::AnyValue && fitsAbstractType(value.type(), node->dataTypeId());
        return fits ? QString() : u"invalid type"_s;
    }
    const int valueRank = node->valueRank();
    if (expected == UaValue::ExtensionObject) {
        // The content is compared with the DataType only for the rank -1, a scalar. With another
        // rank this test finds no fault.
        const bool fits
            = valueRank != -1 || hasStructureOf(value.extensionObject(), node->dataTypeId());
        return fits ? QString() : u"wrong DataType"_s;
    }
    // Only two ranks fix the form here: -1 demands a scalar, and 1 demands an array. With 0, -2 or
    // 2 either form passes.
    const bool fits = (valueRank != -1 || value.arrayType() == UaValue::Scalar)
        && (valueRank != 1 || value.arrayType() == UaValue::Array);
    return fits ? QString() : u"invalid ValueRank"_s;
}

void testValues(quint16 namespaceIndex, QString &text)
{
    // The expected type depends on the DataType alone, so it is found out once for each and kept
    // for the other nodes that have it.
    QMap<UaNodeId, UaValue::ValueType> valueTypes;
    for (const ZuVideNode *node : nodesOfNamespace(namespaceIndex, NodeClasses::Values)) {
        const UaValue value = node->value();
        // A missing value is no misfit; testVariablesHaveValues() is there for that.
        if (value.isNull())
            continue;
        const UaNodeId dataTypeId = node->dataTypeId();
        auto expected = valueTypes.constFind(dataTypeId);
        if (expected == valueTypes.cend()) {
            expected = valueTypes.insert(dataTypeId,
                                         ComplexDataUtils::valueTypeFromDataType(dataTypeId));
        }
        if (*expected == UaValue::Null
            && !StructureLevel::isWhole(UaDataType::findDataType(dataTypeId)))
            continue; // nobody knows what it should be
        const QString fault = valueFault(value, *expected, node);
        if (!fault.isEmpty())
            text += u"Value of %1 (%2) in %3 has %4\n"_s.arg(
                browseNameOf(node), id(node), UaNodeId::namespaceUri(namespaceIndex), fault);
    }
}

/// The structures that every value of a data type has to hold.
QList<const ZuVideNode *> heldStructures(const ZuVideNode *dataType)
{
    QList<const ZuVideNode *> structures;
    // Only fields that are always there exactly once count. An optional field can be left out and
    // an array can be empty, so a structure may contain itself by way of these without being
    // endless. The cast requires that only DataType nodes are passed in.
    for (const UaNodeId &id :
         static_cast<const UaDataType *>(dataType)->ownScalarNonOptionalDataTypes()) {
        if (const UaDataType *held = UaDataType::findDataType(id); held && held->isStructure())
            structures.append(held);
    }
    return structures;
}

void testStructures(quint16 namespaceIndex, QString &text)
{
    Circles circles(heldStructures);
    for (const ZuVideNode *node : nodesOfNamespace(namespaceIndex, ZuVideNode::DataType)) {
        const auto *type = static_cast<const UaDataType *>(node);
        // A type without a definition has no fields to follow, and bit fields hold no structures.
        // If A holds B and B holds A, each of them leads back to itself and gets its own message.
        if (type->definition() && !type->isBitfield() && type->isStructure()
            && circles.leadsBackToItself(type))
            text += u"Structured defined by %1 (%2) contains loops\n"_s.arg(browseNameOf(type),
                                                                            id(type));
    }
}

void testReferencesAreComplete(QString &text)
{
    // The end that is passed is the one still there, to show where the reference belongs. If it is
    // null as well, nothing is written. The markers in the messages start at %2, but arg() fills
    // them in ascending order, so the name goes to %2 and the id to %3.
    const auto report = [&text](const QString &message, const ZuVideNode *end) {
        if (end)
            text += message.arg(browseNameOf(end), id(end));
    };
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        const QList<QPointer<UaReference>> references = node->references();
        for (const QPointer<UaReference> &reference : references) {
            if (!reference->source()) {
                report(u"Incomple Reference: Source is NULL, target is %2 (%3)\n"_s,
                       reference->target());
            }
            if (!reference->target()) {
                report(u"Incomple Reference: Target is NULL, souce is %2 (%3)\n"_s,
                       reference->source());
            }
        }
    }
}

template <typename Test>
void runForNodes(quint16 namespaceIndex, int nodeClasses, QString &text)
{
    // Made once, before the loop, so that what it has cached serves all the nodes.
    Test test(text);
    for (ZuVideNode *node : nodesOfNamespace(namespaceIndex, nodeClasses))
        test.check(node);
}

} // namespace

bool ConsistencyCheck::start(quint16 namespaceIndex, ConsistencyTestCases testCase,
                             QString &errorText)
{
    // The caller's text may hold the findings of earlier tests. Only what is added from here on
    // decides the result.
    const qsizetype length = errorText.length();
    switch (testCase) {
    case InstancesAreCongruent:
        runForNodes<CongruenceTest>(namespaceIndex, NodeClasses::Instances, errorText);
        break;
    case NamesAreUnique:
        testNames(namespaceIndex, errorText);
        break;
    case TypesAreStronglyTyped:
        runForNodes<StrongTypingTest>(namespaceIndex, NodeClasses::InstanceTypes, errorText);
        break;
    case NamesAreNotEmpty:
        testNamesAreNotEmpty(namespaceIndex, errorText);
        break;
    case VariablesHaveValues:
        testVariablesHaveValues(namespaceIndex, errorText);
        break;
    case InstancesAreOrganized:
        testInstancesAreOrganized(namespaceIndex, errorText);
        break;
    case TypesHaveBaseTypes:
        testBaseTypes(namespaceIndex, errorText);
        break;
    case ReferenceTypesExist:
        testReferenceTypes(namespaceIndex, errorText);
        break;
    case DataTypesAreValid:
        testDataTypes(namespaceIndex, errorText);
        break;
    case ValuesFitDataTypes:
        testValues(namespaceIndex, errorText);
        break;
    case StructuresHaveNoLoops:
        testStructures(namespaceIndex, errorText);
        break;
    case ReferencesAreComplete:
        testReferencesAreComplete(errorText);
        break;
    default:
        // An unknown test case counts as failed, although no message says so.
        return false;
    }
    return errorText.length() == length;
}
