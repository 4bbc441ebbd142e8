/*
 * Translates namespace indexes into the numbering of a file. Both text functions go through
 * `fileIndex`, which appends a namespace it doesn't know, so writing a text can lengthen the list.
 */
#include "filenamespaces.h"

#include "core/uaqualifiedname.h"

static bool startsLikeIndex(const QString &name)
{
    // "3:Valve" gives true; ":Valve", "a:b" and "70000:x" don't, the last because it exceeds 16
    // bits.
    bool isNumber = false;
    if (const qsizetype colon = name.indexOf(u':'); colon > 0)
        name.left(colon).toUShort(&isNumber);
    return isNumber;
}

quint16 FileNamespaces::fileIndex(quint16 namespaceIndex)
{
    const qsizetype index = m_lstNamespaces.indexOf(namespaceIndex);
    if (index >= 0)
        return quint16(index);
    m_lstNamespaces.append(namespaceIndex);
    return quint16(m_lstNamespaces.size() - 1);
}

QString FileNamespaces::nodeIdToString(const UaNodeId &id)
{
    UaNodeId written = id;
    written.setNamespaceIndex(fileIndex(id.namespaceIndex()));
    return written.toXmlString();
}

QString FileNamespaces::qualifiedNameToString(const UaQualifiedName &name)
{
    const quint16 index = fileIndex(name.namespaceIndex());
    // In namespace 0, "3:Valve" is written as "0:3:Valve", or the 3 would be taken for its index.
    const bool needsIndex = index != 0 || startsLikeIndex(name.name());
    return needsIndex ? QString::number(index) + u':' + name.name() : name.name();
}
