#pragma once

#include "services/declaredplaces.h"

#include <QSet>

/// Finds the parts of instances, and of other types, that an edit of a type will take away because
/// nothing declares them any more. It is told of the edit before that changes anything.
class PartsThatGo
{
public:
    /// For a declaration that gets another type. Its followers do so, too, as far as they have the
    /// same.
    void retype(ZuVideNode *declaration, const UaNodeId &typeId);
    /// For a declaration that gets another parent, or a type that gets another supertype.
    void move(ZuVideNode *node, ZuVideNode *parent);
    /// For a node that is made anew, with its copies and overrides.
    void replace(ZuVideNode *node);

    [[nodiscard]] QList<ZuVideNode *> find();
    /// What comes back without its value.
    [[nodiscard]] const QList<ZuVideNode *> &replaced() const { return m_lstReplaced; }

private:
    void touchInstances(ZuVideNode *node);
    void visit(const ZuVideNode *node, const DeclaredPlace &place);
    void add(ZuVideNode *node);

    DeclaredPlaces m_places;
    QList<ZuVideNode *> m_lstReplaced;
    QList<ZuVideNode *> m_lstTouched;
    QSet<const ZuVideNode *> m_setMoving;
    QSet<const ZuVideNode *> m_setVisited;
    QList<ZuVideNode *> m_lstGoing;
    QSet<const ZuVideNode *> m_setGoing;
};
