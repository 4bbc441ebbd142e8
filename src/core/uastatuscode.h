/*
 * Wraps a 32-bit status number in a type of its own, without implicit conversion from integers.
 */
#pragma once

#include <QtGlobal>

/// An OPC UA status; 0 is Good.
class UaStatusCode
{
public:
    UaStatusCode() = default;
    explicit UaStatusCode(quint32 code)
        : m_iCode(code)
    {}

    [[nodiscard]] quint32 code() const { return m_iCode; }
    bool operator==(const UaStatusCode &other) const = default;

private:
    quint32 m_iCode = 0;
};
