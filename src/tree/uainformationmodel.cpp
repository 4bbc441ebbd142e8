/*
 * Presents nodes as a tree whose items below the first level are made when they are needed. A node
 * with several holders can have an item under each, so m_mapItems leads from a node to its items,
 * and updates start there instead of walking the tree. childNodes() says what belongs below an
 * item; updateRows() and updateChildren() bring the rows in line with it. Small changes are
 * announced row by row, large ones as one change of the layout. Items of deleted nodes stay
 * without a node until a timer removes them.
 */
#include "uainformationmodel.h"

#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"
#include "project/projectupdate.h"
#include "tree/nodeicon.h"

#include <QGuiApplication>
#include <QPalette>
#include <QSet>

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

/// At each insertion and removal Qt corrects all rows that views remember, every open one among
/// them. More such steps become one change of the layout.
constexpr int mostSingleSteps = 50;

/// How many groups of neighbouring rows below the item show deleted nodes.
int necessaryRemovals(const UaInformationModelNode &item)
{
    int removals = 0;
    bool isInGroup = false;
    // Neighbours count once, as removeItemsIf() takes them out together: with the second, third
    // and fifth of five children deleted, the result is 2. What lies below a deleted node goes
    // with it and is not counted.
    for (const auto &child : item.children()) {
        const bool isDeleted = !child->node();
        if (!isDeleted)
            removals += necessaryRemovals(*child);
        else if (!isInGroup)
            ++removals;
        isInGroup = isDeleted;
    }
    return removals;
}

/// The nodes that hold this one. Some may be there twice.
QList<ZuVideNode *> holdersOf(const ZuVideNode *node)
{
    QList<ZuVideNode *> result;
    for (const QPointer<UaReference> &reference : node->references()) {
        ZuVideNode *source = reference->source();
        // The test against the node itself leaves out its outgoing references, and those that lead
        // from it to itself.
        if (source && source != node && reference->createsAddressSpace())
            result.append(source);
    }
    return result;
}

} // namespace

UaInformationModel::UaInformationModel(ZuVideNode *root, QObject *parent)
    : QAbstractItemModel(parent)
    , m_pRootNode(root)
{
    createRoot();
    // Goes past insertItems() and its signals, since no view can know the model yet.
    addItems(m_pRoot.get(), 0, UaInformationModel::childNodes(*m_pRoot));
    m_cleanUpTimer.setSingleShot(true);
    connect(&m_cleanUpTimer, &QTimer::timeout, this, &UaInformationModel::sltCleanUp);
}

UaInformationModel::~UaInformationModel() = default;

void UaInformationModel::reset()
{
    beginResetModel();
    // Has to come before the items are made: childNodes() asks isShown(), which looks into the set
    // of ancestors.
    findAncestors();
    createRoot();
    addItems(m_pRoot.get(), 0, childNodes(*m_pRoot));
    endResetModel();
}

void UaInformationModel::findAncestors()
{
    m_setAncestors.clear();
    if (m_eFilter != ListedNamespaces)
        return;
    for (const quint16 namespaceIndex : std::as_const(m_lstNamespaces)) {
        for (ZuVideNode *node : nodesOfModel(namespaceIndex))
            addAncestors(node);
    }
}

void UaInformationModel::createRoot()
{
    m_mapItems.clear(); // spares the old items their search in it
    m_pRoot.reset(new UaInformationModelNode(this, nullptr, m_pRootNode));
    if (m_pRootNode)
        listItem(m_pRoot.get());
    // Marked although it is still empty, because the callers add the first level themselves right
    // after this and not through populate().
    m_pRoot->m_bPopulated = true;
}

void UaInformationModel::listItem(UaInformationModelNode *item)
{
    m_mapItems.insert(item->node(), item);
    // One connection is enough for all items of a node, as sltNodeDestroyed() drops them together;
    // the unique connection refuses the further ones.
    connect(item->node(), &QObject::destroyed, this, &UaInformationModel::sltNodeDestroyed,
            Qt::UniqueConnection);
}

