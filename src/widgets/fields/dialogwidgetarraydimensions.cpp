#include "dialogwidgetarraydimensions.h"

#include "widgets/fieldstyle.h"

#include <QLineEdit>

#include <optional>

static std::optional<QList<quint32>> dimensionsOf(const QString &text)
{
    QList<quint32> dimensions;
    for (const QString &part : text.split(u';', Qt::SkipEmptyParts)) {
        bool isNumber = false;
        dimensions.append(part.toUInt(&isNumber));
        if (!isNumber)
            return std::nullopt;
    }
    return dimensions;
}

DialogWidgetArrayDimensions::DialogWidgetArrayDimensions(QWidget *parent)
    : QWidget(parent)
    , m_pText(new QLineEdit)
{
    FieldStyle::layOutRow(this, { m_pText });
    setFocusProxy(m_pText);
    connect(m_pText, &QLineEdit::textChanged, this, &DialogWidgetArrayDimensions::sltTextChanged);
}

DialogWidgetArrayDimensions::DialogWidgetArrayDimensions(const QList<quint32> &dimensions,
                                                         QWidget *parent)
    : DialogWidgetArrayDimensions(parent)
{
    setArrayDimensions(dimensions);
}

QList<quint32> DialogWidgetArrayDimensions::arrayDimensions() const
{
    return dimensionsOf(m_pText->text()).value_or(QList<quint32>());
}

void DialogWidgetArrayDimensions::setArrayDimensions(const QList<quint32> &dimensions)
{
    QStringList parts;
    for (const quint32 dimension : dimensions)
        parts.append(QString::number(dimension));
    m_pText->setText(parts.join(u';'));
}

bool DialogWidgetArrayDimensions::isValid() const
{
    return dimensionsOf(m_pText->text()).has_value();
}

QString DialogWidgetArrayDimensions::text() const
{
    return m_pText->text();
}

void DialogWidgetArrayDimensions::setText(const QString &text)
{
    m_pText->setText(text);
}

void DialogWidgetArrayDimensions::sltTextChanged()
{
    FieldStyle::showFault(m_pText,
                          isValid() ? QString()
                                    : tr("\"%1\" is no list of lengths, such as 3;4.").arg(text()));
    if (isValid())
        emit sigArrayDimensionsChanged(arrayDimensions());
}

#include "moc_dialogwidgetarraydimensions.cpp"
