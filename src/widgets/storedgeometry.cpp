/*
 * Restores a window's geometry on construction and saves it on destruction, writing it only if it
 * changed; the window must outlive this object, whose destructor still asks it.
 */
#include "storedgeometry.h"

#include "core/quorvanesettings.h"

#include <QWidget>

StoredGeometry::StoredGeometry(QWidget *window, const QString &group, const QString &key)
    : m_pWindow(window)
    , m_strKey(group + u'/' + key)
{
    window->restoreGeometry(SettingsStore().value(m_strKey).toByteArray());
}

StoredGeometry::~StoredGeometry()
{
    SettingsStore settings;
    const QByteArray geometry = m_pWindow->saveGeometry();
    if (settings.value(m_strKey).toByteArray() != geometry)
        settings.setValue(m_strKey, geometry);
}
