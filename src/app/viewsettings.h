#pragma once

#include <QSettings>

/// Which docks accompany one of the central views.
class ViewSettings
{
public:
    [[nodiscard]] static ViewSettings withoutDocks();

    [[nodiscard]] bool viewAttributes() const { return m_bViewAttributes; }
    void setViewAttributes(bool visible) { m_bViewAttributes = visible; }
    /// The small window with an overview of the model.
    [[nodiscard]] bool viewSmallWindow() const { return m_bViewSmallWindow; }
    void setViewSmallWindow(bool visible) { m_bViewSmallWindow = visible; }

    bool operator==(const ViewSettings &other) const = default;

private:
    bool m_bViewAttributes = true;
    bool m_bViewSmallWindow = true;
};

void writeViewSettings(QSettings &settings, const QString &group, const ViewSettings &value);
/// What was never written stays as it is.
void readViewSettings(QSettings &settings, const QString &group, ViewSettings &value);
