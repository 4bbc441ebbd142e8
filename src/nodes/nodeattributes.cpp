/*
 * Reads, compares and copies the writable attributes of a node through one table, so that callers
 * need not handle each attribute by name. A row of the table binds an attribute to a getter and a
 * setter of ZuVideNode and to a member of NodeAttributes by five function pointers, which accessBy
 * makes from lambdas. The loops do the rest: of() and read() fill a snapshot from a node,
 * changesSince() turns two snapshots into a mask, and take() copies what such a mask names. A new
 * attribute thus needs a bit, a member and a row, but no change in the loops.
 */
#include "nodeattributes.h"

#include "core/samevalue.h"
#include "nodes/nodeclasses.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Serves the types without an overload of their own. For a UaValue or a double the plain functions
// below fit as well and win over the template, while the integers and bools stay here, as a
// conversion to double would fit worse.
template <typename Value>
bool isSame(const Value &first, const Value &second)
{
    return first == second;
}
bool isSame(const UaValue &first, const UaValue &second)
{
    return isSameValue(first, second);
}
bool isSame(double first, double second)
{
    // NaN == NaN is false. Without the second half, a MinimumSamplingInterval of NaN would count
    // as changed in every comparison with itself.
    return first == second || (qIsNaN(first) && qIsNaN(second));
}

/// By the getter and setter of the node, and the member of NodeAttributes.
template <auto Getter, auto Setter, auto Member>
constexpr AttributeAccess accessBy{
    .read = [](const ZuVideNode *node, NodeAttributes &to) { to.*Member = (node->*Getter)(); },
    .write = [](const NodeAttributes &from, ZuVideNode *node) { (node->*Setter)(from.*Member); },
    .copy = [](const NodeAttributes &from, NodeAttributes &to) { to.*Member = from.*Member; },
    .isSame = [](const NodeAttributes &first,
                 const NodeAttributes &second) { return isSame(first.*Member, second.*Member); },
    .isSameIn
    = [](const ZuVideNode *node,
         const NodeAttributes &other) { return isSame((node->*Getter)(), other.*Member); },
};

} // namespace

NodeAttributes NodeAttributes::of(const ZuVideNode *node)
{
    NodeAttributes attributes;
    attributes.read(node);
    return attributes;
}

// Members for which the node's class has no attribute are left alone, not reset: an object filled
// from a node of another class before keeps those values. of() starts with a new object, so there
// they have their defaults.
void NodeAttributes::read(const ZuVideNode *node)
{
    for (const AttributeInfo &info : AttributeInfo::all()) {
        // nodeClasses is a mask and nodeClass() one bit of it: for a Method the row of Executable
        // matches, and that of Value is passed over.
        if (info.nodeClasses & node->nodeClass())
            info.access.read(node, *this);
    }
}

AttributeMask NodeAttributes::changesSince(const NodeAttributes &before) const
{
    // All rows are compared, whatever the class. What the class lacks is at its default in both
    // snapshots and so adds no bit. If only DisplayName and Value differ, the result is (1 << 6) |
    // (1 << 21).
    AttributeMask changes;
    for (const AttributeInfo &info : AttributeInfo::all())
        changes.setFlag(info.attribute, !info.access.isSame(*this, before));
    return changes;
}

void NodeAttributes::take(AttributeMask attributes, const NodeAttributes &from)
{
    // Bits without a row, such as ModellingRule, have no effect here.
    for (const AttributeInfo &info : AttributeInfo::all()) {
        if (attributes & info.attribute)
            info.access.copy(from, *this);
    }
}

// A name that is unchanged keeps its blanks: " Pump " stays as long as it was " Pump " before,
// while a new "Motor\n" becomes "Motor". Call it before changesSince(), or the mask is that of the
// untrimmed names.
void NodeAttributes::trimNewNames(const NodeAttributes &before)
{
    if (browseName != before.browseName)
        browseName.setName(browseName.name().trimmed());
    if (displayName != before.displayName)
        displayName.setText(displayName.text().trimmed());
    if (inverseName != before.inverseName)
        inverseName.setText(inverseName.text().trimmed());
}

