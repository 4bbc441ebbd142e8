#pragma once

#include "modelfiles/abstractimporter.h"
#include "nodeset/xmldocument.h"

/// Reads models from XML files.
class AbstractXmlReader : public AbstractImporter
{
public:
    /// The reader for the file's schema; null, with the reason told to the user, when there is none
    /// or the file is not valid.
    [[nodiscard]] static std::unique_ptr<AbstractXmlReader> createReader(const QString &fileName);

    /// The first of namespaceUris().
    [[nodiscard]] QString namespaceUri() const override { return m_lstNamespaceUris.value(0); }
    /// The models whose nodes the file holds.
    [[nodiscard]] QStringList namespaceUris() const override { return m_lstNamespaceUris; }
    /// The namespaces, other than its own, of which the file names nodes. Without these models it
    /// can't be loaded whole.
    [[nodiscard]] virtual QStringList requiredNamespaceUris(const QString &fileName) = 0;

protected:
    /// False, with the reason told to the user, when the file can't be read or is no valid
    /// NodeSet file.
    [[nodiscard]] static bool readDocument(const QString &fileName, XmlDocument &document);

    QStringList m_lstNamespaceUris;
};
