#pragma once

#include "core/dastructure.h"

/// The definition of a union: a structure of which a value holds one field.
class DaUnion : public DaStructure
{
public:
    [[nodiscard]] Type type() const override { return Union; }
};
