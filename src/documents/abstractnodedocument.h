#pragma once

#include "documents/formvalues.h"
#include "services/instances/instantiator.h"
#include "services/models/namespacebounds.h"
#include "services/values/variableshape.h"

#include <QWidget>

#include <functional>
#include <memory>
#include <optional>

class AbstractNodeDocumentModel;
class ChildRows;
class EnteredWork;
class FieldRules;
class NodeEdit;
class NodeForm;
class PartsThatGo;
struct PlannedChild;
class QPushButton;

/// The pane in which one node is edited, or a new one is composed. Nothing in the address space
/// changes before OK, and OK writes only what the user changed.
///
/// A document has three steps of its own: reset() loads, checkBeforeAccept() checks and create()
/// applies. The constructor of one for an existing node ends with load(), that of one for a new
/// node with clearModified().
class AbstractNodeDocument : public QWidget
{
    Q_OBJECT

public:
    ~AbstractNodeDocument() override;

    /// Null in the document of a new node, and when the node is gone.
    [[nodiscard]] ZuVideNode *node() const { return m_pNode; }
    /// Makes the document what a new one for that node would be, and lets it be painted.
    void setOtherTypeNode(ZuVideNode *node);
    /// The same for a document that was hidden meanwhile. It is not shown yet.
    void reopen(ZuVideNode *node);
    /// Of a new node. The page of the field may be folded.
    void askForName();
    /// Leaves nothing to be changed or clicked but "Add Subtype", until the next node is loaded.
    void disableAll();

    /// What is being typed into a cell counts after clearSelection().
    [[nodiscard]] virtual bool modified() const;
    /// Takes over what is being typed into a cell, and closes its editor.
    void clearSelection();
    /// What OK does: applies the edits and emits ok(). False when they were refused.
    virtual bool saveDocument();
    /// What Cancel does: drops the edits and emits cancel().
    void cancelDocument();

signals:
    // Their receivers may only deleteLater() the document.
    void ok();
    void cancel();
    /// The user asks for the document of a new subtype.
    void sigAddSubtype(ZuVideNode *type);
    /// Those that changed with their types.
    void instancesUpdated(const QList<ZuVideNode *> &instances);

protected:
    explicit AbstractNodeDocument(QWidget *parent);

    [[nodiscard]] NodeForm *form() const { return m_pForm; }
    /// Whether the children are instance declarations, which have modelling rules.
    [[nodiscard]] virtual bool isTypeMode() const { return true; }

    // --- Loading ---

    /// Enables and shows the fields as the constructor left them, runs reset() while they are
    /// disconnected, and keeps what they return then. Nothing is modified afterwards.
    void load(ZuVideNode *node);
    /// Fills the form from node(). Only load() calls it.
    virtual void reset() {}
    /// Shows class, namespace, types, rule, attributes and parent of node(); no table. The
    /// Reference chooser needs its roots before.
    void setType();
    /// The parent that the form shows.
    void setParentNode(ZuVideNode *parent);
    [[nodiscard]] ZuVideNode *parentNode() const;

    /// The rows of the class.
    void setNodeClass(ZuVideNode::NodeClass nodeClass);
    [[nodiscard]] ZuVideNode::NodeClass nodeClass() const;
    /// The title of the Type page.
    void setNodeLabel(const QString &text);
    /// The namespace of a node with a model parent stays disabled.
    void setTypeEnabled(bool enabled);
    /// "Is Union" in place of "IsAbstract" and "Add Subtype", or the other way round.
    virtual void setUnionVisable(bool visible);
    /// Offers the ValueRanks that the declaration and the type of node() allow.
    void checkValueRankForVariables();
    /// The node keeps the name of what it overrides or was made from, and may only tighten its
    /// rule.
    void followDeclarations();

    /// Takes the model over, and deletes the one before.
    void setChildrenModel(AbstractNodeDocumentModel *model);
    /// What the Children table holds when its rows are child nodes.
    [[nodiscard]] ChildRows &childRows() const { return *m_pChildRows; }
    /// Fills both tables from node().
    void showTables();
    /// Fills the Children table for the chosen type: with what node() has of it, or with the parts
    /// of a new instance. True in the second case.
    bool showChildrenForType(const UaNodeId &typeId);
    /// Whose optional parts node() can have: the nearest declaration that it follows or overrides,
    /// if that is of the chosen type, else the type.
    [[nodiscard]] ZuVideNode *declarationOr(ZuVideNode *type) const;
    /// Shows the button for the optional parts of a type or declaration, and that for placeholders,
    /// where there are any; none for null.
    void showPartButtons(ZuVideNode *type);

