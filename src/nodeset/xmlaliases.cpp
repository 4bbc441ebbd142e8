#include "xmlaliases.h"

#include "nodeset/walkforward.h"

#include <QSet>

XmlAliases::XmlAliases()
{
    QSet<const ZuVideNode *> visited;
    QSet<QString> claimedNames;
    const auto visit = [&](const ZuVideNode *type) {
        if (visited.contains(type))
            return false;
        visited.insert(type);
        const QString name = type->browseName().name();
        if (!claimedNames.contains(name)) {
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
