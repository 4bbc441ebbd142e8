/*
 * Feeds the base dialog with a tree for two roots, a settings group made from their names and the
 * namespace limit. Trees for a few fixed pairs are kept and used again, while another pair gets a
 * new tree for each dialog.
 */
#include "dialogbrowsenodedoubleroot.h"

#include "nodes/zuvidenode.h"
#include "tree/uainformationmodeltypes.h"
#include "widgets/choosers/browsetree.h"

/// The same for both orders.
static QString nodesToString(const UaNodeId &a, const UaNodeId &b)
{
    return qMin(a, b).toString() + u';' + qMax(a, b).toString();
}

DialogBrowseNodeDoubleRoot::DialogBrowseNodeDoubleRoot(ZuVideNode *first, ZuVideNode *second,
                                                       quint16 maxNamespaceIndex, QWidget *parent)
    : DialogBrowseNode(treeOf(first, second),
                       settingsGroupName(first)
                           + (second ? u'_' + settingsGroupName(second) : QString()),
                       maxNamespaceIndex, parent)
{}

std::shared_ptr<BrowseTree> DialogBrowseNodeDoubleRoot::treeOf(ZuVideNode *first,
                                                               ZuVideNode *second)
{
    using enum BaseNodeId;
    const UaNodeId noRoot(987789987, 0); // the null NodeId is that of the data type "NULL"
    const QStringList keptPairs{ nodesToString(BaseDataType, noRoot),
                                 nodesToString(BaseObjectType, noRoot),
                                 nodesToString(BaseDataVariableType, PropertyType),
                                 nodesToString(Organizes, HasComponent) };
    const auto createModel = [](ZuVideNode *top) { return new UaInformationModelTypes(top); };
    // The first root must not be null. A missing second one is written as noRoot, so BaseDataType
    // alone gives the first kept pair.
    const QString key = nodesToString(first->nodeId(), second ? second->nodeId() : noRoot);
    if (!keptPairs.contains(key))
        return BrowseTree::startingAt({ first, second }, createModel);
    // A reference, so that the assignment below fills the kept slot itself.
    std::shared_ptr<BrowseTree> &tree = keptTree(key);
    // The key tells only NodeIds; the tree must also have this very node as a root.
    if (!tree || !tree->hasRoot(first))
        tree = BrowseTree::startingAt({ first, second }, createModel);
    return tree;
}

#include "moc_dialogbrowsenodedoubleroot.cpp"
