#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"

#include <QList>

/// The parts of instances whose declarations have another place in their type since its file was
/// changed elsewhere. They move along, with all that was entered in them.
class MovedParts
{
public:
    /// Before the types are applied: what they make anew at the other places is not the user's.
    MovedParts();

    [[nodiscard]] bool isEmpty() const { return m_lstMoved.isEmpty(); }
    /// After that.
    void move() const;

private:
    struct Moved
    {
        UaNodeId part;
        UaNodeId holder; ///< the instance of the type
        QList<UaQualifiedName> path; ///< from there to the new place
    };

    QList<Moved> m_lstMoved;
};
