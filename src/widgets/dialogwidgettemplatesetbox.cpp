#include "dialogwidgettemplatesetbox.h"

#include "project/templatesetprojectreader.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QCoreApplication>
#include <QDir>
#include <QLoggingCategory>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {

Q_LOGGING_CATEGORY(templateSetSearch, "quorvane.templatesets", QtInfoMsg)

/// A folder's own files come before those of its subfolders.
void fillTemplateSetsRec(QStringList &paths, const QDir &folder, QSet<QString> &visited)
{
    const QString canonicalPath = folder.canonicalPath();
    if (visited.contains(canonicalPath)) // links may lead in a circle
        return;
    visited.insert(canonicalPath);

    qCDebug(templateSetSearch) << "Current dir:" << folder.path();
    for (const QString &name : folder.entryList({ u"*.tt2set"_s })) {
        qCDebug(templateSetSearch) << "Adding:" << name;
        paths.append(folder.filePath(name));
    }
    for (const QString &name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        fillTemplateSetsRec(paths, folder.filePath(name), visited);
}

} // namespace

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
    QStringList paths;
    QSet<QString> visited;
    fillTemplateSetsRec(paths, QCoreApplication::applicationDirPath(), visited);
    for (const QString &path : std::as_const(paths)) {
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
