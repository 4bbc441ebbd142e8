#pragma once

namespace NodeDocumentation {

class AbstractPrinter;

/// Anything a printer can render: it calls back the one write operation for its own kind.
class IPrintable
{
public:
    virtual ~IPrintable() = default;
    virtual void print(AbstractPrinter *printer) const = 0;
};

/// What may stand inside a paragraph.
class IParagraphElement : public IPrintable
{
};

/// What may stand in the details.
class Element : public IPrintable
{
};

} // namespace NodeDocumentation
