/*
 * Puts a narrow locale field before a text field and treats both as one localized text. An edit by
 * the user in either field emits textEdited(), while textChanged() follows the text field alone,
 * also when a setter changes it. The locale is checked at each change, but a wrong one is only
 * marked, and locale() still returns it.
 */
#include "dialogwidgetlocalizedtext.h"

#include "widgets/fieldstyle.h"

#include <QLineEdit>
#include <QRegularExpression>
#include <QShortcut>

using namespace Qt::StringLiterals;

/// A language, and often a country: "en", "de-AT". None is allowed, too.
static bool isLocale(const QString &text)
{
    // "de-AT" is "de" and one further part "-AT", and "en_US" passes as well. "en-" fails, since a
    // separator needs one to eight characters after it.
    static const QRegularExpression form(u"\\A([A-Za-z]{1,8}([-_][A-Za-z0-9]{1,8})*)?\\z"_s);
    return form.match(text).hasMatch();
}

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
    // Tab does not stop there, forwards or backwards: what is typed next is seldom a locale.
    m_pLocale->setFocusPolicy(Qt::ClickFocus);
    // Works while the focus is in one of the two fields, so that several of these widgets in a
    // window do not compete for the keys. The reason makes the line edit select the whole locale,
    // ready to be replaced.
    new QShortcut(
        Qt::ALT | Qt::Key_Up, this, [this] { m_pLocale->setFocus(Qt::TabFocusReason); },
        Qt::WidgetWithChildrenShortcut);

    connect(m_pText, &QLineEdit::textEdited, this, &DialogWidgetLocalizedText::textEdited);
    connect(m_pText, &QLineEdit::textChanged, this, &DialogWidgetLocalizedText::textChanged);
    connect(m_pLocale, &QLineEdit::textChanged, this, &DialogWidgetLocalizedText::sltLocaleChanged);
    connect(m_pLocale, &QLineEdit::textEdited, this, &DialogWidgetLocalizedText::localeEdited);
    // The argument is the text even though the locale was edited.
    connect(m_pLocale, &QLineEdit::textEdited, this, [this] { emit textEdited(text()); });
}

UaLocalizedText DialogWidgetLocalizedText::localizedText() const
{
    return { text(), locale() };
}

void DialogWidgetLocalizedText::setLocalizedText(const UaLocalizedText &text)
{
    // The locale goes first, so that a receiver of textChanged() already finds the new one.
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
    return FieldStyle::enteredName(m_pLocale);
}

void DialogWidgetLocalizedText::setLocale(const QString &locale)
{
    FieldStyle::showText(m_pLocale, locale);
}

void DialogWidgetLocalizedText::sltLocaleChanged()
{
    const QString text = locale();
    FieldStyle::showFault(
        m_pLocale,
        isLocale(text) ? QString() : tr("\"%1\" is no locale, such as en or de-AT.").arg(text));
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
