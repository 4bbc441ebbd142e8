/*
 * Composes the texts about a node from its class, names and relations. The tooltip gathers lines,
 * leaves out relations that the node does not have, and joins the rest with line breaks.
 */
#include "nodetexts.h"

#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

namespace {

QString name(const ZuVideNode *node)
{
    return node->browseName().name();
}

QString nameAndId(const ZuVideNode *node)
{
    // Both texts go into one arg() call, so a "%2" within a browse name is not taken for a place
    // marker.
    return u"%1 (%2)"_s.arg(name(node), node->nodeId().toString());
}

/// A declaration may have thousands of instances.
template <typename Nodes>
QStringList listOf(const Nodes &nodes, QString (*text)(const ZuVideNode *))
{
    constexpr qsizetype mostLines = 30;
    QStringList lines;
    for (const ZuVideNode *node : nodes.mid(0, mostLines))
        lines.append("- "_L1 + text(node));
    // Of 45 nodes, 30 get a line and the dots stand for the other 15; with exactly 30 there are no
    // dots.
    if (nodes.size() > mostLines)
        lines.append(u"..."_s);
    return lines;
}

} // namespace

QString NodeTexts::nodeClass(const ZuVideNode *node)
{
    if (node->nodeClass() == ZuVideNode::NoClass)
        return {};
    return ZuVideNode::nodeClassToString(node->nodeClass()).replace("Type"_L1, " Type"_L1);
}

QString NodeTexts::missingNode()
{
    return tr("Node not in model");
}

QString NodeTexts::toolTip(const ZuVideNode *node)
{
    if (!node)
        return tr(
            "In the UA Information Model there might be references to nodes that do not exist.");

    // What is not outgoing counts as incoming: 7 references with 3 outgoing ones read as
    // "References to 3" and "Referenced by 4".
    const qsizetype forward = node->outgoingReferences().size();
    QStringList lines{ tr("References to %1 nodes.").arg(forward),
                       tr("Referenced by %1 Nodes.").arg(node->references().size() - forward) };
    if (const ZuVideNode *declaration = node->instanceDeclarationNode())
        lines << tr("Node is similar node of %1").arg(nameAndId(declaration));
    if (const auto instances = node->similarNodes(); !instances.isEmpty())
        lines << tr("Node is InstanceDeclaration of:") << listOf(instances, nameAndId);
    if (const ZuVideNode *parent = node->modelParent())
        lines << tr("Node is child of %1 ").arg(name(parent));
    if (!node->modelChildren().isEmpty())
        lines << tr("Node is parent of:") << listOf(node->childNodes(), name);
    if (const ZuVideNode *overridden = node->overridedNode())
        lines << tr("Node overrides node %1").arg(overridden->nodeId().toString());
    return lines.join(u'\n');
}