void UaInformationModel::setModelFilter(ModelFilter filter, const QList<quint16> &namespaces)
{
    m_eFilter = filter;
    m_lstNamespaces = namespaces;
    const ProjectUpdate *update = ProjectUpdate::createInstance();
    // Only a model that was given a filter has to follow the numbering of the namespaces. The
    // filter can be set repeatedly without a second connection.
    connect(update, &ProjectUpdate::modelRemoved, this, &UaInformationModel::sltModelRemoved,
            Qt::UniqueConnection);
    connect(update, &ProjectUpdate::modelInserted, this, &UaInformationModel::sltModelInserted,
            Qt::UniqueConnection);
    reset();
}

void UaInformationModel::sltModelRemoved(quint16 namespaceIndex)
{
    m_lstNamespaces.removeAll(namespaceIndex);
    // Namespaces above the removed one move down by one: of 2, 3 and 5, the removal of 3 leaves 2
    // and 4.
    for (quint16 &index : m_lstNamespaces) {
        if (index > namespaceIndex)
            --index;
    }
    if (m_eFilter == ListedNamespaces)
        reset();
}

/// Its nodes are not there yet: who loads them resets the tree.
void UaInformationModel::sltModelInserted(quint16 namespaceIndex)
{
    // The old entries make room before the new one is added, or it would be shifted as well: with
    // 2, 3 and 5 listed, inserting 3 gives 2, 4, 6 and then 3.
    for (quint16 &index : m_lstNamespaces) {
        if (index >= namespaceIndex)
            ++index;
    }
    m_lstNamespaces.append(namespaceIndex); // only what somebody unticked is hidden
}

bool UaInformationModel::isShown(const ZuVideNode *node) const
{
    // Ancestors from namespaces that are not listed show too, or the listed nodes below them could
    // not be reached.
    return m_eFilter == AllNamespaces || m_lstNamespaces.contains(node->nodeId().namespaceIndex())
        || m_setAncestors.contains(node->nodeId());
}

QList<ZuVideNode *> UaInformationModel::addAncestors(ZuVideNode *node)
{
    QList<ZuVideNode *> added;
    QList<ZuVideNode *> pending{ node };
    while (!pending.isEmpty()) {
        for (ZuVideNode *holder : holdersOf(pending.takeLast())) {
            // The walk ends at a holder of a listed namespace, which findAncestors() takes as a
            // start of its own, and at one that is in the set already. The latter also ends it
            // where nodes hold each other. Only new ancestors are returned, so that updateNode()
            // can refresh just these.
            if (m_lstNamespaces.contains(holder->nodeId().namespaceIndex())
                || !m_setAncestors.insert(holder->nodeId()).second)
                continue;
            added.append(holder);
            pending.append(holder);
        }
    }
    return added;
}

// --- Items ---

QList<UaInformationModelNode *> UaInformationModel::findExistingModelNode(const UaNodeId &id) const
{
    const ZuVideNode *node = ZuVideNode::findNode(id);
    return node ? m_mapItems.values(node) : QList<UaInformationModelNode *>();
}

// Searches upwards through the holders, nearest first, until one has an item, and then follows
// childOnTheWay down again, making the missing rows. If C is held by B and B by A, and only A has
// an item, the map leads from A to B and from B to C, and childItem() provides the row of each.
// Where a step down finds no row, for instance because the filter hides the node, the search goes
// on with other holders. The result is invalid when no way leads to a row.
QModelIndex UaInformationModel::provideRow(ZuVideNode *node)
{
    QHash<const ZuVideNode *, const ZuVideNode *> childOnTheWay{ { node, nullptr } };
    QList<const ZuVideNode *> pending{ node };
    while (!pending.isEmpty()) {
        const ZuVideNode *top = pending.takeFirst();
        UaInformationModelNode *item = m_mapItems.value(top);
        for (const ZuVideNode *next = childOnTheWay.value(top); item && next;
             next = childOnTheWay.value(next))
            item = childItem(item, next);
        // The root item has no parent and no row in the view, so reaching it alone is not a hit.
        if (item && item->parent())
            return indexOf(item);
        for (const ZuVideNode *holder : holdersOf(top)) {
            // Each node is taken once, on the first way that reached it. Nodes that hold each
            // other would otherwise keep the search running.
            if (childOnTheWay.contains(holder))
                continue;
            childOnTheWay.insert(holder, top);
            pending.append(holder);
        }
    }
    return {};
}

