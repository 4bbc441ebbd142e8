#pragma once

#include "core/uaqualifiedname.h"
#include "documentation/printable.h"

#include <QString>

#include <memory>

namespace NodeDocumentation {

class Details;
class Paragraph;

/// What is documented about a node or a method argument: brief, details, to-do and group.
class NodeDocumentation final : public IPrintable
{
public:
    NodeDocumentation();
    ~NodeDocumentation() override;
    Q_DISABLE_COPY_MOVE(NodeDocumentation)

    /// Null when there is no brief; likewise for the details and the to-do.
    [[nodiscard]] Paragraph *brief() const { return m_pBrief.get(); }
    void setBrief(std::unique_ptr<Paragraph> brief);
    [[nodiscard]] Details *details() const { return m_pDetails.get(); }
    void setDetails(std::unique_ptr<Details> details);
    [[nodiscard]] Paragraph *toDo() const { return m_pToDo.get(); }
    void setToDo(std::unique_ptr<Paragraph> toDo);

    /// The name of the category to which the documented node belongs.
    [[nodiscard]] UaQualifiedName group() const { return m_group; }
    void setGroup(const UaQualifiedName &group) { m_group = group; }

    /// The text form in which models store a documentation and in which the user edits it.
    [[nodiscard]] QString toString() const;
    /// Null for an empty text.
    [[nodiscard]] static std::unique_ptr<NodeDocumentation> fromString(const QString &text);

    /// Prints the brief, then the details.
    void print(AbstractPrinter *printer) const override;
    void printBrief(AbstractPrinter *printer) const;
    void printDetails(AbstractPrinter *printer) const;

private:
    std::unique_ptr<Paragraph> m_pToDo;
    std::unique_ptr<Paragraph> m_pBrief;
    std::unique_ptr<Details> m_pDetails;
    UaQualifiedName m_group;
};

} // namespace NodeDocumentation
