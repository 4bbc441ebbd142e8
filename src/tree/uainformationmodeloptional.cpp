/*
 * Builds the whole tree of mandatory and optional parts at once and keeps a check state for each
 * item. childNodes() decides where a part stands, with holdersFor() finding all declarations that
 * contribute to it. Ticks then spread both ways: down to mandatory parts or whole branches, and up
 * through checkParents(). The result is read by walking down from the top items and leaving out
 * unticked branches.
 */
#include "uainformationmodeloptional.h"

#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/zuvidenode.h"
#include "services/instances/instantiator.h"

#include <algorithm>
#include <set>

namespace {

/// Whether the item is a type or declaration above all parts, and so has no box.
bool isTopItem(const UaInformationModelNode &item)
{
    // True for the root, too, which makes it the end for walks up the tree.
    return !item.parent() || !item.parent()->parent();
}

/// Whether it is a declaration and no type. Only the nearest of these is an item, with the parts of
/// all.
bool isDeclaredHolder(const ZuVideNode *holder)
{
    return holder->nodeClass() & NodeClasses::Instances;
}

/// Declarations that hold themselves would have no end.
bool isBelow(const UaInformationModelNode &item, const ZuVideNode *node)
{
    // The search starts with the item itself, so a node can't stand directly below its own item
    // either.
    for (const UaInformationModelNode *above = &item; above; above = above->parent()) {
        if (above->node() == node)
            return true;
    }
    return false;
}

UaBrowsePath pathTo(const UaInformationModelNode &item, UaBrowsePath parentPath)
{
    parentPath.appendBrowseName(item.node()->browseName());
    return parentPath;
}

} // namespace

UaInformationModelOptional::UaInformationModelOptional(ZuVideNode *typeOrDeclaration,
                                                       const QList<UaBrowsePath> &checked,
                                                       QObject *parent)
    : UaInformationModel(nullptr, parent)
    , m_lstHolders(Instantiator::partHolders(typeOrDeclaration))
{
    // childNodes() reads m_lstHolders, so the tree can be built only now that the list is filled.
    reset();
    for (const auto &typeItem : item({})->children()) {
        // All items have to exist before the first tick, because ticking looks at the children and
        // paths are matched against items.
        populateBelow(*typeItem);
        checkWithMandatory(*typeItem);
        checkPaths(*typeItem, {}, checked);
    }
}

QList<ZuVideNode *> UaInformationModelOptional::childNodes(const UaInformationModelNode &item) const
{
    QList<ZuVideNode *> holders = holdersFor(item);
    if (!item.parent()) {
        // Of several declarations only the nearest becomes a row. Holders D1, D2, T, S, with D1
        // and D2 being declarations, give the rows S, T, D1 after the reversal.
        holders.removeIf([this](const ZuVideNode *holder) {
            return isDeclaredHolder(holder) && holder != m_lstHolders.first();
        });
        std::ranges::reverse(holders);
        return holders;
    }
    QList<ZuVideNode *> nodes;
    std::set<UaQualifiedName> names;
    for (const ZuVideNode *holder : std::as_const(holders)) {
        for (ZuVideNode *node : forwardTargets(holder, BaseNodeId::Aggregates)) {
            // Holders come nearest first, so the first node with a name wins. The name is taken
            // even if that node doesn't stand below this item: when T and its supertype S both
            // declare A, the row of S leaves A out and only T shows it.
            const bool isOverridden = !names.insert(node->browseName()).second;
            const bool isOfItem = holder == item.node()
                || (isDeclaredHolder(holder) && isDeclaredHolder(item.node()));
            // A top item shows its own parts, or those of all declarations if it is one. Further
            // down, the holders are already narrowed to the item's path, so only the recursion has
            // to be stopped.
            const bool standsHere = isTopItem(item) ? isOfItem : !isBelow(item, node);
            if (!isOverridden && standsHere
                && (Instantiator::isMandatory(node) || Instantiator::isOptional(node)))
                nodes.append(node);
        }
    }
    return nodes;
}

QList<ZuVideNode *> UaInformationModelOptional::holdersFor(const UaInformationModelNode &item) const
{
    QList<ZuVideNode *> holders;
    if (isTopItem(item)) {
        holders = m_lstHolders;
    } else if (item.node()) {
        const UaQualifiedName name = item.node()->browseName();
        // Follows the path one name per level. For A/B, the parent's call yields each holder's A,
        // and this one picks the B below each of them. The order stays nearest first, which
        // childNodes() relies on.
        for (const ZuVideNode *above : holdersFor(*item.parent())) {
            if (ZuVideNode *declaration = forwardTarget(above, BaseNodeId::Aggregates, name))
                holders.append(declaration);
        }
    }
    return holders;
}

void UaInformationModelOptional::populateBelow(UaInformationModelNode &item)
{
    item.populateNode();
    for (const auto &child : item.children())
        populateBelow(*child);
}

// --- Boxes ---

