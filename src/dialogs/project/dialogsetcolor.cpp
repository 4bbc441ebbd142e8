#include "dialogsetcolor.h"

#include "project/duzacolorlisteditor.h"
#include "widgets/buttonrow.h"

#include <QVBoxLayout>

DialogSetColor::DialogSetColor(const QColor &color, QWidget *parent)
    : QDialog(parent)
    , m_color(color)
    , m_pChooser(new DuzaColorListEditor)
{
    setWindowTitle(tr("Set Model Color"));
    m_pChooser->setColor(color);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pChooser);
    addButtonRow(this, layout, ButtonCaptions::Plain);
    setFocusProxy(m_pChooser);
    constexpr int startWidth = 280;
    resize(startWidth, 0);
}

void DialogSetColor::accept()
{
    if (m_pChooser->color().isValid()) // it lists only the colours that have a name
        m_color = m_pChooser->color();
    QDialog::accept();
}

#include "moc_dialogsetcolor.cpp"
