#pragma once

#include "nodes/zuvidenode.h"

#include <span>

/// The attributes that can be written, as the bits that they have in a WriteMask.
enum class Attribute : quint32 {
    AccessLevel = 1 << 0,
    ArrayDimensions = 1 << 1,
    BrowseName = 1 << 2,
    ContainsNoLoops = 1 << 3,
    DataType = 1 << 4,
    Description = 1 << 5,
    DisplayName = 1 << 6,
    EventNotifier = 1 << 7,
    Executable = 1 << 8,
    Historizing = 1 << 9,
    InverseName = 1 << 10,
    IsAbstract = 1 << 11,
    MinimumSamplingInterval = 1 << 12,
    Symmetric = 1 << 15,
    UserAccessLevel = 1 << 16,
    UserExecutable = 1 << 17,
    UserWriteMask = 1 << 18,
    ValueRank = 1 << 19,
    WriteMask = 1 << 20,
    Value = 1 << 21,

    // What references tell of a node, which only FollowedAttributes compares.
    ReferenceType = 1 << 28,
    TypeDefinition = 1 << 29,
    ModellingRule = 1 << 30,
};
Q_DECLARE_FLAGS(AttributeMask, Attribute)
Q_DECLARE_OPERATORS_FOR_FLAGS(AttributeMask)

/// The attributes of a node, as they were or shall be. Those that its class lacks keep the default,
/// which is that of a node just created. applyChanges() writes them.
struct NodeAttributes
{
    [[nodiscard]] static NodeAttributes of(const ZuVideNode *node);
    /// Takes those that the node's class has.
    void read(const ZuVideNode *node);
    /// Where the two differ. NaN is the same as NaN.
    [[nodiscard]] AttributeMask changesSince(const NodeAttributes &before) const;
    void take(AttributeMask attributes, const NodeAttributes &from);
    /// Takes blanks and line ends, which come with what is pasted, off the names that differ from
    /// those before.
    void trimNewNames(const NodeAttributes &before);

    UaQualifiedName browseName;
    UaLocalizedText displayName;
    UaLocalizedText description;
    quint32 writeMask = 0;
    quint32 userWriteMask = 0;
    bool isAbstract = false;
    bool symmetric = false;
    UaLocalizedText inverseName;
    bool containsNoLoops = false;
    quint8 eventNotifier = 0;
    UaNodeId dataTypeId;
    QList<quint32> arrayDimensions;
    int valueRank = 0;
    UaValue value;
    quint8 accessLevel = 0;
    quint8 userAccessLevel = 0;
    double minimumSamplingInterval = 0.0;
    bool historizing = false;
    bool executable = false;
    bool userExecutable = false;
};

/// How to get at one attribute, whatever its type.
struct AttributeAccess
{
    void (*read)(const ZuVideNode *node, NodeAttributes &to);
    void (*write)(const NodeAttributes &from, ZuVideNode *node);
    void (*copy)(const NodeAttributes &from, NodeAttributes &to);
    bool (*isSame)(const NodeAttributes &first, const NodeAttributes &second);
    bool (*isSameIn)(const ZuVideNode *node, const NodeAttributes &other);
};

/// What the program knows of an attribute: a row of the table that lists them all.
struct AttributeInfo
{
    /// What copies and overrides of a declaration do when it gets another one.
    enum Following {
        Never, ///< or by themselves, as the names do
        Plainly, ///< take it where they held the same
        ByRule, ///< what AttributeFollowing has a rule for
    };

    /// In the order in which they have to be written.
    [[nodiscard]] static std::span<const AttributeInfo> all();
    [[nodiscard]] static const AttributeInfo &of(Attribute attribute);
    [[nodiscard]] static AttributeMask ofClass(ZuVideNode::NodeClass nodeClass);
    [[nodiscard]] static AttributeMask followed(Following following);
    [[nodiscard]] static AttributeMask followed() { return followed(Plainly) | followed(ByRule); }

    Attribute attribute = {};
    QLatin1StringView name;
    int nodeClasses = 0; ///< that have it
    Following following = Never;
    AttributeAccess access = {};
};
