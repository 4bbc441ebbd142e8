#pragma once

#include <QCoreApplication>
#include <QMap>
#include <QStringList>

#include <memory>

class AbstractImporter;
class ProjectModel;
class ProjectModelNodeModel;

/// Brings the models of a file into the open project. What refuses or fails tells the user why, and
/// leaves the project as it was.
class ModelImport
{
    Q_DECLARE_TR_FUNCTIONS(ModelImport)

public:
    /// Reads which namespaces the file is about.
    ModelImport(ProjectModel *project, const QString &fileName);
    ~ModelImport();

    [[nodiscard]] QString fileName() const { return m_strFileName; }
    /// Those that the file defines; none when it cannot be read.
    [[nodiscard]] const QStringList &modelUris() const { return m_lstModelUris; }
    /// The first namespace index above all that the file uses.
    [[nodiscard]] quint16 lowestIndex() const;

    /// Whether the settings allow that many models in one file, and the project has none of them.
    [[nodiscard]] bool checkModels() const;
    /// A namespace that the table holds already keeps its index. The variables are the first
    /// model's.
    [[nodiscard]] bool import(quint16 index, const QMap<QString, QString> &variables);

    static void tellUnreadable(const QString &fileName);
    static void tellAlreadyImported();

private:
    [[nodiscard]] bool isInProject(const QString &fileName) const;
    [[nodiscard]] bool needsConversion() const;
    [[nodiscard]] bool checkUsedModels() const;
    [[nodiscard]] bool load(quint16 index);
    /// Structures in other models whose data types are there by now.
    void decodeWaitingValues() const;
    /// Those that the file needs and that stand above a model of it.
    [[nodiscard]] QStringList higherNeededUris() const;
    /// A file for each model, by which the project can list it; none when that failed.
    [[nodiscard]] QStringList provideFiles() const;
    ProjectModelNodeModel *addEntry(const QString &displayName, const QString &fileName,
                                    const QString &uri) const;

    ProjectModel *m_pProject;
    QString m_strFileName;
    std::unique_ptr<AbstractImporter> m_pReader;
    QStringList m_lstModelUris;
    /// All others that the file lists, and those of them of which it names nodes.
    QStringList m_lstUsedUris;
    QStringList m_lstNeededUris;
};
