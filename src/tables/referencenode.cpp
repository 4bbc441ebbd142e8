#include "referencenode.h"

#include "tables/abstractnodedocumentmodel.h"
#include "widgets/choosers/dialogwidgettarget.h"
#include "widgets/choosers/dialogwidgettypedoubleitalic.h"

ReferenceNode::ReferenceNode(quint16 namespaceIndex, ZuVideNode *referenceType, ZuVideNode *target)
    : m_pRefType(referenceType)
    , m_pTarget(target)
    , m_iNamespaceIndex(namespaceIndex)
{}

void ReferenceNode::clear()
{
    m_pRefType.clear();
    m_pTarget.clear();
}

QString ReferenceNode::typeText() const
{
    return m_pRefType ? m_pRefType->displayName().text() : tr("< Select Reference Type >");
}

QString ReferenceNode::targetText() const
{
    const ZuVideNode *shown = target();
    return shown ? shown->displayName().text() : tr("< Select Target >");
}

void ReferenceNode::setSource(ZuVideNode *source)
{
    if (source)
        m_iNamespaceIndex = source->nodeId().namespaceIndex();
}

Qt::ItemFlags ReferenceNode::flags(const QModelIndex &index) const
{
    return index.column() <= TargetColumn ? EditableCell : AbstractModelNode::flags(index);
}

QWidget *ReferenceNode::editor(int column, QWidget *parent) const
{
    if (column == TypeColumn) {
        return new DialogWidgetTypeDoubleItalic(
            ZuVideNode::findNode(BaseNodeId::HierarchicalReferences),
            ZuVideNode::findNode(BaseNodeId::NonHierarchicalReferences), parent);
    }
    return column == TargetColumn ? new DialogWidgetTarget(m_iNamespaceIndex, m_pRefType, parent)
                                  : nullptr;
}

bool ReferenceNode::showsProposal(int column) const
{
    return column == TypeColumn && !m_pRefType;
}

void ReferenceNode::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    if (index.column() == TypeColumn && m_pRefType)
        static_cast<DialogWidgetType *>(editor)->setNodeId(m_pRefType->nodeId());
    else if (index.column() == TargetColumn && m_pTarget)
        static_cast<DialogWidgetTarget *>(editor)->setTarget(m_pTarget);
}

void ReferenceNode::setModelData(QWidget *editor, const QModelIndex &index)
{
    if (index.column() == TypeColumn) {
        const auto *chooser = static_cast<DialogWidgetType *>(editor);
        chooseType(ZuVideNode::findNode(chooser->nodeId()));
        m_bTypedType = !chooser->isPickedInTree();
    } else {
        chooseTarget(static_cast<DialogWidgetTarget *>(editor)->target());
    }
    if (isComplete())
        model()->addEmptyNode(index);
}

void ReferenceNode::chooseType(ZuVideNode *referenceType)
{
    if (referenceType == m_pRefType)
        return;
    m_pRefType = referenceType;
    markModified();
}

void ReferenceNode::chooseTarget(ZuVideNode *target)
{
    if (target == m_pTarget)
        return;
    m_pTarget = target;
    if (target
        && ZuVideNode::isTypeOrSubtype(target->typeDefinitionId(),
                                       BaseNodeId::HistoricalDataConfigurationType))
        m_pRefType = ZuVideNode::findNode(BaseNodeId::HasHistoricalConfiguration);
    markModified();
}