std::span<const AttributeInfo> AttributeInfo::all()
{
    using enum Attribute;
    using Node = ZuVideNode;
    using Values = NodeAttributes;
    // All bits are set, so the test against a node class holds for whichever class the node has.
    constexpr int everyClass = ~0;
    // The attribute, its name in OPC UA, the node classes that have it, how copies follow it.
    // The data type may clear the value, and the dimensions set the rank: they come before these.
    static constexpr AttributeInfo s_attributes[] = {
        { DisplayName, "DisplayName"_L1, everyClass, Never,
          accessBy<&Node::displayName, &Node::setDisplayName, &Values::displayName> },
        { BrowseName, "BrowseName"_L1, everyClass, Never,
          accessBy<&Node::browseName, &Node::setBrowseName, &Values::browseName> },
        { Description, "Description"_L1, everyClass, Plainly,
          accessBy<&Node::description, &Node::setDescription, &Values::description> },
        { WriteMask, "WriteMask"_L1, everyClass, Plainly,
          accessBy<&Node::writeMask, &Node::setWriteMask, &Values::writeMask> },
        { UserWriteMask, "UserWriteMask"_L1, everyClass, Plainly,
          accessBy<&Node::userWriteMask, &Node::setUserWriteMask, &Values::userWriteMask> },
        { EventNotifier, "EventNotifier"_L1, Node::Object | Node::View, Plainly,
          accessBy<&Node::eventNotifier, &Node::setEventNotifier, &Values::eventNotifier> },
        { ContainsNoLoops, "ContainsNoLoops"_L1, Node::View, Never,
          accessBy<&Node::containsNoLoops, &Node::setContainsNoLoops, &Values::containsNoLoops> },
        { IsAbstract, "IsAbstract"_L1, NodeClasses::Types, Never,
          accessBy<&Node::isAbstract, &Node::setAbstract, &Values::isAbstract> },
        { Symmetric, "Symmetric"_L1, Node::ReferenceType, Never,
          accessBy<&Node::symmetric, &Node::setSymmetric, &Values::symmetric> },
        { InverseName, "InverseName"_L1, Node::ReferenceType, Never,
          accessBy<&Node::inverseName, &Node::setInverseName, &Values::inverseName> },
        { DataType, "DataType"_L1, NodeClasses::Values, ByRule,
          accessBy<&Node::dataTypeId, &Node::setDataTypeId, &Values::dataTypeId> },
        { ArrayDimensions, "ArrayDimensions"_L1, NodeClasses::Values, ByRule,
          accessBy<&Node::arrayDimensions, &Node::setArrayDimensions, &Values::arrayDimensions> },
        { ValueRank, "ValueRank"_L1, NodeClasses::Values, ByRule,
          accessBy<&Node::valueRank, &Node::setValueRank, &Values::valueRank> },
        { Value, "Value"_L1, NodeClasses::Values, ByRule,
          accessBy<&Node::value, &Node::setValue, &Values::value> },
        { AccessLevel, "AccessLevel"_L1, Node::Variable, ByRule,
          accessBy<&Node::accessLevel, &Node::setAccessLevel, &Values::accessLevel> },
        { UserAccessLevel, "UserAccessLevel"_L1, Node::Variable, ByRule,
          accessBy<&Node::userAccessLevel, &Node::setUserAccessLevel, &Values::userAccessLevel> },
        { MinimumSamplingInterval, "MinimumSamplingInterval"_L1, Node::Variable, Plainly,
          accessBy<&Node::minimumSamplingInterval, &Node::setMinimumSamplingInterval,
                   &Values::minimumSamplingInterval> },
        { Historizing, "Historizing"_L1, Node::Variable, Plainly,
          accessBy<&Node::historizing, &Node::setHistorizing, &Values::historizing> },
        { Executable, "Executable"_L1, Node::Method, Plainly,
          accessBy<&Node::executable, &Node::setExecutable, &Values::executable> },
        { UserExecutable, "UserExecutable"_L1, Node::Method, Plainly,
          accessBy<&Node::userExecutable, &Node::setUserExecutable, &Values::userExecutable> },
    };
    // The table is static, so the span stays valid after the return.
    return s_attributes;
}

// The attribute must have a row, since the result of the search is dereferenced as it is.
// ReferenceType, TypeDefinition and ModellingRule have none.
const AttributeInfo &AttributeInfo::of(Attribute attribute)
{
    return *std::ranges::find(all(), attribute, &AttributeInfo::attribute);
}

AttributeMask AttributeInfo::ofClass(ZuVideNode::NodeClass nodeClass)
{
    AttributeMask attributes;
    // For a Method this sets the five bits that every class has, plus Executable and
    // UserExecutable.
    for (const AttributeInfo &info : all())
        attributes.setFlag(info.attribute, info.nodeClasses & nodeClass);
    return attributes;
}

AttributeMask AttributeInfo::followed(Following following)
{
    AttributeMask followed;
    // Following is a plain enumeration, not a mask, and Never is 0, so the test is for equality.
    // ByRule gives DataType, ArrayDimensions, ValueRank, Value, AccessLevel and UserAccessLevel.
    for (const AttributeInfo &info : all())
        followed.setFlag(info.attribute, info.following == following);
    return followed;
}