UaInformationModelNode *UaInformationModel::childItem(UaInformationModelNode *parent,
                                                      const ZuVideNode *child)
{
    // The children must exist before one can be found among them; this may insert rows and so
    // notify the views.
    populate(parent);
    const auto item = std::ranges::find(parent->children(), child, [](const auto &candidate) {
        return static_cast<const ZuVideNode *>(candidate->node());
    });
    return item == parent->children().end() ? nullptr : item->get();
}

QList<ZuVideNode *> UaInformationModel::childNodes(const UaInformationModelNode &item) const
{
    QList<ZuVideNode *> result;
    const ZuVideNode *node = item.node();
    if (!node)
        return result;
    // Starting with the node itself keeps a reference to itself from making a row. Two references
    // to the same target make one row.
    QSet<const ZuVideNode *> known{ node };
    // The rows take the order of these references; sortIn() and updateChildren() place items by
    // it.
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        ZuVideNode *target = reference->target();
        if (!target || !isBranch(*reference) || !isShown(target) || known.contains(target))
            continue;
        known.insert(target);
        result.append(target);
    }
    return result;
}

bool UaInformationModel::isBranch(const UaReference &reference) const
{
    return reference.createsAddressSpace();
}

void UaInformationModel::populate(UaInformationModelNode *item)
{
    if (item->m_bPopulated)
        return;
    // Set before the rows are announced: a view that reacts to them may come back through
    // fetchMore() and must not fill the item a second time.
    item->m_bPopulated = true;
    insertItems(item, 0, childNodes(*item));
}

void UaInformationModel::insertItems(UaInformationModelNode *parent, int row,
                                     const QList<ZuVideNode *> &nodes)
{
    if (nodes.isEmpty())
        return;
    // Qt counts the last row in: three nodes at row 4 are the range 4 to 6. Within changeLayout()
    // the signals of the layout cover the insertion, and none of its own may be sent.
    if (!m_bChangingLayout)
        beginInsertRows(indexOf(parent), row, row + int(nodes.size()) - 1);
    addItems(parent, row, nodes);
    if (!m_bChangingLayout)
        endInsertRows();
}

void UaInformationModel::addItems(UaInformationModelNode *parent, int row,
                                  const QList<ZuVideNode *> &nodes)
{
    UaInformationModelNode::Children items;
    items.reserve(nodes.size());
    for (ZuVideNode *node : nodes) {
        items.emplace_back(new UaInformationModelNode(this, parent, node));
        listItem(items.back().get());
    }
    parent->m_lstChildren.insert(parent->m_lstChildren.begin() + row,
                                 std::make_move_iterator(items.begin()),
                                 std::make_move_iterator(items.end()));
    // The children behind the new ones have moved too, and indexOf() takes the row from the item,
    // so the numbers must be right before views ask again.
    parent->numberChildren(row);
}

void UaInformationModel::removeItems(UaInformationModelNode *parent, int row, int count)
{
    beginRemoveRows(indexOf(parent), row, row + count - 1);
    const auto begin = parent->m_lstChildren.begin() + row;
    // Holds the removed items until the method returns, so that they are deleted only after
    // endRemoveRows(), when no persistent index leads to them any more.
    const UaInformationModelNode::Children removed(std::make_move_iterator(begin),
                                                   std::make_move_iterator(begin + count));
    parent->m_lstChildren.erase(begin, begin + count);
    parent->numberChildren(row);
    endRemoveRows();
}

