/*
 * Flattens documentation elements into one growing string of plain text, in which links and
 * see-also references appear only as the browse name of their node. Paragraphs, bullets, to-dos
 * and tables end with a line break, while inline text ends with none, so the pieces of one
 * paragraph join directly.
 */
#include "attributesprinter.h"

#include "documentation/list.h"
#include "documentation/paragraph.h"
#include "documentation/see.h"
#include "documentation/table.h"
#include "documentation/text.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

// A reference whose node is null prints as nothing.
QString browseNameText(const ZuVideNode *node)
{
    return node ? node->browseName().name() : QString();
}

} // namespace

void AttributesPrinter::writeLinkText(const LinkText *link)
{
    m_strText += browseNameText(link->baseNode());
}

void AttributesPrinter::writePlaintext(const PlainText *text)
{
    m_strText += text->text();
}

void AttributesPrinter::writeList(const List *list)
{
    for (const std::unique_ptr<Paragraph> &bullet : list->bullets()) {
        m_strText += "- "_L1;
        writeParagraph(bullet.get());
    }
}

void AttributesPrinter::writeTable(const Table *table)
{
    // The cells get a printer of their own, so the text gathered here does not mix with theirs.
    AttributesPrinter cellPrinter;
    m_strText += table->toString(&cellPrinter) + u'\n';
}

void AttributesPrinter::writeParagraph(const Paragraph *paragraph)
{
    writeElements(paragraph);
    m_strText += u'\n';
}

void AttributesPrinter::writeToDo(const ToDo *toDo)
{
    m_strText += "TODO: "_L1;
    writeParagraph(toDo);
}

void AttributesPrinter::writeSee(const See *see)
{
    m_strText += browseNameText(see->referencedNode());
}

QString AttributesPrinter::content() const
{
    // Drops a single final line break: "a\n\n" still ends with one.
    return m_strText.endsWith(u'\n') ? m_strText.chopped(1) : m_strText;
}

void AttributesPrinter::initialize()
{
    m_strText.clear();
}

void AttributesPrinter::clear()
{
    m_strText.clear();
}

} // namespace NodeDocumentation
