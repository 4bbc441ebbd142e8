#pragma once

#include "services/instances/additionalreferences.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/followedattributes.h"
#include "services/instances/givenreferences.h"

#include <QHash>

#include <map>
#include <memory>
#include <optional>

/// Lets nodes follow what is declared for them, whatever an edit does to that: what a node had only
/// from the declarations of its place it has from them after the edit, too. What was entered stays.
/// Names follow by themselves.
///
/// Where an edit changes which declarations count for a place, the nodes there are remembered
/// before it, and InstanceUpdate asks for them after it. Where it changes only what a declaration
/// says, that is handed on along the links. The caller marks the models that change; locked ones
/// stay as they are.
class AttributeFollowing
{
public:
    // --- Before the edit. What is remembered twice counts as it was first. ---

    /// The parts of a node that gets another type, with all below them, and those of its followers.
    void rememberParts(const ZuVideNode *node);
    /// The instances and subtypes of a type that gets another supertype, or goes.
    void rememberInstances(ZuVideNode *type);
    /// Before declarations of these names come, go or move below a type, or below one of its
    /// declarations: what stands there, and has others, too.
    void rememberPlaces(ZuVideNode *holder, const QList<UaQualifiedName> &names);
    /// The nodes at the place of an edited declaration that have another one before it.
    void rememberBeside(const ZuVideNode *declaration, const QList<ZuVideNode *> &nodes);
    /// All nodes with something that their declarations gave them before these were changed
    /// elsewhere. They get what is declared for them after the edit, but those whose declaration or
    /// type is gone keep all.
    void rememberOutdated();
    /// What the user enters stays, also where it is what the declarations say.
    void keep(const ZuVideNode *node, AttributeMask entered) { stateOf(node).kept |= entered; }
    /// For a node that keeps all that it has with this edit. Later it follows what it has in common
    /// with its declarations then.
    void letBe(ZuVideNode *node);
    /// For a declaration that moves: which of its copies have a place now.
    void rememberPlacesOfCopies(const ZuVideNode *declaration);
    /// The user takes the part out of a node inside a type, which stays without it.
    void leaveOut(const ZuVideNode *part)
    {
        stateOf(part->modelParent()).leftOut += part->browseName();
    }
    [[nodiscard]] const QList<UaQualifiedName> &leftOutOf(const ZuVideNode *node)
    {
        return stateOf(node).leftOut;
    }

    /// The parts that were found to go with the edit: a question has named what was entered in
    /// them. What was entered in others stays. Without this call, all may go.
    void foresee(const QSet<const ZuVideNode *> &parts) { m_foreseen = parts; }

    // --- After it ---

    /// For a part that has lost its place: whether it, or a copy that would go along, holds entered
    /// work that no question has named.
    [[nodiscard]] bool holdsUnforeseenWork(ZuVideNode *part);
    /// Whether the node had a place that the edit may have taken away.
    [[nodiscard]] bool hadPlace(const ZuVideNode *node) { return stateOf(node).hadPlace; }
    /// Whether the value or the chosen type of a node that stands for the part did not fit before
    /// the edit, either: a lower model was changed elsewhere, and the user has not been told yet,
    /// or the type got another DataType.
    [[nodiscard]] bool wasUnfit(const ZuVideNode *node, const DeclaredPlace::Part &part);
    /// The remembered declarations by which types override others, each after those that it
    /// follows.
    [[nodiscard]] QList<ZuVideNode *> rememberedOverrides() const;
    /// For a node that stands for the part now. Does nothing when it was not remembered.
    void follow(ZuVideNode *node, const DeclaredPlace::Part &part, DeclaredPlaces &places);
    /// For the remembered nodes that were not asked for.
    void followRest();
    /// Its followers take what was changed at the node. Variables and subtypes of a VariableType
    /// get its new DataType or ValueRank where it forbids theirs now.
    void handOn(ZuVideNode *node, const FollowedAttributes &before);
    /// For a node that has another type definition than before: it no longer refers to what only
    /// the former one let it.
    void leaveType(ZuVideNode *node, const UaNodeId &former);
    /// The nodes for which that was so, each before those that follow it. Starts a new list.
    [[nodiscard]] QList<QPointer<ZuVideNode>> takeRetypedNodes()
    {
        return std::exchange(m_lstRetyped, {});
    }
    /// Once all parts have their declarations: the remembered nodes lose the references that these
    /// no longer give them, and get what took their place. Tells which instances got other values,
    /// and which an abstract type.
    void finish();

