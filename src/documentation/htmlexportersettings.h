#pragma once

#include <QMap>
#include <QString>

/// What one export of Doxygen pages needs to know.
class HtmlExporterSettings
{
public:
    HtmlExporterSettings() = default;
    HtmlExporterSettings(const QString &directory, const QString &filename,
                         const QString &rootTitle, const QString &prefix);

    [[nodiscard]] QString directory() const { return m_strDirectory; }
    void setDirectory(const QString &directory) { m_strDirectory = directory; }

    /// The file name of the root page, with its ".dox" suffix.
    [[nodiscard]] QString filename() const { return m_strFilename; }
    void setFilename(const QString &filename) { m_strFilename = filename; }

    [[nodiscard]] QString rootTitle() const { return m_strRootTitle; }
    void setRootTitle(const QString &title) { m_strRootTitle = title; }

    /// The first part of every page and section identifier.
    [[nodiscard]] QString prefix() const { return m_strPrefix; }
    void setPrefix(const QString &prefix) { m_strPrefix = prefix; }

    /// From the URI of another namespace to the prefix under which its pages are published.
    [[nodiscard]] QMap<QString, QString> prefixMappings() const { return m_mapPrefixes; }
    void setPrefixMappings(const QMap<QString, QString> &mappings) { m_mapPrefixes = mappings; }

private:
    QString m_strDirectory;
    QString m_strFilename;
    QString m_strRootTitle;
    QString m_strPrefix;
    QMap<QString, QString> m_mapPrefixes;
};
