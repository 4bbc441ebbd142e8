#pragma once

#include "services/instances/followedattributes.h"

#include <QList>
#include <QPointer>

#include <array>
#include <optional>

/// What the open project knows of a node, though neither the node nor its declarations show it.
///
/// It goes with the node, and keeps to it when NodeIds change.
class NodeMemory
{
public:
    /// Where the attributes, type, rule and reference come from. That holds for each as long as it
    /// stays as it was.
    struct Attributes
    {
        AttributeMask entered; ///< before the declarations said the same
        AttributeMask inherited; ///< before the declarations said something else, or went
        /// From a declaration that moved elsewhere: nobody entered them, and yet they stay.
        AttributeMask left;
        FollowedAttributes asTheyWere;
    };

    /// Whether anything is known of the node. Mostly that is nothing.
    [[nodiscard]] static bool exists(const ZuVideNode *node) { return of(node) != nullptr; }
    [[nodiscard]] static Attributes attributesOf(const ZuVideNode *node,
                                                 const FollowedAttributes &own);
    /// In place of what was known.
    static void setAttributes(ZuVideNode *node, AttributeMask entered, AttributeMask inherited,
                              AttributeMask left = {});
    /// Whether the user gave the node its type, and no declaration that was changed since.
    [[nodiscard]] static bool hasChosenType(const ZuVideNode *node);
    /// After the user changed attributes, type, rule or reference: these are inherited no more,
    /// also where they say what the declarations do, or what they said before.
    static void attributesEdited(ZuVideNode *node, const FollowedAttributes &before);

    /// Gives the variable the same value in another form, as other numbers of an enumeration.
    static void translateValue(ZuVideNode *variable, const UaValue &value);

    /// Whether the user took away a reference to the target that the node's type or declaration
    /// gives it.
    [[nodiscard]] static bool isRemoved(const ZuVideNode *node, const ZuVideNode *target,
                                        const UaNodeId &referenceType);
    /// The targets of these, with the reference types.
    [[nodiscard]] static QList<std::pair<UaNodeId, UaNodeId>>
    removedReferences(const ZuVideNode *node);
    static void setRemoved(ZuVideNode *node, const ZuVideNode *target,
                           const UaNodeId &referenceType, bool isRemoved);

    /// What the model's file calls removed references that no type or declaration gives the node
    /// now, and inherited ones whose targets are missing: a lower model may lack them for a while.
    static void setAbsentReferences(ZuVideNode *node, const QStringList &names);
    [[nodiscard]] static QStringList absentReferences(const ZuVideNode *node);

    struct Filling
    {
        QPointer<ZuVideNode> part;
        FollowedAttributes asItWas;
    };
    /// For a placeholder that becomes none: what fills it does so again once it is one again.
    static void addFilling(ZuVideNode *declaration, ZuVideNode *part);
    [[nodiscard]] static QList<Filling> takeFilling(ZuVideNode *declaration);

private:
    struct Removed
    {
        /// A part may go, and come back with its NodeId.
        [[nodiscard]] bool leadsTo(const ZuVideNode *node, const UaNodeId &type) const;

        QPointer<const ZuVideNode> target;
        UaNodeId targetId;
        QPointer<const ZuVideNode> referenceType;
    };

    /// Null when nothing is known.
    [[nodiscard]] static std::shared_ptr<const NodeMemory> of(const ZuVideNode *node);
    /// To be changed and set again.
    [[nodiscard]] static NodeMemory copyOf(const ZuVideNode *node);
    static void set(ZuVideNode *node, const NodeMemory &memory);

    std::optional<Attributes> m_attributes;
    /// What these name as DataType, type and reference type: their NodeIds may change.
    std::array<QPointer<const ZuVideNode>, 3> m_types;
    QList<Removed> m_lstRemoved;
    QStringList m_lstAbsent;
    QList<Filling> m_lstFilling;
};
