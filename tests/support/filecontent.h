#pragma once

#include <QFile>

/// Empty when the file can't be read.
inline QByteArray fileContent(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}
