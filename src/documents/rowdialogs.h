#pragma once

#include "services/instances/instantiator.h"

class ChildrenTable;

// Each runs a dialog, and on OK adds and removes rows of the table. New rows get the namespace.

/// For the children that stand for the placeholders.
void choosePlaceholders(ChildrenTable *table, const QList<Instantiator::Placeholder> &placeholders,
                        quint16 namespaceIndex);
/// For the declarations of the supertype that a type overrides.
void chooseOverrides(ChildrenTable *table, ZuVideNode *supertype, quint16 namespaceIndex);

/// Without a dialog, for a type that gets another supertype: a row that overrides something goes on
/// doing so only where that one has a declaration of its name. Else it becomes an ordinary row.
void followWithOverrides(ChildrenTable *table, ZuVideNode *supertype);
