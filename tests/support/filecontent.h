#pragma once

#include <QFile>

/// Empty when the file can't be read.
inline QByteArray fileContent(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

/// False when not everything was written.
[[nodiscard]] inline bool writeFile(const QString &fileName, const QByteArray &content)
{
    QFile file(fileName);
    file.remove(); // a new file is written much faster than an old one is emptied
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size();
}
