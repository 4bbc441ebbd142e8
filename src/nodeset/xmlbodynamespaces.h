#pragma once

#include <QDomNode>

#include <functional>

class UaNodeId;

/// The namespace indexes inside XML bodies that the program keeps undecoded. Loaded values hold the
/// indexes of the namespace table; every file has its own.
class XmlBodyNamespaces
{
public:
    /// A copy of the body in which NodeIds and names have the indexes that the function gives.
    [[nodiscard]] static QDomNode translated(const QDomNode &body,
                                             const std::function<quint16(quint16)> &newIndex);
    /// A copy of the body with other NodeIds. Its names go where numbers of their namespace go.
    [[nodiscard]] static QDomNode renumbered(const QDomNode &body,
                                             const std::function<UaNodeId(UaNodeId)> &newId);
};
