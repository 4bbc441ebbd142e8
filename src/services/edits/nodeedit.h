#pragma once

#include "nodes/nodechanges.h"
#include "services/instances/attributefollowing.h"
#include "services/instances/declarationlinks.h"
#include "services/models/modifiednamespaces.h"

#include <QSet>

class UaNodeId;
class UaQualifiedName;
class UaReference;

/// One edit of the address space, such as the OK of a document. Its steps note the models whose
/// files they change and the types whose instances have to follow; report() sees to both at once.
///
/// What is there before a change has to be remembered before it. For a declaration that gets
/// another parent, description and type, all in one edit:
///
///     NodeEdit edit;
///     edit.remember(node); // its attributes, for the copies that follow them
///     edit.move(node, holdingReference(node), parent, BaseNodeId::HasComponent);
///     node->setDescription(description);
///     edit.setTypeDefinition(node, typeId); // remembers the parts itself
///     edit.touch(node); // its model has changed
///     edit.touchInstances(node); // and instances may lack parts
///     edit.report();
class NodeEdit
{
public:
    NodeEdit() = default;
    /// Every edit ends with report().
    ~NodeEdit() { Q_ASSERT(isReported()); }

    /// The instances and overriding nodes, which follow names, data type and value.
    [[nodiscard]] static QList<ZuVideNode *> followersOf(const ZuVideNode *node);

    // --- For changes that the caller makes itself ---

    /// Before attributes or the rule of the node change: with report() its followers take what was
    /// changed, where they held the old ones.
    void remember(ZuVideNode *node);
    /// For what the user entered at a node that may get other declarations.
    void keep(const ZuVideNode *node, AttributeMask entered) { m_following.keep(node, entered); }
    /// Before a type gets another supertype: with report() its instances, and what its subtypes
    /// override, have what is declared for them then.
    void rememberInstances(ZuVideNode *type);
    /// The same before declarations of these names come below a type or a part of one.
    void rememberPlaces(ZuVideNode *holder, const QList<UaQualifiedName> &names);
    /// The same for the parts of a node that gets another type.
    void rememberParts(const ZuVideNode *node) { m_following.rememberParts(node); }
    /// For a type, or anything in one, that changes: with report() the instances get the parts that
    /// they lack then, and lose what has no place any more.
    void touchInstances(ZuVideNode *node);
    /// What PartsThatGo found for the edit: all else that was entered in parts stays.
    void foresee(const QSet<const ZuVideNode *> &parts) { m_following.foresee(parts); }
    /// For an instance: when the edit changes anything, it gets the mandatory parts that it lacks.
    void completeParts(ZuVideNode *instance) { m_pIncomplete = instance; }
    void touch(quint16 namespaceIndex) { m_models.addNamespace(namespaceIndex); }
    void touch(const ZuVideNode *node);
    /// Whether the edit changed anything that a file holds.
    [[nodiscard]] bool hasTouched() const { return !m_models.namespaces().isEmpty(); }
    /// Those that do not lie in a locked model.
    void touchEditable(const QList<ZuVideNode *> &nodes);
    /// After the node got other names: what followed it has them already.
    void touchWithFollowers(const ZuVideNode *node);
    /// Brings followers and instances up to date, and marks the models as modified. Returns the
    /// instances that changed since the edit began. Starts a new list.
    QList<ZuVideNode *> report();

    // --- References. Each is stored with the higher model of its two ends. ---

