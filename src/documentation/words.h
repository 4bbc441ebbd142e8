#pragma once

#include <QStringList>

namespace NodeDocumentation {

/// The pieces of a text between its white space.
[[nodiscard]] QStringList splitWords(const QString &text);

} // namespace NodeDocumentation
