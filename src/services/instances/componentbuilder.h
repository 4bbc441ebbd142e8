#pragma once

#include "services/instances/declaredplaces.h"

#include <QHash>
#include <QList>

/// Makes the parts that a node gets from types and declarations, also one for each mandatory
/// placeholder. They lie in the model of the node that gets them, which the caller marks as
/// modified.
class ComponentBuilder
{
public:
    /// In type mode the parts are instance declarations, which keep their modelling rules. Places
    /// that are known already spare a search for each node.
    explicit ComponentBuilder(bool typeMode, bool withOptional = false,
                              DeclaredPlaces *places = nullptr)
        : m_bTypeMode(typeMode)
        , m_bWithOptional(withOptional)
        , m_places(places ? *places : m_ownPlaces)
    {}
    Q_DISABLE_COPY_MOVE(ComponentBuilder) // a copy would use the places of the other one

    /// The mandatory parts of a type and its supertypes, or of an instance declaration.
    void createComponents(ZuVideNode *node, const UaNodeId &typeId);
    /// What these parts hold of abstract types, at any depth: each after the declarations above it.
    [[nodiscard]] QList<QList<const ZuVideNode *>> abstractParts(ZuVideNode *typeOrDeclaration);
    /// For a new node whose parts its type gave it: they become what is declared at its place.
    void narrowParts(ZuVideNode *node);
    /// One part with what comes with it, unless the parent has a child of its name.
    void createComponent(ZuVideNode *parent, ZuVideNode *declaration, const UaNodeId &referenceType,
                         quint16 namespaceIndex);
    /// An optional part with its mandatory parts. One that its type keeps in another place is made
    /// there, and the parent gets a reference to it. False when the parent has the part already, or
    /// gets nothing.
    bool createOptionalComponent(ZuVideNode *parent, ZuVideNode *declaration,
                                 quint16 namespaceIndex);
    /// Copies what stands below the source, and the references between these nodes. Children that
    /// belong elsewhere are referred to. The copies follow the types of the copy and its parts.
    void copyComponentsRecursive(ZuVideNode *copy, ZuVideNode *source);

private:
    /// A part that belongs to another one. The node gets a reference to its counterpart when that
    /// is made.
    struct SharedPart
    {
        ZuVideNode *node;
        const ZuVideNode *holder;
        ZuVideNode *declaration;
        UaNodeId referenceType;
    };

    /// Null when the parent gets none.
    ZuVideNode *makePart(ZuVideNode *parent, ZuVideNode *declaration, const UaNodeId &referenceType,
                         quint16 namespaceIndex);
    /// Lets the new node, and what stands below it, fit all that bounds the part.
    void narrow(ZuVideNode *node, const DeclaredPlace::Part &part);
    void narrowBelow(const ZuVideNode *node);
    void createParts(ZuVideNode *node, ZuVideNode *typeOrDeclaration);
    /// Those that what is made from the type or declaration gets unasked.
    [[nodiscard]] QList<DeclaredPlace::Part> partsAlong(ZuVideNode *typeOrDeclaration);
    void referToSharedParts();
    [[nodiscard]] bool comesAlong(const DeclaredPlace::Part &part, ZuVideNode *typeOrDeclaration);
    void copyTypeAndRule(ZuVideNode *copy, const ZuVideNode *source) const;
    void copyChildren(ZuVideNode *source, QHash<ZuVideNode *, ZuVideNode *> &copies,
                      QList<ZuVideNode *> &sources) const;

    bool m_bTypeMode;
    bool m_bWithOptional;
    DeclaredPlaces m_ownPlaces;
    DeclaredPlaces &m_places;
    QList<SharedPart> m_lstShared;
    QList<const ZuVideNode *> m_lstPath; ///< the declarations being copied, outermost first
};
