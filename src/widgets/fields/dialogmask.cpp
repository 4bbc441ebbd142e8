#include "dialogmask.h"

#include "widgets/buttonrow.h"
#include "widgets/fieldstyle.h"

#include <QCheckBox>
#include <QFormLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

#include <limits>

using namespace Qt::StringLiterals;

static QLabel *newStatusLabel()
{
    auto *label = new QLabel;
    label->setObjectName("status"_L1);
    label->setAutoFillBackground(true);
    label->setMargin(FieldStyle::spacing);
    QPalette palette;
    palette.setColor(QPalette::WindowText, Qt::black);
    palette.setColor(QPalette::Window, Qt::red);
    label->setPalette(palette);
    return label;
}

DialogMask::DialogMask(const QString &title, const QStringList &labels, quint32 mask,
                       QWidget *parent)
    : QDialog(parent)
    , m_strTitle(title)
    , m_iMask(mask)
    , m_pNumber(new QLineEdit(QString::number(mask)))
    , m_pStatus(newStatusLabel())
{
    setWindowTitle(title);
    createForm(labels);
    setCheckBoxes(mask);
    setStatus({});
    connect(m_pNumber, &QLineEdit::textEdited, this, &DialogMask::sltMaskChanged);
}

void DialogMask::accept()
{
    emit sigSendMask(m_iMask);
    reject();
}

void DialogMask::disableBoxes(quint32 limit)
{
    for (int bit = 0; bit < m_lstBoxes.size(); ++bit)
        m_lstBoxes.at(bit)->setEnabled(limit >> bit & 1);
}

void DialogMask::sltStateChanged()
{
    m_iMask &= ~bitsWithBox();
    for (int bit = 0; bit < m_lstBoxes.size(); ++bit)
        m_iMask |= quint32(m_lstBoxes.at(bit)->isChecked()) << bit;
    m_pNumber->setText(QString::number(m_iMask));
    setStatus({});
}

void DialogMask::sltMaskChanged(const QString &text)
{
    bool isNumber = true;
    const qint64 number = text.isEmpty() ? 0 : text.toLongLong(&isNumber);
    if (!isNumber || number < std::numeric_limits<qint32>::min()) {
        setStatus(tr("%1 not an Integer").arg(m_strTitle));
    } else if (number > bitsWithBox()) {
        setStatus(tr("%1 Too Large").arg(m_strTitle));
    } else {
        m_iMask = quint32(number);
        setCheckBoxes(number < 0 ? 0 : m_iMask);
        setStatus({});
    }
}

void DialogMask::createForm(const QStringList &labels)
{
    auto *numberRow = new QFormLayout;
    numberRow->addRow(m_strTitle, m_pNumber);

    auto *bitRows = new QVBoxLayout;
    bitRows->setSpacing(FieldStyle::spacing);
    for (const QString &label : labels) {
        auto *box = new QCheckBox(label);
        connect(box, &QCheckBox::toggled, this, &DialogMask::sltStateChanged);
        bitRows->addWidget(box);
        m_lstBoxes.append(box);
    }

    auto *layout = new QVBoxLayout(this);
    layout->addLayout(numberRow);
    layout->addLayout(bitRows);
    layout->addStretch();
    layout->addWidget(m_pStatus);
    m_pOk = addButtonRow(this, layout, ButtonCaptions::Plain);
}

void DialogMask::setCheckBoxes(quint32 bits)
{
    for (int bit = 0; bit < m_lstBoxes.size(); ++bit) {
        const QSignalBlocker noClick(m_lstBoxes.at(bit));
        m_lstBoxes.at(bit)->setChecked(bits >> bit & 1);
    }
}

void DialogMask::setStatus(const QString &fault)
{
    m_pStatus->setText(fault);
    m_pStatus->setVisible(!fault.isEmpty());
    m_pOk->setEnabled(fault.isEmpty()); // else it would send the digits typed before the fault
}

quint32 DialogMask::bitsWithBox() const
{
    return (1U << m_lstBoxes.size()) - 1;
}

#include "moc_dialogmask.cpp"
