#pragma once

#include "services/instances/declaredplaces.h"
#include "services/instances/followers.h"
#include "services/values/variableshape.h"

#include <QSet>

/// Finds the parts of instances, and of other types, that an edit of a type will take away because
/// nothing declares them any more, and the values that will no longer fit. It is told of the edit
/// before that changes anything, and changes nothing itself.
class PartsThatGo
{
public:
    /// For a declaration that gets another type. Its followers do so, too, as far as they have the
    /// same.
    void assumeRetyped(ZuVideNode *declaration, const UaNodeId &typeId);
    /// For a part whose type the user chose, even if it is the present one: it has that also when
    /// its holder gets another type.
    void assumeTypeChosen(const ZuVideNode *part) { m_setRetyped.insert(part); }
    /// For a declaration or VariableType that gets another DataType or ValueRank, and perhaps
    /// another type.
    void assumeReshaped(ZuVideNode *node, const UaNodeId &typeId, const ValueShape &shape);
    /// For a new declaration in a type or below a part of one, with these attributes, that may
    /// count instead of an inherited one.
    void assumeDeclared(ZuVideNode *holder, const FollowedAttributes &attributes);
    /// For a declaration that gets another parent, or a type that gets another supertype.
    void assumeMoved(ZuVideNode *node, ZuVideNode *parent);
    /// For a node that is made anew, with its copies and overrides.
    void assumeReplaced(ZuVideNode *node);
    /// For a node that the user takes out. He sees it go, with all below it, but not its copies.
    void assumeRemoved(ZuVideNode *node);
    /// The same for one that the user does not see go.
    void assumeDeleted(ZuVideNode *node);
    /// For a type that goes with its subtypes: their instances get its supertype.
    void assumeTypeRemoved(ZuVideNode *type);
    /// For a part that becomes the user's own where nothing declares it any more.
    void assumeKept(const ZuVideNode *node) { m_setStaying.insert(node); }

    /// For instances whose types were changed elsewhere, and are applied now.
    void assumeFitted(const QList<ZuVideNode *> &instances);

    [[nodiscard]] QList<ZuVideNode *> find();
    /// The same for the edit itself; complete after find().
    [[nodiscard]] const QSet<const ZuVideNode *> &found() const { return m_setGoing; }
    /// What stays, or comes back, without its value; complete after find().
    [[nodiscard]] const QList<const ZuVideNode *> &emptied() const { return m_lstEmptied; }

private:
    void reshapeFollowers(const ZuVideNode *node, const FollowedAttributes &before,
                          const FollowedAttributes &now);
    /// For a follower of the reshaped node.
    void becomes(ZuVideNode *follower, const FollowedAttributes &attributes, bool isValueEntered);
    void touchInstances(ZuVideNode *node);
    /// Others have less from it then. Whether that is new.
    bool visitInsideType(const ZuVideNode *node);
    void visit(const ZuVideNode *node, const DeclaredPlace &place);
    /// For a child that keeps its place, where other declarations may count then.
    void visitPart(const ZuVideNode *child, const DeclaredPlace &place,
                   const DeclaredPlace::Part &part);
    /// What the declarations of the part leave of the shape after the edit.
    [[nodiscard]] ValueShape shapeWithin(const DeclaredPlace::Part &part, ValueShape shape) const;
    void add(ZuVideNode *node);

    bool m_bAppliesTypes = false; ///< those that were changed elsewhere
    DeclaredPlaces m_places; ///< as they will be
    DeclaredPlaces m_presentPlaces;
    QList<std::pair<const ZuVideNode *, FollowedAttributes>> m_lstChanging; ///< inside types
    Followers m_followers;
    QSet<const ZuVideNode *> m_setRetyped; ///< by the user
    QList<const ZuVideNode *> m_lstEmptied;
    QSet<const ZuVideNode *> m_setReshaped;
    QList<ZuVideNode *> m_lstTouched;
    QSet<const ZuVideNode *> m_setStaying;
    QSet<const ZuVideNode *> m_setTakenOut;
    QSet<const ZuVideNode *> m_setVisited;
    QList<ZuVideNode *> m_lstGoing;
    QSet<const ZuVideNode *> m_setGoing;
};
