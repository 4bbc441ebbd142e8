#pragma once

#include "documentation/printable.h"

#include <memory>
#include <vector>

namespace NodeDocumentation {

class List;
class Text;

/// Texts, links and lists in reading order.
class Paragraph : public Element
{
public:
    using Elements = std::vector<std::unique_ptr<IParagraphElement>>;

    Paragraph();
    ~Paragraph() override;

    void addText(std::unique_ptr<Text> text);
    void addList(std::unique_ptr<List> list);
    /// Appends the texts after the elements that are already there.
    void setTexts(std::vector<std::unique_ptr<Text>> texts);
    [[nodiscard]] const Elements &elements() const { return m_lstElements; }

    void print(AbstractPrinter *printer) const override;

private:
    Elements m_lstElements;
};

/// A paragraph that renders as a to-do item.
class ToDo final : public Paragraph
{
public:
    void print(AbstractPrinter *printer) const override;
};

} // namespace NodeDocumentation
