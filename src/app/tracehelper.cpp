/*
 * Writes log lines that name a node by display name and id.
 */
#include "tracehelper.h"

#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

static void write(const QString &text, const ZuVideNode *node, Trace::TraceLevel level)
{
    // Both texts go in with one arg() call, so a %2 inside a display name stays untouched.
    Trace::writeLine(text.arg(node->displayName().text(), node->nodeId().toString()), level);
}

void TraceHelper::writeModifiedNode(const ZuVideNode *node, Trace::TraceLevel level)
{
    write(u"%1 (%2) modified"_s, node, level);
}

void TraceHelper::writeEffect(const ZuVideNode *instance, Trace::TraceLevel level)
{
    write(u"    Effect on %1 (%2) by modifying type"_s, instance, level);
}
