/*
 * Gives the wizard pages a lasting outer layout around one content widget, which a subclass can
 * rebuild from enter() through renewLayout().
 */
#include "abstractwizardpage.h"

#include <QGridLayout>
#include <QLabel>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

static constexpr QSize watermarkSize(164, 314);

AbstractWizardPage::AbstractWizardPage(AbstractProjectWizard *wizard)
    : QWizardPage(wizard)
    , m_pWizard(wizard)
{
    setPixmap(QWizard::WatermarkPixmap,
              QPixmap(u":/icons/wizard_quorvane.bmp"_s).scaled(watermarkSize));
    setLayout(new QVBoxLayout);
}

void AbstractWizardPage::initializePage()
{
    // The flag is set afterwards, so enter() can tell the first visit from later ones.
    enter();
    m_bVisited = true;
}

void AbstractWizardPage::addRow(QGridLayout *grid, const QString &text, QWidget *input,
                                const QString &whatsThis)
{
    auto *label = new QLabel(text);
    label->setBuddy(input);
    label->setWhatsThis(whatsThis);
    input->setWhatsThis(whatsThis);
    // An empty QGridLayout already counts one row, so the first pair lands in row 1.
    const int row = grid->rowCount();
    grid->addWidget(label, row, 0);
    grid->addWidget(input, row, 1);
}

QWidget *AbstractWizardPage::renewContent()
{
    // The old inputs go with it, so pointers to them must be renewed.
    delete m_pContent;
    m_pContent = new QWidget(this);
    layout()->addWidget(m_pContent);
    return m_pContent;
}

#include "moc_abstractwizardpage.cpp"
