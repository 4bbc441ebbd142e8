/*
 * Limits the offered nodes to those whose namespace the source's namespace may refer to, asking
 * ModelLocking afresh at each check.
 */
#include "uainformationmodeltarget.h"

#include "nodes/zuvidenode.h"
#include "project/modellocking.h"

UaInformationModelTarget::UaInformationModelTarget(quint16 namespaceIndex, ZuVideNode *root,
                                                   QObject *parent)
    : UaInformationModel(root, parent)
    , m_iIdxSource(namespaceIndex)
{}

void UaInformationModelTarget::setIdxSource(quint16 namespaceIndex)
{
    m_iIdxSource = namespaceIndex;
}

bool UaInformationModelTarget::mayBeTarget(quint16 sourceIndex, quint16 targetIndex)
{
    const ModelLocking *locking = ModelLocking::createInstace();
    // With 3 editable and 2 and 4 locked, source 3 may refer to 2 but not to 4; an editable target
    // passes for whatever source.
    return locking->canEditModel(targetIndex)
        || (locking->canEditModel(sourceIndex) && sourceIndex >= targetIndex);
}

bool UaInformationModelTarget::isOffered(ZuVideNode *node) const
{
    return mayBeTarget(m_iIdxSource, node->nodeId().namespaceIndex());
}

#include "moc_uainformationmodeltarget.cpp"
