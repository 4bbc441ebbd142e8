#include "dialogwidgettemplatesetbox.h"

#include "project/templates.h"
#include "project/templatesetprojectreader.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QCoreApplication>
#include <QLoggingCategory>

namespace {
Q_LOGGING_CATEGORY(templateSetSearch, "quorvane.templatesets", QtInfoMsg)
}

DialogWidgetTemplateSetBox::DialogWidgetTemplateSetBox(QWidget *parent)
    : QWidget(parent)
    , m_pComboBox(new QComboBox(this))
{
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_pComboBox);
    setFocusProxy(m_pComboBox);

    fillTemplateSets();
    connect(m_pComboBox, &QComboBox::currentIndexChanged, this,
            &DialogWidgetTemplateSetBox::sltTemplateSetChanges);
}

QString DialogWidgetTemplateSetBox::templateSet() const
{
    return m_pComboBox->currentData().toString();
}

QString DialogWidgetTemplateSetBox::templateSetName() const
{
    return m_pComboBox->currentText();
}

void DialogWidgetTemplateSetBox::setTemplateSet(const QString &path)
{
    selectEntry(m_pComboBox->findData(path));
}

void DialogWidgetTemplateSetBox::setTemplateSetByName(const QString &name)
{
    selectEntry(m_pComboBox->findText(name));
}

void DialogWidgetTemplateSetBox::fillTemplateSets()
{
    for (const QString &path :
         Templates::findTemplateSets(QCoreApplication::applicationDirPath())) {
        const auto set = TemplateSetProjectReader().readTemplateSetProject(path);
        if (set && !set->name.isEmpty())
            m_pComboBox->addItem(set->name, path);
        else
            qCDebug(templateSetSearch, "TemplateSetReader::read failed.");
    }
    if (m_pComboBox->count() > 0)
        sltTemplateSetChanges(0);
}

void DialogWidgetTemplateSetBox::selectEntry(int index)
{
    if (index >= 0)
        m_pComboBox->setCurrentIndex(index);
}

void DialogWidgetTemplateSetBox::sltTemplateSetChanges(int index)
{
    const QString path = m_pComboBox->itemData(index).toString();
    if (const auto set = TemplateSetProjectReader().readTemplateSetProject(path))
        m_pComboBox->setToolTip(set->toolTip);
    emit sigTemplateSetChanged(path);
}

#include "moc_dialogwidgettemplatesetbox.cpp"
