#include "dialoguseraccesslevel.h"

#include <QCheckBox>

DialogUserAccessLevel::DialogUserAccessLevel(quint32 mask, quint32 accessLevel, QWidget *parent)
    : DialogAccessLevel(mask, parent)
{
    constexpr int semanticChange = 4; // does not depend on the user
    disableBoxes(accessLevel & ~(1U << semanticChange));
    boxes().at(semanticChange)->hide();
}

#include "moc_dialoguseraccesslevel.cpp"
