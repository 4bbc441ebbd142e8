#pragma once

#include <QCoreApplication>

class ZuVideNode;

/// Tells whether a part has a narrower type than its declaration, and would lose that by an edit.
class NarrowerPart
{
    Q_DECLARE_TR_FUNCTIONS(NarrowerPart)

public:
    /// For a type of instances that gets another supertype. As a sentence; empty when there is
    /// none.
    [[nodiscard]] static QString obstacle(ZuVideNode *type, const ZuVideNode *supertype);
};
