/*
 * A line edit for a quint32 that keeps no number beside its text: each question parses the text
 * again.
 */
#include "dialogwidgetnumber.h"

#include "widgets/fieldstyle.h"

DialogWidgetNumber::DialogWidgetNumber(quint32 value, QWidget *parent)
    : QLineEdit(QString::number(value), parent)
{
    // Connected after the base class has set the first text, which comes from a quint32 and needs
    // no check.
    connect(this, &QLineEdit::textChanged, this,
            [this] { FieldStyle::showValidity(this, isValid()); });
}

quint32 DialogWidgetNumber::number() const
{
    return text().toUInt();
}

void DialogWidgetNumber::setNumber(qint64 number)
{
    setText(QString::number(number));
}

bool DialogWidgetNumber::isValid() const
{
    bool isNumber = false;
    text().toUInt(&isNumber);
    return isNumber;
}

#include "moc_dialogwidgetnumber.cpp"
