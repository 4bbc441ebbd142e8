#pragma once

#include "documentation/htmldoxygenprinter.h"

namespace NodeDocumentation {

/// A documentation on one line, for a cell of an HTML table.
class HtmlDoxygenArgumentsPrinter final : public HtmlDoxygenPrinter
{
public:
    using HtmlDoxygenPrinter::HtmlDoxygenPrinter;

    void writeTable(const Table *table) override;
    [[nodiscard]] QString content() const override;

private:
    [[nodiscard]] QString cellText(const Paragraph *cell) const;
};

} // namespace NodeDocumentation
