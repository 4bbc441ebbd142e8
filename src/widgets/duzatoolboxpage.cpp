#include "duzatoolboxpage.h"

#include "widgets/darklabel.h"
#include "widgets/fieldstyle.h"

#include <QBoxLayout>
#include <QToolButton>

using namespace Qt::StringLiterals;

static QToolButton *newFoldButton()
{
    QIcon icon;
    icon.addFile(u":/icons/showGroup.png"_s, {}, QIcon::Normal, QIcon::On);
    icon.addFile(u":/icons/hideGroup.png"_s, {}, QIcon::Normal, QIcon::Off);
    auto *button = new QToolButton;
    button->setIcon(icon);
    button->setCheckable(true);
    button->setChecked(true);
    button->setAutoRaise(true);
    return button;
}

DuzaToolBoxPage::DuzaToolBoxPage(const DuzaToolBoxPageSettings &settings, QWidget *parent)
    : QWidget(parent)
    , m_settings(settings)
    , m_pTitle(new DarkLabel(settings.title()))
    , m_pButton(newFoldButton())
{
    QFont bold; // a page may have headings of its own
    bold.setBold(true);
    m_pTitle->setFont(bold);
    m_pButton->setAccessibleName(settings.title());
    auto *header = new QHBoxLayout;
    header->setSpacing(FieldStyle::spacing);
    header->addWidget(m_pTitle);
    header->addWidget(m_pButton);

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(FieldStyle::spacing);
    layout->addLayout(header);
    if (settings.widget())
        layout->addWidget(settings.widget());
    connect(m_pButton, &QToolButton::toggled, this, &DuzaToolBoxPage::toggleVisibility);
}

void DuzaToolBoxPage::setTitle(const QString &title)
{
    m_pTitle->setText(title);
    m_pButton->setAccessibleName(title);
    if (m_settings.widget())
        m_settings.widget()->setWindowTitle(title);
}

bool DuzaToolBoxPage::isOpen() const
{
    return m_pButton->isChecked();
}

void DuzaToolBoxPage::setOpen(bool open)
{
    m_pButton->setChecked(open);
}

void DuzaToolBoxPage::toggleVisibility(bool open)
{
    if (m_settings.widget())
        m_settings.widget()->setVisible(open);
    emit visibilityChanged(open);
}

#include "moc_duzatoolboxpage.cpp"
