#pragma once

#include "services/declaredplaces.h"

#include <QHash>
#include <QList>

/// Gives a node that the user adds the parts that come with it. They lie in the model of the node
/// that gets them, which the caller marks as modified.
///
/// Unlike the Instantiator it makes a part of each mandatory placeholder.
class ComponentBuilder
{
public:
    /// In type mode the parts are instance declarations, which keep their modelling rules.
    explicit ComponentBuilder(bool typeMode)
        : m_bTypeMode(typeMode)
    {}

    /// The mandatory parts of a type and its supertypes, or of an instance declaration.
    void createComponents(ZuVideNode *node, const UaNodeId &typeId);
    /// An optional part with its mandatory parts. Of one that its type keeps in another place the
    /// parent only gets a reference. False when the parent has the part already, or gets nothing.
    bool createOptionalComponent(ZuVideNode *parent, ZuVideNode *declaration,
                                 quint16 namespaceIndex);
    /// Copies what stands below the source, and the references between these nodes. Children that
    /// belong elsewhere are referred to. The copies follow the types of the copy and its parts.
    void copyComponentsRecursive(ZuVideNode *copy, ZuVideNode *source);

private:
    void createDeclaredParts(ZuVideNode *node, const ZuVideNode *holder);
    void createParts(ZuVideNode *node, const ZuVideNode *holder, bool withPlaceholders);
    void createComponentsRecursive(ZuVideNode *parent, ZuVideNode *declaration,
                                   const UaNodeId &referenceType, quint16 namespaceIndex);
    void copyTypeAndRule(ZuVideNode *copy, const ZuVideNode *source) const;
    void copyChildren(ZuVideNode *source, QHash<ZuVideNode *, ZuVideNode *> &copies,
                      QList<ZuVideNode *> &sources) const;

    bool m_bTypeMode;
    DeclaredPlaces m_places;
    QList<const ZuVideNode *> m_lstPath; ///< the declarations being copied, outermost first
};
