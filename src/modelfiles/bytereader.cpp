/*
 * Reads the types that are more than one number: the template operator gets the size, take() the
 * bytes. After a failed read take() gives null, so a caller may read many values and ask status()
 * once at the end.
 */
#include "bytereader.h"

/// In place of the length of a null text or byte string.
static constexpr quint32 s_null = 0xFFFFFFFF;

ByteReader &ByteReader::operator>>(bool &value)
{
    qint8 number = 0;
    *this >> number;
    value = number != 0;
    return *this;
}

ByteReader &ByteReader::operator>>(QByteArray &value)
{
    quint32 size = 0;
    *this >> size;
    // A size beyond the bytes left fails in take(), before any memory is reserved for it.
    const char *bytes = size == s_null ? nullptr : take(size);
    value = bytes ? QByteArray(bytes, size) : QByteArray();
    return *this;
}

ByteReader &ByteReader::operator>>(QString &value)
{
    value.clear();
    quint32 size = 0;
    *this >> size;
    if (size == s_null)
        return *this;
    // An odd size, such as 5, cannot be made of whole UTF-16 units.
    if (size % sizeof(char16_t) != 0) {
        m_eStatus = QDataStream::ReadCorruptData;
        return *this;
    }
    if (const char *bytes = take(size)) {
        const auto length = qsizetype(size / sizeof(char16_t));
        value = QString(length, Qt::Uninitialized);
        qFromBigEndian<char16_t>(bytes, length, value.data());
    }
    return *this;
}

ByteReader &ByteReader::operator>>(QUuid &value)
{
    constexpr qsizetype size = 16;
    const char *bytes = take(size);
    value = bytes ? QUuid::fromRfc4122(QByteArrayView(bytes, size)) : QUuid();
    return *this;
}
