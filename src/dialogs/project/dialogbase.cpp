#include "dialogbase.h"

#include "core/quorvanesettings.h"
#include "widgets/buttonrow.h"

#include <QVBoxLayout>

DialogBase::DialogBase(const QString &geometryKey, QWidget *parent)
    : QDialog(parent)
    , m_strGeometryKey(geometryKey)
{}

DialogBase::~DialogBase()
{
    SettingsStore().setValue(m_strGeometryKey, saveGeometry());
}

void DialogBase::initLayout()
{
    auto *layout = new QVBoxLayout(this);
    createLayout(layout);
    addButtonRow(this, layout);
    restoreGeometry(SettingsStore().value(m_strGeometryKey).toByteArray());
}

#include "moc_dialogbase.cpp"
