#include "tracehelper.h"

#include "nodes/zuvidenode.h"
#include "services/instantiator.h"

using namespace Qt::StringLiterals;

void TraceHelper::writeModifiedNode(const QPointer<ZuVideNode> &node, Trace::TraceLevel level)
{
    if (Trace::traceLevel() < level || !node)
        return;
    const auto write = [level](const QString &text, const ZuVideNode *changed) {
        Trace::writeLine(text.arg(changed->displayName().text(), changed->nodeId().toString()),
                         level);
    };
    write(u"%1 (%2) modified"_s, node);
    if (node->nodeClass() != ZuVideNode::ObjectType
        && node->nodeClass() != ZuVideNode::VariableType)
        return;
    for (const ZuVideNode *instance : Instantiator::findInstances(node))
        write(u"    Effect on %1 (%2) by modifying type"_s, instance);
}
