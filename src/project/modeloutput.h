#pragma once

#include <QCoreApplication>

class ProjectModelNodeModel;

/// Writes the files that are made of a model of the open project.
class ModelOutput
{
    Q_DECLARE_TR_FUNCTIONS(ModelOutput)

public:
    enum class Result {
        Saved,
        SavedWithoutDictionaries,
        Refused, ///< by the user, who was asked
        Failed
    };

    /// Writes the model file with the type dictionaries beside it. False, after telling the user,
    /// when something could not be written. The model then still counts as modified.
    [[nodiscard]] static bool saveModel(ProjectModelNodeModel *model);
    /// Once the file is written, the project names it.
    [[nodiscard]] static Result saveModelAs(ProjectModelNodeModel *model, const QString &fileName);
    /// Where saveModel() writes: a model in another format gets a model file beside that.
    [[nodiscard]] static QString modelFile(const ProjectModelNodeModel *model);
    /// Also stores them in the model itself.
    static bool saveDictionaries(const ProjectModelNodeModel *model);

    /// False, after telling the user what it lacks, for an incomplete model.
    [[nodiscard]] static bool mayExport(const ProjectModelNodeModel *model);
    /// Asks before an export replaces what it could not give back. Refuses the file of another
    /// model of the project.
    [[nodiscard]] static bool mayExportXml(const ProjectModelNodeModel *model);
    [[nodiscard]] static bool mayExportXml(const QList<const ProjectModelNodeModel *> &models,
                                           const QString &fileName);
    [[nodiscard]] static QString exportFile(const ProjectModelNodeModel *model);
    [[nodiscard]] static bool exportXml(const ProjectModelNodeModel *model);
    /// Several models into one file.
    [[nodiscard]] static bool exportXml(const QList<const ProjectModelNodeModel *> &models,
                                        const QString &fileName);
    /// Asks before a list of NodeIds replaces a file of another origin.
    [[nodiscard]] static bool mayExportNodeIds(const ProjectModelNodeModel *model);
    [[nodiscard]] static bool exportNodeIds(const ProjectModelNodeModel *model);

private:
    /// Asks when the file has references that were left out at loading, or was changed since.
    [[nodiscard]] static bool maySave(const ProjectModelNodeModel *model, const QString &fileName);
};
