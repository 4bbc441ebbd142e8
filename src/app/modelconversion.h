#pragma once

#include <QCoreApplication>
#include <QMap>
#include <QSet>
#include <QStringList>

#include <memory>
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
    /// which the user is told; a file that had its name stays as it was.
    [[nodiscard]] bool run();

private:
    struct Source
    {
        QString fileName;
        std::unique_ptr<AbstractXmlReader> reader;
        bool isStarted = false;
    };

    [[nodiscard]] bool convert(Source &source);
    [[nodiscard]] static bool load(const Source &source);
    [[nodiscard]] bool save(const Source &source);
    /// Loads the model unless it is there already.
    [[nodiscard]] bool provide(const QString &namespaceUri);
    [[nodiscard]] bool loadInstalledModel(const QString &namespaceUri);

    std::vector<Source> m_sources;
    QMap<QString, Source *> m_mapSources; // by the URIs of their models
    QMap<QString, QString> m_mapInstalledModels; // file names by URI
    QSet<QString> m_loadedUris;
};
