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
    return locking->canEditModel(targetIndex)
        || (locking->canEditModel(sourceIndex) && sourceIndex >= targetIndex);
}

Qt::ItemFlags UaInformationModelTarget::nodeFlags(ZuVideNode *node) const
{
    const bool isAllowed = mayBeTarget(m_iIdxSource, node->nodeId().namespaceIndex());
    return isAllowed ? UaInformationModel::nodeFlags(node) : Qt::NoItemFlags;
}

#include "moc_uainformationmodeltarget.cpp"
