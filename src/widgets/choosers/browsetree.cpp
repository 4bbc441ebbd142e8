/*
 * Joins a model, its view and two delegates into one object that successive dialogs can share.
 * Both factories end in the private constructor, which takes over the model and sets up the view.
 * startingAt() first puts a temporary node above the given roots, since a model shows only what is
 * below its top node. Destruction runs against the order of the members: the view goes before the
 * model, and the model before the temporary root it was made on.
 */
#include "browsetree.h"

#include "nodes/nodeclasses.h"
#include "tree/boldnodesdelegate.h"
#include "tree/uainformationmodel.h"
#include "widgets/choosers/delegateitalicabstract.h"
#include "widgets/choosers/treeviewbrowsenode.h"

std::shared_ptr<BrowseTree> BrowseTree::below(ZuVideNode *root, const ModelFactory &createModel)
{
    // The constructor is private, so std::make_shared could not call it.
    return std::shared_ptr<BrowseTree>(new BrowseTree({ root }, nullptr, createModel(root)));
}

std::shared_ptr<BrowseTree> BrowseTree::startingAt(const QList<ZuVideNode *> &roots,
                                                   const ModelFactory &createModel)
{
    // Only the temporary root lists these references: the address space must not know of it.
    auto top = std::make_unique<ZuVideNode>();
    for (ZuVideNode *root : roots) {
        auto reference = std::make_unique<UaReference>(top.get(), root, BaseNodeId::Organizes);
        // Once the node has accepted the reference, it is no longer ours to delete. For a null
        // root or a refused reference the unique_ptr still deletes it.
        if (root && top->addReference(reference.get()))
            std::ignore = reference.release();
    }
    UaInformationModel *model = createModel(top.get());
    std::shared_ptr<BrowseTree> tree(new BrowseTree(roots, std::move(top), model));

    // Top rows that are types start expanded, others closed.
    for (int row = 0; row < model->rowCount(); ++row) {
        const QModelIndex index = model->index(row, 0);
        if (UaInformationModel::node(index)->nodeClass() & NodeClasses::Types)
            tree->view()->expand(index);
    }
    return tree;
}

// The delegates are made with the view, so m_pView has to stay declared before them.
BrowseTree::BrowseTree(const QList<ZuVideNode *> &roots, std::unique_ptr<ZuVideNode> temporaryRoot,
                       UaInformationModel *model)
    : m_lstRoots(roots.cbegin(), roots.cend())
    , m_pTemporaryRoot(std::move(temporaryRoot))
    , m_pModel(model)
    , m_pView(std::make_unique<TreeViewBrowseNode>())
    , m_pBoldDelegate(new BoldNodesDelegate(view()))
    , m_pItalicDelegate(new DelegateItalicAbstract(view()))
{
    m_pView->setSelectionMode(QAbstractItemView::SingleSelection);
    m_pView->setUniformRowHeights(true);
    m_pView->setModel(model);
    m_pView->setItemDelegate(m_pBoldDelegate);
    QObject::connect(view(), &QTreeView::expanded, view(),
                     [this] { m_pView->resizeColumnToContents(0); });
}

// Defined here because the header only declares the types that the members own.
BrowseTree::~BrowseTree() = default;

bool BrowseTree::hasRoot(const ZuVideNode *node) const
{
    // A QPointer turns null when its node is deleted, so a new node at the same address does not
    // match. Without the check for null, a null node would match such an emptied entry.
    return node && m_lstRoots.contains(node);
}

ZuVideNode *BrowseTree::selectedNode() const
{
    // That list leaves out what is not selectable by now.
    return UaInformationModel::node(m_pView->selectionModel()->selectedIndexes().value(0));
}

void BrowseTree::setAbstractItalic(bool italic)
{
    // The view does not own its delegates, so the one replaced stays usable for the next switch.
    m_pView->setItemDelegate(italic ? m_pItalicDelegate : m_pBoldDelegate);
}
