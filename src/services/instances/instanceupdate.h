#pragma once

#include "services/instances/additionalreferences.h"
#include "services/instances/declaredplaces.h"

#include <QHash>
#include <QSet>

#include <functional>
#include <optional>

class AttributeFollowing;

/// Makes instances agree with types and declarations that changed.
///
/// A node that still has a place stays, with all that was entered at it: it is linked to the
/// nearest declaration of that place, gives up only what contradicts it, and gets the mandatory
/// parts that it lacks. Copies of declarations that have no place any more go. What no declaration
/// made stays.
///
/// It remembers what the types declare: nobody else may change a type while it is used for many
/// instances.
class InstanceUpdate
{
public:
    /// Where the types were changed. A file that was changed elsewhere does not tell why a place is
    /// gone: then copies without one stay.
    enum class Changed { Here, Elsewhere };

    explicit InstanceUpdate(Changed changed = Changed::Here)
        : m_eChanged(changed)
    {}
    /// After an edit that remembered what was declared before it.
    explicit InstanceUpdate(AttributeFollowing *following, Changed changed = Changed::Here)
        : m_eChanged(changed)
        , m_pFollowing(following)
    {}

    /// For a copy or override whose declaration was renamed in its file. A sibling may have the new
    /// name already.
    static void followName(ZuVideNode *parent, ZuVideNode *child, const ZuVideNode *declaration);
    /// For a node alone or inside a type. One whose type is not loaded keeps all.
    void apply(ZuVideNode *node);
    /// For what types override beside the edited declarations: before instances, which follow it.
    void applyToOverrides();
    /// For the nodes that got another type as their declarations did.
    void applyToRetyped();
    /// For a change of types or declarations outside a NodeEdit. It first remembers what it
    /// touches, and all that has to follow does so after it. Marks the models that change.
    static void carryOut(const std::function<void(AttributeFollowing &)> &change,
                         Changed changed = Changed::Here);
    /// What is left of the edit when all types are applied.
    static void finish(AttributeFollowing &following, Changed changed = Changed::Here);
    /// Only makes the mandatory parts that the instance and its parts lack.
    void complete(ZuVideNode *instance);
    /// Whether the node was reached, by itself or as a part.
    [[nodiscard]] bool isUpToDate(const ZuVideNode *node) const
    {
        return m_setFollowing.contains(node);
    }

private:
    /// How missing parts are made.
    enum class Creation {
        Instance,
        Declaration, ///< a node that a type declares itself: it gets what its own type has
        Copy, ///< a node inside a type that follows another declaration: it gets all that that gets
    };

    /// Whether copies inside types get optional parts, too. A file that was changed elsewhere does
    /// not tell which of them are new.
    [[nodiscard]] bool addsOptional() const { return m_eChanged == Changed::Here; }
    /// For a node inside a type that is updated by itself.
    [[nodiscard]] Creation creationFor(const ZuVideNode *node);
    void follow(ZuVideNode *node, const DeclaredPlace &place, Creation creation);
    /// What had no place before the edit, either, stays: a file that was changed elsewhere took
    /// that.
    void removeGoneParts(const ZuVideNode *node, const DeclaredPlace &place);
    /// Where a lower model has a node of another class under the same name now, that takes the
    /// place of one in which nobody entered anything.
    void removeReplacedParts(const ZuVideNode *node, const DeclaredPlace &place, Creation creation);
    void updateParts(ZuVideNode *node, const DeclaredPlace &place, Creation creation);
    /// It takes over what is declared for it, as far as nobody entered anything else. False when it
    /// has a chosen type that does not fit: then it waits for the command, with all below it.
    bool followPart(ZuVideNode *child, const DeclaredPlace::Part &part);
    /// For a part whose type a lower model lacks, so that it has none that its declaration allows.
    static void replaceMissingType(ZuVideNode *part, const ZuVideNode *declaration);
    [[nodiscard]] static Creation creationBelow(const DeclaredPlace &place,
                                                const DeclaredPlace::Part &part, Creation creation);
    void createMissingParts(ZuVideNode *node, const DeclaredPlace &place, Creation creation);
    [[nodiscard]] bool getsMissingPart(const ZuVideNode *node, const DeclaredPlace &place,
                                       const DeclaredPlace::Part &part, Creation creation);
    /// That of a node inside a type as far as the types of its holders declare it: what the type
    /// that it stands in declares, too, is left out.
    [[nodiscard]] const DeclaredPlace &placeInOwnTypes(const ZuVideNode *node);
    void addAdditionalReferences(ZuVideNode *node);
    [[nodiscard]] const AdditionalReferences &referencesOf(ZuVideNode *typeOrDeclaration);
    /// After a node inside a type changed.
    void forgetTypes();

    Changed m_eChanged = Changed::Here;
    AttributeFollowing *m_pFollowing = nullptr;
    DeclaredPlaces m_places;
    QSet<const ZuVideNode *> m_setFollowing;
    std::optional<QSet<UaNodeId>> m_namedInValues; ///< once a part may have to go
    QHash<const ZuVideNode *, AdditionalReferences> m_mapReferences;
};
