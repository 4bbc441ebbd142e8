#pragma once

/// For how many milliseconds the status bar shows a text.
namespace StatusTime {

constexpr int UntilNext = 0; ///< until there is another one
constexpr int Short = 1000; ///< for what has just ended
constexpr int Long = 10000; ///< for the answer to a command

} // namespace StatusTime
