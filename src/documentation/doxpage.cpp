/*
 * Collects the text of a page in memory, beginning with its page command, and writes it to disk
 * only in save(), wrapped in one comment block.
 */
#include "doxpage.h"

#include "core/savefile.h"
#include "core/textforms.h"
#include "core/trace.h"

#include <QStringList>

using namespace Qt::StringLiterals;

DoxPage::DoxPage(const QString &fileName, const QString &identifier, const QString &title)
    : m_strFileName(fileName)
{
    addLine(u"\\page %1 %2\n"_s.arg(identifier, title));
}

bool DoxPage::save() const
{
    const QString error = saveFile(m_strFileName, u"/** %1\n*/\n"_s.arg(m_strText).toUtf8());
    Trace::writeLine(!error.isEmpty(), u"Could not write %1: %2"_s.arg(m_strFileName, error),
                     Trace::Error);
    return error.isEmpty();
}

void DoxPage::addLine(const QString &line)
{
    m_strText += TextForms::blockComment(line) + u'\n';
}

void DoxPage::addLinkToSubpage(const QString &identifier)
{
    addLine("- \\subpage "_L1 + identifier);
}

QString DoxPage::pageIdentifier(const QString &prefix, const QString &title, const QString &parent)
{
    QString identifier = prefix + u'_';
    if (!parent.isEmpty())
        identifier += parent + u'_';
    // A title without blanks keeps its capitals, so "BaseModel" stays as it is, while "Data TYPES"
    // becomes "DataTypes".
    if (!title.contains(u' '))
        return identifier + title;
    // Skipping empty parts keeps word.at(0) valid when two blanks follow each other.
    for (const QString &word : title.split(u' ', Qt::SkipEmptyParts))
        identifier += word.at(0).toUpper() + word.mid(1).toLower();
    return identifier;
}
