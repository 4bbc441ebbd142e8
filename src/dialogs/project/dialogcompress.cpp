/*
 * Asks where the renumbering of a model's numeric NodeIds starts. The constructor loads the last
 * choice for this model, accept() stores the new one, and the caller reads startingIdentifier()
 * and gapsHandling(). Settings are kept under the namespace URI, so they still fit when the model
 * gets a different index.
 */
#include "dialogcompress.h"

#include "core/quorvanesettings.h"
#include "widgets/buttonrow.h"
#include "widgets/labelledfield.h"

#include <QCheckBox>
#include <QLabel>
#include <QPushButton>
#include <QSpinBox>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

static constexpr auto identifierKey = "Identifier"_L1;
static constexpr auto startAtOneKey = "StartAtOne"_L1;
static constexpr int highestIdentifier = 1'000'000;

DialogCompress::DialogCompress(quint16 namespaceIndex, QWidget *parent)
    : QDialog(parent)
    , m_strSettingsGroup("CompressModel/"_L1 + UaNodeId::namespaceUri(namespaceIndex))
    , m_pIdentifier(new QSpinBox)
    , m_pStartAtOne(new QCheckBox(tr("Start at 1")))
{
    setWindowTitle(tr("Compress Model"));
    auto *explanation = new QLabel(
        tr("The numeric NodeIds of the model %1 (%2) will be compressed.\nNodeIds with an "
           "identifier greater or equal than set in Identifier get updated.\nDepending on setting "
           "in \"%3\" the new identifiers will be used starting with 1 or\nthe value set in "
           "Identifier.")
            .arg(QString::number(namespaceIndex), UaNodeId::namespaceUri(namespaceIndex),
                 m_pStartAtOne->text()));
    // As plain text, the line breaks count and nothing in the URI is taken for markup.
    explanation->setTextFormat(Qt::PlainText);
    // The range has to be set before the stored value: a new spin box ends at 99 and would cut
    // 5000 down to that.
    m_pIdentifier->setRange(1, highestIdentifier);

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(explanation);
    addLabelledField(layout, tr("Identifier"), m_pIdentifier);
    layout->addWidget(m_pStartAtOne);
    layout->addStretch();
    addButtonRow(this, layout)->setFocus();

    SettingsStore settings;
    settings.beginGroup(m_strSettingsGroup);
    m_pIdentifier->setValue(settings.value(identifierKey, 1).toInt());
    m_pStartAtOne->setChecked(settings.value(startAtOneKey, true).toBool());
}

quint32 DialogCompress::startingIdentifier() const
{
    return quint32(m_pIdentifier->value());
}

// With 5000 as the identifier, nodes from 5000 on are renumbered in both cases. FromOne lets their
// new identifiers begin at 1, FromStartIdentifier at 5000.
ModelUpdate::GapsHandling DialogCompress::gapsHandling() const
{
    return m_pStartAtOne->isChecked() ? ModelUpdate::FromOne : ModelUpdate::FromStartIdentifier;
}

// Only OK stores the choice; Cancel leaves the earlier one.
void DialogCompress::accept()
{
    SettingsStore settings;
    settings.beginGroup(m_strSettingsGroup);
    settings.setValue(identifierKey, startingIdentifier());
    settings.setValue(startAtOneKey, m_pStartAtOne->isChecked());
    QDialog::accept();
}

#include "moc_dialogcompress.cpp"
