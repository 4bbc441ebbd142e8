/*
 * Holds a URL as text and checks it at each change: a text that does not parse or has no scheme
 * gets a tool tip and the mark for invalid text.
 */
#include "dialogwidgeturl.h"

#include "widgets/fieldstyle.h"

#include <QLineEdit>
#include <QUrl>

DialogWidgetUrl::DialogWidgetUrl(QWidget *parent)
    : QWidget(parent)
    , m_pText(new QLineEdit)
{
    FieldStyle::layOutRow(this, { m_pText });
    setFocusProxy(m_pText);
    connect(m_pText, &QLineEdit::textChanged, this, &DialogWidgetUrl::sltUrlModified);
}

DialogWidgetUrl::DialogWidgetUrl(const QString &url, QWidget *parent)
    : DialogWidgetUrl(parent)
{
    // The other constructor has connected the slot by now, so this first URL is checked too.
    setUrl(url);
}

QString DialogWidgetUrl::url() const
{
    return FieldStyle::enteredName(m_pText);
}

void DialogWidgetUrl::setUrl(const QString &url)
{
    FieldStyle::showText(m_pText, url);
}

void DialogWidgetUrl::sltUrlModified()
{
    // An empty text is not a valid QUrl; "folder/file" is valid but relative.
    const QUrl parsed(url());
    QString fault;
    if (!parsed.isValid())
        fault = tr("Url is not valid");
    else if (parsed.isRelative())
        fault = tr("Url is not absolute");
    setToolTip(fault);
    FieldStyle::showValidity(m_pText, fault.isEmpty());
}

#include "moc_dialogwidgeturl.cpp"
