#include "see.h"

#include "documentation/abstractprinter.h"
#include "nodes/zuvidenode.h"

namespace NodeDocumentation {

See::See(ZuVideNode *node)
    : m_pReferencedNode(node)
{}

See::~See() = default;

ZuVideNode *See::referencedNode() const
{
    return m_pReferencedNode;
}

void See::setReferencedNode(ZuVideNode *node)
{
    m_pReferencedNode = node;
}

void See::print(AbstractPrinter *printer) const
{
    printer->writeSee(this);
}

} // namespace NodeDocumentation
