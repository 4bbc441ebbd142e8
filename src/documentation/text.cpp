#include "text.h"

#include "documentation/abstractprinter.h"
#include "nodes/zuvidenode.h"

namespace NodeDocumentation {

PlainText::PlainText(const QString &text)
    : m_strText(text)
{}

void PlainText::print(AbstractPrinter *printer) const
{
    printer->writePlaintext(this);
}

LinkText::LinkText() = default;
LinkText::~LinkText() = default;

ZuVideNode *LinkText::baseNode() const
{
    return m_pBaseNode;
}

void LinkText::setBaseNode(ZuVideNode *node)
{
    m_pBaseNode = node;
}

void LinkText::print(AbstractPrinter *printer) const
{
    printer->writeLinkText(this);
}

} // namespace NodeDocumentation
