#include "dialogwidgetbytestring.h"

#include "core/trace.h"
#include "widgets/fieldstyle.h"

#include <QFile>
#include <QFileDialog>
#include <QGridLayout>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

DialogWidgetByteString::DialogWidgetByteString(QWidget *parent)
    : QWidget(parent)
    , m_pBase64(new QRadioButton(tr("Base64")))
    , m_pText(new QLineEdit)
{
    auto *plain = new QRadioButton(tr("Plain"));
    plain->setChecked(true);
    QPushButton *fromFile = FieldStyle::newDialogButton();
    FieldStyle::allowLongText(m_pText);

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->setSpacing(FieldStyle::spacing);
    grid->addWidget(plain, 0, 0);
    grid->addWidget(m_pBase64, 0, 1, Qt::AlignLeft);
    grid->addWidget(m_pText, 1, 0, 1, 2);
    grid->addWidget(fromFile, 1, 2);
    grid->setColumnStretch(1, 1);
    setFocusProxy(m_pText);

    connect(m_pBase64, &QRadioButton::toggled, this, &DialogWidgetByteString::sltBase64Selected);
    connect(m_pText, &QLineEdit::textChanged, this, &DialogWidgetByteString::sltTextEdited);
    connect(fromFile, &QPushButton::clicked, this, &DialogWidgetByteString::sltFromFile);
}

QByteArray DialogWidgetByteString::byteString() const
{
    return bytesInForm(m_pBase64->isChecked());
}

void DialogWidgetByteString::setByteString(const QByteArray &bytes)
{
    const QByteArray shown = m_pBase64->isChecked()
        ? bytes.toBase64()
        : bytes.left(qsizetype(qstrlen(bytes.constData())));
    {
        const QSignalBlocker noEdit(m_pText);
        FieldStyle::showText(m_pText, QString::fromLatin1(shown));
    }
    FieldStyle::showValidity(m_pText, true);
    m_unchangedBytes = bytes;
    emit byteStringEdited();
}

bool DialogWidgetByteString::isValid() const
{
    const QString text = m_pText->text();
    const QByteArray latin1 = text.toLatin1();
    if (!m_pBase64->isChecked())
        return text == QLatin1StringView(latin1);
    // Programs and files break it into lines, and nobody sees the line ends here.
    const QByteArray signs = latin1.simplified().replace(' ', "");
    return bool(QByteArray::fromBase64Encoding(signs, QByteArray::AbortOnBase64DecodingErrors));
}

void DialogWidgetByteString::sltBase64Selected(bool selected)
{
    setByteString(bytesInForm(!selected));
}

void DialogWidgetByteString::sltTextEdited()
{
    m_unchangedBytes.reset();
    FieldStyle::showValidity(m_pText, isValid());
    emit byteStringEdited();
}

void DialogWidgetByteString::sltFromFile()
{
    const QString path = QFileDialog::getOpenFileName(this, tr("Select File"));
    if (path.isEmpty())
        return;
    QFile file(path);
    if (file.open(QIODevice::ReadOnly))
        setByteString(file.readAll());
    else
        Trace::writeLine(tr("Cannot read %1: %2").arg(path, file.errorString()), Trace::Error);
}

QByteArray DialogWidgetByteString::bytesInForm(bool base64) const
{
    if (m_unchangedBytes)
        return *m_unchangedBytes;
    const QByteArray text = m_pText->text().toLatin1();
    return base64 ? QByteArray::fromBase64(text) : text;
}

#include "moc_dialogwidgetbytestring.cpp"
