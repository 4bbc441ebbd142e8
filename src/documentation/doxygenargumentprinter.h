#pragma once

#include "documentation/doxygenprinter.h"

namespace NodeDocumentation {

/// The documentation of a method argument: lines that go on after "\param" and the name.
class DoxygenArgumentPrinter final : public DoxygenPrinter
{
public:
    /// Every line starts with the prefix.
    explicit DoxygenArgumentPrinter(const QString &prefix);

    [[nodiscard]] QString content() const override;

private:
    QString m_strPrefix;
};

} // namespace NodeDocumentation
