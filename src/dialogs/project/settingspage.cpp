#include "settingspage.h"

#include "core/quorvanesettings.h"
#include "widgets/darklabel.h"
#include "widgets/dialogwidgetfilename.h"
#include "widgets/labelledfield.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QSpinBox>
#include <QVBoxLayout>

SettingsPage::SettingsPage(QWidget *parent)
    : QWidget(parent)
    , m_pLayout(new QFormLayout(this))
{
    m_pLayout->setFieldGrowthPolicy(QFormLayout::ExpandingFieldsGrow);
}

void SettingsPage::addSection(const QString &heading, QLatin1StringView group)
{
    m_pLayout->addRow(new DarkLabel(heading));
    m_strGroup = group;
}

QCheckBox *SettingsPage::addSwitch(const QString &text, QLatin1StringView key, bool defaultValue)
{
    auto *box = new QCheckBox(text);
    box->setChecked(bind(box, key, defaultValue, [box] { return box->isChecked(); }).toBool());
    m_pLayout->addRow(box);
    return box;
}

QSpinBox *SettingsPage::addNumber(const QString &label, QLatin1StringView key, int defaultValue)
{
    auto *box = new QSpinBox;
    box->setValue(bind(box, key, defaultValue, [box] { return box->value(); }).toInt());
    addRow(label, box);
    return box;
}

QComboBox *SettingsPage::addChoice(const QString &label, QLatin1StringView key,
                                   const Choices &choices, int defaultValue)
{
    auto *box = new QComboBox;
    for (const auto &[text, number] : choices)
        box->addItem(text, number);
    const int stored = bind(box, key, defaultValue, [box] { return box->currentData(); }).toInt();
    box->setCurrentIndex(box->findData(box->findData(stored) < 0 ? defaultValue : stored));
    addRow(label, box);
    return box;
}

QLineEdit *SettingsPage::addText(const QString &label, QLatin1StringView key)
{
    auto *edit = new QLineEdit;
    edit->setText(bind(edit, key, {}, [edit] { return edit->text(); }).toString());
    addRow(label, edit);
    return edit;
}

void SettingsPage::addFile(const QString &label, QLatin1StringView key)
{
    auto *file = new DialogWidgetFilename({});
    file->setFilename(bind(file, key, {}, [file] { return file->filename(); }).toString());
    addWideRow(label, file);
}

void SettingsPage::addRow(const QString &label, QWidget *field)
{
    m_pLayout->addRow(label, field);
}

void SettingsPage::addWideRow(const QString &label, QWidget *field)
{
    auto *row = new QVBoxLayout;
    m_pLayout->addRow(row);
    addLabelledField(row, label, field);
}

void SettingsPage::store(QSettings &settings) const
{
    for (const auto &[path, value] : m_lstValues)
        settings.setValue(path, value());
}

QVariant SettingsPage::bind(QWidget *field, QLatin1StringView key, const QVariant &defaultValue,
                            const std::function<QVariant()> &value)
{
    const QString path = m_strGroup + u'/' + key;
    field->setObjectName(path);
    m_lstValues.append({ path, value });
    return SettingsStore().value(path, defaultValue);
}

#include "moc_settingspage.cpp"
