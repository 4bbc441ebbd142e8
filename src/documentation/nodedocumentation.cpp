#include "nodedocumentation.h"

#include "documentation/abstractprinter.h"
#include "documentation/details.h"
#include "documentation/paragraph.h"
#include "documentation/utils.h"

namespace NodeDocumentation {

NodeDocumentation::NodeDocumentation() = default;
NodeDocumentation::~NodeDocumentation() = default;

void NodeDocumentation::setBrief(std::unique_ptr<Paragraph> brief)
{
    m_pBrief = std::move(brief);
}

void NodeDocumentation::setDetails(std::unique_ptr<Details> details)
{
    m_pDetails = std::move(details);
}

void NodeDocumentation::setToDo(std::unique_ptr<Paragraph> toDo)
{
    m_pToDo = std::move(toDo);
}

QString NodeDocumentation::toString() const
{
    return Utils::toString(this);
}

std::unique_ptr<NodeDocumentation> NodeDocumentation::fromString(const QString &text)
{
    return Utils::fromString(text);
}

void NodeDocumentation::print(AbstractPrinter *printer) const
{
    printBrief(printer);
    printDetails(printer);
}

void NodeDocumentation::printBrief(AbstractPrinter *printer) const
{
    if (m_pBrief)
        printer->writeBrief(m_pBrief.get());
}

void NodeDocumentation::printDetails(AbstractPrinter *printer) const
{
    if (m_pDetails)
        printer->writeDetails(m_pDetails.get());
}

} // namespace NodeDocumentation
