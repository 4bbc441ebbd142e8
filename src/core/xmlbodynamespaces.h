#pragma once

#include <QDomNode>

#include <functional>
#include <optional>

class UaNodeId;
class UaQualifiedName;

/// The namespace indexes inside XML bodies that the program keeps undecoded. Loaded values hold the
/// indexes of the namespace table; every file has its own.
class XmlBodyNamespaces
{
public:
    /// Gives the new index for an old one; none for a namespace that is unknown.
    using NewIndex = std::function<std::optional<quint16>(quint16)>;
    using NewId = std::function<UaNodeId(UaNodeId)>;
    using NewNameIndex = std::function<quint16(const UaQualifiedName &)>;

    /// A copy of the body in which NodeIds and names have their new indexes. NodeIds of unknown
    /// namespaces become null, names go to namespace 0.
    [[nodiscard]] static QDomNode translated(const QDomNode &body, const NewIndex &newIndex);
    /// A copy of the body with other NodeIds. Its names go where numbers of their namespace go.
    [[nodiscard]] static QDomNode renumbered(const QDomNode &body, const NewId &newId);
    [[nodiscard]] static QDomNode renumbered(const QDomNode &body, const NewId &newId,
                                             const NewNameIndex &newNameIndex);
};
