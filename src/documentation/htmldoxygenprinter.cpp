/*
 * Adapts the base printer to the text of Doxygen pages, where lines carry no comment marks and
 * references lead to page and section identifiers. These start with the prefix mapped to the
 * namespace of the node and have to match the identifiers that the export writes.
 */
#include "htmldoxygenprinter.h"

#include "documentation/see.h"
#include "nodes/nodeclasses.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

HtmlDoxygenPrinter::HtmlDoxygenPrinter(const QMap<QString, QString> &namespaceMapping)
    : DoxygenPrinter(Normal, 0)
    , m_mapNamespaces(namespaceMapping)
{}

void HtmlDoxygenPrinter::writeTable(const Table *table)
{
    HtmlDoxygenPrinter cellPrinter(m_mapNamespaces);
    // The constructor starts in Normal, in which long cells would wrap and break the table row.
    cellPrinter.m_state = TableCell;
    writeTableText(table, &cellPrinter);
}

void HtmlDoxygenPrinter::writeSee(const See *see)
{
    if (const ZuVideNode *node = see->referencedNode())
        writeReference(see, node, u"see \\ref"_s);
}

QString HtmlDoxygenPrinter::content() const
{
    QString text = m_lstLines.join(u'\n');
    while (text.endsWith(u'\n'))
        text.chop(1);
    return text;
}

void HtmlDoxygenPrinter::linkNodeText(QString &line, const ZuVideNode *node, const QString &command)
{
    const QString name = node->symbolicName();
    // With the prefix demo, a member Speed of Motor gives demo_Motor_Speed and the type itself
    // demo_Motor. A namespace without a mapping gives an empty prefix.
    QString target = m_mapNamespaces.value(UaNodeId::namespaceUri(node->nodeId().namespaceIndex()));
    const ZuVideNode *parent = node->modelParent();
    if (parent && (node->nodeClass() & NodeClasses::Members))
        target += u'_' + parent->symbolicName();

    addWord(u'\\' + command, line);
    addWord(target + u'_' + name, line);
    addWord(u'"' + name + u'"', line);
}

} // namespace NodeDocumentation
