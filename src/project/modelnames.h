#pragma once

#include <QString>

/// What the name of a new model proposes for its file and its namespace.
namespace ModelNames {

/// Holds only what XML tools take in a namespace name.
[[nodiscard]] QString proposedUri(const QString &modelName);
/// In lower case, without blanks.
[[nodiscard]] QString proposedFileName(const QString &modelName);

/// With ".ua" at the end, once.
[[nodiscard]] QString withSuffix(const QString &fileName);
[[nodiscard]] QString withoutSuffix(const QString &fileName);

} // namespace ModelNames
