#pragma once

#include "documentation/printable.h"

#include <memory>
#include <vector>

namespace NodeDocumentation {

/// The long part of a documentation: paragraphs, lists, tables, to-dos and see-also references.
class Details final : public IPrintable
{
public:
    using Elements = std::vector<std::unique_ptr<Element>>;

    void addElement(std::unique_ptr<Element> element);
    void setElements(Elements elements);
    [[nodiscard]] const Elements &elements() const { return m_lstElements; }

    void print(AbstractPrinter *printer) const override;

private:
    Elements m_lstElements;
};

} // namespace NodeDocumentation
