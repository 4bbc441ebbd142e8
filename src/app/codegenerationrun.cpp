/*
 * Generates the code of the marked models one after the other, all with the same
 * TemplateProcessor. obstacle() and missingModels() are static and meant for the caller, as run()
 * does not repeat their checks. run() collects the variables that the models share, and for each
 * model puts them back, adds the model's own, processes the master template and, if the template
 * set wants it, exports the model as XML. A model that fails makes the result false, but the next
 * one still follows; abort() ends the loop.
 */
#include "codegenerationrun.h"

#include "core/batchmode.h"
#include "core/filepaths.h"
#include "core/quorvanesettings.h"
#include "core/textforms.h"
#include "core/trace.h"
#include "nodes/zuvidenode.h"
#include "nodeset/earlierexport.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/projectmodel.h"
#include "project/projectmodelnodemodel.h"
#include "project/templatesetproject.h"
#include "services/checks/missingnodes.h"

#include <QDir>
#include <QFileInfo>

using namespace Qt::StringLiterals;
using namespace QuorvaneSettings;

namespace {

QString booleanSetting(QAnyStringView group, QAnyStringView key, bool defaultValue)
{
    return TextForms::fromBool(checkBooleanSetting(group, key, defaultValue));
}

/// The file name without folder and without its last suffix.
QString baseName(const QString &fileName)
{
    // "/work/my.model.ua" gives "my.model": the first step leaves "my.model.ua", the second drops
    // what follows the last dot. A name without a dot gives an empty string.
    return fileName.section(u'/', -1).section(u'.', 0, -2);
}

} // namespace

CodeGenerationRun::CodeGenerationRun(const ProjectModel *project, DataModelInterface *model,
                                     const QString &outputPath, QObject *parent)
    : QObject(parent)
    , m_pProject(project)
    , m_strOutputPath(outputPath)
    , m_processor(model, outputPath, nullptr)
{}

QString CodeGenerationRun::missingModels(const ProjectModel *project)
{
    // These two conditions hold for every listed model, marked for generation or not. The first
    // reason found is the one returned.
    for (const ProjectModelNodeModel *model : project->listedModels()) {
        if (model->namespaceIndex() < 0)
            return tr("%1 could not be loaded.").arg(model->fileName());
        if (QString reason = model->lostReferencesObstacle(); !reason.isEmpty())
            return reason;
    }
    // Missing types matter just for the models to be generated. This loop has to come second: the
    // cast would turn the index -1 of a model that is not loaded into 65535.
    for (const ProjectModelNodeModel *model : project->generators()) {
        if (QString types = MissingNodes::missingTypes(quint16(model->namespaceIndex()));
            !types.isEmpty())
            return types;
    }
    return {};
}

QString CodeGenerationRun::obstacle(const ProjectModel *project)
{
    if (QString reason = missingModels(project); !reason.isEmpty())
        return reason;
    const QString master = project->defaultTemplate();
    // The base model counts in models(), so a project with nothing else has the size 1.
    if (master.isEmpty() || master.endsWith("/tt2s"_L1) || project->models().size() < 2)
        return tr("The project has no template set, or no model besides the base model.");
    // A project without a template set project passes this check; its master template has been
    // tested above.
    const TemplateSetProject *set = project->templateSetProject();
    if (set && set->masterTemplate.isEmpty())
        return tr("The template set %1 lacks a line MASTERTEMPLATE.").arg(set->fileName);
    if (project->generators().isEmpty())
        return tr("No model of the project is marked for generation.");
    return {};
}

bool CodeGenerationRun::run()
{
    QStringList modelFiles;
    for (const ProjectModelNodeModel *model : m_pProject->listedModels())
        modelFiles.append(model->fileName());
    // These are the files of all listed models, not just of the generated ones. exportXml() writes
    // without the processor and therefore asks isModelFile() itself.
    m_processor.excludeFilenames(modelFiles);
    // Has to run before the loop, as it also determines m_bExportXml.
    insertVariables();

    // The state before any model has added to it. If the first model defines a variable "Prefix"
    // and the second does not, the second must not inherit the value.
    const QMap<QString, QString> commonVariables = m_processor.variables();
    bool complete = true;
    for (const ProjectModelNodeModel *model : m_pProject->generators()) {
        // With three models and an abort during the second, the second still goes through the rest
        // of its turn, and the third is not begun.
        if (m_bAborted)
            return false;
        m_processor.setVariables(commonVariables); // without those of the model before
        insertModelVariables(model);
        m_processor.processTemplate2(m_pProject->defaultTemplate());
        if (m_processor.succeeded()) {
            // The export stands to the left of "&& complete" on purpose: the other way round, one
            // failed model would keep the later ones from being exported. Once false, complete
            // stays false.
            complete = (!m_bExportXml || exportXml(model)) && complete;
            continue;
        }
        // Variables are compared after a failure only, as a possible reason for it. A model that
        // succeeds without some of them causes no message.
        tellMissingVariables(model);
        complete = false;
    }
    // In the window the user has just decided that.
    return complete && !(BatchMode::isActive() && m_processor.isOutOfDate());
}

