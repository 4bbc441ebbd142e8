#pragma once

#include "nodeset/abstractxmlreader.h"
#include "nodeset/xmlnames.h"

/// Reads NodeSet files.
class XmlReaderNewSchema : public AbstractXmlReader
{
public:
    XmlReaderNewSchema() = default;
    /// For a file that was parsed already.
    XmlReaderNewSchema(const QString &fileName, const XmlDocument &document)
        : m_strFileName(fileName)
        , m_document(document)
    {}

    /// Refuses a file whose nodes collide with loaded ones or name namespaces that it lacks;
    /// nothing of it stays then.
    bool readFile(const QString &fileName) override;
    /// The namespace of the first node, or the first one listed by a file without nodes.
    void readNamespaceUris(const QString &fileName, QString &namespaceUri,
                           QStringList &otherUris) override;
    /// Puts the namespaces to which nodes of the file belong in front of the first list.
    void readNamespaceUris(const QString &fileName, QStringList &namespaceUris,
                           QStringList &otherUris) override;
    [[nodiscard]] QStringList requiredNamespaceUris(const QString &fileName) override;

private:
    [[nodiscard]] bool setFileContent(const QString &fileName);
    /// The position is the namespace index in the file.
    [[nodiscard]] QStringList fileNamespaceUris() const;
    /// The namespace indexes of the file's nodes, that of the first node first.
    [[nodiscard]] QList<int> ownFileIndexes() const;
    [[nodiscard]] bool checkNodeIds(const QStringList &fileUris) const;
    void registerNamespaces(const QStringList &fileUris);

    void parseDocumentExtensions();
    void readProgramInfo(const XmlElement &modelInfo);
    void createModelInformation() const;
    void parseNodes();

    [[nodiscard]] QList<quint16> ownNamespaces() const;
    void repairModel(quint16 namespaceIndex) const;

    QString m_strFileName;
    XmlDocument m_document;
    XmlNames m_names;
};
