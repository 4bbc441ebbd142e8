/*
 * Encodes a loaded model into a list of byte arrays, which are joined to get the content of a file
 * or compared with a file that exists already.
 */
#include "binaryexporter.h"

#include "core/openproject.h"
#include "core/savefile.h"
#include "core/uanodeid.h"
#include "core/usermessage.h"
#include "modelfiles/modelcontent.h"

#include <QFile>

using namespace Qt::StringLiterals;

static QByteArrayList encodedParts(quint16 namespaceIndex)
{
    ModelContent content(namespaceIndex);
    // The deadline never ends, so the content is complete on return.
    content.encodeUntil(QDeadlineTimer::Forever);
    return content.takeParts();
}

QByteArray BinaryExporter::fileContent(quint16 namespaceIndex)
{
    return encodedParts(namespaceIndex).join();
}

bool BinaryExporter::isSavedIn(const QString &fileName, quint16 namespaceIndex)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    QByteArrayList parts = encodedParts(namespaceIndex);
    parts.removeLast(); // its origin, and what it remembers
    // Compares just the beginning, since the file still has the last part at its end.
    return file.readAll().startsWith(parts.join());
}

bool BinaryExporter::saveFile(const QString &fileName, const QString &namespaceUri)
{
    const int index = UaNodeId::namespaceIndex(namespaceUri);
    const OpenProject *project = OpenProject::current();
    // The negative index is ruled out before the cast, which would turn -1 into 65535. Without an
    // open project, the check for writable models is skipped.
    if (index < 0 || (project && !project->isWritableModel(namespaceUri)))
        return false;

    // The comparison respects case, so "a.UA" becomes "a.UA.ua".
    const QString file = fileName.endsWith(".ua"_L1) ? fileName : fileName + ".ua"_L1;
    const QString error = ::saveFile(file, fileContent(quint16(index)));
    if (error.isEmpty())
        return true;
    UserMessage{ .kind = UserMessage::Kind::Warning,
                 .title = u"Output error"_s,
                 .text = u"Could not open output file %1"_s.arg(file),
                 .informativeText = error }
        .show();
    return false;
}
