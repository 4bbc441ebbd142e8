/*
 * Compares two exports of one model as text, leaving out what other models may influence. The
 * constructor reads the loaded nodes and notes the NodeIds of those that follow a declaration of
 * another model, and of their children. changeIn() later reduces both texts to sorted lines per
 * node, without these copies and without foreign indexes, and describes the first node that
 * differs.
 */
#include "lockedexport.h"

#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

/// Whether the node stems from a declaration in another model than the base model.
static bool followsOtherModel(const ZuVideNode *node, quint16 model)
{
    // Walked by index, since the loop appends to the list it goes through.
    QList<const ZuVideNode *> chain{ node };
    for (qsizetype i = 0; i < chain.size(); ++i) {
        const ZuVideNode *leader = chain.at(i);
        if (const quint16 index = leader->nodeId().namespaceIndex(); index != model) {
            if (index != 0)
                return true;
            // A declaration of the base model ends this branch only; other nodes in the chain may
            // still lead to a third model.
            continue;
        }
        for (const ZuVideNode *next :
             { leader->instanceDeclarationNode(), leader->overridedNode() }) {
            if (next && !chain.contains(next)) // files may hold circles
                chain.append(next);
        }
    }
    return false;
}

/// With NodeIds in place of the aliases, which any other model can take away.
static QString withoutAliases(QString nodeSet)
{
    static const QRegularExpression alias(u"<Alias Alias=(\"[^\"]*\")>([^<]*)"_s);
    // Searches a copy, because the loop changes the text. An alias "Speed" for ns=1;i=5 turns
    // Type="Speed" into Type="ns=1;i=5", and DataType="Speed" likewise.
    for (const QRegularExpressionMatch &match : alias.globalMatch(QString(nodeSet)))
        nodeSet.replace("Type="_L1 + match.captured(1), u"Type=\"%1\""_s.arg(match.captured(2)));
    return nodeSet;
}

LockedExport::LockedExport(const QString &uri, const QString &nodeSet)
    : m_strNodeSet(nodeSet)
{
    const auto model = quint16(UaNodeId::namespaceIndex(uri));
    const auto idInFile = [](const ZuVideNode *node) {
        UaNodeId id = node->nodeId();
        // In the file the exported model has index 1, whatever its index in the running program,
        // and fixedLines() looks the ids up as the file has them.
        id.setNamespaceIndex(1);
        return id.toXmlString();
    };
    for (const ZuVideNode *node : nodesOfModel(model)) {
        if (!followsOtherModel(node, model))
            continue;
        m_setCopies.insert(idInFile(node));
        for (const ZuVideNode *child : node->modelChildrenAll())
            m_setCopies.insert(idInFile(child));
    }
}

QString LockedExport::changeIn(const QString &nodeSet) const
{
    if (nodeSet == m_strNodeSet)
        return {};
    const QMap<QString, QStringList> before = fixedLines(m_strNodeSet);
    const QMap<QString, QStringList> after = fixedLines(nodeSet);
    // Takes the keys of both, so that a node which only one export has is found too, with 0 lines
    // on the other side.
    for (const QString &id : before.keys() + after.keys()) {
        const QStringList old = before.value(id);
        const QStringList now = after.value(id);
        if (old == now)
            continue;
        QStringList changed;
        // Works only on sorted ranges, which fixedLines() provides.
        std::ranges::set_symmetric_difference(old, now, std::back_inserter(changed));
        return u"%1 had %2 lines and has %3\n%4"_s.arg(id, QString::number(old.size()),
                                                       QString::number(now.size()),
                                                       changed.mid(0, 6).join(u'\n'));
    }
    return {};
}

QMap<QString, QStringList> LockedExport::fixedLines(const QString &nodeSet) const
{
    static const QRegularExpression start(uR"re(^    <UA\w+ .*\bNodeId="([^"]*))re"_s);
    static const QRegularExpression target(u">([^<]*)</Reference>"_s);
    // The model's own index 1 stays. Of a foreign ns=2;i=7 nothing is left, and "2:Name" becomes
    // "Name".
    static const QRegularExpression ofOtherModel(
        uR"(ns=(?!1;)\d+;[^<"]*|(?<=")(?!1:)\d+:| xmlns(:\w+)?="[^"]*"|(?<=Index>)\d+)"_s);

    QMap<QString, QStringList> nodes;
    QString id;
    for (QString line : withoutAliases(nodeSet).split(u'\n')) {
        if (const QRegularExpressionMatch match = start.match(line); match.hasMatch())
            id = match.captured(1);
        // The id holds until the next node starts, so lines inside a node count for it, and those
        // before the first node are dropped. References to copies go as well, since the copies may
        // come and go.
        if (id.isEmpty() || line.isEmpty() || m_setCopies.contains(id)
            || line.startsWith("</UANodeSet"_L1)
            || m_setCopies.contains(target.match(line).captured(1)))
            continue;
        nodes[id].append(line.remove(ofOtherModel));
    }
    for (QStringList &lines : nodes)
        lines.sort();
    return nodes;
}
