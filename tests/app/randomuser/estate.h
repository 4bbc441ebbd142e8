#pragma once

#include <QList>

class QDir;

/// Gives the open greenhouse project subtypes with overrides, a placeholder and a state machine,
/// and a model "estate" above the others with their instances, in which values were entered.
void addEstate(const QDir &folder);

/// The indexes of the models with those types and instances, while the project has them.
[[nodiscard]] QList<int> estateModels();
