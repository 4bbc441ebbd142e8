#include "dialogaccesslevel.h"

using namespace Qt::StringLiterals;

static QStringList accessLevelLabels()
{
    return { u"CurrentRead"_s,    u"CurrentWrite"_s, u"HistoryRead"_s,   u"HistoryWrite"_s,
             u"SemanticChange"_s, u"StatusWrite"_s,  u"TimestampWrite"_s };
}

DialogAccessLevel::DialogAccessLevel(quint32 mask, QWidget *parent)
    : DialogMask(u"AccessLevel"_s, accessLevelLabels(), mask, parent)
{}

#include "moc_dialogaccesslevel.cpp"
