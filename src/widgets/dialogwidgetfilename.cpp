#include "dialogwidgetfilename.h"

#include <QApplication>
#include <QDir>
#include <QFileDialog>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QPushButton>

static constexpr int spacing = 2;
static constexpr int widestButton = 40;

DialogWidgetFilename::DialogWidgetFilename(const QString &name, QWidget *parent)
    : QWidget(parent)
    , m_strName(name)
    , m_pLineEdit(new QLineEdit(name))
{
    auto *button = new QPushButton(tr("..."));
    button->setMaximumWidth(widestButton);
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(spacing);
    layout->addWidget(m_pLineEdit);
    layout->addWidget(button);
    connect(m_pLineEdit, &QLineEdit::textChanged, this, &DialogWidgetFilename::sigFileChanged);
    connect(button, &QPushButton::clicked, this, [this] { sltButtonClicked(); });
}

QString DialogWidgetFilename::filename() const
{
    return QDir::cleanPath(QDir::fromNativeSeparators(m_pLineEdit->text()));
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
    QPalette palette = QApplication::palette();
    palette.setBrush(QPalette::Text, color);
    m_pLineEdit->setPalette(palette);
}

void DialogWidgetFilename::setDefaultColor()
{
    m_pLineEdit->setPalette(QApplication::palette());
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
