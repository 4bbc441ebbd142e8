/*
 * Owns its bullets, keeps them in the order added and leaves their output to the printer.
 */
#include "list.h"

#include "documentation/abstractprinter.h"
#include "documentation/paragraph.h"

namespace NodeDocumentation {

List::List() = default;
// Defined here because destroying the bullets needs the complete Paragraph.
List::~List() = default;

void List::addBullet(std::unique_ptr<Paragraph> bullet)
{
    m_lstBullets.push_back(std::move(bullet));
}

void List::print(AbstractPrinter *printer) const
{
    printer->writeList(this);
}

} // namespace NodeDocumentation
