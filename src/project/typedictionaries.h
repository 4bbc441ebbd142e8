#pragma once

#include <QtGlobal>

class QString;

/// The descriptions of a model's data types for other programs: variables of the model, and files
/// beside it.
namespace TypeDictionaries {

/// The model's path has no suffix. False when a file can't be written. While data types are missing
/// there is nothing to write: the files stay, and the variables are empty until completeModels().
[[nodiscard]] bool save(const QString &modelPath, quint16 namespaceIndex);

/// Once models were loaded: fills the variables that had to stay empty, for exports and templates.
/// That marks no model, since saving does the same.
void completeModels();

} // namespace TypeDictionaries
