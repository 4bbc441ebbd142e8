#pragma once

#include "documentation/abstracttextprinter.h"

#include <memory>

class ZuVideNode;

namespace NodeDocumentation {

/// Chooses the comment form that fits the template set of the open project.
class PrinterFactory
{
public:
    /// For the documentation of a node in generated code. The node may be null.
    [[nodiscard]] static std::unique_ptr<AbstractTextPrinter> createPrinter(ZuVideNode *node,
                                                                            int indent);
    /// For the documentation of a method argument.
    [[nodiscard]] static std::unique_ptr<AbstractTextPrinter> createArgumentPrinter();
};

} // namespace NodeDocumentation
