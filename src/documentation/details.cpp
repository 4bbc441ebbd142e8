/*
 * Owns the elements of a description and prints them in the order in which they were added, each
 * through its own print().
 */
#include "details.h"

namespace NodeDocumentation {

void Details::addElement(std::unique_ptr<Element> element)
{
    m_lstElements.push_back(std::move(element));
}

void Details::setElements(Elements elements)
{
    m_lstElements = std::move(elements);
}

void Details::print(AbstractPrinter *printer) const
{
    for (const std::unique_ptr<Element> &element : m_lstElements)
        element->print(printer);
}

} // namespace NodeDocumentation
