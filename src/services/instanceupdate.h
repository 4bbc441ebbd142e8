#pragma once

#include "services/additionalreferences.h"
#include "services/instantiator.h"

#include <QHash>
#include <QList>
#include <QMap>
#include <QSet>

/// Makes instances agree with types and declarations that changed.
///
/// It remembers what the types declare: nobody else may change a type while it is used for many
/// instances.
class InstanceUpdate
{
public:
    /// The names of children that may have gone from the declarations.
    explicit InstanceUpdate(const QList<UaQualifiedName> &removedNames)
        : m_lstRemovedNames(removedNames)
    {}

    /// For instances and declarations; children that the type does not declare any more go.
    void setTypeDefinition(ZuVideNode *node, const UaNodeId &typeId, bool includeOptional);
    /// For a node inside another type: it keeps all its children.
    void modifyInstanceDeclaration(ZuVideNode *node);

    /// Whether the node followed its declaration.
    [[nodiscard]] bool isUpToDate(const ZuVideNode *node) const
    {
        return m_setFollowing.contains(node);
    }

private:
    /// How missing children are made.
    struct Creation
    {
        bool insideType; ///< as declarations
        bool includeOptional;
    };

    struct TypeContent
    {
        QList<Instantiator::Component> components;
        Instantiator::TypeComponents aggregated; ///< also what does not belong to the type
        AdditionalReferences references;
    };

    [[nodiscard]] const TypeContent &contentOf(const UaNodeId &typeId);
    /// After the node changed: one inside a type has changed that type.
    void forgetTypeAround(ZuVideNode *node);
    void followComponents(ZuVideNode *node, const UaNodeId &typeId, Creation creation);
    void followComponent(ZuVideNode *node, const Instantiator::Component &component,
                         Creation creation);
    void removeUndeclaredChildren(ZuVideNode *node, const UaNodeId &typeId);
    void addAdditionalReferences(ZuVideNode *node);

    void checkComponentsRecursive(ZuVideNode *node, ZuVideNode *declaration, Creation creation);
    void removeGoneParts(const ZuVideNode *node, const QList<Instantiator::Component> &parts);
    void followPart(ZuVideNode *node, const Instantiator::Component &part, Creation creation);
    /// For a child that bears the name of the declaration.
    void followOrReplace(ZuVideNode *node, UaReference *toChild,
                         const Instantiator::Component &component, Creation creation);
    static void create(ZuVideNode *node, const Instantiator::Component &component,
                       const UaNodeId &referenceType, Creation creation);
    /// With what the node alone holds.
    void deleteWithChildren(ZuVideNode *node);

    QList<UaQualifiedName> m_lstRemovedNames;
    QSet<const ZuVideNode *> m_setFollowing;
    QMap<UaNodeId, TypeContent> m_mapTypes;
    QHash<const ZuVideNode *, AdditionalReferences> m_mapDeclarations;
    bool m_bOtherTypesChanged = false;
};
