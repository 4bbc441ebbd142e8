/*
 * Builds the editable text by overriding the write steps of DoxygenPrinter, collecting entries in
 * m_lstLines that content() joins with line breaks. A block ends with an empty entry, which
 * becomes the blank line before the next block; lists and tables first remove that entry and so
 * follow directly on the text above. In the TableCell state paragraphs add no such entry, and the
 * base class puts the content together instead.
 */
#include "texteditprinter.h"

#include "documentation/details.h"
#include "documentation/list.h"
#include "documentation/paragraph.h"
#include "documentation/table.h"
#include "documentation/text.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

/// A paragraph is one line, however long.
constexpr int g_iWidth = 10000;

// The parent's name goes in front just for a node directly below a top-level parent: Speed below
// Pump gives Pump::Speed, while a node further down gives its own name alone.
QString linkName(const ZuVideNode *node)
{
    QString name = node->browseName().name();
    const ZuVideNode *parent = node->modelParent();
    if (!parent || parent->modelParent())
        return name;
    return parent->browseName().name() + "::"_L1 + name;
}

} // namespace

TextEditPrinter::TextEditPrinter(State state)
    : DoxygenPrinter(state, 0, g_iWidth)
{}

void TextEditPrinter::writeDetails(const Details *details)
{
    details->print(this);
}

void TextEditPrinter::writeLinkText(const LinkText *link)
{
    if (const ZuVideNode *node = link->baseNode()) {
        QString line = takeOpenLine();
        addWord(linkName(node), line);
        m_lstLines.append(line);
    }
}

void TextEditPrinter::writeList(const List *list)
{
    removeEmptyLine();
    m_state = InList;
    for (const std::unique_ptr<Paragraph> &bullet : list->bullets()) {
        m_lstLines.append(u"- "_s);
        writeElements(bullet.get());
    }
    m_state = Normal;
    m_lstLines.append(QString());
}

void TextEditPrinter::writeTable(const Table *table)
{
    removeEmptyLine();
    // A second printer takes the cells, so their text cannot mix with the lines collected here.
    TextEditPrinter cellPrinter(TableCell);
    m_lstLines.append({ table->toString(&cellPrinter), QString() });
}

void TextEditPrinter::writeParagraph(const Paragraph *paragraph)
{
    writeElements(paragraph);
    if (m_state != TableCell)
        m_lstLines.append(QString());
}

void TextEditPrinter::writeBrief(const Paragraph *brief)
{
    writeParagraph(brief);
}

QString TextEditPrinter::content() const
{
    return m_state == TableCell ? DoxygenPrinter::content() : m_lstLines.join(u'\n');
}

void TextEditPrinter::removeEmptyLine()
{
    if (!m_lstLines.isEmpty() && m_lstLines.last().isEmpty())
        m_lstLines.removeLast();
}

} // namespace NodeDocumentation
