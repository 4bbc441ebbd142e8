#pragma once

#include "services/additionalreferences.h"
#include "services/followedattributes.h"
#include "services/givenreferences.h"
#include "services/variableshape.h"

#include <map>

class NodeEdit;

/// Lets the followers of nodes that were edited take what changed there: an attribute follows where
/// it was not changed. Copies and overrides that held the old one get the new one, and so do theirs
/// in turn. Names do so by themselves.
class AttributeFollowing
{
public:
    /// Notes the models that change. Locked ones stay as they are.
    explicit AttributeFollowing(NodeEdit &edit)
        : m_edit(edit)
    {}

    /// The node as it was before the edit. Variables and subtypes of a VariableType get its new
    /// DataType or ValueRank where it forbids theirs now.
    void handOn(const ZuVideNode *node, const FollowedAttributes &before);
    /// For a node that has another type definition than before: it no longer refers to what only
    /// the former one let it.
    void leaveType(ZuVideNode *node, const UaNodeId &former);
    /// The nodes for which that was so, each before those that follow it.
    [[nodiscard]] const QList<QPointer<ZuVideNode>> &retypedNodes() const { return m_lstRetyped; }
    /// What their parts referred to.
    [[nodiscard]] const QList<GivenReferences> &formerReferences() const { return m_lstFormer; }

    // What follows, without changing anything

    /// The type definition of a node whose declaration gets another one.
    [[nodiscard]] static UaNodeId typeOfFollower(const UaNodeId &own, const UaNodeId &before,
                                                 const UaNodeId &now);
    /// That of a variable whose declaration gets another one, unless the variable's type, which may
    /// be another by then, forbids it.
    [[nodiscard]] static ValueShape shapeOfFollower(const ZuVideNode *node,
                                                    const UaNodeId &typeDefinition,
                                                    const ValueShape &before,
                                                    const ValueShape &now);
    /// Those whose DataType and ValueRank the VariableType bounds itself.
    [[nodiscard]] static QList<ZuVideNode *> boundNodes(const ZuVideNode *variableType);

private:
    void follow(ZuVideNode *node, const FollowedAttributes &before, const FollowedAttributes &now);
    void followReference(ZuVideNode *node, const UaNodeId &now);
    /// A part that was made for a placeholder is the user's own when that is none any more.
    static void followRule(ZuVideNode *part, const UaNodeId &before);
    void followType(ZuVideNode *node, const UaNodeId &before, const UaNodeId &now);
    /// For a variable or subtype of a VariableType.
    void followBound(ZuVideNode *node, const ValueShape &before, const ValueShape &now);

    NodeEdit &m_edit;
    QList<QPointer<ZuVideNode>> m_lstRetyped;
    QList<GivenReferences> m_lstFormer;
    std::map<UaNodeId, AdditionalReferences> m_mapFormerTypes;
};
