#pragma once

#include <QByteArray>
#include <QDataStream>
#include <QString>
#include <QUuid>
#include <QtEndian>

/// Reads what a QDataStream has written, as that would, but numbers in a fraction of the time.
class ByteReader
{
public:
    explicit ByteReader(const QByteArray &bytes)
        : m_bytes(bytes)
    {}

    /// Nothing is read after a fault.
    [[nodiscard]] QDataStream::Status status() const { return m_eStatus; }
    [[nodiscard]] qsizetype position() const { return m_iPosition; }
    [[nodiscard]] qsizetype bytesLeft() const { return m_bytes.size() - m_iPosition; }
    [[nodiscard]] bool atEnd() const { return bytesLeft() == 0; }

    /// For integers and doubles. What cannot be read is 0, or null.
    template <typename Number>
    ByteReader &operator>>(Number &value)
    {
        const char *bytes = take(sizeof(Number));
        value = bytes ? qFromBigEndian<Number>(bytes) : Number();
        return *this;
    }
    ByteReader &operator>>(bool &value);
    ByteReader &operator>>(QByteArray &value);
    ByteReader &operator>>(QString &value);
    ByteReader &operator>>(QUuid &value);

private:
    /// Null when there are not that many.
    const char *take(qsizetype size)
    {
        if (m_eStatus != QDataStream::Ok)
            return nullptr;
        if (size < 0 || size > bytesLeft()) {
            m_eStatus = QDataStream::ReadPastEnd;
            return nullptr;
        }
        m_iPosition += size;
        return m_bytes.constData() + m_iPosition - size;
    }

    const QByteArray m_bytes;
    qsizetype m_iPosition = 0;
    QDataStream::Status m_eStatus = QDataStream::Ok;
};
