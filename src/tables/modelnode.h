#pragma once

#include "core/uaargument.h"
#include "services/instances/declaredplaces.h"
#include "tables/abstractmodelnode.h"
#include "tables/linkedfields.h"

#include <QCoreApplication>
#include <QObject>
#include <QPointer>

#include <optional>

class ArgumentsNode;
class DialogWidgetType;

/// A row of the Children table: the working copy of one child, until its document applies it.
/// Below it stand the rows of its attributes and, in a Method, the two groups of arguments.
///
/// The setters keep the attributes consistent with each other.
class ModelNode : public QObject, public AbstractModelNode
{
    Q_DECLARE_TR_FUNCTIONS(ModelNode)

public:
    enum Column : int {
        NodeClassColumn,
        NameColumn,
        TypeDefinitionColumn,
        ModellingRuleColumn,
        DataTypeColumn,
        CopyColumn,
        RemoveColumn,
        ArgumentsColumn,
    };
    /// The positions of the groups below a Method.
    enum InputOutput : int { Input = 0, Output = 1 };

    /// An override row stands for a component that the type brings: class and name are fixed.
    explicit ModelNode(bool isOverride);
    /// An empty row.
    ModelNode(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex, bool isOverride);
    /// Linked to the node, copied from it, and unchanged.
    ModelNode(ZuVideNode *node, bool isOverride);

    /// Takes the attributes as the node has them, the type of the reference that holds it, and the
    /// arguments of a Method. Does not link the node.
    void copyFromBaseNode(ZuVideNode *node);

    // --- What the row says ---

    [[nodiscard]] const ChildAttributes &attributes() const { return m_attributes; }
    /// Whether the mask has the bit of the row's class.
    [[nodiscard]] bool isOfClass(int nodeClasses) const;
    /// The text of the BrowseName when there is no other.
    [[nodiscard]] QString symbolicName() const;
    [[nodiscard]] QString name() const override { return symbolicName(); }
    /// The named ones; none unless the row is a Method.
    [[nodiscard]] QList<UaArgument> arguments(InputOutput direction) const;

    /// Whether attributes or arguments differ from what they were at markUnchanged(). True for a
    /// row that was never marked.
    [[nodiscard]] bool isChanged() const;
    void markUnchanged();
    /// After a new row was filled for the user: what differs later was entered.
    void markFilled();
    /// Whether that was done: no type brought the row.
    [[nodiscard]] bool isAdded() const
    {
        return m_filled.attributes.nodeClass != ZuVideNode::NoClass;
    }
    /// Type, rule and DataType, for the row of a new child.
    void takeTypesOf(const ZuVideNode *node);
    /// From a new row for the same child: what was entered there. What its cells show counts, too,
    /// unless it repeats a declaration.
    void takeEntered(const ModelNode &newRow);
    /// From the row that the same child had before another type was chosen for its parent: what was
    /// changed there, as far as it fits. One that came with a type needs another like it that
    /// nobody edited.
    void takeChanges(const ModelNode &formerRow, const ModelNode *unedited = nullptr);
    /// For a child that will be what another part of a type declares: what it has only from the
    /// present one it gets from that.
    void showAsPart(const DeclaredPlace::Part &present, const DeclaredPlace::Part &other,
                    DeclaredPlaces &places);
    /// Since markUnchanged().
    [[nodiscard]] AttributeMask changedAttributes() const;

    // The texts of the cells.
    [[nodiscard]] QString nodeClass() const;
    [[nodiscard]] QString typeDefinition() const;
    [[nodiscard]] QString modellingRule() const;
    [[nodiscard]] QString dataType() const;

    // --- The nodes behind the row ---

