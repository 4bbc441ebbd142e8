#pragma once

#include "nodeset/abstractxmlwriter.h"

#include <QDomDocument>
#include <QList>

class UaNodeId;
class UaReference;
class XmlEncoder;
class ZuVideNode;

/// Writes the layout that XmlReader reads.
class XmlWriter : public AbstractXmlWriter
{
public:
    XmlWriter() = default;

    [[nodiscard]] bool saveFile(const QString &fileName, const QString &namespaceUri) override;

private:
    void writeNode(QDomElement &nodes, const ZuVideNode *node);
    void writeReferences(QDomElement &element, const ZuVideNode *node);
    void writeReference(QDomElement &references, const UaNodeId &type, bool isInverse,
                        const UaNodeId &targetId);
    void writeVariable(QDomElement &element, const ZuVideNode *node);
    /// Lets the function write fields into the element.
    template <typename Write>
    void writeFields(const QDomElement &element, Write write);

    QDomDocument m_document;
    /// In the order in which the file numbers them; the model itself is the first.
    QList<quint16> m_lstNamespaces;
};
