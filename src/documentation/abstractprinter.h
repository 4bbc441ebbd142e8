#pragma once

#include <optional>

namespace NodeDocumentation {

class Details;
class LinkText;
class List;
class NodeDocumentation;
class Paragraph;
class PlainText;
class See;
class Table;
class ToDo;

/// Visits a documentation and renders each kind of element with an operation of its own.
class AbstractPrinter
{
public:
    virtual ~AbstractPrinter() = default;

    virtual void writeNodeDocumentation(const NodeDocumentation *documentation);
    virtual void writeDetails(const Details *details);
    virtual void writeLinkText(const LinkText *link) = 0;
    virtual void writePlaintext(const PlainText *text) = 0;
    virtual void writeList(const List *list) = 0;
    virtual void writeTable(const Table *table) = 0;
    virtual void writeParagraph(const Paragraph *paragraph) = 0;
    virtual void writeBrief(const Paragraph *brief);
    virtual void writeToDo(const ToDo *toDo) = 0;
    virtual void writeSee(const See *see) = 0;

    /// False when the settings suppress to-dos. A printer reads the setting once.
    [[nodiscard]] bool printToDos();

protected:
    /// Lets every element of the paragraph print itself.
    void writeElements(const Paragraph *paragraph);

private:
    std::optional<bool> m_bSuppressToDos;
};

} // namespace NodeDocumentation
