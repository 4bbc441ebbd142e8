#pragma once

#include "core/openproject.h"
#include "project/projectmodelnodemodel.h"
#include "project/templatesetcache.h"
#include "project/templatesetvariable.h"

#include <QAbstractItemModel>

#include <memory>
#include <vector>

class TemplateSetProject;

/// The open project, and the item model of its tree.
///
/// A model belongs to the namespace of its URI. Its row says nothing about the namespace index: the
/// table also holds namespaces without a model, and higher indexes move when a model goes.
class ProjectModel : public QAbstractItemModel, public OpenProject
{
    Q_OBJECT

public:
    /// An imported documentation file, and the models that the prefixes of its names stand for.
    struct Documentation
    {
        QString file;
        QMap<QString, ProjectModelNodeModel *> prefixes;

        bool operator==(const Documentation &other) const = default;
    };

    /// A new project is the open one until it is deleted.
    explicit ProjectModel(QObject *parent = nullptr);
    ~ProjectModel() override;

    /// Null while no project is open.
    [[nodiscard]] static ProjectModel *current();

    // --- The project; every change waits to be saved ---

    [[nodiscard]] QString name() const { return m_strName; }
    void setName(const QString &name);
    [[nodiscard]] QString projectFile() const { return m_strProjectFile; }
    void setProjectFile(const QString &path);
    [[nodiscard]] QString outputPath() const { return m_strOutputPath; }
    void setOutputPath(const QString &path);
    /// The URI of user-defined node extensions that name no other.
    [[nodiscard]] QString defaultExtensionNamespace() const
    {
        return m_strDefaultExtensionNamespace;
    }
    void setDefaultExtensionNamespace(const QString &uri);

    [[nodiscard]] bool isModified() const { return m_bModified; }
    void setModified(bool modified) { m_bModified = modified; }
    /// Writes the project file if something has changed. False, after telling the user, when that
    /// fails; the changes then still wait to be saved.
    bool save() { return !m_bModified || write(); }
    /// The same for a file that may only be in another form. One that somebody else has changed
    /// stays when the project has no changes.
    bool write();
    /// The project is as its file says.
    void setUnchanged();

    // --- The template set ---

    /// The path of the template-set file; empty when the project has none.
    [[nodiscard]] QString templateSet() const override { return m_strTemplateSet; }
    void setTemplateSet(const QString &path);
    /// The path, and with it the set's description, first template and variables of models.
    void useTemplateSet(const TemplateSetProject &set);
    /// What the template-set file says, read again only after it changed. Null when it can't be
    /// read. Not owned, and valid until the next call.
    [[nodiscard]] const TemplateSetProject *templateSetProject() const;
    /// The template with which code generation starts.
    [[nodiscard]] QString defaultTemplate() const { return m_strDefaultTemplate; }
    void setDefaultTemplate(const QString &path);
    [[nodiscard]] QString description() const { return m_strDescription; }
    void setDescription(const QString &description) { m_strDescription = description; }
    /// The version of the template set that the user does not want to be asked about again, or 0.
    [[nodiscard]] int checkedTemplateVersion() const { return m_iCheckedTemplateVersion; }
    void setCheckedTemplateVersion(int version);

    // --- Models ---

    /// In the order of the tree.
    [[nodiscard]] QList<ProjectModelNodeModel *> models() const;
    /// Those that are marked for code generation.
    [[nodiscard]] QList<ProjectModelNodeModel *> generators() const;
    /// Null when no model has that file.
    [[nodiscard]] ProjectModelNodeModel *modelNode(const QString &fileName) const;
    /// Null when the namespace has no model in the project.
    [[nodiscard]] ProjectModelNodeModel *modelOfNamespace(int namespaceIndex) const;
    [[nodiscard]] ProjectModelNodeModel *modelOfUri(const QString &uri) const;
    [[nodiscard]] QString modelFile(const QString &uri) const override;
    [[nodiscard]] static bool isModel(const ProjectModelNode *node);

