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

Qt::ItemFlags UaInformationModelTarget::nodeFlags(ZuVideNode *node) const
{
    const quint16 namespaceIndex = node->nodeId().namespaceIndex();
    const ModelLocking *locking = ModelLocking::createInstace();
    const bool isAllowed = locking->canEditModel(namespaceIndex)
        || (locking->canEditModel(m_iIdxSource) && m_iIdxSource >= namespaceIndex);
    return isAllowed ? UaInformationModel::nodeFlags(node) : Qt::NoItemFlags;
}

#include "moc_uainformationmodeltarget.cpp"
