#pragma once

#include "core/uanodeid.h"

#include <QList>

class UaQualifiedName;

/// The namespaces of a file, which numbers them itself, and the texts in which it names them. A
/// namespace gets its number when it is first named.
class FileNamespaces
{
public:
    FileNamespaces() = default;
    /// The position in the list is the index in the file.
    explicit FileNamespaces(const QList<quint16> &namespaces)
        : m_lstNamespaces(namespaces)
    {}

    [[nodiscard]] QList<quint16> namespaces() const { return m_lstNamespaces; }
    quint16 fileIndex(quint16 namespaceIndex);
    /// "ns=1;i=5001", without the index in namespace 0.
    QString nodeIdToString(const UaNodeId &id);
    /// "1:Temperature", without the index in namespace 0 unless the name itself starts like one.
    QString qualifiedNameToString(const UaQualifiedName &name);

private:
    QList<quint16> m_lstNamespaces = { 0 };
};