    // --- Editing ---

    /// While they are connected the fields follow each other, and their changes reach the slots
    /// below. They are so from the start, and after load().
    void connectNames();
    void disconnectNames();
    /// The BrowseName no longer follows the Name.
    void unlinkBrowseName();

    /// Sets the document's own flag, and updates OK.
    virtual void sltModified();
    /// Why what is entered cannot be applied, as a sentence; empty when it can.
    [[nodiscard]] virtual QString obstacle() const;
    /// OK is disabled while there is an obstacle, which its tool tip names.
    void updateOkButton();
    /// The own flag and those of the tables.
    void clearModified();

    virtual void sltNamespaceChanged(quint16 namespaceIndex);
    /// Roots the choosers for the class, and shows its rows.
    virtual void sltNodeClassChanged(ZuVideNode::NodeClass nodeClass);
    virtual void sltTypeDefinitionChanged(const UaNodeId &typeId);
    /// The same for a type that another reference type has brought along.
    virtual void followReferenceType(const UaNodeId &typeId) { sltTypeDefinitionChanged(typeId); }
    virtual void newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent);
    virtual void sltModelLockingChanged(quint16 namespaceIndex);
    /// Applies the edits, and emits sigAddSubtype() in place of ok().
    virtual void sltAddSubtype();

    // --- Namespace and NodeId ---

    [[nodiscard]] quint16 currentNamespace() const;
    [[nodiscard]] static quint16 defaultUnlockedNamespace();
    /// The chosen one, unless that is locked.
    [[nodiscard]] quint16 namespaceForNewRows() const;
    /// For the node and its BrowseName.
    void selectNamespace(quint16 namespaceIndex);
    void selectDefaultNamespace();
    /// That of the type into which the user moves a declaration. Nothing for other nodes.
    [[nodiscard]] std::optional<quint16> namespaceOfNewType() const;
    /// What a type declares lies in its model.
    void followParentsNamespace();
    /// Offers the namespaces that go with parent, types and users of the node, and always its own.
    void disableNamespaces();
    /// None above this one either, until the next node is loaded.
    void limitNamespaces(quint16 highest);

    /// The typed identifier in that namespace, else a free one.
    [[nodiscard]] UaNodeId nextNodeId(ZuVideNode::NodeClass nodeClass,
                                      quint16 namespaceIndex) const;
    /// The NodeId that the node has after OK.
    [[nodiscard]] UaNodeId chosenNodeId() const;

    // --- Checking. A check that fails tells the user, or moves the focus to what is missing. ---

    [[nodiscard]] virtual bool checkBeforeAccept() = 0;
    /// Asks before an edit that takes more than the user may expect. Comes after the checks.
    [[nodiscard]] virtual bool confirmEdit();
    /// What the edit changes in variables beside those that the form shows.
    virtual void addChangesTo(PartsThatGo & /*parts*/) const {}
    [[nodiscard]] bool checkName() const;
    [[nodiscard]] bool checkTypeName() const;
    /// Why the edit would break a model, as a sentence; empty when it would not. What was so before
    /// is no reason.
    [[nodiscard]] virtual QString refusal() const;
    [[nodiscard]] bool checkNewNodeId(const UaNodeId &nodeId) const;
    /// That chosenNodeId() is the node's own or free; for new nodes, too.
    [[nodiscard]] bool checkExistingNodeId() const;

    // --- Applying ---

    /// Checks once and calls create(); an existing node without edits needs neither. Returns the
    /// node, null when the edits were refused. When the node, or the parent of a new one, is gone
    /// the document is cancelled.
    virtual ZuVideNode *applyEdits();
    /// Writes the document into the address space with the steps below, calls finishEdit(), and
    /// then emits the signals of its kind. Returns the node, or null when nothing was done.
    virtual ZuVideNode *create() = 0;

    [[nodiscard]] FormChanges changes() const;
    /// The new node with its attributes and type, below the chosen parent by the chosen reference
    /// type.
    [[nodiscard]] ZuVideNode *createNode(NodeEdit &edit);
    /// Replaces the reference from the parent of node(), if parent or reference type were changed.
    /// A model parent follows.
    void applyParent(NodeEdit &edit);
    /// Gives node() chosenNodeId(), and attributes, type and rule as far as they were changed.
    void readType(NodeEdit &edit);
    /// The child rows, the optional parts below them and the references, as far as they were
    /// changed. Returns the other nodes that got or lost a child.
    QList<QPointer<ZuVideNode>> applyTables(ZuVideNode *node, NodeEdit &edit);
    /// Marks the models, also the chosen one when a field was edited. Then the document is not
    /// modified, and has loaded node() anew.
    void finishEdit(NodeEdit &edit);
    /// All that follows applyParent() for a node with both tables, up to finishEdit(). Then the
    /// function is told of the other nodes that got or lost a child, and last of node().
    void finishModification(NodeEdit &edit, const std::function<void(ZuVideNode *)> &report);

