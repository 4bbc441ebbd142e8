#pragma once

#include "documentation/printable.h"

#include <memory>
#include <vector>

namespace NodeDocumentation {

class Paragraph;

/// A bullet list. It may stand in the details and inside a paragraph.
class List final : public Element, public IParagraphElement
{
public:
    using Bullets = std::vector<std::unique_ptr<Paragraph>>;

    List();
    ~List() override;

    void addBullet(std::unique_ptr<Paragraph> bullet);
    [[nodiscard]] const Bullets &bullets() const { return m_lstBullets; }

    void print(AbstractPrinter *printer) const override;

private:
    Bullets m_lstBullets;
};

} // namespace NodeDocumentation
