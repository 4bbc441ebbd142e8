#pragma once

#include "core/uanodeid.h"

#include <QMap>

class DaAbstractEncoding;
class UaExtensionObject;
class UaQualifiedName;
class UaValue;

/// New NodeIds for old ones: those of single nodes, or of all that lies in namespaces with a new
/// index.
class Renumbering
{
public:
    /// The new index of a namespace that is gone: NodeIds in it become null.
    static constexpr quint16 NoNamespace = 0xFFFF;

    explicit Renumbering(const QMap<UaNodeId, UaNodeId> &newIds)
        : m_mapNodeIds(newIds)
    {}
    explicit Renumbering(const QMap<quint16, quint16> &newIndexes)
        : m_mapNamespaces(newIndexes)
    {}

    // Each answers whether anything changed. Structures in values look their data types up, so they
    // come before the nodes themselves.
    bool apply(UaNodeId &id) const;
    bool apply(UaQualifiedName &name) const;
    bool apply(UaValue &value) const;

    /// To the names of a definition and the data types of its fields.
    void applyToDefinition(DaAbstractEncoding *definition) const;

private:
    bool applyToObject(UaExtensionObject &object) const;
    bool applyToXmlBody(UaExtensionObject &object) const;
    bool applyToBinaryNamespaces(UaExtensionObject &object) const;

    QMap<UaNodeId, UaNodeId> m_mapNodeIds;
    QMap<quint16, quint16> m_mapNamespaces;
};
