#pragma once

#include "core/filepaths.h"
#include "core/savefile.h"
#include "nodes/zuvidenode.h"
#include "project/loadedmodels.h"
#include "project/projectreader.h"
#include "services/models/modifiednamespaces.h"

#include <QDir>
#include <QTemporaryDir>

/// An open project in a folder of its own, with the base model and the shipped template set. For
/// tests that lie BESIDE_PROGRAM.
class TestProject
{
public:
    struct Models
    {
        /// Files of official models, such as "Opc.Ua.Di.NodeSet2.ua"; they are locked.
        QStringList installed = {};
        /// The same as copies, which are the user's own models.
        QStringList copies = {};
        /// How many empty models follow: "urn:own1" in own1.ua, and so on.
        int own = 0;
    };

    explicit TestProject(const Models &models)
    {
        m_pProject = ProjectReader().readProjectFile(writeProject(m_folder.path(), models));
        for (int number = 1; m_pProject && number <= models.own; ++number) {
            const QString name = QStringLiteral("own%1.ua").arg(number);
            UaNodeId::createNamespaces(ownUri(number));
            m_pProject->addModel(
                std::make_unique<ProjectModelNodeModel>(name, path(name), ownUri(number)));
        }
        takeModified();
    }
    ~TestProject()
    {
        m_pProject.reset();
        clearLoadedModels();
    }
    Q_DISABLE_COPY_MOVE(TestProject)

    /// The files of the 37 companion models.
    static QStringList companionModels()
    {
        QStringList files
            = QDir(FilePaths::installedModels()).entryList({ QStringLiteral("*.ua") });
        files.removeOne(baseModel());
        return files;
    }

    /// Only the files, without the empty models: for a window to open. Returns the project file.
    static QString writeProject(const QDir &folder, const Models &models)
    {
        QStringList entries;
        for (const QString &file : QStringList(baseModel()) + models.installed)
            entries.append(QStringLiteral("($MODELS)/") + file);
        for (const QString &file : models.copies) {
            QFile::copy(QDir(FilePaths::installedModels()).filePath(file), folder.filePath(file));
            entries.append(file);
        }
        QString file = folder.filePath(QStringLiteral("test.tt2pro"));
        const QString error = saveFile(file,
                                       "PROJECTNAME = Test\nOUTPUTPATH = generated\n"
                                       "TEMPLATESET = ($TEMPLATES)/cpp/cpp.tt2set\nMODELS += "
                                           + entries.join(QStringLiteral(" \\\n")).toUtf8());
        return error.isEmpty() ? file : QString();
    }

    ProjectModel *model() const { return m_pProject.get(); }
    QString path(const QString &name) const { return m_folder.filePath(name); }

    /// The namespace index of an empty model.
    static quint16 own(int number = 1) { return quint16(UaNodeId::namespaceIndex(ownUri(number))); }
    /// A node of an official model, by the end of that one's URI: node("DI/", 1002).
    static ZuVideNode *node(const char *uriEnd, quint32 identifier)
    {
        for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
            if (UaNodeId::namespaceUri(quint16(index)).endsWith(QLatin1StringView(uriEnd)))
                return ZuVideNode::findNode(UaNodeId(identifier, quint16(index)));
        }
        return nullptr;
    }

    /// The namespaces that were marked as modified since the last call.
    static QList<quint16> takeModified()
    {
        ModifiedNamespaces *modified = ModifiedNamespaces::createInstance();
        QList<quint16> indexes;
        for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
            if (modified->isNamespaceModified(quint16(index))) {
                indexes.append(quint16(index));
                modified->namespaceSaved(quint16(index));
            }
        }
        return indexes;
    }

private:
    static QString baseModel() { return QStringLiteral("Opc.Ua.NodeSet2.ua"); }
    static QString ownUri(int number) { return QStringLiteral("urn:own%1").arg(number); }

    QTemporaryDir m_folder;
    std::unique_ptr<ProjectModel> m_pProject;
};
