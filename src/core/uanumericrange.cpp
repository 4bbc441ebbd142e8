/*
 * Parses, prints and checks a range written as "5" or "2:7"; two bounds must ascend, and a single
 * index has its own setter.
 */
#include "uanumericrange.h"

#include <QStringList>

using namespace Qt::StringLiterals;

UaNumericRange UaNumericRange::fromString(const QString &text)
{
    const QStringList parts = text.split(u':');
    bool lowerOk = false;
    bool upperOk = false;
    const qint64 lower = parts.first().toLongLong(&lowerOk);
    const qint64 upper = parts.last().toLongLong(&upperOk);
    // Only the outer parts are parsed, so "1:2:3" has to be refused by its number of parts.
    if (parts.size() > 2 || !lowerOk || !upperOk)
        return {};

    UaNumericRange range;
    if (parts.size() == 1)
        range.setSingleValue(lower); // setBounds() refuses equal bounds
    else
        range.setBounds(lower, upper);
    // Still the null range for "7:3" or "5:5", which setBounds() refuses.
    return range;
}

QString UaNumericRange::toString() const
{
    if (m_iLower == m_iUpper)
        return QString::number(m_iLower);
    return u"%1:%2"_s.arg(m_iLower).arg(m_iUpper);
}

bool UaNumericRange::setBounds(qint64 lower, qint64 upper)
{
    if (lower >= upper)
        return false;
    m_iLower = lower;
    m_iUpper = upper;
    return true;
}

void UaNumericRange::setSingleValue(qint64 value)
{
    m_iLower = value;
    m_iUpper = value;
}
