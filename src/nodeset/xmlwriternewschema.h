#pragma once

#include "nodeset/abstractxmlwriter.h"
#include "nodeset/xmlaliases.h"

#include <QDomDocument>
#include <QStringList>

#include <functional>
#include <optional>

class XmlNodeWriter;
class ZuVideNode;

/// Writes models as NodeSet files.
class XmlWriterNewSchema : public AbstractXmlWriter
{
public:
    [[nodiscard]] bool saveFile(const QString &fileName, const QString &namespaceUri) override;
    /// Several models in one file, in this order.
    [[nodiscard]] bool saveFile(const QString &fileName, const QStringList &namespaceUris);
    /// That of the file that saveFile() would write; empty when it would fail.
    [[nodiscard]] QString digestOf(const QString &namespaceUri);
    /// From now on saveFile() asks this before it changes what a file holds. After a no that stays.
    void setReplaceQuestion(std::function<bool()> mayReplace)
    {
        m_mayReplace = std::move(mayReplace);
    }

    /// A copy of the element in the document, of which XmlText::fromNode() declares a namespace
    /// only where it changes.
    [[nodiscard]] static QDomNode removeRedundantNamespaceAttributes(QDomDocument &document,
                                                                     const QDomNode &node);

private:
    struct Content
    {
        QByteArray text;
        QString hash; ///< empty when the models have texts that XML cannot hold
        qsizetype nodeCount = 0;
    };

    /// Nothing, with a line in the log, when one of the models is not loaded.
    [[nodiscard]] std::optional<Content> contentFor(const QString &fileName,
                                                    const QStringList &namespaceUris);
    /// Returns their lines in the file; the root stays empty.
    [[nodiscard]] static QByteArray writeNodes(QDomElement &root, XmlNodeWriter &nodeWriter,
                                               const QList<ZuVideNode *> &nodes,
                                               const QString &title);
    void writeAliases(QDomElement &root, XmlNodeWriter &nodeWriter);
    /// Returns the element that tells which program wrote the file.
    QDomElement writeExtensions(QDomElement &root, XmlNodeWriter &nodeWriter,
                                const QList<quint16> &namespaces);
    void writeNames(QDomElement &extensions, XmlNodeWriter &nodeWriter, const QString &elementName,
                    const QStringList &names);
    void writeModels(QDomElement &root, XmlNodeWriter &nodeWriter,
                     const QList<quint16> &namespaces);
    void writeNamespacesUris(QDomElement &root, XmlNodeWriter &nodeWriter);

    std::function<bool()> m_mayReplace;
    /// Of the types that are loaded when the writer is made.
    XmlAliases m_aliases;
};
