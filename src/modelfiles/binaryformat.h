#pragma once

#include <QDataStream>

/// The numbers that the encoder and the decoder of binary model files share.
namespace BinaryFormat {

constexpr qint32 Magic = 0x4BCDDC62;
constexpr auto StreamVersion = QDataStream::Qt_4_6;

/// Type codes in front of the data of a variant.
enum VariantCode : quint32 {
    Empty = 0,
    Boolean = 1,
    Int32 = 2,
    UInt32 = 3,
    Int64 = 4,
    UInt64 = 5,
    Double = 6,
    List = 9,
    String = 10,
    StringList = 11,
    ByteString = 12,
    DateTime = 16,
    Float = 135
};

/// Time codes behind the clock time of a date-time.
enum TimeSpec : qint8 {
    LocalTime = -1,
    LocalStandardTime = 0,
    LocalDaylightTime = 1,
    Utc = 2,
    FixedOffset = 3
};

constexpr quint32 NoTime = 0xFFFFFFFF;

} // namespace BinaryFormat