private:
    /// Those of the declarations of node(), and of the chosen type.
    [[nodiscard]] QList<Instantiator::Placeholder> offeredPlaceholders() const;
    void connectButtons();
    /// For a button that a click does not give the focus. False when there is a wrong text.
    [[nodiscard]] bool takeTexts(QPushButton *button);
    void enableButtons();
    void showNamespace(quint16 namespaceIndex);
    void showTypeDefinition();
    void showDataType();
    void showParent();
    void followTypeDefinition(const UaNodeId &typeId);
    void followSupertype(ZuVideNode *supertype);
    void followDeclaration(const ZuVideNode *declaration);
    /// What leaves the types of a variable or VariableType no other choice; null when there is
    /// none.
    [[nodiscard]] const ZuVideNode *narrowedNode() const;
    /// The form of a variable or VariableType.
    [[nodiscard]] VariableShape shownShape() const;
    void followWithNodeId(quint16 namespaceIndex);
    void followWithBrowseName(quint16 namespaceIndex);

    /// What was typed back is no edit.
    [[nodiscard]] bool isEdited() const;
    [[nodiscard]] bool becomesProperty() const;
    /// Whether the fields may give instances other parts or references. Attributes follow by
    /// themselves.
    [[nodiscard]] bool changesParts() const;
    /// Those of the node and its instances.
    void updateParts(NodeEdit &edit);

    /// Opens the field, and tells there and in the output why OK refuses it.
    void showFault(QWidget *field, const QString &fault) const;
    /// That no text that the user entered is red, also in an open cell.
    [[nodiscard]] bool checkTexts() const;
    /// That there is no refusal().
    [[nodiscard]] bool checkModel() const;
    /// What the edit takes from other nodes, and which parts go with it.
    [[nodiscard]] EnteredWork lostWork(PartsThatGo &parts) const;
    /// Asks before another parent takes a part from a node that needs it.
    [[nodiscard]] bool confirmParent() const;
    /// Warns before a type that has instances becomes abstract.
    [[nodiscard]] bool confirmAbstractType() const;
    /// For the node and the variables among its children.
    [[nodiscard]] QString shapeRefusal() const;
    /// The node as its parent will have it.
    [[nodiscard]] PlannedChild plannedNode() const;
    [[nodiscard]] QString misplacedChild(const QList<PlannedChild> &children) const;
    [[nodiscard]] QString siblingRefusal() const;
    [[nodiscard]] QString childrenRefusal() const;
    /// The supertype that a type will have, or the type of an instance. Null for other nodes.
    [[nodiscard]] ZuVideNode *originOfChildren() const;
    [[nodiscard]] QString namespaceRefusal() const;
    [[nodiscard]] QString lockRefusal() const;

    /// HasProperty and PropertyType come and go together.
    void sltReferenceTypeChanged(const UaNodeId &referenceTypeId);
    void sltAddOptionalChanged();
    void sltAddPlaceholder();
    void sltOverride();

    NodeForm *m_pForm;
    std::unique_ptr<ChildRows> m_pChildRows;
    std::unique_ptr<FieldRules> m_pFieldRules; ///< null while the fields are disconnected
    QList<QMetaObject::Connection> m_lstConnections;

    QPointer<ZuVideNode> m_pNode;
    QPointer<UaReference> m_pParentReference;
    std::optional<FormValues> m_loadedValues; ///< none in the document of a new node
    NamespaceBounds m_nodeBounds;
    /// What was chosen last for each of the two classes.
    UaNodeId m_objectType = BaseNodeId::BaseObjectType;
    UaNodeId m_variableType = BaseNodeId::BaseDataVariableType;
    quint16 m_iChosenNamespace = 0;
    QSet<const ZuVideNode *> m_setForeseen; ///< the parts that the running edit takes away
    QList<QPointer<ZuVideNode>> m_lstUpdatedInstances; ///< with the running edit
    bool m_bModified = false;
};
