#include "filenamespaces.h"

#include "core/uaqualifiedname.h"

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
    return UaQualifiedName(name.name(), fileIndex(name.namespaceIndex())).toString();
}
