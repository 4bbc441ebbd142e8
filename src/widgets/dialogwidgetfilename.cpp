#include "dialogwidgetfilename.h"

#include "widgets/fieldstyle.h"

#include <QDir>
#include <QFileDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

DialogWidgetFilename::DialogWidgetFilename(const QString &name, QWidget *parent)
    : QWidget(parent)
    , m_strName(name)
    , m_pLineEdit(new QLineEdit(name))
{
    QPushButton *button = FieldStyle::newDialogButton();
    auto *row = new QWidget;
    FieldStyle::layOutRow(row, { m_pLineEdit, button });
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(FieldStyle::spacing);
    layout->addWidget(row);
    connect(m_pLineEdit, &QLineEdit::textChanged, this, &DialogWidgetFilename::sigFileChanged);
    connect(button, &QPushButton::clicked, this, [this] { sltButtonClicked(); });
}

QString DialogWidgetFilename::filename() const
{
    return QDir::cleanPath(QDir::fromNativeSeparators(FieldStyle::enteredName(m_pLineEdit)));
}

void DialogWidgetFilename::setFilename(const QString &name)
{
    m_pLineEdit->setText(name);
}

bool DialogWidgetFilename::hasFocus() const
{
    return QWidget::hasFocus() || m_pLineEdit->hasFocus();
}

void DialogWidgetFilename::setColor(Qt::GlobalColor color)
{
    FieldStyle::setTextColor(m_pLineEdit, color);
}

void DialogWidgetFilename::setDefaultColor()
{
    FieldStyle::setTextColor(m_pLineEdit, {});
}

void DialogWidgetFilename::sltButtonClicked()
{
    const QString path = QFileDialog::getOpenFileName(this, tr("Open File:"), m_strName);
    if (path.isEmpty())
        return;
    m_pLineEdit->setText(path);
    emit sigFileChanged(path); // the file may have changed when the name has not
}

void DialogWidgetFilename::focusInEvent(QFocusEvent *event)
{
    m_pLineEdit->setFocus(Qt::OtherFocusReason);
    emit sigFocus();
    QWidget::focusInEvent(event);
}

#include "moc_dialogwidgetfilename.cpp"
