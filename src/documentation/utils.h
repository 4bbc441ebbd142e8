#pragma once

#include <QString>

#include <memory>

namespace NodeDocumentation {

class NodeDocumentation;

/// Writes and reads the stored text form of a documentation.
class Utils
{
public:
    [[nodiscard]] static QString toString(const NodeDocumentation *documentation);
    /// Null for a text without content.
    [[nodiscard]] static std::unique_ptr<NodeDocumentation> fromString(const QString &text);
};

} // namespace NodeDocumentation
