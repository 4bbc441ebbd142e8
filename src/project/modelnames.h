#pragma once

#include <QStringList>

/// Names for the files and namespaces of models.
namespace ModelNames {

/// Holds only what XML tools take in a namespace name.
[[nodiscard]] QString proposedUri(const QString &modelName);
/// In lower case, without blanks and slashes.
[[nodiscard]] QString proposedFileName(const QString &modelName);

/// With ".ua" at the end, once.
[[nodiscard]] QString withSuffix(const QString &fileName);
[[nodiscard]] QString withoutSuffix(const QString &fileName);
/// The path with ".ua", or with "-2.ua", "-3.ua" and so on while a model there would replace files.
[[nodiscard]] QString freeModelFile(const QString &basePath);
/// The names of the files that a model with this file would replace: that and the type dictionaries
/// beside it, as far as they exist.
[[nodiscard]] QStringList takenNames(const QString &fileName);

} // namespace ModelNames
