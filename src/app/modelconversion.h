#pragma once

#include <QCoreApplication>
#include <QMap>
#include <QSet>
#include <QStringList>

#include <memory>
#include <optional>
#include <vector>

class AbstractXmlReader;

/// Converts NodeSet files into model files without a window.
///
/// A model is converted after those that it needs: other files of the same call, or else the models
/// that came with the program. It would lose its references to them otherwise.
class ModelConversion
{
    Q_DECLARE_TR_FUNCTIONS(ModelConversion)

public:
    explicit ModelConversion(const QStringList &fileNames);
    ~ModelConversion();

    /// Writes each model beside its NodeSet file. False at the first one that can't be converted,
    /// which the user is told; a file that had its name stays as it was. So does one that was
    /// changed after its NodeSet file, but then the others are converted.
    [[nodiscard]] bool run();

private:
    struct Source
    {
        QString fileName;
        std::unique_ptr<AbstractXmlReader> reader;
        QStringList ownUris;
        QStringList otherUris;
        /// Those of the others of which it names nodes.
        QStringList requiredUris;
        bool isStarted = false;
    };
    struct ModelFile
    {
        QString fileName;
        QStringList requiredUris;
    };
    /// A model that was read, as its file shall hold it.
    struct Result
    {
        const Source *source = nullptr;
        QByteArray content;
        bool fileMayBeNewer = false; ///< the one that is there
        QStringList digests; ///< of the NodeSet file, and of what would be exported now
    };

    void numberNamespaces();
    /// Gives the namespace its index, above those that its model uses: a model file holds nothing
    /// of higher ones. Loading would number them in the order in which some file lists them.
    void numberNamespace(const QString &namespaceUri);
    [[nodiscard]] bool convert(Source &source);
    [[nodiscard]] static bool load(const Source &source);
    [[nodiscard]] bool save(const Source &source);
    /// Whether this version of the program wrote it, and nobody has changed it since.
    [[nodiscard]] static bool isExport(const Source &source);
    /// False when that fails. A file that may be the newer one stays, which the user is told.
    [[nodiscard]] bool write(const Result &result);
    /// Where a model file holds something else than an export. It may be the one that was exported:
    /// the window writes some texts and references otherwise, and more than XML can hold. That
    /// shows only when the model file is loaded, and others build on what was read.
    void writePostponed();
    void tellUntried();
    /// Loads the model unless it is there already.
    [[nodiscard]] bool provide(const QString &namespaceUri);
    /// Without a file name when no such model came with the program.
    [[nodiscard]] ModelFile installedModel(const QString &namespaceUri);
    [[nodiscard]] bool loadModelFile(const QString &namespaceUri);

    std::vector<Source> m_sources;
    QMap<QString, Source *> m_mapSources; // by the URIs of their models
    std::optional<QMap<QString, ModelFile>> m_installedModels; // by URI, once they are needed
    QSet<QString> m_numberedUris;
    QSet<QString> m_loadedUris;
    QList<Result> m_lstPostponed;
    bool m_bAllRead = false; ///< from then on model files count, no NodeSet files
    bool m_bAllWritten = true;
};
