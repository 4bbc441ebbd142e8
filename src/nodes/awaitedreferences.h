#pragma once

#include "nodes/zuvidenode.h"

#include <QSet>

#include <limits>
#include <optional>

class Renumbering;

/// Gives a node the general type, supertype or place while its own one is missing. No file holds
/// it.
class StandInReference final : public UaReference
{
public:
    using UaReference::UaReference;
};

[[nodiscard]] inline bool isStandIn(const UaReference *reference)
{
    return dynamic_cast<const StandInReference *>(reference);
}
[[nodiscard]] inline bool isStandIn(const InternalReference * /*link*/)
{
    return false;
}

/// A reference or link that a file holds and that cannot be made: a node at its other end, or its
/// type, is in no loaded model, or something else has the NodeId of the type.
struct AwaitedReference
{
    using LinkType = InternalReference::InternalReferenceType;

    /// The end that is there, in the model whose file holds the reference.
    QPointer<ZuVideNode> node = {};
    UaNodeId otherId = {};
    bool startsAtNode = true;
    UaNodeId type = {}; ///< null for a link
    std::optional<LinkType> linkType = {};
    /// Where it stands among those of its file.
    qsizetype position = LastPosition;
    /// What the node has meanwhile. Once the user has replaced that, nothing waits any more.
    std::optional<QPointer<UaReference>> standIn = {};

    static constexpr qsizetype LastPosition = std::numeric_limits<qsizetype>::max();

    [[nodiscard]] UaNodeId sourceId() const;
    [[nodiscard]] UaNodeId targetId() const;
};

/// The references of the loaded models that wait for nodes, and the NodeIds that nobody may get
/// because files name them. The writers put these references back into the files, and they return
/// when their nodes do.
class AwaitedReferences
{
public:
    // For a reference that cannot be made, or that is about to lose an end. One end is loaded: the
    // one in the model whose file holds the reference.
    static void add(const UaNodeId &source, const UaNodeId &target, const UaNodeId &type,
                    qsizetype position = AwaitedReference::LastPosition);
    static void add(const UaNodeId &source, const UaNodeId &target, AwaitedReference::LinkType type,
                    qsizetype position = AwaitedReference::LastPosition);

    /// False for most projects.
    [[nodiscard]] static bool exist();
    /// In the order of their files.
    [[nodiscard]] static QList<AwaitedReference> ofModel(quint16 namespaceIndex);
    [[nodiscard]] static QList<AwaitedReference> ofNode(const ZuVideNode *node);
    /// Where the node's link of the type leads, be that node loaded or not. Null without one.
    [[nodiscard]] static UaNodeId linkedNodeId(const ZuVideNode *node,
                                               AwaitedReference::LinkType type);
    /// The models with references to or from that loaded node whose type is missing.
    [[nodiscard]] static QSet<quint16> modelsWaitingAt(const UaNodeId &id);
    /// The one for which another one stands in; null when there is none.
    [[nodiscard]] static UaNodeId missingSupertype(const ZuVideNode *type);
    /// Whether another type stands in for that of an Object or Variable.
    [[nodiscard]] static bool lacksTypeDefinition(const ZuVideNode *node);
    /// Whether a supertype of the type, or its own one, is missing.
    [[nodiscard]] static bool lacksSupertype(const ZuVideNode *type);
    /// The user wants it no more.
    static void remove(const ZuVideNode *node, const UaNodeId &otherId, const UaNodeId &type);
    /// Those of a model to namespaces that it goes on without. What stood in for them stays for
    /// good. False when there were none.
    static bool giveUp(quint16 namespaceIndex, const QList<quint16> &lacking);

    /// Gives the nodes of a model a type, supertype and place for those that they wait for.
    static void addStandIns(quint16 namespaceIndex);
    /// Lets a copy wait for the type of its original, for which both have the same stand-in.
    static void copyType(const ZuVideNode *source, const ZuVideNode *copy);
    /// Gives an instance a missing type in place of its own one.
    static void awaitType(const ZuVideNode *node, const UaNodeId &typeId);
    /// Puts one of a missing type in place of a whole reference.
    static void awaitReferenceType(UaReference *reference, const UaNodeId &typeId);
    /// Whether the reference lacks a type though both nodes are there: in another version of a
    /// lower model, something else has the NodeId of the type.
    [[nodiscard]] static bool waitsForType(const ZuVideNode *source, const ZuVideNode *target,
                                           const UaNodeId &referenceType);
    /// Makes the references whose nodes are there by now.
    static void connect();
    /// Links two nodes that are there.
    static void link(ZuVideNode *source, ZuVideNode *target, AwaitedReference::LinkType type);

    /// Keeps new nodes from getting a NodeId that some file names.
    static void reserve(const UaNodeId &id);
    [[nodiscard]] static bool isReserved(const UaNodeId &id);
    /// Whether a new node can get it.
    [[nodiscard]] static bool isFreeNodeId(const UaNodeId &id);

    /// What leads from and to a deleted node goes with it.
    static void nodeDeleted(const ZuVideNode *node);
    /// Before the nodes of a model are deleted, to be read anew.
    static void keepWithout(quint16 namespaceIndex);
    static void renumber(const Renumbering &renumbering);
    /// For a single node that the others name by their references alone.
    static void nodeIdChanged(const UaNodeId &formerId, const UaNodeId &id);
    static void clear();
};
