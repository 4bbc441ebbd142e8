#pragma once

#include <QUrl>

/// Where the program sends its users and its own questions.
namespace Addresses {

/// A text file with the newest version. The setting "AutomaticUpdate/Address" replaces it.
[[nodiscard]] QUrl update();
/// Installed beside the program.
[[nodiscard]] QUrl handbook();

} // namespace Addresses
