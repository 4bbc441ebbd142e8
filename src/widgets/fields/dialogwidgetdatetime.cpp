#include "dialogwidgetdatetime.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QScopedValueRollback>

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

void DialogWidgetDateTime::keyPressEvent(QKeyEvent *event)
{
    const QChar typed = event->text().isEmpty() ? QChar() : event->text().front();
    if (typed.isDigit() && lineEdit()->selectedText() == text())
        setSelectedSection(YearSection);
    // A section that is complete selects the next one, which a separator would then skip.
    if (!"- :."_L1.contains(typed) || !lineEdit()->hasSelectedText())
        QDateTimeEdit::keyPressEvent(event);
}

void DialogWidgetDateTime::sltDateTimeChanged()
{
    if (!m_bSetting)
        m_unchanged.reset();
}

#include "moc_dialogwidgetdatetime.cpp"
