#pragma once

#include "core/dafield.h"

/// A field of a union; written like a field of a structure.
class DaUnionField : public DaField
{
public:
    using DaField::DaField;
};
