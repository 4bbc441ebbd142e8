#pragma once

#include "nodeset/abstractxmlreader.h"

#include <vector>

/// Reads the layout of NodeSet files in which the base model once came: every attribute is an
/// element, and values are in the OPC UA XML encoding.
class XmlReader : public AbstractXmlReader
{
public:
    XmlReader() = default;

    /// False, with a line in the log, when the file is damaged, holds no nodes of this layout, or
    /// nodes that are loaded already.
    bool readFile(const QString &fileName) override;
    using AbstractXmlReader::readNamespaceUris;
    void readNamespaceUris(const QString &fileName, QString &namespaceUri,
                           QStringList &otherUris) override;

private:
    /// The nodes without their references. Empty when a NodeId can't be used.
    [[nodiscard]] std::vector<std::pair<ZuVideNode *, XmlElement>>
    parseNodes(const XmlElement &nodes) const;
    [[nodiscard]] ZuVideNode *parseNode(const XmlElement &element, const UaNodeId &id) const;
    void parseReferences(ZuVideNode *node, const XmlElement &element) const;
};
