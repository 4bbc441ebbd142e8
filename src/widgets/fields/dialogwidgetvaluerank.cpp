#include "dialogwidgetvaluerank.h"

using namespace Qt::StringLiterals;

DialogWidgetValueRank::DialogWidgetValueRank(QWidget *parent)
    : QComboBox(parent)
{
    addItem(u"Scalar"_s, -1);
    addItem(u"OneDimension"_s, 1);
    addItem(u"Any"_s, -2);
    addItem(u"OneOrMoreDimensions"_s, 0);
    addItem(u"ScalarOrOneDimension"_s, -3);
    for (const int valueRank : { 2, 3, 4 })
        addDimensions(valueRank);
}

int DialogWidgetValueRank::valueRank() const
{
    return currentData().toInt();
}

void DialogWidgetValueRank::setValueRank(int valueRank)
{
    if (findData(valueRank) < 0)
        addDimensions(valueRank);
    setCurrentIndex(findData(valueRank));
}

void DialogWidgetValueRank::addDimensions(int valueRank)
{
    addItem(u"%1 Dimensions"_s.arg(valueRank), valueRank);
}

#include "moc_dialogwidgetvaluerank.cpp"
