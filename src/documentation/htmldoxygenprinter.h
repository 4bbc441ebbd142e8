#pragma once

#include "documentation/doxygenprinter.h"

#include <QMap>

namespace NodeDocumentation {

/// Text of a Doxygen page, whose references lead to the pages and sections of the export.
class HtmlDoxygenPrinter : public DoxygenPrinter
{
public:
    /// The mapping leads from namespace URIs to the prefixes of page identifiers.
    explicit HtmlDoxygenPrinter(const QMap<QString, QString> &namespaceMapping);

    [[nodiscard]] QMap<QString, QString> namespaceMapping() const { return m_mapNamespaces; }

    void writeTable(const Table *table) override;
    void writeSee(const See *see) override;
    [[nodiscard]] QString content() const override;

protected:
    void linkNodeText(QString &line, const ZuVideNode *node, const QString &command) override;

private:
    QMap<QString, QString> m_mapNamespaces;
};

} // namespace NodeDocumentation