    /// Null when it is refused, or an end is null.
    UaReference *addReference(ZuVideNode *source, ZuVideNode *target, const UaNodeId &type);
    /// For references that the user draws and takes away, with what ReferenceEditing sees to. Null
    /// when it is refused.
    UaReference *drawReference(ZuVideNode *source, ZuVideNode *target, const UaNodeId &type);
    void eraseReference(UaReference *reference);
    /// Those that the type of an Object or Variable has beside its children. A node of a locked
    /// model stays as it is.
    void addAdditionalForwardReferences(ZuVideNode *node);
    /// For many nodes: each type is looked at once, which takes the longer the more instances it
    /// has.
    void addAdditionalForwardReferences(const QList<QPointer<ZuVideNode>> &nodes);
    /// Takes null, too.
    void deleteReference(UaReference *reference);
    /// A type or rule that is not loaded leaves the node without one.
    void setTypeDefinition(ZuVideNode *node, const UaNodeId &typeId);
    void setModellingRule(ZuVideNode *node, const UaNodeId &rule);
    /// The node hangs below the parent by a reference of that type, which is returned, and no more
    /// by the former one, which may be null. The copies of a declaration that stays in its type
    /// move along where their instance has the new parent. A type gets another supertype.
    UaReference *move(ZuVideNode *node, UaReference *former, ZuVideNode *parent,
                      const UaNodeId &type);

    // --- Nodes ---

    /// A new Property that can be read. It has no value and no modelling rule yet.
    ZuVideNode *addProperty(ZuVideNode *owner, const UaNodeId &nodeId, const UaQualifiedName &name,
                            const UaNodeId &dataType);
    /// Whatever names the node follows it, values with report().
    void setNodeId(ZuVideNode *node, const UaNodeId &nodeId);
    /// Gives the node, and what stands below it, NodeIds in that namespace. Nodes of locked models
    /// stay.
    void moveToNamespace(ZuVideNode *node, quint16 namespaceIndex);
    /// For a type that got another supertype, or new declarations of these names: those of it and
    /// its subtypes override what they inherit now, and no longer follow what they did before.
    void renewOverrides(const ZuVideNode *type, const QList<UaQualifiedName> &names = {});
    /// With what only it holds, unless that lies in a locked model, and with its instances.
    void deleteBaseNode(ZuVideNode *node);

    /// For a declaration that gets another NodeClass, and so is made anew: its copies and overrides
    /// go with it, and come back with createFollowers(). Returns the nodes that held them.
    QList<QPointer<ZuVideNode>> deleteWithFollowers(ZuVideNode *declaration);
    void createFollowers(ZuVideNode *declaration, const QList<QPointer<ZuVideNode>> &holders);

private:
    struct Remembered
    {
        QPointer<ZuVideNode> node;
        FollowedAttributes before;
        /// Those whose NodeSet file names the declaration from now on.
        QList<QPointer<ZuVideNode>> linkedMethods;
    };

    struct Moved
    {
        QPointer<ZuVideNode> node;
        QPointer<ZuVideNode> formerParent;
    };

    [[nodiscard]] bool isReported() const
    {
        return !hasTouched() && m_lstTypes.isEmpty() && m_lstRemembered.isEmpty()
            && m_mapFormerIds.isEmpty() && m_lstMoved.isEmpty();
    }
    /// While the node hangs below its former parent: what is its own would count as declared by the
    /// new place. Returns the copies that go along.
    [[nodiscard]] QList<DeclarationLinks::Move> rememberMove(const ZuVideNode *node,
                                                             ZuVideNode *parent);
    void setModelParent(ZuVideNode *node, ZuVideNode *parent,
                        const QList<DeclarationLinks::Move> &moves);
    /// Once the moved declarations have their new names, too.
    void renewOverridesAfterMoves();
    void updateFollowers();
    /// In the model that its holder has left: who removes that model takes it along.
    void tellWhatStayed() const;
    /// Those that hold former NodeIds. Values stay in locked models, and where the node lies in a
    /// higher model now.
    void updateValues();
    [[nodiscard]] QList<ZuVideNode *> updateInstances();
    void addMissingParts();

    AttributeFollowing m_following;
    NodeChanges m_changes;
    ModifiedNamespaceList m_models;
    QList<QPointer<ZuVideNode>> m_lstTypes;
    QPointer<ZuVideNode> m_pIncomplete;
    QList<Remembered> m_lstRemembered;
    QSet<const ZuVideNode *> m_setRemembered;
    QMap<UaNodeId, QPointer<ZuVideNode>> m_mapFormerIds;
    QList<Moved> m_lstMoved;
};
