#include "printerfactory.h"

#include "core/openproject.h"
#include "core/trace.h"
#include "documentation/doxygenargumentprinter.h"
#include "documentation/doxygenprinter.h"
#include "documentation/netprinter.h"
#include "nodes/nodeclasses.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

/// The template set of the open project; a note is written when it has none.
QString templateSet()
{
    const OpenProject *project = OpenProject::current();
    QString path = project ? project->templateSet() : QString();
    if (path.isEmpty())
        Trace::writeLine(u"Warning: no template set used."_s, Trace::Info);
    return path;
}

/// Template sets for .NET have "net" in their file name.
bool isNetTemplateSet(const QString &path)
{
    return path.section(u'/', -1).contains("net"_L1);
}

/// Members stand one level deeper in the generated code than types.
int netIndent(const ZuVideNode *node)
{
    return !node || (node->nodeClass() & NodeClasses::Members) ? 8 : 4;
}

} // namespace

std::unique_ptr<AbstractTextPrinter> PrinterFactory::createPrinter(ZuVideNode *node, int indent)
{
    const QString path = templateSet();
    if (isNetTemplateSet(path))
        return std::make_unique<NetPrinter>(indent + netIndent(node), NetPrinter::CommentLines);
    return std::make_unique<DoxygenPrinter>(DoxygenPrinter::Normal, path.isEmpty() ? 0 : indent);
}

std::unique_ptr<AbstractTextPrinter> PrinterFactory::createArgumentPrinter()
{
    if (isNetTemplateSet(templateSet()))
        return std::make_unique<NetPrinter>(8, NetPrinter::CommentLines);
    return std::make_unique<DoxygenArgumentPrinter>(QString(12, u' '));
}

} // namespace NodeDocumentation
