#pragma once

#include <QDialog>

class QBoxLayout;

/// A dialog with OK and Cancel that comes back with the size and at the place that it had.
class DialogBase : public QDialog
{
    Q_OBJECT

public:
    ~DialogBase() override;

protected:
    /// The key of the settings, with its group, under which the geometry is stored.
    DialogBase(const QString &geometryKey, QWidget *parent);

    /// Ends the constructor of a subclass: only then can createLayout() reach that.
    void initLayout();
    /// What stands above the buttons. A stored geometry wins over a size that this sets.
    virtual void createLayout(QBoxLayout *layout) = 0;

private:
    QString m_strGeometryKey;
};
