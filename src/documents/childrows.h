#pragma once

#include "documents/chosenparts.h"
#include "documents/optionalparts.h"
#include "nodes/zuvidenode.h"
#include "services/checks/childnames.h"
#include "tables/abstractnodedocumentmodel.h"

#include <QObject>
#include <QSet>

#include <memory>
#include <optional>

class DeclaredPlace;
class EnteredWork;
class ModelNode;
class PartsThatGo;
class RowWriter;

/// The children of a document's node as rows of its Children table: fills the table, remembers
/// which child got which row, and applies what the user made of them.
class ChildRows
{
public:
    explicit ChildRows(ChildrenTable *table);

    /// A row for each child. The empty row gets the namespace. With another type than the node's
    /// own the copies of declarations that it lacks have none, and its mandatory parts have one.
    void showChildren(ZuVideNode *node, const UaNodeId &typeId, quint16 namespaceIndex,
                      bool typeMode);
    /// For a new node: a row for each mandatory part of the type, which may be null. What the user
    /// entered or added stays. Parts that the type lacks come back with the next that has them.
    void showType(const ZuVideNode *type, ZuVideNode::NodeClass parentClass, quint16 namespaceIndex,
                  bool typeMode);
    /// For a node that moves. When it returns to its namespace its children do so, too.
    void setNamespaceIndex(quint16 namespaceIndex);
    [[nodiscard]] OptionalParts &optionalParts() { return m_optionalParts; }

    /// Before the table shows what a property has.
    void putAside(quint16 namespaceIndex);
    /// The rows that were put aside. True when they are those for the type. Where the node moved
    /// meanwhile they do so, too.
    bool bringBack(const UaNodeId &typeId, quint16 namespaceIndex);
    /// Also what was chosen for other types than the present one.
    void forgetAside();

    /// For another type that was chosen for the shown node. What the user typed in the rows stays.
    void showWithType(const UaNodeId &typeId, quint16 namespaceIndex);
    /// Before the checks: a child whose row went, and for which a new one stands, keeps its row and
    /// all that was not entered in the new one. The namespace is the one that the node will have.
    void takeBackChildren(quint16 namespaceIndex);
    /// After the checks: new Variables without a ValueRank of their own, and without a value, get
    /// the one that is declared under their names. The origin is the supertype that a type will
    /// have, or the type of an instance. Returns those that were Scalar until then.
    QList<ModelNode *> takeDeclaredRanks(ZuVideNode *origin);
    /// All that the node, which may be null, will have, also what the table does not show.
    [[nodiscard]] QList<PlannedChild> plannedChildren(const ZuVideNode *node) const;
    /// Why the rows would break a model, as a sentence; empty when they would not. The namespace is
    /// the one that the node, which may be null, will have.
    [[nodiscard]] QString refusal(ZuVideNode *node, quint16 namespaceIndex) const;
    /// The types and classes that the rows will give to children, and the children that go.
    void addChangesTo(PartsThatGo &parts) const;
    /// The children and optional parts that will be deleted.
    [[nodiscard]] QList<ZuVideNode *> partsThatGo() const;
    /// The same, with all that goes along.
    [[nodiscard]] QList<ZuVideNode *> nodesThatGo() const;
    /// What else the children lose by their rows.
    void addLostWork(EnteredWork &work) const;
    [[nodiscard]] QList<UaQualifiedName> namesOfNewChildren() const;
    /// Before apply(): the new rows of a type override what its supertype declares under their
    /// names.
    void overrideInherited(ZuVideNode *supertype);
    /// Deletes the children whose rows went, and writes the rows that are new or changed.
    /// Returns the other nodes whose children may have changed: those that held a deleted one, got
    /// or lost an optional part, or got another type without being a part of the node.
    QList<QPointer<ZuVideNode>> apply(ZuVideNode *node, NodeEdit &edit, bool typeMode);

private:
    struct ShownChild
    {
        QPointer<UaReference> reference;
        QPointer<ModelNode> row;
        /// The type that was chosen takes it away, unless its row is typed again.
        bool isUndeclared = false;
        /// Its row went before another type was chosen.
        bool isRemoved = false;
    };

    struct Aside
    {
        std::unique_ptr<AbstractNodeDocumentModel> model;
        UaNodeId typeId;
        quint16 namespaceIndex;
        QList<ShownChild> children;
        QSet<const ZuVideNode *> goingAlong;
        OptionalParts optionalParts;
    };

    struct RemovedRows
    {
        QList<QPointer<UaReference>> references; ///< whose children stay
        QList<QPointer<UaReference>> children; ///< to those that are deleted
    };

    /// Not without a class, or when its name was emptied. A file may lack one of the names.
    [[nodiscard]] static bool standsForChild(const ModelNode *row);
    /// Unless the place, which the node has with its new type, needs the child.
    void removeAgain(ShownChild &shown, const DeclaredPlace &place);
    /// Takes them out of the table: those that were changed, and typed ones.
    [[nodiscard]] QList<ModelNode *> takeEditedRows();
    /// The one that bears its name; null when there is none, or the child has its row.
    [[nodiscard]] ModelNode *newRowFor(const ShownChild &shown) const;
    /// When it bears the name of a child whose row went, it gets that one's types.
    void proposeTypes(ModelNode *newRow) const;
    void moveRow(ModelNode *row, quint16 namespaceIndex);
    [[nodiscard]] static bool stays(const ShownChild &shown);
    [[nodiscard]] RemovedRows removedRows() const;
    [[nodiscard]] QString removalRefusal() const;
    /// Parts go with their node. What it only organizes does so when it lies in the same model, and
    /// can.
    [[nodiscard]] static bool goesAlong(const ZuVideNode *child, const ZuVideNode *node,
                                        quint16 namespaceIndex);
    /// Whether the child gets a namespace for which goesAlong() did not look at its bounds.
    [[nodiscard]] bool isMovedByItself(const ModelNode *row, quint16 namespaceIndex) const;
    void moveToNamespaces(NodeEdit &edit) const;
    /// Those that another type would take away, but for their new rows.
    [[nodiscard]] QList<ZuVideNode *> keptChildren() const;
    QList<QPointer<ZuVideNode>> removeChildren(const ZuVideNode *node, NodeEdit &edit,
                                               bool typeMode);
    static ZuVideNode *createChild(ZuVideNode *node, ModelNode *row, RowWriter &writer);

    ChildrenTable *m_pTable;
    QObject m_context; ///< ends its connections
    OptionalParts m_optionalParts;
    ChosenParts m_chosenParts;
    QPointer<ZuVideNode> m_pShownNode;
    UaNodeId m_shownTypeId;
    bool m_bTypeMode = false;
    QList<ShownChild> m_lstShownChildren;
    QSet<const ZuVideNode *> m_setGoingAlong; ///< what the node only organizes
    std::optional<Aside> m_aside;
};
