#pragma once

#include <QMap>
#include <QString>

class ZuVideNode;

namespace NodeDocumentation {

/// Lists the members of a type in text tables.
class MemberTableCreator
{
public:
    /// Comment lines for the generated class of a type.
    [[nodiscard]] static QString cppTables(ZuVideNode *node);
    /// Comment lines for the generated base class of a type.
    [[nodiscard]] static QString cppTablesBase(ZuVideNode *node);
    /// Comment lines for the generated data class of an event type.
    [[nodiscard]] static QString cppTablesData(ZuVideNode *node);

    /// The table on the page of a type. The mapping leads from namespace URIs to page prefixes.
    [[nodiscard]] static QString doxyTable(ZuVideNode *node, const QString &prefix,
                                           const QMap<QString, QString> &namespaceMapping);
};

} // namespace NodeDocumentation
