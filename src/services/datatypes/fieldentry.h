#pragma once

#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"

/// A field of a structure or union as it is edited.
struct FieldEntry
{
    [[nodiscard]] QString symbolicName() const
    {
        return explicitSymbolicName.isEmpty() ? name : explicitSymbolicName;
    }
    /// One that equals the name follows it from then on.
    void setSymbolicName(const QString &text)
    {
        explicitSymbolicName = text == name ? QString() : text;
    }
    [[nodiscard]] bool isArray() const { return valueRank > 0; }
    /// Whether values have the same there, whatever the names.
    [[nodiscard]] bool holdsSame(const FieldEntry &other) const
    {
        return dataTypeId == other.dataTypeId && valueRank == other.valueRank
            && isOptional == other.isOptional;
    }
    bool operator==(const FieldEntry &other) const = default;

    QString name;
    QString explicitSymbolicName = {};
    UaNodeId dataTypeId = BaseNodeId::Double;
    int valueRank = -1;
    UaLocalizedText description = {};
    bool isOptional = false;
    // Of its component in the structure's VariableType; without both there is none.
    bool isReadable = true;
    bool isWriteable = false;
    /// Its place among the fields of the type as it is; a new one has none.
    int storedPosition = -1;
};
