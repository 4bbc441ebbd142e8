#pragma once

#include <QList>
#include <QPointer>

class DeclaredPlaces;
class UaQualifiedName;
class ZuVideNode;

/// The links by which copies and overrides follow declarations. Files may lack them, and then the
/// places of the nodes tell.
namespace DeclarationLinks {

/// Before a declaration changes: links what stands at its place in instances and subtypes, and
/// returns it. Does nothing for a node outside types.
QList<ZuVideNode *> linkFollowers(ZuVideNode *declaration);

/// What the declaration has to override: the nearest that its type inherits at its place. Files may
/// lack the link to it, which is overridedNode(). Null when there is none, and for a node that does
/// not belong to a type.
[[nodiscard]] ZuVideNode *inheritedInPlaceOf(const ZuVideNode *declaration, DeclaredPlaces &places);
/// Where what a type inherits has changed: links its declarations, and those of its subtypes, to
/// what they override now. Returns the ones that overrode something else. No names stand for all.
[[nodiscard]] QList<ZuVideNode *> renewOverrides(const ZuVideNode *type,
                                                 const QList<UaQualifiedName> &names);
/// The same for one declaration, also inside another one, where it overrides nothing. False when
/// that was so before.
bool renewOverride(ZuVideNode *declaration);
/// After a node got another parent: it follows what is declared at its new place. Without such a
/// place it is the user's own, and so is what stands below it, as far as its own type allows.
/// Returns the nodes that followed something else.
QList<ZuVideNode *> linkMovedNode(ZuVideNode *node);
/// After a declaration was moved away: copies that keep a place without it follow what is declared
/// there now. Returns them.
QList<ZuVideNode *> linkCopiesLeftBehind(const ZuVideNode *declaration);

/// Whether the node is an instance of the type, or a subtype, which may override parts.
[[nodiscard]] bool holdsPartsOf(const ZuVideNode *holder, const ZuVideNode *type);

/// What overrides the declaration, with all below it, and no longer does after that was moved.
[[nodiscard]] QList<ZuVideNode *> overridesLeftBehind(const ZuVideNode *declaration);

struct Move
{
    QPointer<ZuVideNode> copy;
    QPointer<ZuVideNode> parent;
    /// A part of that name in which nobody entered anything; mostly null.
    QPointer<ZuVideNode> givesWay;
};
/// Before a declaration comes from one parent to another in its type, or in a subtype or supertype
/// of that: the copies in whose instance a copy of the new one can take them. What an override
/// declares keeps its place, with its copies.
[[nodiscard]] QList<Move> copiesThatMove(const ZuVideNode *declaration,
                                         const ZuVideNode *formerParent, ZuVideNode *parent);

/// Whether it is an override or a part of one, which stays when the whole that it repeats goes.
[[nodiscard]] bool belongsToOverride(const ZuVideNode *node);
/// The copies that go with the declarations, with what stands below them. Copies that keep a place
/// stay, and so do overrides, with what they repeat of a whole that goes.
[[nodiscard]] QList<ZuVideNode *> copiesThatGo(const QList<ZuVideNode *> &declarations);
/// Before the declarations are deleted: links what stays to what is declared at its place then.
/// Returns the others, which the caller deletes, too.
[[nodiscard]] QList<ZuVideNode *> releaseFollowers(const QList<ZuVideNode *> &declarations);

} // namespace DeclarationLinks
