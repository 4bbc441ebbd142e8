#include "referencenodebrowsepath.h"

static ZuVideNode *referencedNode(const ZuVideNode *source, const UaQualifiedName &name)
{
    for (const UaReference *reference : source->outgoingReferences()) {
        if (reference->target() && reference->target()->browseName() == name)
            return reference->target();
    }
    return nullptr;
}

ReferenceNodeBrowsePath::ReferenceNodeBrowsePath(ZuVideNode *declaration, ZuVideNode *referenceType,
                                                 const QList<UaQualifiedName> &path)
    : ReferenceNode(declaration->nodeId().namespaceIndex(), referenceType, declaration)
    , m_lstPath(path)
{}

void ReferenceNodeBrowsePath::setSource(ZuVideNode *source)
{
    ReferenceNode::setSource(source);
    m_pSource = source;
    m_bHasSource = true;
}

ZuVideNode *ReferenceNodeBrowsePath::target() const
{
    if (!m_bHasSource)
        return ReferenceNode::target();
    ZuVideNode *node = m_pSource;
    for (const UaQualifiedName &name : m_lstPath)
        node = node ? referencedNode(node, name) : nullptr;
    return node;
}

Qt::ItemFlags ReferenceNodeBrowsePath::flags(const QModelIndex &index) const
{
    return index.column() <= TargetColumn ? Qt::ItemIsSelectable : ReferenceNode::flags(index);
}
