#pragma once

#include "documentation/printable.h"

#include <QPointer>
#include <QString>

class ZuVideNode;

namespace NodeDocumentation {

/// A run of text inside a paragraph.
class Text : public IParagraphElement
{
};

class PlainText final : public Text
{
public:
    explicit PlainText(const QString &text = {});

    [[nodiscard]] QString text() const { return m_strText; }
    void setText(const QString &text) { m_strText = text; }

    void print(AbstractPrinter *printer) const override;

private:
    QString m_strText;
};

/// A link to a node. It becomes an empty text when the node is deleted.
class LinkText final : public Text
{
public:
    LinkText();
    ~LinkText() override;

    [[nodiscard]] ZuVideNode *baseNode() const;
    void setBaseNode(ZuVideNode *node);

    void print(AbstractPrinter *printer) const override;

private:
    QPointer<ZuVideNode> m_pBaseNode;
};

} // namespace NodeDocumentation
