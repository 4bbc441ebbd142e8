/*
 * Declares a printer that gathers the elements of a documentation in a single string, from which
 * content() gives the result without its last line break.
 */
#pragma once

#include "documentation/abstracttextprinter.h"

namespace NodeDocumentation {

/// Plain text for the attributes panel.
class AttributesPrinter final : public AbstractTextPrinter
{
public:
    void writeLinkText(const LinkText *link) override;
    void writePlaintext(const PlainText *text) override;
    void writeList(const List *list) override;
    void writeTable(const Table *table) override;
    void writeParagraph(const Paragraph *paragraph) override;
    void writeToDo(const ToDo *toDo) override;
    void writeSee(const See *see) override;

    [[nodiscard]] QString content() const override;
    // Has the same effect as clear(): the text gathered so far is lost.
    void initialize() override;
    void clear() override;

private:
    QString m_strText;
};

} // namespace NodeDocumentation