void UaInformationModel::moveItem(UaInformationModelNode *item, int row)
{
    UaInformationModelNode *parent = item->parent();
    const QModelIndex parentIndex = indexOf(parent);
    const int former = item->row();
    const bool isUp = row < former;
    // Qt names the target by the row in front of which the item goes, counted before the move:
    // from row 2 to row 5 it is 6, from 5 to 2 it is 2. The row must differ from the present one,
    // as Qt refuses a move to the same place; both callers check this.
    if (!m_bChangingLayout)
        beginMoveRows(parentIndex, former, former, parentIndex, isUp ? row : row + 1);
    // The rotation shifts the rows between the two places by one: in A B C D, moving D to row 1
    // gives A D B C.
    const auto begin = parent->m_lstChildren.begin();
    if (isUp)
        std::rotate(begin + row, begin + former, begin + former + 1);
    else
        std::rotate(begin + former, begin + former + 1, begin + row + 1);
    parent->numberChildren(std::min(row, former));
    if (!m_bChangingLayout)
        endMoveRows();
}

/// The items that the change removes are gathered at the top, where they can go together.
void UaInformationModel::changeLayout(const std::function<void()> &change)
{
    // Has to be sent before the first item moves, so that views can save what they remember as
    // persistent indexes.
    emit layoutAboutToBeChanged();
    m_bChangingLayout = true;
    change();
    m_bChangingLayout = false;
    const int removed = int(m_lstRemovedItems.size());
    UaInformationModelNode::Children &top = m_pRoot->m_lstChildren;
    // Persistent indexes may still point to the removed items or to what is below them. Under the
    // root these items have a proper place in the new layout, and the ordinary removal at the end
    // makes their indexes invalid.
    top.insert(top.begin(), std::make_move_iterator(m_lstRemovedItems.begin()),
               std::make_move_iterator(m_lstRemovedItems.end()));
    m_lstRemovedItems.clear();
    m_pRoot->numberChildren(0);

    // Each index carries the address of its item. As no item was deleted during the change, the
    // item itself can tell its new place.
    const QModelIndexList former = persistentIndexList();
    QModelIndexList current;
    current.reserve(former.size());
    for (const QModelIndex &index : former)
        current.append(indexOf(item(index)));
    changePersistentIndexList(former, current);
    emit layoutChanged();
    // Comes after layoutChanged(), since a removal must not be announced in the middle of a change
    // of the layout. All go as one range from row 0.
    if (removed > 0)
        removeItems(m_pRoot.get(), 0, removed);
}

void UaInformationModel::keepUntilLayoutIsChanged(std::unique_ptr<UaInformationModelNode> item)
{
    // Taken out of the map at once, so that later steps of the same change no longer find these
    // items. A node that turns up elsewhere gets a new one.
    unlistWithAllBelow(item.get());
    item->m_pParent = m_pRoot.get();
    m_lstRemovedItems.push_back(std::move(item));
}

void UaInformationModel::unlistWithAllBelow(const UaInformationModelNode *item)
{
    itemDeleted(item);
    for (const auto &child : item->children())
        unlistWithAllBelow(child.get());
}

void UaInformationModel::itemDeleted(const UaInformationModelNode *item)
{
    // Goes by the stored key, because the node may be deleted already and node() null. Naming the
    // item as well leaves the other items of the same node listed; an item that is not listed any
    // more changes nothing.
    m_mapItems.remove(item->m_pKey, const_cast<UaInformationModelNode *>(item));
}

// --- Changes of nodes ---

void UaInformationModel::updateNode(const UaNodeId &nodeId)
{
    ZuVideNode *node = ZuVideNode::findNode(nodeId);
    if (!node)
        return;
    // A node that has come may bring holders into sight that the filter left out so far. Their
    // rows are updated before its own.
    if (m_eFilter == ListedNamespaces && isShown(node)) {
        for (ZuVideNode *ancestor : addAncestors(node))
            updateRows(ancestor);
    }
    updateRows(node);
}

void UaInformationModel::updateNodes(const QList<UaNodeId> &nodeIds)
{
    const auto update = [&] {
        for (const UaNodeId &nodeId : nodeIds)
            updateNode(nodeId);
    };
    // Fifty nodes still go one by one, fifty-one as one change.
    if (nodeIds.size() > mostSingleSteps)
        changeLayout(update);
    else
        update();
}

