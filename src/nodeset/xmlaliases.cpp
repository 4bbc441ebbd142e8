/*
 * Gives types their browse names as aliases. The constructor walks the subtypes of `References`
 * and then those of `BaseDataType` to fill the table; `use` looks a type up there and notes it, so
 * that `used` holds just what was asked for since `startFile`.
 */
#include "xmlaliases.h"

#include "nodeset/walkforward.h"

#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

/// As an alias, the name would hide the node with that NodeId.
static bool readsAsNodeId(const QString &name)
{
    // "i=45" and "ns=1;s=Pump" match, "Int32" doesn't.
    static const QRegularExpression form(u"^\\s*((svr|nsu?)=[^;]*;)*[isgb]="_s);
    return form.match(name).hasMatch();
}

XmlAliases::XmlAliases()
{
    QSet<const ZuVideNode *> visited;
    QSet<QString> claimedNames;
    const auto visit = [&](const ZuVideNode *type) {
        if (visited.contains(type))
            return false;
        visited.insert(type);
        const QString name = type->browseName().name();
        // The first type with a name keeps it, so reference types come before data types. A type
        // left without an alias still has its subtypes visited.
        if (!claimedNames.contains(name) && !readsAsNodeId(name)) {
            claimedNames.insert(name);
            m_mapAliases.insert(type->nodeId(), name);
        }
        return true;
    };
    const auto isSubtype = [](const UaReference &reference) {
        return ZuVideNode::isTypeOrSubtype(reference.referenceType(), BaseNodeId::HasSubtype);
    };
    walkForward(ZuVideNode::findNode(BaseNodeId::References), visit, isSubtype);
    walkForward(ZuVideNode::findNode(BaseNodeId::BaseDataType), visit, isSubtype);
}

QString XmlAliases::use(const UaNodeId &typeId)
{
    const QString alias = m_mapAliases.value(typeId);
    if (!alias.isEmpty())
        m_mapUsed.insert(typeId, alias);
    return alias;
}
