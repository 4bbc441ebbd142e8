#pragma once

#include <QList>
#include <QPointer>

class UaNodeId;
class UaReference;
class ZuVideNode;

/// Where the document of a node shows one of its references.
enum class ReferenceView {
    Children,
    References,
    Nowhere, ///< it ends at the node or at nothing, or fields of their own stand for it
};

/// Whether nodes have references of that type with their type, supertype, rule or encodings. Nobody
/// draws one: the node would have two.
[[nodiscard]] bool hasFieldOfItsOwn(const UaNodeId &referenceType);

[[nodiscard]] ReferenceView selectView(const ZuVideNode *node, const UaReference *reference);
/// The references of the node for which selectView() gives that answer.
[[nodiscard]] QList<QPointer<UaReference>> referencesInView(const ZuVideNode *node,
                                                            ReferenceView view);

/// The reference by which the node hangs in the address space, of whatever hierarchical type: that
/// from its model parent or its supertype, else the first one. Null when nothing holds it. Forms
/// show it; where a part hangs for its type tells holdingReference().
[[nodiscard]] UaReference *parentReference(const ZuVideNode *node);
/// The sources of the hierarchical references to the node, but for one.
[[nodiscard]] QList<ZuVideNode *> otherParents(const ZuVideNode *node, const ZuVideNode *parent);
