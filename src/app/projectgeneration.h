#pragma once

class QString;

/// Generates the code of a project without a window.
namespace ProjectGeneration {

/// False when something of it is missing or could not be generated; the user is told.
[[nodiscard]] bool run(const QString &projectFile);

} // namespace ProjectGeneration
