/*
 * Lets a node be picked from a tree that is either new or taken from a static map, where it keeps
 * its state between dialogs. The public constructor gets the tree from treeBelow(); the protected
 * one sets the namespace limit and the delegate again, since an earlier dialog may have left
 * others on a shared tree. accept() checks the selection and emits signNode() before the dialog
 * closes. updateTreeViews() and clearTreeViews() work on all entries of the map at once.
 */
#include "dialogbrowsenode.h"

#include "core/usermessage.h"
#include "nodes/zuvidenode.h"
#include "tree/uainformationmodelbrowse.h"
#include "widgets/choosers/browsetree.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

QMap<QString, std::shared_ptr<BrowseTree>> DialogBrowseNode::ms_mapStaticTreeViews;

bool DialogBrowseNode::confirmAbstractType()
{
    using enum UserMessage::Answer;
    return UserMessage{ .kind = UserMessage::Kind::Question,
                        .title = tr("Abstract Type selected"),
                        .text = tr("Do you want to select an abstract type"),
                        .answers = { Ok, No },
                        .harmlessAnswer = No }
               .show()
        == Ok;
}

DialogBrowseNode::DialogBrowseNode(ZuVideNode *root, quint16 maxNamespaceIndex, QWidget *parent)
    : DialogBrowseNode(treeBelow(root), settingsGroupName(root), maxNamespaceIndex, parent)
{}

DialogBrowseNode::DialogBrowseNode(std::shared_ptr<BrowseTree> browseTree,
                                   const QString &settingsGroup, quint16 maxNamespaceIndex,
                                   QWidget *parent)
    : AbstractBrowseDialog(std::move(browseTree), tr("Browse Node"), parent)
    , m_geometry(this, settingsGroup)
{
    // The cast is unchecked: a subclass that passes its own tree must have made it with this kind
    // of model.
    static_cast<UaInformationModelBrowse *>(tree()->model())
        ->setMaxNamespaceIndex(maxNamespaceIndex);
    tree()->setAbstractItalic(false);
}

// Has to come after the construction, which sets the tree back to the look without italics.
void DialogBrowseNode::warnOfAbstractTypes()
{
    m_bWarnsOfAbstractTypes = true;
    tree()->setAbstractItalic(true);
}

QString DialogBrowseNode::settingsGroupName(const ZuVideNode *root)
{
    return root ? root->symbolicName() : u"NoRoot"_s;
}

void DialogBrowseNode::accept()
{
    const ZuVideNode *node = tree()->selectedNode();
    // With the warning on, the dialog stays open when nothing is selected or the question is
    // answered with No; a type that is not abstract raises no question. With it off, an empty
    // selection is accepted, but without a signal.
    if (m_bWarnsOfAbstractTypes && (!node || (node->isAbstract() && !confirmAbstractType())))
        return;
    if (node)
        emit signNode(nodeId());
    QDialog::accept();
}

// --- The trees that are kept ---

std::shared_ptr<BrowseTree> DialogBrowseNode::treeBelow(ZuVideNode *root)
{
    using enum BaseNodeId;
    const auto createModel = [](ZuVideNode *top) { return new UaInformationModelBrowse(top); };
    const QList<UaNodeId> keptRoots{ BaseDataType, BaseObjectType, BaseDataVariableType,
                                     BaseVariableType };
    // Trees of other roots are not kept: they are made anew and go with their last holder.
    if (!root || !keptRoots.contains(root->nodeId()))
        return BrowseTree::below(root, createModel);
    // This refers to the entry in the map itself, so the assignment below also stores the new
    // tree.
    std::shared_ptr<BrowseTree> &tree = keptTree(root->nodeId().toString());
    // A node may have been replaced by another with the same NodeId. The old tree then leaves the
    // map, but lives on while a dialog holds it.
    if (!tree || !tree->hasRoot(root))
        tree = BrowseTree::below(root, createModel);
    return tree;
}

std::shared_ptr<BrowseTree> &DialogBrowseNode::keptTree(const QString &key)
{
    // This must be asked before the access below, which inserts an entry. After clearTreeViews()
    // the routine is registered once more, which does no harm: clearing an empty map has no
    // effect.
    if (ms_mapStaticTreeViews.isEmpty())
        qAddPostRoutine(clearTreeViews); // no widget may outlive the application
    return ms_mapStaticTreeViews[key];
}

void DialogBrowseNode::updateTreeViews(const ZuVideNode *node)
{
    if (!node)
        return;
    // Whoever takes a new entry from keptTree() has to fill it before this runs, as the trees are
    // used without a check for null.
    for (const std::shared_ptr<BrowseTree> &tree : std::as_const(ms_mapStaticTreeViews))
        tree->model()->updateNode(node->nodeId());
}

void DialogBrowseNode::clearTreeViews()
{
    // Only the map's share is given up: a tree in an open dialog stays until that dialog goes.
    ms_mapStaticTreeViews.clear();
}

#include "moc_dialogbrowsenode.cpp"
