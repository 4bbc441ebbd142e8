#pragma once

#include <QString>

/// Makes the folder the home and the place for temporary files, and has the kernel refuse this
/// process to write anywhere else or to start a program. Call it before there are threads. False
/// when the kernel has no Landlock.
[[nodiscard]] bool confineProcessTo(const QString &folder);
