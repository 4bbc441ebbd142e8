#pragma once

#include "services/instances/declaredplaces.h"

#include <QCoreApplication>
#include <QSet>
#include <QStringList>

class PartsThatGo;

/// What the user entered in nodes and an edit would take away without showing it. The edit collects
/// it first, and asks before it goes.
class EnteredWork
{
    Q_DECLARE_TR_FUNCTIONS(EnteredWork)

public:
    /// Whether there is any in the node, below it, or in what was made from these and would go
    /// along.
    [[nodiscard]] static bool isIn(ZuVideNode *node);
    /// For a node that nothing declares since a lower model was changed elsewhere: whether it, and
    /// all that would go along, is just what that model declared before, and is none of the nodes
    /// that values name. In doubt it is not.
    [[nodiscard]] static bool isOnlyOutdated(ZuVideNode *node, const QSet<UaNodeId> &namedInValues);
    /// Whether the user wrote or drew something at the node that is no attribute, and that its
    /// declaration lacks.
    [[nodiscard]] static bool hasAdditions(const ZuVideNode *node, const ZuVideNode *declaration);
    /// All that the edit would take away.
    [[nodiscard]] static EnteredWork lostWith(PartsThatGo &edit);

    /// Nodes that would go. Those that only repeat their declarations are left out.
    void addNodes(const QList<ZuVideNode *> &nodes);
    /// A variable that would stay and lose its value, unless that is a default one.
    void addValueOf(const ZuVideNode *variable);
    /// The same for the variable that is edited: what its declaration or type gave it is not lost.
    void addOwnValueOf(const ZuVideNode *variable);
    /// The same where the user edited the value: an edited structure lacks what the program has no
    /// place for.
    void addHiddenContentOf(const ZuVideNode *variable, const UaValue &edited);
    /// One that would lose something else, such as a reference.
    void addNode(const ZuVideNode *node);
    /// Those that would stay and lose a reference to one of these, which would go. The places of
    /// these do not count, nor what types give their instances.
    void addReferrersOf(const QList<ZuVideNode *> &going);

    [[nodiscard]] bool isEmpty() const { return m_lstPaths.isEmpty(); }
    [[nodiscard]] qsizetype size() const { return m_lstPaths.size(); }
    /// The first of the nodes, each in a line.
    [[nodiscard]] QString names() const;
    /// One question with their number and the first names. True without it when nothing would go.
    [[nodiscard]] bool mayGo(const QString &title) const;

private:
    [[nodiscard]] bool isOnlyDeclared(const ZuVideNode *node);

    DeclaredPlaces m_places;
    QSet<const ZuVideNode *> m_setNodes;
    QStringList m_lstPaths;
};
