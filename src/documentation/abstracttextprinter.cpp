#include "abstracttextprinter.h"

#include "core/openproject.h"
#include "nodes/zuvidenode.h"

namespace NodeDocumentation {

QString AbstractTextPrinter::modelVariable(const QString &name, const ZuVideNode *node)
{
    const OpenProject *project = OpenProject::current();
    return project ? project->modelVariable(name, node->nodeId().namespaceIndex()) : QString();
}

} // namespace NodeDocumentation
