/*
 * Lets the user tick models and writes them into one XML file before it closes. The constructor
 * restores the last path and ticks; after that, a toggled box or a changed file field runs
 * sltCheckDialog(), which enables the OK button only while isComplete() holds. accept() checks,
 * exports and then stores the choices, so a refused or failed export leaves the dialog open and
 * the settings unchanged.
 */
#include "dialogexportmultiplemodels.h"

#include "core/quorvanesettings.h"
#include "core/usermessage.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "widgets/buttonrow.h"
#include "widgets/filelocationfields.h"
#include "widgets/labelledfield.h"
#include "widgets/waitcursor.h"

#include <QCheckBox>
#include <QFileDialog>
#include <QPushButton>
#include <QScrollArea>
#include <QVBoxLayout>

#include <algorithm>

using namespace Qt::StringLiterals;

static constexpr auto lastFileKey = "LastFilename"_L1;
static constexpr auto tickedKey = "SelectedNamespaces"_L1;

DialogExportMultipleModels::DialogExportMultipleModels(const ProjectModel *project, QWidget *parent)
    : QDialog(parent)
    , m_pProject(project)
    , m_pFile(new FileLocationFields({ .nameLabel = tr("File name"),
                                       .nameHelp = tr("Filename of the NodeSet2 XML file"),
                                       .locationHelp = tr("Location of the NodeSet2 XML file") }))
{
    setWindowTitle(tr("Export multiple models"));
    SettingsStore settings;
    settings.beginGroup(QuorvaneSettings::MultipleNamespaces_Group);
    auto *layout = new QVBoxLayout(this);
    addLabelledField(layout, tr("The selected namespaces will be exported."),
                     createModelBoxes(settings.value(tickedKey).toStringList()));
    layout->addWidget(m_pFile);
    m_pOk = addButtonRow(this, layout);
    setFilename(settings.value(lastFileKey).toString());

    connect(m_pFile, &FileLocationFields::changed, this,
            &DialogExportMultipleModels::sltCheckDialog);
    connect(m_pFile->browseButton(), &QPushButton::clicked, this,
            &DialogExportMultipleModels::sltFilenameDialogClicked);
    // The restored values were set before the signals were connected, so the button needs this
    // first check.
    sltCheckDialog();
}

QWidget *DialogExportMultipleModels::createModelBoxes(const QStringList &tickedUris)
{
    auto *boxes = new QWidget;
    auto *layout = new QVBoxLayout(boxes);
    for (const ProjectModelNodeModel *model : m_pProject->models()) {
        // Standard models get no box and thus can never be among the ticked ones.
        if (model->isStandard())
            continue;
        // A single & in the text of a check box marks a shortcut and is not shown. "a&b" is
        // therefore passed as "a&&b"; the comparison with the stored URIs uses the unchanged text.
        auto *box = new QCheckBox(model->namespaceUri().replace(u'&', "&&"_L1));
        // Set before the connection is made, because sltCheckDialog() uses m_pOk, which the
        // constructor creates only after the boxes.
        box->setChecked(tickedUris.contains(model->namespaceUri()));
        connect(box, &QCheckBox::toggled, this, &DialogExportMultipleModels::sltCheckDialog);
        layout->addWidget(box);
        // The bare model pointer is kept, so the models must outlive the dialog. The order of the
        // list is also the order in which tickedModels() hands them to the export.
        m_lstBoxes.append({ model, box });
    }
    layout->addStretch();
    auto *area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(boxes);
    return area;
}

void DialogExportMultipleModels::setFilename(const QString &path)
{
    // The path is empty when nothing has been stored yet; the location then keeps its value.
    if (path.isEmpty())
        m_pFile->setName({});
    else
        m_pFile->setPath(path);
}

void DialogExportMultipleModels::accept()
{
    constexpr auto suffix = ".xml"_L1;
    // "models" becomes "models.xml", and a name that has the suffix is left alone. With an empty
    // name the result is not used, since isComplete() fails first.
    const QString path = m_pFile->path() + (m_pFile->name().endsWith(suffix) ? ""_L1 : suffix);
    // The order matters: each step runs only if the one before it agreed, so nothing is written
    // until the models and the path have passed.
    if (!isComplete() || !mayExportTo(path) || !exportTo(path))
        return;
    QStringList uris;
    // The new list replaces the stored one. URIs that a later project does not have are simply not
    // matched by createModelBoxes().
    for (const ProjectModelNodeModel *model : tickedModels())
        uris.append(model->namespaceUri());
    SettingsStore settings;
    settings.beginGroup(QuorvaneSettings::MultipleNamespaces_Group);
    settings.setValue(lastFileKey, path);
    settings.setValue(tickedKey, uris);
    QDialog::accept();
}

QList<const ProjectModelNodeModel *> DialogExportMultipleModels::tickedModels() const
{
    QList<const ProjectModelNodeModel *> models;
    for (const auto &[model, box] : m_lstBoxes) {
        if (box->isChecked())
            models.append(model);
    }
    return models;
}

bool DialogExportMultipleModels::isComplete() const
{
    return m_pFile->hasLocation() && !m_pFile->name().isEmpty() && !tickedModels().isEmpty();
}

bool DialogExportMultipleModels::mayExportTo(const QString &path) const
{
    // Looks at each model by itself first, stopping at the first refusal, and then at all of them
    // together with the target path. An empty selection would pass the first test, but accept()
    // has already ruled it out.
    return std::ranges::all_of(tickedModels(), ModelOutput::mayExport)
        && ModelOutput::mayExportXml(tickedModels(), path);
}

bool DialogExportMultipleModels::exportTo(const QString &path) const
{
    const WaitCursor cursor;
    if (ModelOutput::exportXml(tickedModels(), path))
        return true;
    UserMessage::showError(
        tr("Export failed"),
        tr("The models could not be exported to %1. The Output pane says why.").arg(path));
    return false;
}

void DialogExportMultipleModels::sltCheckDialog()
{
    m_pOk->setEnabled(isComplete());
}

void DialogExportMultipleModels::sltFilenameDialogClicked()
{
    setFilename(QFileDialog::getSaveFileName(this, tr("XML Filename"), m_pFile->location(),
                                             tr("NodeSet2 *.xml")));
}

#include "moc_dialogexportmultiplemodels.cpp"
