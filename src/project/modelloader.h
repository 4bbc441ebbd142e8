#pragma once

#include <QCoreApplication>
#include <QHash>
#include <QStringList>

#include <vector>

class ProjectModel;
class ProjectModelNodeModel;

/// Loads the models that a project file lists.
///
/// Each model is loaded after those that it builds on: it would lose its references to them
/// otherwise. The project keeps the order of the list.
class ModelLoader
{
    Q_DECLARE_TR_FUNCTIONS(ModelLoader)

public:
    explicit ModelLoader(ProjectModel *project);
    ~ModelLoader();

    /// False when the user does not want to open the project without some model, or when it has
    /// nodes that belong to no model.
    [[nodiscard]] bool load(const QStringList &fileNames);

    /// The model for a name of the list, whatever its file is called now; also one that could not
    /// be loaded. Null for other names.
    [[nodiscard]] ProjectModelNodeModel *model(const QString &fileName) const;
    /// The same by the place in the list, where only the files of models count.
    [[nodiscard]] ProjectModelNodeModel *modelAt(int position) const;
    /// Whether the project file has to name other files now.
    [[nodiscard]] bool hasOtherFiles() const { return m_bOtherFiles; }

    /// What builds on models that are not there stays as it is until the project is opened again.
    void lockIncompleteModels() const;

private:
    struct Source;

    [[nodiscard]] bool readNamespaces(Source &source);
    [[nodiscard]] QList<Source *> neededSources(const Source &source);
    /// Directly or through others.
    [[nodiscard]] bool buildsOn(const Source &source, const Source &other);
    void appendWithNeeds(Source &source, QList<Source *> &order);
    static void reserveNamespaces(const QList<Source *> &order);
    [[nodiscard]] bool readModel(Source &source);
    void askAboutMissing(Source &source);
    /// Whether the project is opened without the model.
    [[nodiscard]] bool leaveOut(Source &source);
    void remove(Source &source);
    [[nodiscard]] bool checkNamespaces() const;
    [[nodiscard]] bool isListed(const QString &fileName) const;
    /// Whether the model may lack something because a listed one is not loaded.
    [[nodiscard]] bool isIncomplete(const Source &source) const;
    /// The namespaces that it refers to and that have no loaded model.
    [[nodiscard]] QStringList lackingUris(const Source &source) const;
    void checkReferences(Source &source);
    [[nodiscard]] bool isLoaded(const QString &namespaceUri) const;
    /// Gives a model in a NodeSet file a model file.
    void convert(Source &source);
    ProjectModelNodeModel *addToProject(const Source &source);

    ProjectModel *m_pProject;
    std::vector<Source> m_lstSources;
    QHash<QString, ProjectModelNodeModel *> m_mapModels;
    bool m_bOtherFiles = false;
};