    /// Null when the project already has the file. Otherwise the model also gets the variables that
    /// the template set declares, and becomes the default for new nodes unless it is a standard
    /// model. Rows beyond the end append.
    ProjectModelNodeModel *insertModel(int row, std::unique_ptr<ProjectModelNodeModel> model);
    ProjectModelNodeModel *addModel(std::unique_ptr<ProjectModelNodeModel> model);
    /// The row in which a model of that namespace stands above those of higher ones.
    [[nodiscard]] int rowForNamespace(int namespaceIndex) const;
    /// Like insertModel(), for a model that came with the template set: it can never be edited.
    ProjectModelNodeModel *insertStandardModel(int row,
                                               std::unique_ptr<ProjectModelNodeModel> model);
    ProjectModelNodeModel *addStandardModel(std::unique_ptr<ProjectModelNodeModel> model);
    void toStandardModel(ProjectModelNodeModel *model);
    /// After the template set changed: exactly the models with these files are standard. One with
    /// unsaved changes only becomes so when the project is opened again.
    void setStandardModels(const QStringList &fileNames);
    /// Whether the model came with the program or its template set. Such files are never written.
    [[nodiscard]] static bool isInstalledModel(const ProjectModelNodeModel *model);
    /// Locks a model for good when its file lies in the program's folder of models.
    static void lockInstalledModel(const ProjectModelNodeModel *model);
    /// What builds on models that are not there stays as it is until the project is opened again.
    static void lockIncompleteModel(ProjectModelNodeModel *model);
    /// Deletes the item; the nodes of the model stay.
    void removeModel(ProjectModelNodeModel *model);

    /// Keeps a model that could not be loaded, with everything the project says about it, for the
    /// project file. A model that is inserted later with the same file takes its place.
    ProjectModelNodeModel *addUnloadedModel(int position,
                                            std::unique_ptr<ProjectModelNodeModel> model);
    /// The models of the project file, in its order: those of the tree and those not loaded.
    [[nodiscard]] QList<ProjectModelNodeModel *> listedModels() const;

    /// The one of those that is in the file, however the path is written; null when none is.
    [[nodiscard]] ProjectModelNodeModel *listedModel(const QString &path) const;
    [[nodiscard]] bool isModelFile(const QString &path) const { return listedModel(path); }

    /// That of the first model that did not come with the program, else that of the project file.
    [[nodiscard]] QString ownModelsFolder() const;

    /// What old project files list among the models without being one.
    [[nodiscard]] const QStringList &ignoredFiles() const { return m_lstIgnoredFiles; }
    void addIgnoredFile(const QString &fileName) { m_lstIgnoredFiles.append(fileName); }
    /// Whole lines, which stand at the begin of the file: notes, and what is not understood.
    [[nodiscard]] const QStringList &comments() const { return m_lstComments; }
    void setComments(const QStringList &comments) { m_lstComments = comments; }

    /// Whether the model in the project with that file is a standard model.
    [[nodiscard]] bool isStandardModel(const QString &fileName) const;
    /// Also true for the standard models that the template set names; then the variables receive
    /// the values that it gives the model.
    bool isStandardModel(const QString &fileName, QMap<QString, QString> &variables) const;
    [[nodiscard]] static bool isStandardModelUri(const QString &uri);
    [[nodiscard]] static bool isStandardNamespace(int namespaceIndex);
    [[nodiscard]] bool isWritableModel(const QString &uri) const override;

    /// The namespace that gets new nodes when nothing else is chosen.
    [[nodiscard]] static quint16 defaultNamespaceIndex();
    /// Makes the model the default for new nodes unless it is a standard model.
    void modelSelected(const ProjectModelNodeModel *model);

    /// A file name for one of several models that came with one file: beside it, named after the
    /// end of the URI.
    [[nodiscard]] static QString guessFilenameForNamespace(const QString &filePath,
                                                           const QString &namespaceUri);

    /// Blue for a namespace without a model.
    [[nodiscard]] static QColor color(int namespaceIndex);
    void setColor(int namespaceIndex, const QColor &color);

    // --- Variables for the templates ---

    /// The variables that every model has, as the template set declares them.
    [[nodiscard]] QList<TemplateSetVariable> variables() const { return m_lstVariables; }
    void setVariables(const QList<TemplateSetVariable> &variables);
    void addVariable(const TemplateSetVariable &variable);
    /// Adds those that the template set has gained since the project was opened.
    void addNewVariables();
    /// Of a model of the open project; empty when it is not set.
    [[nodiscard]] static QString variableValue(const QString &name, int namespaceIndex);
    [[nodiscard]] QString modelVariable(const QString &name, int namespaceIndex) const override;

