#pragma once

#include "core/refcounted.h"
#include "core/uanodeid.h"

#include <QString>

/// Base of the data that the copies of a structure share. Its kind says which class it is.
class ZuVideStructurePrivate : public RefCounted
{
public:
    /// The numbers stand in model files.
    enum Kind : int {
        None = 0,
        Argument = 1,
        Range = 2,
        EUInformation = 3,
        EnumValueType = 6,
        GenericValue = 7,
        Union = 8,
        OptionSet = 11,
    };

    [[nodiscard]] virtual Kind kind() const { return None; }
    [[nodiscard]] virtual QString read(const QString & /*key*/) const { return {}; }
    [[nodiscard]] virtual UaNodeId xmlIdentifier() const { return {}; }
};
