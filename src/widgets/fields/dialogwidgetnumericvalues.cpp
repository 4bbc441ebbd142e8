/*
 * Edits one value or a list of values as a single line of text and converts it both ways through
 * the ValueText of the current type. The rank decides whether the text is split into parts. For
 * Strings the parts come from m_strings, which follows each change of the text. A new type or rank
 * runs the same slot as an edit, because validity depends on both.
 */
#include "dialogwidgetnumericvalues.h"

#include "widgets/fields/valuetext.h"
#include "widgets/fieldstyle.h"

#include <algorithm>

static constexpr int scalarRank = -1;

DialogWidgetNumericValues::DialogWidgetNumericValues(UaValue::ValueType type, int valueRank,
                                                     QWidget *parent)
    : QLineEdit(parent)
    , m_eType(type)
    , m_iValueRank(valueRank)
{
    FieldStyle::allowLongText(this);
    connect(this, &QLineEdit::textChanged, this, &DialogWidgetNumericValues::sltTextChanged);
}

void DialogWidgetNumericValues::setValueType(UaValue::ValueType type)
{
    m_eType = type;
    sltTextChanged();
}

void DialogWidgetNumericValues::setValueRank(int valueRank)
{
    m_iValueRank = valueRank;
    sltTextChanged();
}

UaValue DialogWidgetNumericValues::value() const
{
    const ValueText *form = ValueText::of(m_eType);
    if (!form)
        return {};
    return isList() ? form->array(parts()) : form->scalar(text());
}

void DialogWidgetNumericValues::setValue(const UaValue &value)
{
    const ValueText *form = ValueText::of(m_eType);
    // The form and the elements are stored before the text is shown, since its change signal can
    // run sltTextChanged(), which reads both.
    m_bListShown = value.arrayType() == UaValue::Array;
    m_strings.set(form && !value.isNull() ? form->texts(value) : QStringList());
    FieldStyle::showText(this, m_strings.text());
    sltTextChanged(); // the same text may have changed its form
}

QList<quint32> DialogWidgetNumericValues::arrayDimensions() const
{
    // Rank 0 counts as a list too but gives no dimensions. At rank 1 the text "1,2,3" gives { 3 }.
    if (m_iValueRank <= 0 || !isValid())
        return {};
    return { quint32(parts().size()) };
}

bool DialogWidgetNumericValues::isValid() const
{
    const ValueText *form = ValueText::of(m_eType);
    return !form || text().isEmpty() || std::ranges::all_of(parts(), form->isValid);
}

void DialogWidgetNumericValues::sltTextChanged()
{
    m_strings.change(text());
    FieldStyle::showValidity(this, isValid());
}

bool DialogWidgetNumericValues::isList() const
{
    // Rank -1 is a scalar and 0 or more a list; -2 and -3 take the form of the value that was set
    // last.
    return m_iValueRank < scalarRank ? m_bListShown : m_iValueRank > scalarRank;
}

QStringList DialogWidgetNumericValues::parts() const
{
    if (!isList())
        return { text() };
    // A comma can be part of a String, so only the numbers below are split by the text alone.
    // There, "1,,2" gives two parts.
    if (m_eType == UaValue::String)
        return m_strings.elements();
    // Tabs and line ends are between numbers that were copied from a spreadsheet.
    return text().replace(u'\t', u',').replace(u'\n', u',').split(u',', Qt::SkipEmptyParts);
}

#include "moc_dialogwidgetnumericvalues.cpp"
