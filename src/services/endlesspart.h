#pragma once

#include "services/childnames.h"

/// Tells whether an edit lets a type need a part of its own type, so that no instance had an end.
/// What was so before is no obstacle.
class EndlessPart
{
    Q_DECLARE_TR_FUNCTIONS(EndlessPart)

public:
    /// For children that the type will have, and the supertype that it will have. As a sentence;
    /// empty when there is none, as for any other parent than a type.
    [[nodiscard]] static QString obstacle(ZuVideNode *parent, ZuVideNode *supertype,
                                          const QList<PlannedChild> &children);
};
