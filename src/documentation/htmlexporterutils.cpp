/*
 * Turns node names into file names and creates export folders, with failures going to the trace.
 */
#include "htmlexporterutils.h"

#include "core/trace.h"

#include <QDir>

using namespace Qt::StringLiterals;

bool HtmlExporterUtils::createDirectory(const QString &parent, const QString &name)
{
    const QDir directory(parent);
    // An existing folder is accepted before mkdir() is tried, since mkdir() fails on one.
    const bool exists = directory.exists() && (directory.exists(name) || directory.mkdir(name));
    Trace::writeLine(!exists, u"Could not create the folder %1"_s.arg(directory.filePath(name)),
                     Trace::Error);
    return exists;
}

QString HtmlExporterUtils::decamelCase(const QString &name)
{
    QString words = name.left(1);
    for (const QChar character : name.mid(1)) {
        // Each capital after the first character starts a word, so "OPCNode" ends as "o_p_c_node".
        if (character.isUpper())
            words += u'_';
        words += character;
    }
    return fileName(words);
}

QString HtmlExporterUtils::fileName(const QString &name)
{
    QString safe = name.toLower().replace(u'/', u'_').replace(u'\\', u'_');
    // "../x" is ".._x" by now and becomes "_._x".
    if (safe.startsWith(u'.'))
        safe[0] = u'_';
    return safe;
}
