#pragma once

#include "core/versionnumber.h"
#include "project/templatesetvariable.h"

#include <QList>
#include <QMap>

/// What a template-set file says about its set. File names are as written there; use
/// absoluteFilename() to open them.
class TemplateSetProject
{
public:
    enum PostBuildStep : int {
        ExportXmlToCodeGenerationTarget = 0,
        ExportXml = 1,
        ProcessBuiltInExecutable = 2,
        UnknownStep = 3
    };

    void addStandardModel(const QString &fileName) { standardModels.append(fileName); }
    void addTemplateFile(const QString &fileName) { templateFiles.append(fileName); }
    void addDefaultVariables(const QMap<QString, QString> &variables)
    {
        defaultVariables.append(variables);
    }
    void addTemplateSetVariable(const TemplateSetVariable &variable)
    {
        modelVariables.append(variable);
    }
    void addProjectVariable(const TemplateSetVariable &variable)
    {
        projectVariables.append(variable);
    }
    void addPostBuildStep(PostBuildStep step, const QStringList &arguments)
    {
        m_lstPostBuildSteps.append({ step, arguments });
    }

    [[nodiscard]] QList<std::pair<PostBuildStep, QStringList>> postBuildSteps() const
    {
        return m_lstPostBuildSteps;
    }
    /// Whether each generated model shall lie beside its code as NodeSet XML.
    [[nodiscard]] bool exportXmlToCodeGenerationTarget() const;
    [[nodiscard]] static QString postBuildStepToString(PostBuildStep step);
    [[nodiscard]] static PostBuildStep postBuildStepFromString(const QString &name);

    /// "($MODELS)/" and "($TEMPLATES)/" stand for the folders beside the program; other paths start
    /// at the folder of the set.
    [[nodiscard]] QString absoluteFilename(const QString &path) const;

    QString fileName;
    QString name;
    QString description;
    QString toolTip;
    VersionNumber version;
    VersionNumber sdkVersion;
    qint32 templateVersion = 0;
    QList<TemplateSetVariable> modelVariables;
    QList<TemplateSetVariable> projectVariables;
    QStringList standardModels;
    /// Of the standard models; a model without brackets in the file has no entry.
    QList<QMap<QString, QString>> defaultVariables;
    QStringList templateFiles;
    QString masterTemplate;

private:
    QList<std::pair<PostBuildStep, QStringList>> m_lstPostBuildSteps;
};
