#include "dialogwidgetdatetime.h"

#include <QScopedValueRollback>
#include <QWheelEvent>

using namespace Qt::StringLiterals;

static QDateTime earliest()
{
    return { QDate(1601, 1, 1), QTime(0, 0), Qt::UTC };
}

DialogWidgetDateTime::DialogWidgetDateTime(QWidget *parent)
    : DialogWidgetDateTime(QDateTime(), parent)
{}

DialogWidgetDateTime::DialogWidgetDateTime(const QDateTime &dateTime, QWidget *parent)
    : QDateTimeEdit(parent)
{
    setFocusPolicy(Qt::StrongFocus);
    setTimeSpec(Qt::UTC);
    setDisplayFormat(u"yyyy-MM-dd HH:mm:ss.zzz"_s);
    setDateTimeRange(earliest(), QDateTime(QDate(9999, 12, 31), QTime(23, 59, 59, 999), Qt::UTC));
    setDateTime(dateTime);
    connect(this, &QDateTimeEdit::dateTimeChanged, this, &DialogWidgetDateTime::sltDateTimeChanged);
}

QDateTime DialogWidgetDateTime::dateTime() const
{
    return m_unchanged.value_or(QDateTimeEdit::dateTime());
}

void DialogWidgetDateTime::setDateTime(const QDateTime &dateTime)
{
    const QScopedValueRollback setting(m_bSetting, true);
    m_unchanged = dateTime;
    if (!dateTime.isValid())
        QDateTimeEdit::setDateTime(earliest());
    else if (dateTime.timeSpec() == Qt::LocalTime) // from a file that names no zone
        QDateTimeEdit::setDateTime(QDateTime(dateTime.date(), dateTime.time(), Qt::UTC));
    else
        QDateTimeEdit::setDateTime(dateTime.toUTC());
}

void DialogWidgetDateTime::wheelEvent(QWheelEvent *event)
{
    if (hasFocus())
        QDateTimeEdit::wheelEvent(event);
    else
        event->ignore(); // the user scrolls the form
}

void DialogWidgetDateTime::sltDateTimeChanged()
{
    if (!m_bSetting)
        m_unchanged.reset();
}

#include "moc_dialogwidgetdatetime.cpp"
