#pragma once

#include "nodes/zuvidenode.h"
#include "services/instances/followedattributes.h"

#include <QHash>
#include <QMap>
#include <QSet>

#include <map>
#include <memory>

/// What types declare at one place of their instances.
///
/// Places are told by BrowseNames: a node stands at the place of a declaration when the names from
/// its type down to it are the same. Links tell where names do not: a part that was made for a
/// placeholder stands at the place of the placeholder, whatever its name, and what follows a
/// declaration that was renamed in its file stands at the place of that one, unless the type
/// declares the former name, too.
class DeclaredPlace
{
public:
    /// Whom a node at this place has to thank for a part.
    enum class Source {
        Nearest, ///< the nearest declaration of the place; without declarations the type
        Declaration, ///< another one, which the nearest overrides
        NarrowerType, ///< the node's type, beyond that of the nearest declaration
        DeclaredType, ///< the type of the nearest declaration, which did not take the part itself
    };
    struct Part
    {
        /// Null when the part is only organized.
        [[nodiscard]] const UaNodeId *aggregatingType() const;
        [[nodiscard]] bool isOfClass(ZuVideNode::NodeClass nodeClass) const;
        /// By the nearest declaration or by one that this hides.
        [[nodiscard]] bool isDeclaredBy(const ZuVideNode *node) const;
        /// Whether a declaration of the place has it itself, and not only a type.
        [[nodiscard]] bool isOfDeclaration() const;
        /// Whether each node at the place has it. Copies inside types also have the optional parts
        /// that their declaration has.
        [[nodiscard]] bool comesWithNode(bool withOptional) const;
        /// What a node at the place has to fit: the nearest declaration, then narrower ones.
        [[nodiscard]] QList<ZuVideNode *> bounds() const;
        /// Whether a node that stands for the part would lose its value, or the type that was
        /// chosen for it, if it had to fit now.
        [[nodiscard]] bool takesFrom(const ZuVideNode *node) const;
        [[nodiscard]] bool forbidsTypeOf(const ZuVideNode *node) const;
        /// The same part, as a declaration farther away has it.
        void hide(const Part &farther);

        QPointer<ZuVideNode> declaration;
        UaNodeId rule = {}; ///< Mandatory also when an override says less, which it cannot
        QList<UaNodeId> referenceTypes = {}; ///< by which its holder has it, mostly one
        Source source = Source::Nearest;
        QList<QPointer<ZuVideNode>> overridden = {}; ///< what it hides, the nearest first
        /// Those of them that the nearest does not follow, and that leave less choice than it.
        QList<QPointer<ZuVideNode>> narrower = {};
        /// It belongs to another part of the type, and instances refer to what that one has.
        bool isShared = false;
        /// What DeclaredPlaces::given() found.
        mutable std::shared_ptr<const FollowedAttributes> given = nullptr;
    };

    /// The declarations of this place, in the type and its supertypes, the nearest first. None for
    /// an instance that is no part of another, and for a node that no type declares.
    [[nodiscard]] QList<ZuVideNode *> declarations() const;
    /// Null when there is none.
    [[nodiscard]] ZuVideNode *nearest() const { return m_lstDeclarations.value(0); }

    /// What the declarations and the node's type declare below this place. Of one name the nearest.
    [[nodiscard]] const QList<Part> &parts() const { return m_lstParts; }
    /// Those that are not only organized.
    [[nodiscard]] QList<Part> components() const;
    /// Null when there is none of that name.
    [[nodiscard]] const Part *part(const UaQualifiedName &name) const;
    /// The part for which the child of a node at this place stands; null when there is none.
    [[nodiscard]] const Part *partFor(const ZuVideNode *child) const;
    /// Whether a new node at this place gets a part that was chosen for the placeholder, and has
    /// the types that this asks for now.
    [[nodiscard]] bool isFilled(const Part &placeholder) const;
    /// Whether the child may stay below a node at this place: it is no copy of a declaration that
    /// is not declared here.
    [[nodiscard]] bool keeps(const ZuVideNode *child) const;

private:
    friend class DeclaredPlaces;

    struct Key
    {
        qsizetype part = -1; ///< that is none
        int nodeClass = 0;
        UaNodeId typeId;

        bool operator<(const Key &other) const;
    };

    /// What is nearer comes first. The hash holds what parts of other names follow.
    void add(const Part &part, QHash<const ZuVideNode *, qsizetype> &renamed);
    /// Where the node stands below a node at this place.
    [[nodiscard]] qsizetype indexFor(const ZuVideNode *child) const;

    QList<QPointer<ZuVideNode>> m_lstDeclarations; ///< some may go with an edit that goes on
    QList<Part> m_lstParts;
    QMap<UaQualifiedName, qsizetype> m_mapPartsByName; ///< also by the names of what they hide
    mutable std::map<Key, std::unique_ptr<DeclaredPlace>> m_mapBelow;
};

