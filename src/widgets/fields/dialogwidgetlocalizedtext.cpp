#include "dialogwidgetlocalizedtext.h"

#include "widgets/fieldstyle.h"

#include <QLineEdit>

using namespace Qt::StringLiterals;

DialogWidgetLocalizedText::DialogWidgetLocalizedText(QWidget *parent)
    : QWidget(parent)
    , m_pLocale(new QLineEdit(UaLocalizedText::defaultLocale))
    , m_pText(new QLineEdit)
{
    m_pLocale->setObjectName("locale"_L1);
    m_pLocale->setAccessibleName(tr("Locale"));
    m_pLocale->setFixedWidth(fontMetrics().horizontalAdvance(u" en-US  "_s));
    m_pText->setObjectName("text"_L1);
    FieldStyle::allowLongText(m_pText);
    FieldStyle::layOutRow(this, { m_pLocale, m_pText });
    setFocusProxy(m_pText);

    connect(m_pText, &QLineEdit::textEdited, this, &DialogWidgetLocalizedText::textEdited);
    connect(m_pText, &QLineEdit::textChanged, this, &DialogWidgetLocalizedText::textChanged);
    connect(m_pLocale, &QLineEdit::textEdited, this, &DialogWidgetLocalizedText::localeEdited);
    connect(m_pLocale, &QLineEdit::textEdited, this, [this] { emit textEdited(text()); });
}

UaLocalizedText DialogWidgetLocalizedText::localizedText() const
{
    return { text(), locale() };
}

void DialogWidgetLocalizedText::setLocalizedText(const UaLocalizedText &text)
{
    setLocale(text.locale());
    setText(text.text());
}

QString DialogWidgetLocalizedText::text() const
{
    return m_pText->text();
}

void DialogWidgetLocalizedText::setText(const QString &text)
{
    FieldStyle::showText(m_pText, text);
}

QString DialogWidgetLocalizedText::locale() const
{
    return m_pLocale->text();
}

void DialogWidgetLocalizedText::setLocale(const QString &locale)
{
    FieldStyle::showText(m_pLocale, locale);
}

void DialogWidgetLocalizedText::setCompleter(QCompleter *completer)
{
    m_pText->setCompleter(completer);
}

void DialogWidgetLocalizedText::setPlaceholderText(const QString &text)
{
    m_pText->setPlaceholderText(text);
}

#include "moc_dialogwidgetlocalizedtext.cpp"
