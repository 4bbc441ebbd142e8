/*
 * Keeps the three boxes of a row consistent: ticking one also ticks the narrower categories it
 * covers, and unticking one also unticks the wider ones that would grant it. implies() holds that
 * order, and setChecked() applies it for clicks and for calls alike.
 */
#include "dialogwidgetnodeaccessinfosinglepermission.h"

#include <QCheckBox>
#include <QGridLayout>

DialogWidgetNodeAccessInfoSinglePermission::DialogWidgetNodeAccessInfoSinglePermission(
    bool ownerIsInGroup, QGridLayout *grid)
    : QObject(grid)
    , m_bOwnerIsInGroup(ownerIsInGroup)
{
    // The caller must have begun this row already, or the boxes land in the one before.
    const int row = grid->rowCount() - 1;
    for (const UserCategory category : categories) {
        m_boxes[category] = new QCheckBox;
        grid->addWidget(box(category), row, 1 + category);
        connect(box(category), &QCheckBox::clicked, this,
                [this, category](bool checked) { sltToggled(category, checked); });
    }
}

void DialogWidgetNodeAccessInfoSinglePermission::setChecked(UserCategory category, bool checked)
{
    for (const UserCategory another : categories) {
        // With the owner in the group, unticking Owner clears Group and Other; otherwise Group
        // keeps its tick.
        if (checked ? implies(category, another) : implies(another, category))
            box(another)->setChecked(checked);
    }
}

void DialogWidgetNodeAccessInfoSinglePermission::sltToggled(UserCategory category, bool checked)
{
    setChecked(category, checked);
    emit checkBoxToggled();
}

bool DialogWidgetNodeAccessInfoSinglePermission::implies(UserCategory wide,
                                                         UserCategory narrow) const
{
    return wide == narrow || wide == Other
        || (m_bOwnerIsInGroup && wide == Group && narrow == Owner);
}

#include "moc_dialogwidgetnodeaccessinfosinglepermission.cpp"
