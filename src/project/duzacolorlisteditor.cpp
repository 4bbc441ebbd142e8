/*
 * Shows Qt's named colours in a combo box whose items hold the name as text and the colour under
 * the decoration role, so that one value draws the swatch and serves for looking up and reading
 * back.
 */
#include "duzacolorlisteditor.h"

#include <QComboBox>
#include <QVBoxLayout>

DuzaColorListEditor::DuzaColorListEditor(QWidget *parent)
    : QWidget(parent)
    , m_pComboBox(new QComboBox(this))
{
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(2);
    layout->addWidget(m_pComboBox);
    m_pComboBox->setFrame(false);
    populateList();
}

void DuzaColorListEditor::populateList()
{
    for (const QString &name : QColor::colorNames()) {
        m_pComboBox->addItem(name);
        m_pComboBox->setItemData(m_pComboBox->count() - 1, QColor(name), Qt::DecorationRole);
    }
}

QColor DuzaColorListEditor::color() const
{
    return m_pComboBox->currentData(Qt::DecorationRole).value<QColor>();
}

void DuzaColorListEditor::setColor(const QColor &color)
{
    // Some names share one value, as aqua and cyan do: the first match is chosen, so colorText()
    // may give the other name.
    m_pComboBox->setCurrentIndex(m_pComboBox->findData(color, Qt::DecorationRole));
}

QString DuzaColorListEditor::colorText() const
{
    return m_pComboBox->currentText();
}

void DuzaColorListEditor::setColorText(const QString &text)
{
    m_pComboBox->setCurrentIndex(m_pComboBox->findText(text));
}

#include "moc_duzacolorlisteditor.cpp"
