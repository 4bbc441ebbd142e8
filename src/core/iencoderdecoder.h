#pragma once

#include "core/encodingversion.h"

/// What encoders and decoders have in common.
class IEncoderDecoder
{
public:
    enum EncodingType : int { BinaryEncoding = 0, XmlEncoding = 2 };

    [[nodiscard]] virtual EncodingVersion encodingVersion() const = 0;

protected:
    ~IEncoderDecoder() = default;
};
