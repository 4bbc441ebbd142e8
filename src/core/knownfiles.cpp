/*
 * Remembers a hash of each file's content and compares it with the file to notice changes from
 * outside. remember() stores the hash, isChanged() and isGone() judge by it, and mayReplace() asks
 * the user before a change is lost. An empty hash means unknown or unreadable throughout, and the
 * table lasts until forgetAll().
 */
#include "knownfiles.h"

#include "core/filepaths.h"
#include "core/trace.h"
#include "core/usermessage.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QFile>
#include <QFileInfo>
#include <QHash>

using namespace Qt::StringLiterals;

static constexpr auto algorithm = QCryptographicHash::Sha1;

/// By the canonical path, and by that of the name: somebody may put another file in the place of a
/// link.
static QHash<QString, QByteArray> &hashes()
{
    static QHash<QString, QByteArray> hashes;
    return hashes;
}

static QString namedPath(const QString &fileName)
{
    return QFileInfo(fileName).absoluteFilePath();
}

static void rememberHash(const QString &fileName, const QByteArray &hash)
{
    hashes().insert(namedPath(fileName), hash);
    hashes().insert(FilePaths::canonicalPath(fileName), hash);
}

void KnownFiles::remember(const QString &fileName, const QByteArray &content)
{
    rememberHash(fileName, QCryptographicHash::hash(content, algorithm));
}

void KnownFiles::remember(const QString &fileName)
{
    // If the file can't be read, an empty hash is stored and the file counts as unknown.
    rememberHash(fileName, currentHash(fileName));
}

void KnownFiles::forgetAll()
{
    hashes().clear();
}

QByteArray KnownFiles::knownHash(const QString &fileName)
{
    // The canonical path goes first. If a link now leads to another file that is not known, the
    // hash under the link's own name is found instead.
    return hashes().value(FilePaths::canonicalPath(fileName), hashes().value(namedPath(fileName)));
}

QByteArray KnownFiles::currentHash(const QString &fileName)
{
    QFile file(fileName);
    QCryptographicHash hash(algorithm);
    // An empty file still has a hash, so an empty result stands for a failure alone.
    return file.open(QIODevice::ReadOnly) && hash.addData(&file) ? hash.result() : QByteArray();
}

bool KnownFiles::isChanged(const QString &fileName)
{
    const QByteArray known = knownHash(fileName);
    // The file is read last, only if it is known and exists. One that exists but can't be read
    // counts as changed.
    return !known.isEmpty() && QFile::exists(fileName) && currentHash(fileName) != known;
}

bool KnownFiles::isGone(const QString &fileName)
{
    const QFileInfo file(FilePaths::linkEnd(fileName));
    // For a link, the folder of its target decides whether the file is really gone.
    return !knownHash(fileName).isEmpty() && !file.exists() && QFileInfo(file.path()).isWritable();
}

bool KnownFiles::mayReplace(const QString &fileName)
{
    using enum UserMessage::Answer;
    // Unknown and missing files pass without a question.
    if (!isChanged(fileName))
        return true;
    const auto tr
        = [](const char *text) { return QCoreApplication::translate("KnownFiles", text); };
    const UserMessage question{
        .kind = UserMessage::Kind::Question,
        .title = tr("File Changed"),
        .text = tr("%1 was changed since Quorvane last read or saved it.").arg(fileName),
        .informativeText = tr("Do you want to replace it? What was changed there would be lost."),
        .answers = { Yes, No },
        .harmlessAnswer = No
    };
    if (question.show() != Yes)
        return false;
    // The content the user gave up becomes the known one, so only a further change asks again.
    remember(fileName);
    return true;
}

void KnownFiles::tellIfChanged(const QString &fileName, const QString &output)
{
    Trace::writeLine(
        isChanged(fileName),
        u"The %1 lacks what was changed in %2 since Quorvane read it. Open the project "
        "again to read it."_s.arg(output, fileName),
        Trace::Error);
}
