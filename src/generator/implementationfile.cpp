/*
 * Replaces a file with different content only after its present bytes are in a copy beside it,
 * under the first name that is free or already holds those bytes.
 */
#include "implementationfile.h"

#include "core/savefile.h"
#include "core/trace.h"

#include <QFile>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// A copy with that content can be the same one: who takes back a text does not fill the folder.
QString nameForCopy(const QString &fileName, const QByteArray &content)
{
    QString name = fileName + ".orig"_L1;
    // For "a.c" the names tried are "a.c.orig", "a.c.orig2", "a.c.orig3" and so on. A symbolic
    // link is passed over even when its target is missing, because exists() is false then and the
    // name would seem free.
    for (int number = 2;
         QFileInfo(name).isSymLink() || (QFileInfo::exists(name) && !hasContent(name, content));
         ++number)
        name = u"%1.orig%2"_s.arg(fileName, QString::number(number));
    return name;
}

} // namespace

QString ImplementationFile::replace(const QString &fileName, const QByteArray &text)
{
    if (!QFileInfo::exists(fileName) || hasContent(fileName, text))
        return saveFile(fileName, text);
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return file.errorString();
    // readAll() returns what it got before a failure, so the error is checked before these bytes
    // may count as the whole file.
    const QByteArray content = file.readAll();
    if (file.error() != QFileDevice::NoError)
        return file.errorString();

    const QString copy = nameForCopy(fileName, content);
    if (const QString error = saveFile(copy, content); !error.isEmpty())
        return u"%1: %2"_s.arg(copy, error);
    const QString error = saveFile(fileName, text);
    if (error.isEmpty()) {
        Trace::writeLine(u"What %1 held before is now in %2."_s.arg(QFileInfo(fileName).fileName(),
                                                                    QFileInfo(copy).fileName()),
                         Trace::Info);
    }
    return error;
}

QString ImplementationFile::mark(const QString &workFile)
{
    const QFileInfo file(workFile);
    // "work/a.c" gives "work/.a.c".
    return u"%1/.%2"_s.arg(file.path(), file.fileName()); // no generated file begins with a dot
}
