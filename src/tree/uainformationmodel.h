#pragma once

#include "core/uanodeid.h"
#include "generator/addressspaceaccess.h"
#include "tree/uainformationmodelnode.h"

#include <QAbstractItemModel>
#include <QMultiHash>
#include <QTimer>

#include <functional>
#include <memory>
#include <set>

class UaReference;

/// The nodes below a root as a tree: a node stands below all nodes that hold it by a reference that
/// creates the address space. Items come into being when a view asks for them.
///
/// Templates get the whole address space from it, whatever the tree shows.
class UaInformationModel : public QAbstractItemModel, public AddressSpaceAccess
{
    Q_OBJECT

public:
    enum ModelFilter : int {
        AllNamespaces = 0,
        /// With the nodes on the way to those of the listed namespaces.
        ListedNamespaces = 1,
    };

    /// The root may be a node that is not registered. It is no row itself.
    explicit UaInformationModel(ZuVideNode *root, QObject *parent = nullptr);
    ~UaInformationModel() override;

    /// Builds the tree anew from its root.
    void reset();
    void setModelFilter(ModelFilter filter, const QList<quint16> &namespaces);
    /// Lets the filter find the nodes on the way again, which it knows by their NodeIds.
    void findAncestors();
    /// False when the filter leaves the node out.
    [[nodiscard]] bool isShown(const ZuVideNode *node) const;
    /// Brings all items of the node up to date: their texts, the items below them, and whether the
    /// node still stands, or stands now, below its parents.
    void updateNode(const UaNodeId &nodeId);
    /// The same for nodes that may be thousands.
    void updateNodes(const QList<UaNodeId> &nodeIds);

    /// A row of the node, with the items on the shortest way to it. Invalid when it has no place in
    /// the tree.
    QModelIndex provideRow(ZuVideNode *node);
    /// The items that exist by now.
    [[nodiscard]] QList<UaInformationModelNode *> findExistingModelNode(const UaNodeId &id) const;
    /// Invalid for the root.
    [[nodiscard]] QModelIndex indexOf(const UaInformationModelNode *item) const;
    /// The root for an invalid index.
    [[nodiscard]] UaInformationModelNode *item(const QModelIndex &index) const;
    /// Null for an index without a node, and for those of other models.
    [[nodiscard]] static ZuVideNode *node(const QModelIndex &index);

    [[nodiscard]] QModelIndex index(int row, int column,
                                    const QModelIndex &parent = {}) const override;
    using QObject::parent;
    [[nodiscard]] QModelIndex parent(const QModelIndex &index) const override;
    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] bool hasChildren(const QModelIndex &parent = {}) const override;
    [[nodiscard]] bool canFetchMore(const QModelIndex &parent) const override;
    void fetchMore(const QModelIndex &parent) override;
    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role = Qt::DisplayRole) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    bool removeRows(int row, int count, const QModelIndex &parent = {}) override;

protected:
    /// The nodes below an item in the order of their rows, each once.
    [[nodiscard]] virtual QList<ZuVideNode *> childNodes(const UaInformationModelNode &item) const;
    /// Whether the reference's target stands below its source.
    [[nodiscard]] virtual bool isBranch(const UaReference &reference) const;
    [[nodiscard]] virtual Qt::ItemFlags nodeFlags(ZuVideNode *node) const;
    /// The rows of others are grey, and only lead to those below them.
    [[nodiscard]] virtual bool isOffered(ZuVideNode * /*node*/) const { return true; }

private:
    friend class UaInformationModelNode;

    void createRoot();
    /// From then on the item is found by its node.
    void listItem(UaInformationModelNode *item);
    void populate(UaInformationModelNode *item);
    /// The item of the child, which may be filtered out.
    [[nodiscard]] UaInformationModelNode *childItem(UaInformationModelNode *parent,
                                                    const ZuVideNode *child);
    /// Tells the views; addItems() does not.
    void insertItems(UaInformationModelNode *parent, int row, const QList<ZuVideNode *> &nodes);
    void addItems(UaInformationModelNode *parent, int row, const QList<ZuVideNode *> &nodes);
    void removeItems(UaInformationModelNode *parent, int row, int count);
    template <typename Condition>
    void removeItemsIf(UaInformationModelNode *parent, Condition condition);
    void moveItem(UaInformationModelNode *item, int row);
    void changeLayout(const std::function<void()> &change);
    void keepUntilLayoutIsChanged(std::unique_ptr<UaInformationModelNode> item);
    void unlistWithAllBelow(const UaInformationModelNode *item);
    void itemDeleted(const UaInformationModelNode *item);
    template <typename Function>
    void forEachItem(const ZuVideNode *node, Function function);

    void updateRows(ZuVideNode *node);
    [[nodiscard]] static bool isOutOfOrder(const UaInformationModelNode *item);
    void sortIn(UaInformationModelNode *item);
    void updateChildren(UaInformationModelNode *item);
    void updateBranchMark(UaInformationModelNode *item);

    // The filter follows its namespaces.
    void sltModelRemoved(quint16 namespaceIndex);
    void sltModelInserted(quint16 namespaceIndex);
    void sltNodeDestroyed(const QObject *node);
    void sltCleanUp();
    void removeDeletedBelow(UaInformationModelNode *item);

    /// Returns those that were not known as such.
    QList<ZuVideNode *> addAncestors(ZuVideNode *node);

    QPointer<ZuVideNode> m_pRootNode;
    QMultiHash<const QObject *, UaInformationModelNode *> m_mapItems;
    std::unique_ptr<UaInformationModelNode> m_pRoot;
    /// Views hear of no single row meanwhile, and the removed items wait in the list.
    bool m_bChangingLayout = false;
    UaInformationModelNode::Children m_lstRemovedItems;
    QTimer m_cleanUpTimer;
    /// Branches that views still mark although nothing is below them any more.
    bool m_bHasLostBranches = false;
    ModelFilter m_eFilter = AllNamespaces;
    QList<quint16> m_lstNamespaces;
    /// The nodes of other namespaces that the filter shows for what stands below them.
    std::set<UaNodeId> m_setAncestors;
};
