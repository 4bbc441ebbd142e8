#pragma once

#include "documentation/abstractprinter.h"

#include <QString>

class ZuVideNode;

namespace NodeDocumentation {

/// A printer that collects text.
class AbstractTextPrinter : public AbstractPrinter
{
public:
    /// The text of all that was written since the last initialize() or clear().
    [[nodiscard]] virtual QString content() const = 0;
    virtual void initialize() = 0;
    virtual void clear() = 0;

protected:
    /// A template variable of the model that holds the node; empty when it is not set.
    [[nodiscard]] static QString modelVariable(const QString &name, const ZuVideNode *node);
};

} // namespace NodeDocumentation