void UaInformationModel::updateRows(ZuVideNode *node)
{
    // Parents may have thousands of children: only those that gain or lose this one look at them.
    const QList<ZuVideNode *> holders = isShown(node) ? holdersOf(node) : QList<ZuVideNode *>();
    // Compares where the node belongs, by its references, with where it has rows. After a move
    // from A to B, A has a row but is not wanted, and B is wanted but has no row, so both go
    // through updateChildren(). A hidden node is wanted nowhere and loses its rows.
    const QSet<ZuVideNode *> wantedParents(holders.cbegin(), holders.cend());
    QSet<ZuVideNode *> parents = wantedParents;
    QSet<const UaInformationModelNode *> parentItems;
    for (const UaInformationModelNode *item : m_mapItems.values(node)) {
        if (item->parent() && item->parent()->node()) {
            parents.insert(item->parent()->node());
            parentItems.insert(item->parent());
        }
    }
    for (ZuVideNode *parent : std::as_const(parents)) {
        const bool isWanted = wantedParents.contains(parent);
        forEachItem(parent, [&](UaInformationModelNode *item) {
            // A populated parent is up to date when having the row and wanting it agree. One that
            // is not populated has at most its branch mark: if that is true already, one more
            // child changes nothing, whereas a lost child may have been the last.
            const bool isUpToDate = item->m_bPopulated ? parentItems.contains(item) == isWanted
                                                       : isWanted && item->m_bHasChildren == true;
            if (!isUpToDate)
                updateChildren(item);
        });
    }
    forEachItem(node, [this](UaInformationModelNode *item) {
        if (isOutOfOrder(item))
            sortIn(item);
    });
    // Looks the items up anew, because sorting can add and remove some. The root has no valid
    // index and sends no signal, but its children are updated like those of the others.
    forEachItem(node, [this](UaInformationModelNode *item) {
        const QModelIndex index = indexOf(item);
        if (index.isValid() && !m_bChangingLayout)
            emit dataChanged(index, index);
        updateChildren(item);
    });
}

/// Siblings are sorted by name: after a new one, the neighbours show whether the item has to move.
bool UaInformationModel::isOutOfOrder(const UaInformationModelNode *item)
{
    if (!item->parent())
        return false;
    const UaInformationModelNode::Children &siblings = item->parent()->children();
    const auto isGreater = [&siblings](int row) {
        const ZuVideNode *upper = siblings[row]->node();
        const ZuVideNode *lower = siblings[row + 1]->node();
        // A neighbour whose node is deleted has no name to compare and counts as being in order.
        return upper && lower
            && upper->displayName().text().compare(lower->displayName().text(), Qt::CaseInsensitive)
            > 0;
    };
    const int row = item->row();
    return (row > 0 && isGreater(row - 1)) || (row + 1 < int(siblings.size()) && isGreater(row));
}

void UaInformationModel::sortIn(UaInformationModelNode *item)
{
    UaInformationModelNode *parent = item->parent();
    const auto nodes = childNodes(*parent);
    const int last = int(parent->children().size()) - 1;
    // The place comes from the order of the references. It is clamped because nodes and rows may
    // differ for the moment: a node that is no longer wanted gives -1, and there can be more nodes
    // than rows.
    const int row = std::clamp(int(nodes.indexOf(item->node())), 0, last);
    if (row != item->row())
        moveItem(item, row);
    if (nodes.size() != last + 1)
        updateChildren(parent); // others have come or gone that were not reported yet
}

template <typename Function>
void UaInformationModel::forEachItem(const ZuVideNode *node, Function function)
{
    // Runs over a copy of the list, as the function may change the map.
    for (UaInformationModelNode *item : m_mapItems.values(node)) {
        if (m_mapItems.contains(node, item)) // the function may delete items
            function(item);
    }
}

