#pragma once

class AbstractDecoder;
class AbstractEncoder;

/// An object that writes and reads its own fields, in the same order on both sides.
class IEncodeable
{
public:
    virtual ~IEncodeable() = default;

    virtual void encode(AbstractEncoder *encoder) const = 0;
    /// Failures show in the decoder.
    virtual void decode(AbstractDecoder *decoder) = 0;

protected:
    IEncodeable() = default;
    IEncodeable(const IEncodeable &) = default;
    IEncodeable &operator=(const IEncodeable &) = default;
};