/// Finds the places of nodes. Thousands of instances of one type share theirs: good for as long as
/// no type changes.
class DeclaredPlaces
{
public:
    /// That of a type holds what its supertypes declare.
    [[nodiscard]] const DeclaredPlace &placeOf(const ZuVideNode *node);
    /// The place that the node had with another type.
    [[nodiscard]] const DeclaredPlace &placeIfTyped(const ZuVideNode *node, const UaNodeId &typeId);
    /// For a child of a node at that place, with a type that fits there.
    [[nodiscard]] const DeclaredPlace &placeOfChild(const DeclaredPlace &place,
                                                    const ZuVideNode *child)
    {
        return placeOfChild(place, child, typeOf(child));
    }
    [[nodiscard]] const DeclaredPlace &placeOfChild(const DeclaredPlace &place,
                                                    const ZuVideNode *child, UaNodeId typeId);
    /// For an instance of the type that is no part of another.
    [[nodiscard]] const DeclaredPlace &placeOfInstance(const UaNodeId &typeId);
    /// For what is made from the type or declaration. Empty for null.
    [[nodiscard]] const DeclaredPlace &placeOfCopy(ZuVideNode *typeOrDeclaration);

    /// What the declarations of the part say together. The nearest counts; where it only repeats
    /// what a narrower type of the node around it says anew, that type does.
    [[nodiscard]] std::shared_ptr<const FollowedAttributes> given(const DeclaredPlace::Part &part);

    /// Whether something else stands in for a type of the node, or of one around it, and may
    /// declare less.
    [[nodiscard]] static bool lacksType(const ZuVideNode *node);
    /// Whether the node, and those around it, have all that they follow: their types are there, and
    /// what they were made from is still declared at their places.
    [[nodiscard]] bool isComplete(const ZuVideNode *node);
    /// Whether the node is a copy that still stands where its declaration did before that was moved
    /// elsewhere, in the file of a lower model.
    [[nodiscard]] bool waitsForMove(const ZuVideNode *node);
    /// Whether an edit can take away the place of the node: something declares it there, and not
    /// only a copy that waits itself.
    [[nodiscard]] bool hasPlace(const ZuVideNode *node);
    /// The part for which the node stands below its parent. Null when nothing declares it, or
    /// something that it follows is missing. Quick for siblings that follow each other.
    [[nodiscard]] const DeclaredPlace::Part *partOf(const ZuVideNode *node);

    /// Whether an instance of the type would have another one in it, and so on without end.
    [[nodiscard]] bool needsItself(ZuVideNode *type);

    /// After a type changed. The places that were returned before are gone.
    void clear();

    // For edits that are not applied yet. These clear, too.

    void assume(const ZuVideNode *node, const FollowedAttributes &attributes);
    void assumeType(const ZuVideNode *node, const UaNodeId &typeId);
    /// For a type whose instances get the other one.
    void assumeGone(const UaNodeId &type, const UaNodeId &otherType);
    /// As they are assumed to become, or as they are.
    [[nodiscard]] FollowedAttributes attributesOf(const ZuVideNode *node) const;
    /// For a declaration, which may go, or for a type that gets another supertype.
    void assumeParent(ZuVideNode *node, ZuVideNode *parent);

private:
    using Place = std::unique_ptr<DeclaredPlace>;
    using Parts = QList<DeclaredPlace::Part>;

    [[nodiscard]] const DeclaredPlace &placeOfChild(const DeclaredPlace &place,
                                                    const DeclaredPlace::Key &key);
    [[nodiscard]] Place create(const QList<ZuVideNode *> &declarations, ZuVideNode *type);
    /// What one type or declaration has itself, in the order of its references.
    [[nodiscard]] const Parts &partsOf(const ZuVideNode *holder);
    [[nodiscard]] UaNodeId typeOf(const ZuVideNode *node) const;
    [[nodiscard]] ZuVideNode *superTypeOf(const ZuVideNode *type) const;
    [[nodiscard]] QList<ZuVideNode *> withSuperTypes(ZuVideNode *type) const;

    std::map<UaNodeId, Place> m_mapInstances;
    std::map<UaNodeId, Place> m_mapTypes;
    std::map<UaNodeId, Place> m_mapCopies; ///< by their declarations
    std::map<const ZuVideNode *, Parts> m_mapParts;
    QHash<const ZuVideNode *, bool> m_mapComplete;
    QHash<const ZuVideNode *, bool> m_mapNeedsItself;
    const ZuVideNode *m_pLastParent = nullptr; ///< for which partOf() was asked
    const DeclaredPlace *m_pLastPlace = nullptr; ///< of that one; null when it is not complete
    QHash<const ZuVideNode *, FollowedAttributes> m_mapAssumed;
    QMap<UaNodeId, UaNodeId> m_mapGoneTypes; ///< to what their instances get
    QHash<ZuVideNode *, ZuVideNode *> m_mapAssumedParents;
    QSet<ZuVideNode *> m_setMoved; ///< what has a parent there; the rest may be thousands
};
