#pragma once

#include "core/zuvidestructureprivate.h"
#include "nodes/uadatatype.h"

#include <QPointer>

/// What the shared data of generic values and of unions have in common.
class UaAbstractGenericValuePrivate : public ZuVideStructurePrivate
{
public:
    [[nodiscard]] UaNodeId xmlIdentifier() const override;

    /// Null when the type is unknown or was deleted.
    QPointer<UaDataType> m_pDataType;
};
