/*
 * Edits the two limits of a range as text in two line edits, with no other state. Two static tests
 * sort each text into number, empty or wrong, and the marking, isValid() and hasWrongText() build
 * on them. Typing emits edited(), while setRange() and clear() only renew the marking.
 */
#include "dialogwidgetrange.h"

#include "core/textforms.h"
#include "widgets/fieldstyle.h"

#include <QFormLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

static bool holdsNumber(const QLineEdit *edit)
{
    bool isNumber = false;
    edit->text().toDouble(&isNumber);
    return isNumber;
}

static bool holdsWrongText(const QLineEdit *edit)
{
    // An empty text is not marked, yet it is no number: with an empty low limit and "5" as the
    // high one, isValid() and hasWrongText() are both false.
    return !edit->text().isEmpty() && !holdsNumber(edit);
}

DialogWidgetRange::DialogWidgetRange(QWidget *parent)
    : QWidget(parent)
    , m_pLow(new QLineEdit)
    , m_pHigh(new QLineEdit)
{
    m_pLow->setObjectName("low"_L1);
    m_pHigh->setObjectName("high"_L1);
    QFormLayout *form = FieldStyle::layOutForm(this);
    form->addRow(tr("Low"), m_pLow);
    form->addRow(tr("High"), m_pHigh);
    setFocusProxy(m_pLow);
    for (QLineEdit *limit : { m_pLow, m_pHigh }) {
        connect(limit, &QLineEdit::textEdited, this, &DialogWidgetRange::edited);
        // The pointer is captured by value, as the loop variable is gone when the signal comes.
        connect(limit, &QLineEdit::textChanged, this,
                [limit] { FieldStyle::showValidity(limit, !holdsWrongText(limit)); });
    }
}

UaRange DialogWidgetRange::range() const
{
    return { m_pLow->text().toDouble(), m_pHigh->text().toDouble() };
}

void DialogWidgetRange::setRange(const UaRange &range)
{
    m_pLow->setText(TextForms::fromNumber(range.low()));
    m_pHigh->setText(TextForms::fromNumber(range.high()));
}

void DialogWidgetRange::clear()
{
    m_pLow->clear();
    m_pHigh->clear();
}

bool DialogWidgetRange::isBlank() const
{
    return m_pLow->text().isEmpty() && m_pHigh->text().isEmpty();
}

bool DialogWidgetRange::isValid() const
{
    const UaRange limits = range();
    // Equal limits pass, such as 5 and 5.
    return holdsNumber(m_pLow) && holdsNumber(m_pHigh) && !(limits.high() < limits.low());
}

bool DialogWidgetRange::hasWrongText() const
{
    return holdsWrongText(m_pLow) || holdsWrongText(m_pHigh);
}

#include "moc_dialogwidgetrange.cpp"
