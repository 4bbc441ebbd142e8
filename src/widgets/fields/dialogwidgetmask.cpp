/*
 * Holds a bit mask and shows it in a line edit beside a button for a dialog. setNewMask() only
 * shows a mask, and sltSetMask() also emits it. Typed text goes through sltMaskTextChanged(),
 * which takes over only numbers within m_iAllBits.
 */
#include "dialogwidgetmask.h"

#include "widgets/fieldstyle.h"

#include <QLineEdit>
#include <QPushButton>

#include <utility>

DialogWidgetMask::DialogWidgetMask(quint32 mask, quint32 allBits, QWidget *parent)
    : QWidget(parent)
    , m_iMask(mask)
    , m_iAllBits(allBits)
    , m_pText(new QLineEdit(QString::number(mask)))
{
    QPushButton *button = FieldStyle::newDialogButton();
    FieldStyle::layOutRow(this, { m_pText, button });
    setFocusProxy(m_pText);
    connect(m_pText, &QLineEdit::textEdited, this, &DialogWidgetMask::sltMaskTextChanged);
    connect(button, &QPushButton::clicked, this, [this] { sltButtonClicked(); });
}

void DialogWidgetMask::setNewMask(quint32 mask)
{
    m_iMask = mask;
    FieldStyle::showText(m_pText, getMaskText());
    FieldStyle::showValidity(m_pText, true);
}

void DialogWidgetMask::sltSetMask(quint32 mask)
{
    setNewMask(mask);
    emit sigMaskChanged(int(mask));
}

QString DialogWidgetMask::getMaskText() const
{
    return QString::number(m_iMask);
}

void DialogWidgetMask::sltMaskTextChanged(const QString &text)
{
    bool isNumber = true;
    const qint64 number = text.isEmpty() ? 0 : text.toLongLong(&isNumber);
    // A negative number stands for its 32 bits: "-1" becomes 0xFFFFFFFF. If all bits are 0xFF, it
    // is refused, and so is 256.
    const bool isMask = isNumber
        && (std::in_range<quint32>(number) || std::in_range<qint32>(number))
        && (quint32(number) & ~m_iAllBits) == 0;
    if (isMask)
        m_iMask = quint32(number);
    // The names that a subclass shows are no number, but may stand there.
    FieldStyle::showValidity(m_pText, isMask || text == getMaskText());
    emit sigMaskChanged(int(m_iMask));
}

#include "moc_dialogwidgetmask.cpp"
