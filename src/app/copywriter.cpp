#include "copywriter.h"

#include "services/models/modifiednamespaces.h"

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
    m_lstParts.clear();
    m_file.close();
}

void CopyWriter::sltGoOn()
{
    // What is encoded holds one state, whatever changes now.
    if (m_content && m_iRevision != ModifiedNamespaces::createInstance()->revision()) {
        stop();
        emit interrupted();
        return;
    }
    constexpr int mostMilliseconds = 8; // half a frame
    const QDeadlineTimer deadline(mostMilliseconds);
    if (m_content) {
        if (!m_content->encodeUntil(deadline))
            return;
        m_lstParts = m_content->takeParts();
        m_content.reset();
    } else if (m_lstParts.isEmpty()) {
        finish();
    } else if (!writeUntil(deadline)) {
        fail();
    }
}

/// False after an error. The disk may come later: when the program crashes, the system still has
/// what was written.
bool CopyWriter::writeUntil(const QDeadlineTimer &deadline)
{
    if (!m_file.isOpen() && !m_file.open(QIODevice::ReadWrite | QIODevice::Unbuffered))
        return false;
    while (!m_lstParts.isEmpty() && !deadline.hasExpired()) {
        const QByteArray part = m_lstParts.takeFirst(); // its memory is free at once
        if (m_file.write(part) != part.size())
            return false;
    }
    return true;
}

void CopyWriter::finish()
{
    if (!m_file.resize(m_file.pos())) {
        fail();
        return;
    }
    stop();
    emit written(m_file.fileName());
}

void CopyWriter::fail()
{
    stop();
    m_file.remove();
    emit failed();
}

#include "moc_copywriter.cpp"
