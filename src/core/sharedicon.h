#pragma once

#include <QIcon>

/// One of the program's own pictures. Models that made an icon anew for each cell would have it
/// read and scaled at each painting, and the names of these pictures stay in Qt's cache for ever.
[[nodiscard]] QIcon sharedIcon(const QString &name);
