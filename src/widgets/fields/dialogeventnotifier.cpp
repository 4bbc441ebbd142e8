#include "dialogeventnotifier.h"

using namespace Qt::StringLiterals;

static QStringList eventNotifierLabels()
{
    return { u"Subscribe To Events"_s, u"Reserved"_s, u"HistoryRead"_s, u"HistoryWrite"_s };
}

DialogEventNotifier::DialogEventNotifier(quint32 mask, QWidget *parent)
    : DialogMask(u"EventNotifier"_s, eventNotifierLabels(), mask, parent)
{
    constexpr quint32 reserved = 0x02;
    disableBoxes(~reserved);
}

#include "moc_dialogeventnotifier.cpp"