void UaInformationModel::updateChildren(UaInformationModelNode *item)
{
    if (!item->m_bPopulated) {
        updateBranchMark(item);
        return;
    }
    const QList<ZuVideNode *> nodes = childNodes(*item);
    const QSet<const ZuVideNode *> wanted(nodes.cbegin(), nodes.cend());
    // Removing comes first, so that the loop below only has to insert and move. Items of deleted
    // nodes go as well, since null is never among the wanted ones.
    removeItemsIf(item, [&wanted](const UaInformationModelNode &child) {
        return !wanted.contains(child.node());
    });

    const UaInformationModelNode::Children &children = item->children();
    QHash<const ZuVideNode *, UaInformationModelNode *> present;
    for (const auto &child : children)
        present.insert(child->node(), child.get());
    // After each round the rows up to this one match the nodes. With rows A C B and nodes A X Y B
    // C, A stays, X and Y are inserted together at row 1, B moves from row 4 to 3, and C is then
    // in place.
    for (int row = 0; row < nodes.size(); ++row) {
        UaInformationModelNode *child = present.value(nodes.at(row));
        if (!child) {
            int end = row + 1;
            while (end < nodes.size() && !present.contains(nodes.at(end)))
                ++end;
            insertItems(item, row, nodes.mid(row, end - row));
            row = end - 1;
        } else if (child->row() != row) {
            moveItem(child, row);
        }
    }
}

/// Views draw a branch before they ask for the items below it, and keep to it.
void UaInformationModel::updateBranchMark(UaInformationModelNode *item)
{
    // Without a remembered answer no view has asked yet, so none has drawn a mark that could be
    // wrong.
    if (!item->m_bHasChildren)
        return;
    // Emptied so that hasChildren() works the answer out again instead of returning the old one.
    const bool hadChildren = *std::exchange(item->m_bHasChildren, std::nullopt);
    if (hasChildren(indexOf(item)) == hadChildren)
        return;
    // The item was a leaf before. Its new rows are announced, which makes views draw the branch.
    if (!hadChildren) {
        populate(item);
        return;
    }
    // The last child is gone: the item counts as populated with nothing below it, and sltCleanUp()
    // makes the views drop the branch they have drawn.
    item->m_bPopulated = true;
    m_bHasLostBranches = true;
    m_cleanUpTimer.start();
}

template <typename Condition>
void UaInformationModel::removeItemsIf(UaInformationModelNode *parent, Condition condition)
{
    UaInformationModelNode::Children &children = parent->m_lstChildren;
    if (m_bChangingLayout) {
        for (auto &child : children) {
            if (condition(*child))
                keepUntilLayoutIsChanged(std::move(child));
        }
        // The items that were moved out leave empty pointers behind; these go in one pass, before
        // anything reads the children again.
        std::erase(children, nullptr);
        parent->numberChildren(0);
        return;
    }
    // Goes from the back, so that rows still to be looked at keep their numbers. If 1, 2 and 4 of
    // six rows have to go, row 4 is removed first and then 1 and 2 together.
    for (int last = int(children.size()) - 1; last >= 0; --last) {
        if (!condition(*children[last]))
            continue;
        int first = last;
        while (first > 0 && condition(*children[first - 1]))
            --first;
        removeItems(parent, first, last - first + 1);
        last = first;
    }
}

/// Whoever deletes a node is not done yet: its rows go when the program is idle again.
void UaInformationModel::sltNodeDestroyed(const QObject *node)
{
    // Only the address is used, as the node is being destroyed. It must leave the map now: a new
    // node could get the same address and would be taken for the owner of the old items.
    m_mapItems.remove(node);
    m_cleanUpTimer.start();
}

void UaInformationModel::sltCleanUp()
{
    const auto remove = [this] { removeDeletedBelow(m_pRoot.get()); };
    if (necessaryRemovals(*m_pRoot) > mostSingleSteps)
        changeLayout(remove);
    else
        remove();
    // Asked after the removal, because removeDeletedBelow() can set the flag too.
    if (!std::exchange(m_bHasLostBranches, false))
        return;
    emit layoutAboutToBeChanged(); // only a new layout makes views forget their marks
    emit layoutChanged();
}

void UaInformationModel::removeDeletedBelow(UaInformationModelNode *item)
{
    // An item that is not populated has no rows to remove, but its branch mark may rest on a node
    // that is now deleted.
    if (!item->m_bPopulated)
        updateBranchMark(item);
    // Done before going deeper, so that the loop does not visit items that go anyway together with
    // all below them.
    removeItemsIf(item, [](const UaInformationModelNode &child) { return !child.node(); });
    for (const auto &child : item->children())
        removeDeletedBelow(child.get());
}

// --- The item model ---

