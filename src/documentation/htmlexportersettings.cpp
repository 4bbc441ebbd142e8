/*
 * Takes the four texts of an export at once; the prefix mappings stay empty until
 * setPrefixMappings() is called.
 */
#include "htmlexportersettings.h"

HtmlExporterSettings::HtmlExporterSettings(const QString &directory, const QString &filename,
                                           const QString &rootTitle, const QString &prefix)
    : m_strDirectory(directory)
    , m_strFilename(filename)
    , m_strRootTitle(rootTitle)
    , m_strPrefix(prefix)
{}
