#pragma once

#include <QIODevice>

#include <vector>

/// Collects what a stream writes. A QBuffer needs several times as long for each number.
class ByteCollector final : public QIODevice
{
public:
    ByteCollector() { open(WriteOnly | Unbuffered); }

    [[nodiscard]] bool isSequential() const override { return true; }
    [[nodiscard]] qint64 size() const override { return qint64(m_bytes.size()); }
    /// Hands them over, and begins anew.
    [[nodiscard]] QByteArray take()
    {
        const QByteArray bytes(m_bytes.data(), size());
        m_bytes.clear();
        return bytes;
    }

protected:
    qint64 readData(char * /*data*/, qint64 /*maxSize*/) override { return -1; }
    qint64 writeData(const char *data, qint64 size) override
    {
        m_bytes.insert(m_bytes.end(), data, data + size);
        return size;
    }

private:
    std::vector<char> m_bytes;
};
