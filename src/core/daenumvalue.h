/*
 * Extends a definition's child with the integer that the enumeration value stands for, 0 until it
 * is set or read.
 */
#pragma once

#include "core/daabstractchild.h"

/// A value of an enumeration.
class DaEnumValue : public DaAbstractChild
{
public:
    using DaAbstractChild::DaAbstractChild;

    [[nodiscard]] int value() const { return m_iValue; }
    void setValue(int value) { m_iValue = value; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    int m_iValue = 0;
};
