/*
 * Runs the export commands of the menus for the model selected in the project tree, or through a
 * dialog for several. The commands for one model begin with modelToExport(), which also settles
 * the edits of the open document, so that no export starts while that question is unanswered. Then
 * come the checks or the dialog of the format, the export under a wait cursor, and a message if it
 * fails. The HTML export can be followed by a run of Doxygen in a process of its own.
 */
#include "exportcommands.h"

#include "app/nodedocuments.h"
#include "core/quorvanesettings.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogexporthtml.h"
#include "dialogs/project/dialogexportmultiplemodels.h"
#include "documentation/htmlexporter.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "project/treeviewproject.h"
#include "widgets/waitcursor.h"

#include <QFileInfo>
#include <QProcess>

using namespace Qt::StringLiterals;

namespace {

/// The conditions and alarms of the base model are too long to share a page.
QList<UaNodeId> typesWithOwnPages()
{
    constexpr quint32 acknowledgeableCondition = 2881;
    constexpr quint32 dialogCondition = 2830;
    constexpr quint32 alarmCondition = 2915;
    // The numbers are identifiers in namespace 0, which belongs to the OPC UA standard itself.
    return { BaseNodeId::ConditionType, UaNodeId(acknowledgeableCondition, 0),
             UaNodeId(dialogCondition, 0), UaNodeId(alarmCondition, 0) };
}

// Does nothing when no program is set, as running Doxygen is optional. The process is detached: it
// outlives this application, and its result is not seen here, only whether it could be started.
void startDoxygen(const QString &doxyfile)
{
    SettingsStore settings;
    settings.beginGroup(QuorvaneSettings::HtmlDocumentation_Group);
    const QString program
        = settings.value(QuorvaneSettings::HtmlDocumentation_DoxygenExe).toString();
    if (program.isEmpty() || doxyfile.isEmpty())
        return;
    const QFileInfo file(doxyfile);
    // Doxygen runs in the folder of its configuration file, so relative paths in there are
    // resolved from that folder.
    if (!QProcess::startDetached(program, { file.absoluteFilePath() }, file.absolutePath()))
        Trace::writeLine(u"Doxygen could not be started: %1"_s.arg(program), Trace::Error);
}

} // namespace

ExportCommands::ExportCommands(const TreeViewProject *tree, NodeDocuments *documents,
                               QWidget *window)
    : QObject(window)
    , m_pTree(tree)
    , m_pDocuments(documents)
    , m_pWindow(window)
{}

const ProjectModelNodeModel *ExportCommands::modelToExport() const
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    // The selection is tested first, so that nobody is asked about edits when there is nothing to
    // export.
    return model && m_pDocuments->checkDocuments() ? model : nullptr;
}

void ExportCommands::sltSaveXML()
{
    const ProjectModelNodeModel *model = modelToExport();
    if (!model || !ModelOutput::mayExport(model) || !ModelOutput::mayExportXml(model))
        return;
    const WaitCursor cursor;
    if (!ModelOutput::exportXml(model))
        tellFailure(model);
}

void ExportCommands::sltExportNodeIds()
{
    const ProjectModelNodeModel *model = modelToExport();
    if (!model || !ModelOutput::mayExportNodeIds(model))
        return;
    const WaitCursor cursor;
    if (!ModelOutput::exportNodeIds(model))
        tellFailure(model);
}

void ExportCommands::sltExportHtml()
{
    const ProjectModelNodeModel *model = modelToExport();
    if (!model)
        return;
    DialogExportHtml dialog(model->namespaceUri(), m_pWindow);
    if (dialog.exec() != QDialog::Accepted)
        return;
    // Set after the dialog has closed, so that the user does not fill it in under a wait cursor.
    const WaitCursor cursor;
    HtmlExporterSettings settings(dialog.directory(), dialog.filename(),
                                  u"OPC UA Information Models"_s, dialog.prefix());
    settings.setPrefixMappings(dialog.additionalPrefixes());
    if (HtmlExporter(typesWithOwnPages()).exportHtml(settings, quint16(model->namespaceIndex())))
        startDoxygen(dialog.doxyfile());
    else
        tellFailure(model);
}

void ExportCommands::sltExportMultipleModels()
{
    // Needs no selected model, so it asks about the edits directly instead of through
    // modelToExport().
    if (m_pDocuments->checkDocuments())
        DialogExportMultipleModels(ProjectModel::current(), m_pWindow).exec();
}

void ExportCommands::tellFailure(const ProjectModelNodeModel *model)
{
    UserMessage::showError(tr("Export failed"),
                           tr("The model %1 could not be exported. The Output pane says why.")
                               .arg(model->namespaceUri()));
}

#include "moc_exportcommands.cpp"