QModelIndex UaInformationModel::indexOf(const UaInformationModelNode *item) const
{
    // The root is the invalid index, as Qt expects it; item() turns that back into the root.
    return item && item->parent() ? createIndex(item->row(), 0, item) : QModelIndex();
}

UaInformationModelNode *UaInformationModel::item(const QModelIndex &index) const
{
    return index.isValid() ? static_cast<UaInformationModelNode *>(index.internalPointer())
                           : m_pRoot.get();
}

ZuVideNode *UaInformationModel::node(const QModelIndex &index)
{
    // Takes an index of any model. One of another model, or an invalid one, gives null, since its
    // pointer need not be an item.
    const auto *model = qobject_cast<const UaInformationModel *>(index.model());
    return model ? model->item(index)->node() : nullptr;
}

QModelIndex UaInformationModel::index(int row, int column, const QModelIndex &parent) const
{
    // hasIndex() checks against rowCount() and columnCount(), so the children are not read beyond
    // their end.
    return hasIndex(row, column, parent) ? indexOf(item(parent)->children()[row].get())
                                         : QModelIndex();
}

QModelIndex UaInformationModel::parent(const QModelIndex &index) const
{
    return index.isValid() ? indexOf(item(index)->parent()) : QModelIndex();
}

int UaInformationModel::rowCount(const QModelIndex &parent) const
{
    // Counts the rows made so far; hasChildren() and canFetchMore() tell of those still to come.
    return parent.column() > 0 ? 0 : int(item(parent)->children().size());
}

int UaInformationModel::columnCount(const QModelIndex & /*parent*/) const
{
    return 1;
}

bool UaInformationModel::hasChildren(const QModelIndex &parent) const
{
    const UaInformationModelNode *parentItem = item(parent);
    if (parentItem->m_bPopulated)
        return !parentItem->children().empty();
    // Answers from the references without making items, and remembers the result for further
    // calls. updateBranchMark() has to correct it when the node's children change.
    if (!parentItem->m_bHasChildren)
        parentItem->m_bHasChildren = !childNodes(*parentItem).isEmpty();
    return *parentItem->m_bHasChildren;
}

bool UaInformationModel::canFetchMore(const QModelIndex &parent) const
{
    return !item(parent)->m_bPopulated && hasChildren(parent);
}

void UaInformationModel::fetchMore(const QModelIndex &parent)
{
    populate(item(parent));
}

QVariant UaInformationModel::data(const QModelIndex &index, int role) const
{
    // A row whose node is deleted stays until the clean-up and has no data until then.
    ZuVideNode *indexNode = index.isValid() ? item(index)->node() : nullptr;
    if (!indexNode)
        return {};
    if (role == Qt::DecorationRole)
        return nodeIcon(indexNode);
    // Greyed by hand, because nodeFlags() leaves rows that are not offered enabled and only makes
    // them impossible to select.
    if (role == Qt::ForegroundRole && !isOffered(indexNode))
        return QGuiApplication::palette().color(QPalette::Disabled, QPalette::Text);
    if (role != Qt::DisplayRole)
        return {};
    const QString displayName = indexNode->displayName().text();
    return displayName.isEmpty() ? indexNode->browseName().name() : displayName;
}

QVariant UaInformationModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (section != 0 || orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return {};
    return tr("Information Model");
}

Qt::ItemFlags UaInformationModel::flags(const QModelIndex &index) const
{
    ZuVideNode *indexNode = index.isValid() ? item(index)->node() : nullptr;
    return indexNode ? nodeFlags(indexNode) : Qt::NoItemFlags;
}

Qt::ItemFlags UaInformationModel::nodeFlags(ZuVideNode *node) const
{
    const Qt::ItemFlags flags = Qt::ItemIsEnabled;
    return isOffered(node) ? flags | Qt::ItemIsSelectable : flags;
}

bool UaInformationModel::removeRows(int row, int count, const QModelIndex &parent)
{
    // removeItems() relies on a proper range: with five rows, three from row 3 on are refused.
    if (row < 0 || count <= 0 || row + count > rowCount(parent))
        return false;
    removeItems(item(parent), row, count);
    return true;
}

#include "moc_uainformationmodel.cpp"