    /// The existing child for which the row stands; null in a new row.
    [[nodiscard]] ZuVideNode *baseNode() const { return m_pBaseNode; }
    void setBaseNodeWithoutCopy(ZuVideNode *node) { m_pBaseNode = node; }
    /// The instance declaration that the row follows, else the node from which it was copied.
    [[nodiscard]] ZuVideNode *typeNode() const { return m_pTypeNode; }
    void setTypeNode(ZuVideNode *node) { m_pTypeNode = node; }
    [[nodiscard]] bool isOverride() const { return m_bOverride; }
    [[nodiscard]] ZuVideNode *overridedNode() const { return m_pOverridedNode; }
    /// Makes the row an override row, or with null an ordinary one.
    void setOverridedNode(ZuVideNode *node);
    /// That of a Variable, unless a declaration may still say it: the row is new, and nobody chose
    /// a rank or entered a value.
    [[nodiscard]] std::optional<int> neededRank() const;
    /// With the dimensions, unless the row has a rank that fits, or a value. Returns whether it had
    /// another rank.
    bool takeRankOf(const ZuVideNode *declaration);
    /// How the row of a Variable is typed.
    [[nodiscard]] VariableShape shape() const;
    /// Why the Variable cannot be typed so, as a sentence; empty when it can.
    [[nodiscard]] QString shapeObstacle() const;
    /// The type or declaration from which a new node gets its components.
    [[nodiscard]] virtual UaNodeId typeForCreation() const;
    /// The root of the type chooser where the type may only be narrowed.
    void setInitialTypeDefinition(const UaNodeId &id) { m_initialTypeDefinitionId = id; }
    [[nodiscard]] ZuVideNode::NodeClass parentClass() const { return m_eParentClass; }

    [[nodiscard]] virtual bool isEditable() const { return !m_bOverride; }
    [[nodiscard]] virtual bool isBrowseNameEditable() const { return isEditable(); }

    // --- Names and namespace ---

    /// The symbolic name. DisplayName and BrowseName follow unless they were set on their own; a
    /// BrowseName that a sibling has gets a number.
    void setName(const QString &name);
    /// The text of BrowseName and DisplayName, whatever they were. The symbolic name follows.
    void rename(const QString &text);
    void setDisplayName(const UaLocalizedText &name);
    void setBrowseName(const UaQualifiedName &name);
    /// The BrowseName moves along unless a type or a standard fixes it.
    virtual void setNamespaceIndex(quint16 index);
    /// The lowest namespace that can hold the child with all the types that it names.
    [[nodiscard]] quint16 minNamespaceIndex() const;
    void setMinNamespaceIndex(quint16 index) { m_iMinNamespaceIndex = index; }

    // --- Other attributes ---

    /// Objects and Variables get the type that the row had when it last was of that class.
    void setNodeClass(ZuVideNode::NodeClass nodeClass);
    /// Reference type and DataType follow; a row without a name is named after the type.
    void setTypeDefinitionId(const UaNodeId &id);
    /// HasProperty and PropertyType come and go together. The present type changes nothing.
    void setReferenceType(const UaNodeId &id);
    /// Nothing follows, unlike in chooseModellingRule().
    void setModellingRule(const UaNodeId &id) { m_attributes.modellingRuleId = id; }
    void setValue(const UaValue &value) { m_linkedFields.setValue(value); }
    void setDataType(const UaNodeId &id) { m_linkedFields.setDataType(id); }
    /// OneDimension stands for as many dimensions as the row has.
    void setValueRank(int valueRank);
    /// Whether the data type or rank took the value away.
    [[nodiscard]] bool isValueLost() const { return m_linkedFields.isValueLost(); }
    /// Whether there was none before the user entered one.
    [[nodiscard]] bool hadNoValue() const;
    void setArrayDimensions(const QList<quint32> &dimensions)
    {
        m_linkedFields.setArrayDimensions(dimensions);
    }
    void setWriteMask(quint32 mask);
    void setAccessLevel(quint8 level);
    void setUserAccessLevel(quint8 level);

    // --- Copies ---

    [[nodiscard]] QString nextName() const override;
    [[nodiscard]] AbstractModelNode *nextNode(const QString &name) override;
    /// Gives the next row of a series its name, and this row's namespace, types, rule and masks.
    virtual void setNextNode(ModelNode *target, const QString &name) const;
    /// The existing child of which nextNode() made this row, directly or by way of other copies.
    [[nodiscard]] ZuVideNode *copiedChild() const { return m_pCopiedChild; }

    // --- Cells ---

    [[nodiscard]] int columns() const override { return 2; }
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QWidget *editor(int column, QWidget *parent) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, const QModelIndex &index) override;
    [[nodiscard]] bool showsProposal(int column) const override;

