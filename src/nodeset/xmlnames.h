#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "nodeset/xmlelement.h"

#include <QDomElement>
#include <QHash>
#include <QList>

/// Reads the texts by which a NodeSet file names nodes, and gives them the namespace indexes of the
/// loaded models.
class XmlNames
{
public:
    XmlNames() = default;
    /// The loaded namespace index for each one of the file. Never empty.
    explicit XmlNames(const QList<quint16> &namespaceMapping)
        : m_lstMapping(namespaceMapping)
    {}

    [[nodiscard]] const QList<quint16> &namespaceMapping() const { return m_lstMapping; }
    /// The short names that the file has for NodeIds, by its root element, and those of standard
    /// types.
    void parseAliases(const XmlElement &root);

    /// "ns=1;i=5001". Null, with a line in the log, when the file does not have the namespace.
    [[nodiscard]] UaNodeId nodeIdFromString(const QString &text) const;
    /// Like nodeIdFromString(), but also knows the aliases.
    [[nodiscard]] UaNodeId nodeIdFromDocument(const QString &text) const;
    /// Replaces the aliases among the NodeIds inside a value by what they stand for in the file.
    void resolveAliases(const QDomElement &value) const;
    /// "1:Temperature"
    [[nodiscard]] UaQualifiedName qualifiedNameFromText(const QString &text) const;
    /// "2,0,5"
    [[nodiscard]] static QList<quint32> arrayDimensionsFromString(const QString &text);

    /// The namespace index that stands in the text of a NodeId; -1 for a text that names none.
    [[nodiscard]] static int fileIndexOf(const QString &nodeId);

private:
    void addStandardTypes(const XmlElement &root);
    void addAlias(const QString &name, const QString &nodeId);

    QList<quint16> m_lstMapping = { 0 };
    QHash<QString, UaNodeId> m_mapAliases;
    QHash<QString, QString> m_mapAliasTexts;
};
