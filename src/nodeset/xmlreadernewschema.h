#pragma once

#include "nodeset/abstractxmlreader.h"
#include "nodeset/xmlnames.h"

/// Reads NodeSet files.
class XmlReaderNewSchema : public AbstractXmlReader
{
public:
    XmlReaderNewSchema() = default;
    /// With a file that is read and checked already.
    XmlReaderNewSchema(const QString &fileName, const XmlDocument &document);

    /// Refuses a file whose nodes collide with loaded ones or name namespaces that it lacks;
    /// nothing of it stays then.
    bool readFile(const QString &fileName) override;
    /// The namespace of the first node, or the first one listed by a file without nodes.
    void readNamespaceUris(const QString &fileName, QString &namespaceUri,
                           QStringList &otherUris) override;
    /// Puts the namespaces to which nodes of the file belong in front of the first list, each after
    /// those that it builds on.
    void readNamespaceUris(const QString &fileName, QStringList &namespaceUris,
                           QStringList &otherUris) override;
    /// Those of which the file names nodes.
    [[nodiscard]] QStringList requiredNamespaceUris(const QString &fileName) override;

private:
    /// Reads and checks the file unless the reader has it already. False, with the reason told to
    /// the user, when it is no valid NodeSet file.
    [[nodiscard]] bool setFileContent(const QString &fileName);
    /// The position is the namespace index in the file.
    [[nodiscard]] QStringList fileNamespaceUris() const;
    /// The namespace indexes of the file's nodes, that of the first node first. Never empty.
    [[nodiscard]] QList<int> ownFileIndexes() const;
    [[nodiscard]] QList<UaNodeId> nodeIds() const;

    void parseDocumentExtensions();
    void readProgramInfo(const XmlElement &modelInfo);
    static void showUnknownSource();
    void createModelInformation() const;
    void traceLostVersions() const;
    /// The NodeIds are those of nodeIds().
    void parseNodes(const QList<UaNodeId> &ids);

    QString m_strFileName;
    XmlDocument m_document;
    XmlNames m_names;
};