    // --- What follows, without changing anything ---

    /// What a node with these attributes becomes when its declarations no longer say the one, but
    /// the other.
    [[nodiscard]] static FollowedAttributes following(const ZuVideNode *node,
                                                      const FollowedAttributes &own,
                                                      const FollowedAttributes &before,
                                                      const FollowedAttributes &now,
                                                      AttributeMask entered);
    /// The attributes that somebody entered in a node for which its declarations say this.
    [[nodiscard]] static AttributeMask enteredIn(const ZuVideNode *node,
                                                 const FollowedAttributes &own,
                                                 const FollowedAttributes &declared);
    /// Those whose DataType and ValueRank the VariableType bounds itself.
    [[nodiscard]] static QList<ZuVideNode *> boundNodes(const ZuVideNode *variableType);

private:
    /// What is known of a node since before the edit.
    struct State
    {
        QPointer<const ZuVideNode> node;
        std::optional<AttributeMask> entered;
        AttributeMask kept;
        QList<UaQualifiedName> leftOut; ///< names of parts
        bool isRemembered = false;
        bool hadPlace = false;
        bool wasUnfit = false;
        bool isOutdated = false; ///< then it had itself what its place gave it
        /// What its place gave it; null once it has followed.
        std::shared_ptr<const FollowedAttributes> given;
    };

    /// A new one for a node that has the address of another.
    [[nodiscard]] State &stateOf(const ZuVideNode *node);

    void rememberInstancesOf(ZuVideNode *type, const QList<UaQualifiedName> &names);
    /// No names stand for all.
    void rememberParts(const ZuVideNode *node, const DeclaredPlace &place,
                       const QList<UaQualifiedName> &names);
    void remember(ZuVideNode *node, const DeclaredPlace::Part &part);
    /// What a type declares on its own after the edit keeps all that it has, also below it.
    [[nodiscard]] bool standsBelowFormerOverride(const ZuVideNode *node, DeclaredPlaces &places);
    /// Whether attributes of the remembered node, or of one below it, are no declared ones.
    [[nodiscard]] bool holdsEnteredWork(const ZuVideNode *node);
    /// Returns whether it is.
    bool rememberOutdated(ZuVideNode *node);
    void follow(ZuVideNode *node, const FollowedAttributes &before, const FollowedAttributes &now);
    void write(ZuVideNode *node, const FollowedAttributes &own, const FollowedAttributes &becomes,
               AttributeMask entered);
    /// See finish().
    void updateReferences();
    /// A part that was made for a placeholder is the user's own when that is none any more.
    static void followRule(ZuVideNode *part, const UaNodeId &before);
    /// For a declaration that is a placeholder again.
    static void fillAgain(ZuVideNode *placeholder);
    /// For a variable or subtype of a VariableType.
    void followBound(ZuVideNode *node, const ValueShape &before, const ValueShape &now);

    /// With what was changed elsewhere: what lost its place there keeps all.
    bool m_bCatchesUp = false;
    std::optional<QSet<const ZuVideNode *>> m_foreseen;
    DeclaredPlaces m_places; ///< before the edit; good for as long as nothing changes
    QHash<const ZuVideNode *, State> m_mapStates;
    QList<QPointer<ZuVideNode>> m_lstRemembered;
    QList<QPointer<ZuVideNode>> m_lstRetyped;
    QList<QPointer<ZuVideNode>> m_lstWithNewValues; ///< instances, or parts of them
    QList<QPointer<ZuVideNode>> m_lstCaughtUp; ///< that were outdated
    QList<QPointer<UaReference>> m_lstOutdatedReferences;
    QList<AwaitedReference> m_lstOutdatedAwaited; ///< whose targets went with what gave them
    GivenReferences m_references;
    std::map<UaNodeId, AdditionalReferences> m_mapFormerTypes;
};
