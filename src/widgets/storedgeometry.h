#pragma once

#include <QString>

class QWidget;

/// As a member of a window: gives it the size and place that it had the last time, and stores them
/// when it goes.
class StoredGeometry
{
public:
    /// The window keeps its size when the settings have none.
    StoredGeometry(QWidget *window, const QString &group,
                   const QString &key = QStringLiteral("WindowGeometry"));
    ~StoredGeometry();
    Q_DISABLE_COPY_MOVE(StoredGeometry)

private:
    QWidget *m_pWindow;
    QString m_strKey;
};
