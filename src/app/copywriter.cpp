#include "copywriter.h"

#include "services/modifiednamespaces.h"

CopyWriter::CopyWriter()
{
    m_timer.setInterval(0);
    connect(&m_timer, &QTimer::timeout, this, &CopyWriter::sltGoOn);
}

CopyWriter::~CopyWriter()
{
    stop();
}

void CopyWriter::start(quint16 namespaceIndex, const QString &fileName)
{
    stop();
    m_iRevision = ModifiedNamespaces::createInstance()->revision();
    m_content.emplace(namespaceIndex);
    m_file.setFileName(fileName);
    m_timer.start();
}

void CopyWriter::stop()
{
    m_timer.stop();
    m_content.reset();
    if (m_file.isOpen())
        m_file.remove();
}

void CopyWriter::sltGoOn()
{
    if (m_iRevision != ModifiedNamespaces::createInstance()->revision()) {
        stop();
        emit interrupted();
        return;
    }
    constexpr int mostMilliseconds = 8; // half a frame
    const QDeadlineTimer deadline(mostMilliseconds);
    if (!m_content->encodeUntil(deadline) || !writeUntil(deadline))
        return;
    const bool isWritten = m_file.error() == QFile::NoError;
    if (isWritten)
        m_file.close();
    stop();
    if (isWritten)
        emit written(m_file.fileName());
    else
        emit failed();
}

/// True after the last byte, and after an error. The disk may come later: when the program crashes,
/// the system still has what was written.
bool CopyWriter::writeUntil(const QDeadlineTimer &deadline)
{
    if (!m_file.isOpen() && !m_file.open(QIODevice::WriteOnly | QIODevice::Unbuffered))
        return true;
    while (!nextBytes().isEmpty() && !deadline.hasExpired()) {
        const QByteArrayView bytes = nextBytes();
        if (m_file.write(bytes.data(), bytes.size()) <= 0)
            return true;
    }
    return nextBytes().isEmpty();
}

QByteArrayView CopyWriter::nextBytes() const
{
    constexpr qsizetype mostAtOnce = 256 * 1024;
    const QByteArrayView head = m_content->head();
    const QByteArrayView body = m_content->body();
    const qsizetype written = m_file.pos();
    const QByteArrayView rest
        = written < head.size() ? head.sliced(written) : body.sliced(written - head.size());
    return rest.first(qMin(rest.size(), mostAtOnce));
}

#include "moc_copywriter.cpp"
