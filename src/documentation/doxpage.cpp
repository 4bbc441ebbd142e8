#include "doxpage.h"

#include "core/textforms.h"

using namespace Qt::StringLiterals;

DoxPage::DoxPage(const QString &fileName, const QString &identifier, const QString &title)
    : m_file(fileName)
{
    if (m_file.open(QIODevice::WriteOnly | QIODevice::Text))
        m_stream.setDevice(&m_file);
    m_stream << "/** \\page "_L1;
    addLine(identifier + u' ' + title + u'\n');
}

DoxPage::~DoxPage()
{
    m_stream << "\n*/\n"_L1;
}

void DoxPage::addLine(const QString &line)
{
    m_stream << TextForms::blockComment(line) << u'\n';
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
    if (!title.contains(u' '))
        return identifier + title;
    for (const QString &word : title.split(u' ', Qt::SkipEmptyParts))
        identifier += word.at(0).toUpper() + word.mid(1).toLower();
    return identifier;
}
