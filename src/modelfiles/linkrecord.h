/*
 * Keeps the two ends and the type of a link as plain values and passes them to an encoder or takes
 * them from a decoder. The type is a node id for references and an int for internal links, which
 * is settled at compile time.
 */
#pragma once

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/iencodeable.h"
#include "core/uanodeid.h"

#include <type_traits>

/// A reference, or an internal link, as a model file holds it: its nodes need not be loaded.
template <typename Type>
struct LinkRecord final : IEncodeable
{
    UaNodeId source;
    UaNodeId target;
    // The braces make an int start as 0 instead of an undefined value.
    Type type = {};

    void encode(AbstractEncoder *encoder) const override
    {
        using namespace Qt::StringLiterals;
        encoder->writeNodeId(u"Source"_s, source);
        encoder->writeNodeId(u"Target"_s, target);
        if constexpr (std::is_same_v<Type, UaNodeId>)
            encoder->writeNodeId(u"ReferenceType"_s, type);
        else
            encoder->writeInt32(u"ReferenceType"_s, type);
    }
    // Reads in the order in which encode() writes, as a format without field names depends on it.
    void decode(AbstractDecoder *decoder) override
    {
        using namespace Qt::StringLiterals;
        decoder->readNodeId(u"Source"_s, source);
        decoder->readNodeId(u"Target"_s, target);
        if constexpr (std::is_same_v<Type, UaNodeId>)
            decoder->readNodeId(u"ReferenceType"_s, type);
        else
            decoder->readInt32(u"ReferenceType"_s, type);
    }
};

using ReferenceRecord = LinkRecord<UaNodeId>;
using InternalReferenceRecord = LinkRecord<int>;