void CodeGenerationRun::sltCancel()
{
    m_processor.sltCancel();
}

void CodeGenerationRun::abort()
{
    // The flag makes the difference to sltCancel(), after which the loop goes on with the next
    // model. Nothing resets it, so an aborted object cannot be used for another run.
    m_bAborted = true;
    sltCancel();
}

/// Project variables may replace what stands before them.
void CodeGenerationRun::insertVariables()
{
    m_processor.setGenerateDebugInformation(
        checkBooleanSetting(Codegeneration_Group, "GenerateDebug"_L1, false));
    m_processor.insertVariable(
        u"HideGenerationHeader"_s,
        booleanSetting(Codegeneration_Group, "HideGenerationHeader"_L1, false));
    insertTemplateSetVariables();

    const auto projectVariables = m_pProject->projectVariables();
    for (auto it = projectVariables.cbegin(); it != projectVariables.cend(); ++it)
        m_processor.insertVariable(it.key().name, it.value());

    // What follows comes after the project variables and so takes precedence over them. Where the
    // settings hold no author or address, nothing is inserted, and a project variable "Author" or
    // "EMail" keeps its value.
    SettingsStore settings;
    settings.beginGroup(Author_Group);
    if (settings.contains(Author_Name))
        m_processor.insertVariable(u"Author"_s, settings.value(Author_Name).toString());
    if (settings.contains(Author_EMail))
        m_processor.insertVariable(u"EMail"_s, settings.value(Author_EMail).toString());
    m_processor.insertVariable(u"GenerateDate"_s,
                               booleanSetting(Codegeneration_Group, Codegeneration_GenerateDate,
                                              Codegeneration_GenerateDate_Default));
    m_processor.insertVariable(u"QuorvaneVersion"_s, VersionNumber::current().toString());
}

void CodeGenerationRun::insertTemplateSetVariables()
{
    const QString templateSet = m_pProject->templateSet();
    // Without a template set, CurrentPath is the folder of the project file; with one it is the
    // folder of the set.
    QString folder = QFileInfo(m_pProject->projectFile()).path();
    if (!templateSet.isEmpty()) {
        folder = QFileInfo(templateSet).path();
        m_processor.insertVariable(u"templatesEncrypted"_s, u"true"_s);
    }
    // With the working directory "/work", the set "sets/../cpp/server.tt2set" leads to
    // "/work/cpp".
    m_processor.insertVariable(u"CurrentPath"_s, QDir::cleanPath(QDir(folder).absolutePath()));
    const TemplateSetProject *set = m_pProject->templateSetProject();
    // Without the set project there are no SDK variables, and m_bExportXml keeps its initial
    // false.
    if (!set)
        return;

    m_bExportXml = set->exportXmlToCodeGenerationTarget();
    const VersionNumber &sdk = set->sdkVersion;
    m_processor.insertVariable(u"SdkVersionMajor"_s, QString::number(sdk.majorNumber()));
    m_processor.insertVariable(u"SdkVersionMinor"_s, QString::number(sdk.minorNumber()));
    m_processor.insertVariable(u"SdkVersionPatch"_s, QString::number(sdk.patchNumber()));
    m_processor.insertVariable(u"TemplateVersionNumber"_s, QString::number(set->templateVersion));
    m_processor.insertVariable(u"CheckSdkVersion"_s,
                               booleanSetting("Generator"_L1, "checkSdkVersion"_L1, true));
}

