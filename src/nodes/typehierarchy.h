#pragma once

#include "core/uanodeid.h"

#include <QList>

class ZuVideNode;

/// What the loaded types say about each other, worked out once and kept until one of them changes.
class TypeHierarchy
{
public:
    /// Level by level, without the type itself.
    [[nodiscard]] static QList<UaNodeId> subTypes(const UaNodeId &typeId);
    [[nodiscard]] static bool isSubType(const UaNodeId &id, const UaNodeId &typeId);
    /// Null when there is none.
    [[nodiscard]] static ZuVideNode *superType(const ZuVideNode *type);
    /// Another one only where a file gives a type several.
    [[nodiscard]] static ZuVideNode *firstSuperType(const ZuVideNode *type);

    [[nodiscard]] static bool isHierarchical(const UaNodeId &referenceType);
    [[nodiscard]] static bool createsAddressSpace(const UaNodeId &referenceType);

    /// A reference of this type came, went or changed.
    static void referenceChanged(const UaNodeId &referenceType);
    /// A node was loaded that an answer may have missed.
    static void nodeRegistered();
    static void forget();
};