protected:
    /// Whether the row's model or a higher one can take new nodes.
    [[nodiscard]] bool hasRoomAbove() const;
    /// An empty row of this row's own class.
    [[nodiscard]] virtual ModelNode *createRow() const;
    [[nodiscard]] virtual bool browseNameFollowsNamespace() const;
    /// Whether the child is a placeholder itself, and so has a BrowseName in angle brackets.
    [[nodiscard]] virtual bool isPlaceholder() const;
    /// Qt::ItemIsEnabled unless a lock forbids to edit the row.
    [[nodiscard]] Qt::ItemFlags enabledFlag() const;

    // The choosers get their namespace limit from editor().
    [[nodiscard]] virtual DialogWidgetType *typeDefinitionChooser(QWidget *parent) const;
    /// What the row may only narrow; null when there is no such node.
    [[nodiscard]] virtual const ZuVideNode *narrowedNode() const;
    /// Offers all types of the row's class.
    [[nodiscard]] DialogWidgetType *anyTypeChooser(QWidget *parent) const;
    /// Offers the type and its subtypes, or all when it is not loaded.
    [[nodiscard]] DialogWidgetType *subtypeChooser(const UaNodeId &typeId, QWidget *parent) const;

    ChildAttributes m_attributes;
    UaNodeId m_initialTypeDefinitionId = BaseNodeId::BaseDataVariableType;

private:
    friend class PropertyNode;

    struct State
    {
        ChildAttributes attributes;
        QList<UaArgument> inputs;
        QList<UaArgument> outputs;
    };

    /// That of the linked node; null when there is none.
    [[nodiscard]] ZuVideNode *declaration() const;
    [[nodiscard]] UaNodeId declaredRule() const;
    [[nodiscard]] State state() const;
    [[nodiscard]] ArgumentsNode *argumentGroup(InputOutput direction) const;
    void setArguments(InputOutput direction, const QList<UaArgument> &arguments);
    void takeEnteredTypes(const ModelNode &newRow);
    /// Makes the rows below this one anew. A Method gets the arguments of the node, if there is
    /// one.
    void rebuildRows(const ZuVideNode *method);
    void rememberTypeDefinition();
    [[nodiscard]] bool isProperty() const;

    /// The symbolic names and BrowseNames of the siblings.
    [[nodiscard]] QSet<QString> takenNames() const;
    [[nodiscard]] QString uniqueBrowseName(const QString &text) const;
    /// Whether a part that fills a placeholder has no name of its own in these attributes.
    [[nodiscard]] bool isNamedAfterPlaceholder(const ChildAttributes &attributes) const;
    /// A name of its own belongs to its own model, not to that of the placeholder.
    void leaveNameOfPlaceholder();
    void storeSymbolicName(const QString &name);
    void nameAfterType(const QString &typeName);
    /// In angle brackets for a placeholder.
    [[nodiscard]] QString withBrackets(const QString &name) const;

    [[nodiscard]] quint16 namespaceForCopies() const;

    /// The rule that the row may at most tighten; none when it is free to choose.
    [[nodiscard]] std::optional<UaNodeId> inheritedRule() const;
    [[nodiscard]] QWidget *modellingRuleEditor(QWidget *parent) const;
    [[nodiscard]] DialogWidgetType *dataTypeChooser(QWidget *parent) const;
    void chooseNodeClass(ZuVideNode::NodeClass nodeClass, const QModelIndex &index);
    void takeWrongTextsOf(const ModelNode &above);
    void chooseTypeDefinition(const UaNodeId &id);
    void chooseModellingRule(const UaNodeId &id);
    void chooseDataType(const UaNodeId &id);

    std::optional<State> m_unchanged;
    State m_filled;
    LinkedFields m_linkedFields{ m_attributes };
    UaNodeId m_referenceTypeBeforeMethod; ///< if no method may hang by it
    QPointer<ZuVideNode> m_pBaseNode;
    QPointer<ZuVideNode> m_pTypeNode;
    QPointer<ZuVideNode> m_pOverridedNode;
    QPointer<ZuVideNode> m_pCopiedChild;
    UaNodeId m_lastObjectTypeId = BaseNodeId::BaseObjectType;
    UaNodeId m_lastVariableTypeId = BaseNodeId::BaseDataVariableType;
    ZuVideNode::NodeClass m_eParentClass = ZuVideNode::NoClass;
    quint16 m_iMinNamespaceIndex = 0;
    bool m_bOverride;
    /// The TypeDefinition is that of the row above, and nobody has confirmed it.
    bool m_bProposedType = false;
    /// Until then a type names the row.
    bool m_bNamesSet = false;
};
