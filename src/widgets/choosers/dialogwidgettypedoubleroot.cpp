/*
 * Feeds the base class what depends on having two roots: the settings group, the starting types
 * and the tree dialog.
 */
#include "dialogwidgettypedoubleroot.h"

#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogbrowsenodedoubleroot.h"

// A single concrete root known here gets a fixed list. Otherwise the concrete roots are the
// defaults: an abstract first and a concrete second give only the second, two abstract ones the
// first, so the list is never empty.
static QList<UaNodeId> defaultTypes(const ZuVideNode *first, const ZuVideNode *second)
{
    using enum BaseNodeId;
    const UaNodeId stateType(2307, 0);
    if (!second && !first->isAbstract()) {
        if (first->nodeId() == BaseDataType)
            return { Double, UInt32, String, Boolean };
        if (first->nodeId() == BaseObjectType)
            return { BaseObjectType, FolderType, stateType, BaseEventType };
    }
    QList<UaNodeId> types;
    for (const ZuVideNode *root : { first, second }) {
        if (root && !root->isAbstract())
            types.append(root->nodeId());
    }
    return types.isEmpty() ? QList{ first->nodeId() } : types;
}

DialogWidgetTypeDoubleRoot::DialogWidgetTypeDoubleRoot(ZuVideNode *first, ZuVideNode *second,
                                                       QWidget *parent)
    : DialogWidgetType(parent)
{
    // Not left to the base constructor, during which a virtual call would not reach this class's
    // preset().
    setRoots(first, second);
}

void DialogWidgetTypeDoubleRoot::setRootNodes(ZuVideNode *first, ZuVideNode *second)
{
    setRoots(first, second);
}

RecentTypes::Preset DialogWidgetTypeDoubleRoot::preset() const
{
    // Roots shown as "A" and "B" keep their types under "AB", apart from those of "A" alone.
    QString group = rootNode()->displayName().text();
    if (secondRootNode())
        group += secondRootNode()->displayName().text();
    return { .group = group, .defaults = defaultTypes(rootNode(), secondRootNode()) };
}

DialogBrowseNode *DialogWidgetTypeDoubleRoot::createBrowseDialog()
{
    return new DialogBrowseNodeDoubleRoot(rootNode(), secondRootNode(), maxNamespaceIndex(), this);
}

#include "moc_dialogwidgettypedoubleroot.cpp"