void UaInformationModelOptional::checkPaths(const UaInformationModelNode &item,
                                            const UaBrowsePath &path,
                                            const QList<UaBrowsePath> &checked)
{
    // Children are searched even if their parent's path isn't listed. With only A/B listed, B is
    // ticked and checkParents() then ticks A.
    for (const auto &child : item.children()) {
        const UaBrowsePath childPath = pathTo(*child, path);
        if (checked.contains(childPath)) {
            checkWithMandatory(*child);
            checkParents(*child);
        }
        checkPaths(*child, childPath, checked);
    }
}

void UaInformationModelOptional::setBranch(const UaInformationModelNode &item, Qt::CheckState state)
{
    // Unlike checkWithMandatory(), this gives the state to all items below, the optional ones
    // included.
    for (const auto &child : item.children())
        setBranch(*child, state);
    setState(item, state);
}

/// Who has a node also has the mandatory nodes below it.
void UaInformationModelOptional::checkWithMandatory(const UaInformationModelNode &item)
{
    bool hasAll = true;
    for (const auto &child : item.children()) {
        // Items without an entry count as Unchecked, the zero value. Mandatory children that
        // already have a tick are left alone, which keeps choices made below them.
        if (m_mapStates.value(child.get()) == Qt::Unchecked && child->node()
            && Instantiator::isMandatory(child->node()))
            checkWithMandatory(*child);
        hasAll = hasAll && m_mapStates.value(child.get()) == Qt::Checked;
    }
    // With mandatory M ticked and optional O not, the item is partially checked; without children
    // it is checked. A partially checked child makes its parent partial, too.
    setState(item, hasAll ? Qt::Checked : Qt::PartiallyChecked);
}

void UaInformationModelOptional::checkParents(const UaInformationModelNode &item)
{
    // Goes from the nearest parent up, since each state depends on the one below. Parents stay
    // ticked, at least partially, when a child is unticked.
    for (const UaInformationModelNode *above = item.parent(); !isTopItem(*above);
         above = above->parent())
        checkWithMandatory(*above);
}

void UaInformationModelOptional::setState(const UaInformationModelNode &item, Qt::CheckState state)
{
    m_mapStates.insert(&item, state);
    emit dataChanged(indexOf(&item), indexOf(&item), { Qt::CheckStateRole });
}

QVariant UaInformationModelOptional::data(const QModelIndex &index, int role) const
{
    if (role != Qt::CheckStateRole)
        return UaInformationModel::data(index, role);
    if (!index.isValid() || isTopItem(*item(index)))
        return {};
    return m_mapStates.value(item(index));
}

bool UaInformationModelOptional::setData(const QModelIndex &index, const QVariant &value, int role)
{
    if (role != Qt::CheckStateRole || !(flags(index) & Qt::ItemIsUserCheckable))
        return false;
    const UaInformationModelNode &changed = *item(index);
    // A click on an unticked or partial box may send either ticked value; both tick the whole
    // branch.
    setBranch(changed, value.toInt() == Qt::Unchecked ? Qt::Unchecked : Qt::Checked);
    checkParents(changed);
    return true;
}

Qt::ItemFlags UaInformationModelOptional::flags(const QModelIndex &index) const
{
    const Qt::ItemFlags flags = UaInformationModel::flags(index);
    ZuVideNode *indexNode = node(index);
    // Mandatory nodes show a box that the user can't change, as they follow their parents.
    const bool isChoice
        = indexNode && !isTopItem(*item(index)) && Instantiator::isOptional(indexNode);
    return isChoice ? flags | Qt::ItemIsUserCheckable : flags;
}

// --- What the user chose ---

QList<ZuVideNode *> UaInformationModelOptional::selectedChildren() const
{
    QList<ZuVideNode *> result;
    const QMap<UaBrowsePath, QPointer<ZuVideNode>> selected = allSelectedChildren();
    for (auto it = selected.cbegin(); it != selected.cend(); ++it) {
        // Paths begin below the top items, so length 1 means a direct part of the type or
        // declaration.
        if (it.key().browsePathLength() == 1 && Instantiator::isOptional(*it))
            result.append(*it);
    }
    return result;
}

QMap<UaBrowsePath, QPointer<ZuVideNode>> UaInformationModelOptional::allSelectedChildren() const
{
    QMap<UaBrowsePath, QPointer<ZuVideNode>> result;
    for (const auto &typeItem : item({})->children())
        collect(*typeItem, {}, result);
    return result;
}

void UaInformationModelOptional::collect(const UaInformationModelNode &item,
                                         const UaBrowsePath &path,
                                         QMap<UaBrowsePath, QPointer<ZuVideNode>> &result) const
{
    for (const auto &child : item.children()) {
        // Nothing below an unticked node is looked at. Partially checked nodes count as chosen.
        if (m_mapStates.value(child.get()) == Qt::Unchecked || !child->node())
            continue;
        const UaBrowsePath childPath = pathTo(*child, path);
        result.insert(childPath, child->node());
        collect(*child, childPath, result);
    }
}

#include "moc_uainformationmodeloptional.cpp"
