/*
 * Puts the subclass's content above the buttons and sets up the stored geometry after both.
 */
#include "dialogbase.h"

#include "widgets/buttonrow.h"

#include <QVBoxLayout>

void DialogBase::initLayout(const QString &group, const QString &key)
{
    auto *layout = new QVBoxLayout(this);
    createLayout(layout);
    addButtonRow(this, layout);
    m_geometry.emplace(this, group, key);
}

#include "moc_dialogbase.cpp"
