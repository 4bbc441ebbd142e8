#pragma once

#include "services/checks/childnames.h"

/// Tells whether an edit lets a type need a part of its own type, at any depth or by way of other
/// types, so that no instance had an end. What was so before is no obstacle.
class EndlessPart
{
    Q_DECLARE_TR_FUNCTIONS(EndlessPart)

public:
    /// For children that a type or declaration will have, and the supertype that the type will
    /// have. As a sentence; empty when there is none.
    [[nodiscard]] static QString obstacle(ZuVideNode *parent, ZuVideNode *supertype,
                                          const QList<PlannedChild> &children);
};
