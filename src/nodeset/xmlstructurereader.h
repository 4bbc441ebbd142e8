#pragma once

#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/zuvidestructureprivate.h"

#include <QList>

#include <optional>

class QDomElement;
class UaExtensionObject;
class UaQualifiedName;

/// Reads extension objects, and the structures that have classes of their own, from XML elements.
class XmlStructureReader
{
public:
    using Kind = ZuVideStructurePrivate::Kind;

    /// The map gives the loaded namespace index for each one of the file. Empty when the elements
    /// have loaded ones already.
    explicit XmlStructureReader(const QList<quint16> &namespaceMap)
        : m_lstNamespaceMap(namespaceMap)
    {}

    /// The element with "TypeId" and "Body". Structures of other classes stay XML until their data
    /// types are loaded.
    [[nodiscard]] UaExtensionObject extensionObject(const QDomElement &element) const;

    /// Whether the content of a "Body" is one in the binary encoding of OPC UA. The program has no
    /// reader for these.
    [[nodiscard]] static bool isBinaryBody(const QDomElement &content);

    /// The kind of structure that an element of the OPC UA types stands for; None for others.
    [[nodiscard]] static Kind kindOf(const QString &elementName);

    /// Puts the structure into the object. False when nothing in the element fits the kind; the
    /// object is then unchanged.
    bool read(Kind kind, const QDomElement &element, UaExtensionObject &object) const;

    /// The form with the elements "Locale" and "Text", or with an attribute "Locale".
    [[nodiscard]] static UaLocalizedText localizedText(const QDomElement &element);
    /// Null, with a line in the log, when the file does not have the namespace.
    [[nodiscard]] UaNodeId nodeId(const QDomElement &element) const;
    /// In namespace 0, with a line in the log, when the file does not have the namespace.
    [[nodiscard]] UaQualifiedName qualifiedName(const QDomElement &element) const;

private:
    void readBody(const QDomElement &body, UaExtensionObject &object) const;
    /// The log tells the name of what stands in an unknown namespace.
    [[nodiscard]] std::optional<quint16> loadedIndex(quint16 fileIndex, const QString &name) const;

    QList<quint16> m_lstNamespaceMap;
};
