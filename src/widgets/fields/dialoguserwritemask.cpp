#include "dialoguserwritemask.h"

#include <QCheckBox>

using namespace Qt::StringLiterals;

DialogUserWriteMask::DialogUserWriteMask(quint32 mask, quint32 writeMask, QWidget *parent)
    : DialogWriteMask(mask, parent)
{
    setWindowTitle(u"UserWriteMask"_s);
    disableBoxes(writeMask);
    for (QCheckBox *box : boxes()) {
        if (!box->isEnabled())
            box->setChecked(false);
    }
}

#include "moc_dialoguserwritemask.cpp"
