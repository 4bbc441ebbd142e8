#pragma once

#include "widgets/storedgeometry.h"

#include <QDialog>

#include <optional>

class QBoxLayout;

/// A dialog with OK and Cancel that comes back with the size and at the place that it had.
class DialogBase : public QDialog
{
    Q_OBJECT

protected:
    using QDialog::QDialog;

    /// Ends the constructor of a subclass: only then can createLayout() reach that. The geometry
    /// is stored under this group and key of the settings.
    void initLayout(const QString &group, const QString &key);
    /// What stands above the buttons. A stored geometry wins over a size that this sets.
    virtual void createLayout(QBoxLayout *layout) = 0;

private:
    std::optional<StoredGeometry> m_geometry;
};
