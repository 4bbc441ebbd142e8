#pragma once

#include "core/uanodeid.h"

#include <QMap>
#include <QString>

/// The short names that a NodeSet file gives to reference types and data types.
class XmlAliases
{
public:
    /// Knows the types that are loaded now.
    XmlAliases();

    /// Empty when the type has none. What was asked for belongs into the file's table.
    [[nodiscard]] QString use(const UaNodeId &typeId);
    [[nodiscard]] const QMap<UaNodeId, QString> &used() const { return m_mapUsed; }
    void startFile() { m_mapUsed.clear(); }

private:
    QMap<UaNodeId, QString> m_mapAliases;
    QMap<UaNodeId, QString> m_mapUsed;
};
