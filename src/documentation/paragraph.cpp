#include "paragraph.h"

#include "documentation/abstractprinter.h"
#include "documentation/list.h"
#include "documentation/text.h"

namespace NodeDocumentation {

Paragraph::Paragraph() = default;
Paragraph::~Paragraph() = default;

void Paragraph::addText(std::unique_ptr<Text> text)
{
    m_lstElements.push_back(std::move(text));
}

void Paragraph::addList(std::unique_ptr<List> list)
{
    m_lstElements.push_back(std::move(list));
}

void Paragraph::setTexts(std::vector<std::unique_ptr<Text>> texts)
{
    for (std::unique_ptr<Text> &text : texts)
        addText(std::move(text));
}

void Paragraph::print(AbstractPrinter *printer) const
{
    printer->writeParagraph(this);
}

void ToDo::print(AbstractPrinter *printer) const
{
    printer->writeToDo(this);
}

} // namespace NodeDocumentation
