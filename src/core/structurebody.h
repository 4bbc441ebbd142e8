#pragma once

#include "core/uanodeid.h"

#include <QList>

/// What the structured values of one body agree on while it is written or read.
class StructureBody
{
public:
    /// Whether structures have an encoding mask when only their supertypes have optional fields.
    /// Both forms exist: bodies without any such field set are written without these masks.
    [[nodiscard]] bool hasInheritedMasks() const { return m_bInheritedMasks; }
    void setInheritedMasks(bool inheritedMasks) { m_bInheritedMasks = inheritedMasks; }

    /// Around each structure, and with the null NodeId around a field that may also be absent or
    /// repeated.
    void enter(const UaNodeId &dataTypeId) { m_lstEnclosing.append(dataTypeId); }
    void leave() { m_lstEnclosing.removeLast(); }
    [[nodiscard]] bool isOutermost() const { return m_lstEnclosing.isEmpty(); }
    /// A structure that must hold itself has no end: such a field stays without content.
    [[nodiscard]] bool isEndless(const UaNodeId &fieldType) const
    {
        const qsizetype start = m_lstEnclosing.lastIndexOf(UaNodeId()) + 1;
        return m_lstEnclosing.indexOf(fieldType, start) >= 0;
    }

private:
    QList<UaNodeId> m_lstEnclosing;
    bool m_bInheritedMasks = false;
};