void CodeGenerationRun::insertModelVariables(const ProjectModelNodeModel *model)
{
    const int index = model->namespaceIndex();
    m_processor.insertVariable(u"NamespaceURI"_s, model->namespaceUri());
    m_processor.insertVariable(u"NamespaceIndex"_s, QString::number(index));
    m_processor.insertVariable(u"XsdNamespaceURI"_s, UaNodeId::xsdNamespaceUri(quint16(index)));
    m_processor.insertVariable(u"ModelFilename"_s, baseName(model->fileName()));
    // This is a static setting of the node class, not a part of the processor. Putting back the
    // common variables does not touch it, so it has to be set anew for each model.
    ZuVideNode::setNamespaceToImport(quint16(index));

    // The model's own variables come after the derived ones above and replace those of the same
    // name, and common ones too. UsingNamespaces below is inserted later still and wins over a
    // model variable of that name.
    const QMap<QString, QString> &variables = model->variables();
    for (auto it = variables.cbegin(); it != variables.cend(); ++it)
        m_processor.insertVariable(it.key(), it.value());
    if (m_pProject->templateSet().endsWith("net_server.tt2set"_L1))
        m_processor.insertVariable(u"UsingNamespaces"_s, usingNamespaces(index));
}

/// A set may have gained them since the model was made.
void CodeGenerationRun::tellMissingVariables(const ProjectModelNodeModel *model) const
{
    QStringList missing;
    for (const TemplateSetVariable &variable : m_pProject->variables()) {
        // The name alone counts: a variable that the model has with an empty value is not
        // reported.
        if (!model->variables().contains(variable.name))
            missing.append(variable.name);
    }
    if (!missing.isEmpty()) {
        Trace::writeLine(
            u"%1 lacks variables of the template set: %2. \"Model Settings...\" in its "
            "context menu asks for them."_s.arg(model->fileName(), missing.join(", "_L1)),
            Trace::Error);
    }
}

/// The directives for the models between the base model and the generated one.
QString CodeGenerationRun::usingNamespaces(int namespaceIndex) const
{
    // For the generated model 3, the models with the indexes 1 and 2 get a line each, such as
    // "using Org.Boiler;". Index 0, the model itself, later ones and negative indexes of models
    // not loaded are left out. For model 1 the result is empty.
    QStringList lines;
    for (const ProjectModelNodeModel *model : m_pProject->models()) {
        const int index = model->namespaceIndex();
        const QMap<QString, QString> &variables = model->variables();
        if (index > 0 && index < namespaceIndex)
            lines.append(u"using %1.%2;"_s.arg(variables.value(u"Organization"_s),
                                               variables.value(u"Namespace"_s)));
    }
    return lines.join(u'\n');
}

bool CodeGenerationRun::exportXml(const ProjectModelNodeModel *model) const
{
    // The file takes its name from the model file: "boiler.ua" becomes "boiler.xml", directly in
    // the output folder.
    const QString fileName
        = QDir(m_strOutputPath).filePath(baseName(model->fileName()) + ".xml"_L1);
    // Tested before anything is written, since writing through such a link would change a file
    // elsewhere. It counts as a failure of the model.
    if (FilePaths::isLinkOutOf(m_strOutputPath, fileName)) {
        Trace::writeLine(u"%1 is a link that leads out of the output folder."_s.arg(fileName),
                         Trace::Error);
        return false;
    }
    if (m_pProject->isModelFile(fileName)) {
        Trace::writeLine(
            u"Not overwritten: %1 is the file of a model of the project."_s.arg(fileName),
            Trace::Error);
        // Keeping a model file of the project is no failure, so the run can still be complete.
        return true;
    }
    // The lambda below sets it through its reference capture. That is why the return statement
    // looks at it after saveFile().
    bool isOutOfDate = false;
    XmlWriterNewSchema writer;
    writer.setReplaceQuestion([&] {
        const EarlierExport file(fileName, { model->namespaceUris() });
        // A file that would lose nothing is replaced without further ado. Otherwise a foreign one
        // stays, and mayReplace() is not even called for it; for any other file mayReplace()
        // decides.
        if (file.loss().isEmpty() || (!file.isForeign() && file.mayReplace()))
            return true;
        Trace::writeLine(u"Not overwritten: "_s + file.loss(), Trace::Error);
        // A foreign file that was kept does not make the export out of date; an earlier export
        // that was kept does, which in batch mode makes the result false.
        isOutOfDate = !file.isForeign();
        return false;
    });
    // In the window the user has just decided that.
    return writer.saveFile(fileName, model->namespaceUri())
        && !(isOutOfDate && BatchMode::isActive());
}

#include "moc_codegenerationrun.cpp"