    [[nodiscard]] const QMap<TemplateSetVariable, QString> &projectVariables() const
    {
        return m_mapProjectVariables;
    }
    void setProjectVariables(const QMap<TemplateSetVariable, QString> &variables);
    void addProjectVariable(const TemplateSetVariable &variable, const QString &value);
    /// Replaces the value of a variable that the project has.
    void addProjectVariable(const QString &name, const QString &value);
    [[nodiscard]] QString projectVariable(const QString &name) const;
    [[nodiscard]] QString projectVariable(const TemplateSetVariable &variable) const;
    /// What the project file says of variables that the template set does not declare, by name.
    /// No template sees it: it is for another version of the set, which a colleague may have.
    [[nodiscard]] const QMap<QString, QString> &undeclaredVariables() const
    {
        return m_mapUndeclaredVariables;
    }
    void setUndeclaredVariables(const QMap<QString, QString> &variables)
    {
        m_mapUndeclaredVariables = variables;
    }

    // --- Numbers of new nodes ---

    /// What the project sets itself, by node class.
    [[nodiscard]] const QMap<int, quint32> &startingNodeIds() const { return m_mapStartingNodeIds; }
    void setStartingNodeId(int nodeClass, quint32 identifier);
    [[nodiscard]] std::optional<quint32> ownStartingNodeId(int nodeClass) const override;

    // --- Documentation files ---

    /// A file that the project has with the same prefixes is not added again.
    void addDocumentation(const Documentation &documentation);
    /// With the namespace indexes of the prefixes.
    void addDocumentation(const QString &file, const QMap<QString, quint16> &prefixes);
    [[nodiscard]] const QList<Documentation> &documentations() const { return m_lstDocumentations; }

    // --- The tree, with one column ---

    [[nodiscard]] QModelIndex index(int row, int column,
                                    const QModelIndex &parent = {}) const override;
    using QObject::parent;
    [[nodiscard]] QModelIndex parent(const QModelIndex &index) const override;
    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index, int role) const override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role) const override;
    [[nodiscard]] static ProjectModelNode *node(const QModelIndex &index);

signals:
    void defaultNamespaceChanged(const QString &uri);

private:
    struct UnloadedModel
    {
        int position;
        std::unique_ptr<ProjectModelNodeModel> model;
    };

    [[nodiscard]] QModelIndex indexOf(const ProjectModelNode *node) const;
    void emitChanged(const ProjectModelNode *node);
    /// For a model that the project could not load until now.
    void takeOverUnloaded(ProjectModelNodeModel *model);
    void chooseDefaultModel();

    void sltLockingChanged(quint16 namespaceIndex);
    void sltModelChanged(quint16 namespaceIndex);
    void sltModelRemoved();

    std::unique_ptr<ProjectModelNode> m_pRootNode;
    ProjectModelNode *m_pModelsNode;
    ProjectModelNode *m_pTemplatesNode;
    std::vector<UnloadedModel> m_lstUnloadedModels;
    QStringList m_lstIgnoredFiles;
    QStringList m_lstComments;
    /// The model that gets new nodes.
    const ProjectModelNodeModel *m_pDefaultModel = nullptr;
    QString m_strName;
    QString m_strProjectFile;
    QString m_strTemplateSet;
    QString m_strDefaultTemplate;
    QString m_strOutputPath;
    QString m_strDescription;
    QString m_strDefaultExtensionNamespace;
    QList<TemplateSetVariable> m_lstVariables;
    QMap<TemplateSetVariable, QString> m_mapProjectVariables;
    QMap<QString, QString> m_mapUndeclaredVariables;
    QMap<int, quint32> m_mapStartingNodeIds;
    QList<Documentation> m_lstDocumentations;
    int m_iCheckedTemplateVersion = 0;
    bool m_bModified = false;
    /// What the project said when it was read or written.
    QString m_strWritten;
    mutable TemplateSetCache m_templateSet;
};
