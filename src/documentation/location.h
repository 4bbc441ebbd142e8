#pragma once

#include <QString>

namespace NodeDocumentation {

/// The folder that holds the documentation files of the base namespace.
class Location
{
public:
    [[nodiscard]] static QString defaultLocation();
    /// From the settings; always ends with a slash.
    [[nodiscard]] static QString currentLocation();
    static void setCurrentLocation(const QString &path);
};

} // namespace NodeDocumentation
