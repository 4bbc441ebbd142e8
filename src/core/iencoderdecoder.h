/*
 * Gives encoders and decoders a common kind, version and structure body.
 */
#pragma once

#include "core/encodingversion.h"
#include "core/structurebody.h"

/// What encoders and decoders have in common.
class IEncoderDecoder
{
public:
    enum EncodingType : int { BinaryEncoding = 0, XmlEncoding = 2 };

    [[nodiscard]] virtual EncodingVersion encodingVersion() const = 0;

    [[nodiscard]] StructureBody &structureBody() { return m_structureBody; }

protected:
    // Protected and not virtual, so that nobody deletes through this interface.
    ~IEncoderDecoder() = default;

private:
    StructureBody m_structureBody;
};
