#pragma once

#include "documentation/doxygenprinter.h"

namespace NodeDocumentation {

/// The text form in which models store a documentation and in which the user edits it.
class TextEditPrinter final : public DoxygenPrinter
{
public:
    explicit TextEditPrinter(State state);

    void writeDetails(const Details *details) override;
    void writeLinkText(const LinkText *link) override;
    void writeList(const List *list) override;
    void writeTable(const Table *table) override;
    void writeParagraph(const Paragraph *paragraph) override;
    void writeBrief(const Paragraph *brief) override;

    [[nodiscard]] QString content() const override;

private:
    void removeEmptyLine();
};

} // namespace NodeDocumentation
