#pragma once

#include "documentation/printable.h"

#include <QPointer>

class ZuVideNode;

namespace NodeDocumentation {

/// A see-also reference. It refers to nothing once its node is deleted.
class See final : public Element
{
public:
    explicit See(ZuVideNode *node = nullptr);
    ~See() override;

    [[nodiscard]] ZuVideNode *referencedNode() const;
    void setReferencedNode(ZuVideNode *node);

    void print(AbstractPrinter *printer) const override;

private:
    QPointer<ZuVideNode> m_pReferencedNode;
};

} // namespace NodeDocumentation
