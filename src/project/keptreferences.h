#pragma once

#include "core/uanodeid.h"
#include "nodes/internalreference.h"
#include "services/modifiednamespaces.h"

#include <QList>

/// While models are replaced, keeps what leads from them to higher models that stay: only the files
/// of those hold it, and they are not read again.
class KeptReferences
{
public:
    void remember(const QList<quint16> &replaced);
    /// Connects the nodes again. What lacks an end goes to the log, and the models that lose it are
    /// added.
    void restore(ModifiedNamespaceList &losers) const;

private:
    struct Reference
    {
        UaNodeId source;
        UaNodeId target;
        UaNodeId type;
    };
    struct Link
    {
        UaNodeId source;
        UaNodeId target;
        InternalReference::InternalReferenceType type;
    };

    QList<Reference> m_lstReferences;
    QList<Link> m_lstLinks;
};
