#include "dialogwidgetdatetime.h"

#include <QClipboard>
#include <QGuiApplication>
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
    lineEdit()->installEventFilter(this);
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
    if (event->matches(QKeySequence::Paste) && pasteDateTime())
        return;
    const QChar typed = event->text().isEmpty() ? QChar() : event->text().front();
    if (typed == u'-' && m_strDigits.size() == 4)
        typeYear();
    if (typed.isDigit() && m_strDigits.isEmpty())
        m_beforeDigits = dateTime();
    m_strDigits = typed.isDigit() ? m_strDigits + typed : QString();
    if (typed.isDigit() && lineEdit()->selectedText() == text())
        setSelectedSection(YearSection);
    // A section that is complete selects the next one, which a separator would then skip.
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        pressEnter(event);
    else if (!"- :."_L1.contains(typed) || !lineEdit()->hasSelectedText())
        QDateTimeEdit::keyPressEvent(event);
}

/// Which signals a change even when there is none, and would make a time of no time.
void DialogWidgetDateTime::pressEnter(QKeyEvent *event)
{
    const QDateTime before = QDateTimeEdit::dateTime();
    QSignalBlocker blocked(this);
    QDateTimeEdit::keyPressEvent(event);
    blocked.unblock();
    if (QDateTimeEdit::dateTime() != before)
        emit dateTimeChanged(QDateTimeEdit::dateTime());
}

bool DialogWidgetDateTime::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress)
        m_strDigits.clear();
    return QDateTimeEdit::eventFilter(watched, event);
}

/// The line edit only takes text of exactly its own form, and only in place of all it has.
bool DialogWidgetDateTime::pasteDateTime()
{
    const QString text = QGuiApplication::clipboard()->text().trimmed();
    QDateTime dateTime = QDateTime::fromString(text + u'Z', Qt::ISODateWithMs);
    if (!dateTime.isValid()) // it names a zone itself, or no time
        dateTime = QDateTime::fromString(text, Qt::ISODateWithMs);
    if (!dateTime.isValid() || isReadOnly())
        return false;
    if (dateTime.timeSpec() == Qt::LocalTime)
        dateTime.setTimeSpec(Qt::UTC);
    QDateTimeEdit::setDateTime(dateTime.toUTC());
    return true;
}

/// Only a whole date has four digits before a dash, wherever the click was that began it.
void DialogWidgetDateTime::typeYear()
{
    setDateTime(m_beforeDigits);
    setSelectedSection(YearSection);
    for (const QChar digit : std::as_const(m_strDigits)) {
        QKeyEvent press(QEvent::KeyPress, Qt::Key_0 + digit.digitValue(), Qt::NoModifier, digit);
        QDateTimeEdit::keyPressEvent(&press);
    }
}

void DialogWidgetDateTime::sltDateTimeChanged()
{
    if (!m_bSetting)
        m_unchanged.reset();
}

#include "moc_dialogwidgetdatetime.cpp"
