/*
 * Edits a GUID as text. Typing, setValue() and the button all change the text, which runs
 * sltEdited() to mark the field and emit valueChanged(). The GUID is not stored but parsed from
 * the text at each call.
 */
#include "dialogwidgetguid.h"

#include "core/textforms.h"
#include "widgets/fieldstyle.h"

#include <QLineEdit>
#include <QPushButton>

DialogWidgetGuid::DialogWidgetGuid(QWidget *parent)
    : QWidget(parent)
    , m_pText(new QLineEdit)
{
    auto *generate = new QPushButton(tr("Generate"));
    // Else Enter in a dialog could press it and replace the GUID.
    generate->setAutoDefault(false);
    FieldStyle::layOutRow(this, { m_pText, generate });
    setFocusProxy(m_pText);
    connect(m_pText, &QLineEdit::textChanged, this, &DialogWidgetGuid::sltEdited);
    connect(generate, &QPushButton::clicked, this, [this] { setValue(QUuid::createUuid()); });
}

DialogWidgetGuid::DialogWidgetGuid(const QUuid &value, QWidget *parent)
    : DialogWidgetGuid(parent)
{
    setValue(value);
}

QUuid DialogWidgetGuid::value() const
{
    return TextForms::toGuid(m_pText->text());
}

void DialogWidgetGuid::setValue(const QUuid &value)
{
    m_pText->setText(value.toString());
}

bool DialogWidgetGuid::isValid() const
{
    const QString text = m_pText->text();
    // Null also stands for a text that is no GUID, so the null GUID is told by its text.
    return !value().isNull() || text.isEmpty() || text == QUuid().toString()
        || text == QUuid().toString(QUuid::WithoutBraces);
}

void DialogWidgetGuid::sltEdited()
{
    FieldStyle::showValidity(m_pText, isValid());
    emit valueChanged();
}

#include "moc_dialogwidgetguid.cpp"
