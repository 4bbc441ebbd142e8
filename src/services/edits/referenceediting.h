#pragma once

class UaNodeId;
struct AwaitedReference;
class UaReference;
class ZuVideNode;

/// References that the user adds and removes. Each change marks the model that stores the
/// reference: the higher one of its two ends.
namespace ReferenceEditing {

/// Null, with a line in the output, for one that would close a loop, or that its model cannot
/// take: it is locked, or lies below that of the reference type.
UaReference *add(ZuVideNode *source, ZuVideNode *target, const UaNodeId &referenceType);
/// Instances lose what they got for that of a type or declaration. Does nothing for null.
void remove(UaReference *reference);
/// The node waits no longer for what is missing, and neither do its instances.
void removeAwaited(ZuVideNode *node, const AwaitedReference &awaited);

/// One of the type or a subtype; null when there is none.
[[nodiscard]] const UaReference *findAnyOf(const UaNodeId &referenceType);
/// One of these that would make a node a part of itself if they led to parts; null when there is
/// none.
[[nodiscard]] const UaReference *findCircleOf(const UaNodeId &referenceType);

/// Marks the model of a node that is new or about to go, and those that store its references.
void markWithReferences(const ZuVideNode *node);

} // namespace ReferenceEditing
