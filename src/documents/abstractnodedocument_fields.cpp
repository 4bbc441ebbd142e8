/*
 * Shows a node in the form and keeps the choosers in step while the user edits. Loading goes
 * through setType() and showTables() with the fields disconnected, so that no slot takes a loaded
 * value for a choice. connectNames() then creates the field rules and connects the slots, which
 * use these rules without a test for null. A choice runs through its slot to the field rules, on
 * to the fields and rows that depend on it, and at last to disableNamespaces(), which offers the
 * namespaces for the new state. Where a slot sets a chooser itself, it blocks the signals of that
 * chooser.
 */
#include "core/trace.h"
#include "documents/abstractnodedocument.h"
#include "documents/childrows.h"
#include "documents/fieldrules.h"
#include "documents/formfields.h"
#include "documents/rowdialogs.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "services/instances/childreferences.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"
#include "services/values/valuefit.h"

#include <algorithm>

using namespace Qt::StringLiterals;

// How a node gets into the form, and how the choosers follow each other.

void AbstractNodeDocument::connectNames()
{
    // Makes repeated calls harmless: otherwise old connections would stay and each slot would run
    // twice for one edit. The rules are made anew for the present node, before any signal can
    // reach a slot.
    disconnectNames();
    m_pFieldRules = std::make_unique<FieldRules>(m_pForm, m_pNode);
    using Self = AbstractNodeDocument;
    const auto chosen = &DialogWidgetType::sigNodeIdChanged;
    m_lstConnections = {
        connect(m_pForm, &NodeForm::edited, this, &Self::sltModified),
        connect(m_pForm->parentNode,
                qOverload<ZuVideNode *, ZuVideNode *>(&DialogWidgetParent::parentChanged), this,
                &Self::newParentNode),
        connect(m_pForm->nodeNamespace, &DialogWidgetNamespace::sigNamespaceChanged, this,
                &Self::sltNamespaceChanged),
        connect(m_pForm->typeDefinition, chosen, this, &Self::sltTypeDefinitionChanged),
        connect(m_pForm->referenceType, chosen, this, &Self::sltReferenceTypeChanged),
        connect(m_pForm->dataType, chosen, this, &Self::disableNamespaces),
    };
}

void AbstractNodeDocument::disconnectNames()
{
    m_pFieldRules.reset();
    // The list is emptied as it is taken, so a second call finds nothing to disconnect.
    for (const QMetaObject::Connection &connection : std::exchange(m_lstConnections, {}))
        disconnect(connection);
}

void AbstractNodeDocument::unlinkBrowseName()
{
    // While the fields are disconnected there are no rules, and the call does nothing.
    if (m_pFieldRules)
        m_pFieldRules->unlinkBrowseName();
}

// --- Loading ---

void AbstractNodeDocument::setType()
{
    // nodeClass() reads the form, so the class has to be there before anything that asks for it.
    setNodeClass(m_pNode->nodeClass());

    const ZuVideNode *declaration = m_pNode->instanceDeclarationNode();
    // The node's own rule goes first. Without one the rule of its declaration is shown, and
    // without a declaration whatever the node returns.
    const ZuVideNode *ruled = m_pNode->hasModellingRule() || !declaration ? m_pNode : declaration;
    // setOptionalBox() may have changed the choice for the node loaded before, so the rules are
    // reset before one is set.
    m_pForm->modellingRule->resetModellingRules();
    m_pForm->modellingRule->setModellingRule(ruled->modellingRule());

    if (m_pNode->nodeClass() & NodeClasses::Instances)
        showTypeDefinition();
    if (m_pNode->nodeClass() & NodeClasses::Values)
        showDataType();
    m_pForm->showAttributes(m_pNode);
    showParent();

    // namespaceForNewRows() differs from the chosen namespace when that is locked, so equality
    // means that the node's model can be edited.
    if (!m_pNode->hasModelParent() && namespaceForNewRows() == currentNamespace())
        m_nodeBounds = NamespaceBounds::of(m_pNode); // else the node cannot move anyway
    // Comes last, as the offer depends on the types, the parent and the bounds set above.
    disableNamespaces();
}

void AbstractNodeDocument::showTypeDefinition()
{
    const ZuVideNode *narrowed = VariableShape::declarationOf(m_pNode);
    // A declaration narrows the choice: if it has type A, the chooser is rooted at A. Without a
    // declaration, or when its type cannot be found, the general base type of the class takes its
    // place.
    UaNodeId root = narrowed ? narrowed->typeDefinitionId() : UaNodeId();
    if (!ZuVideNode::findNode(root)) {
        root = m_pNode->nodeClass() == ZuVideNode::Variable ? BaseNodeId::BaseVariableType
                                                            : BaseNodeId::BaseObjectType;
    }
    NodeForm::setRoots(m_pForm->typeDefinition, root);
    m_pForm->typeDefinition->setNodeId(m_pNode->typeDefinitionId());
    // Called directly, since the slot is not connected during loading. The slot would also mark
    // the Children table as modified.
    followTypeDefinition(m_pNode->typeDefinitionId());
}

void AbstractNodeDocument::showDataType()
{
    NodeForm::setRoots(m_pForm->dataType, VariableShape::of(m_pNode).dataTypeBound());
    m_pForm->dataType->setNodeId(m_pNode->dataTypeId());
    // The DataType may lie in a model that is not loaded. Its NodeId is then handed over
    // separately, so that the field can still tell of it.
    if (!ZuVideNode::findNode(m_pNode->dataTypeId()))
        m_pForm->dataType->setMissingType(m_pNode->dataTypeId());
}

void AbstractNodeDocument::showParent()
{
    // Kept beyond loading: plannedNode() takes the present reference type from it. It is null for
    // a node without a parent, and the chooser for the reference type is then not set here.
    m_pParentReference = parentReference(m_pNode);
    m_pForm->parentNode->setCurrentNode(m_pNode);
    setParentNode(m_pParentReference ? m_pParentReference->source() : nullptr);
    if (m_pParentReference)
        m_pForm->referenceType->setNodeId(m_pParentReference->referenceType());
}

void AbstractNodeDocument::setParentNode(ZuVideNode *parent)
{
    m_pForm->parentNode->setParentNode(parent);
}

ZuVideNode *AbstractNodeDocument::parentNode() const
{
    return m_pForm->parentNode->parentNode();
}

void AbstractNodeDocument::newParentNode(ZuVideNode * /*oldParent*/, ZuVideNode *newParent)
{
    // The namespace follows the new parent first, and the offer is then worked out for the result.
    // For a type the parent is its supertype, so inherited children and shape follow too.
    followParentsNamespace();
    disableNamespaces();
    if (nodeClass() & NodeClasses::InstanceTypes)
        followSupertype(newParent);
}

void AbstractNodeDocument::setChildrenModel(AbstractNodeDocumentModel *model)
{
    m_pForm->childrenTable->setTableModel(model);
}

void AbstractNodeDocument::showTables()
{
    // Rows put aside for an earlier node or state must not come back through
    // showChildrenForType().
    m_pChildRows->forgetAside();
    m_pChildRows->showChildren(m_pNode, m_pNode->typeDefinitionId(), namespaceForNewRows(),
                               isTypeMode());
    m_pForm->referencesTable->showAdditionalReferences(m_pNode, currentNamespace());
}

bool AbstractNodeDocument::showChildrenForType(const UaNodeId &typeId)
{
    // A property has no children, so the rows are put aside instead of being dropped. If the user
    // chooses PropertyType and then the former type again, bringBack() can restore them, and
    // nothing is built anew.
    if (typeId == BaseNodeId::PropertyType)
        m_pChildRows->putAside(currentNamespace());
    else if (m_pChildRows->bringBack(typeId, currentNamespace()))
        return !m_loadedValues;
    // Without loaded values the node is new, and its rows are the parts that the type would give
    // it.
    if (!m_loadedValues) {
        m_pChildRows->showType(ZuVideNode::findNode(typeId), nodeClass(), currentNamespace(),
                               isTypeMode());
        return true;
    }
    m_pChildRows->showWithType(typeId, namespaceForNewRows());
    // Rows are shown as the node has them, so a namespace chosen since loading has to be passed on
    // to them.
    if (currentNamespace() != m_loadedValues->namespaceIndex)
        m_pChildRows->setNamespaceIndex(currentNamespace());
    return false;
}

// --- Rows and buttons ---

void AbstractNodeDocument::setNodeClass(ZuVideNode::NodeClass nodeClass)
{
    m_pForm->setNodeClass(nodeClass);
    // A modelling rule says something about a part of a model parent, so the row is hidden for an
    // existing node without one.
    if (m_pNode && (nodeClass & NodeClasses::Members))
        m_pForm->setRowVisible(m_pForm->modellingRule, m_pNode->hasModelParent());
}

ZuVideNode::NodeClass AbstractNodeDocument::nodeClass() const
{
    return m_pForm->nodeClass->nodeClass();
}

void AbstractNodeDocument::setNodeLabel(const QString &text)
{
    m_pForm->toolBox->setItemText(NodeForm::TypePage, text);
}

void AbstractNodeDocument::setTypeEnabled(bool enabled)
{
    m_pForm->setTypeEnabled(enabled);
    // Has to follow the call above, which could otherwise enable the namespace again.
    if (m_pNode && m_pNode->hasModelParent())
        m_pForm->nodeNamespace->setEnabled(false);
}

void AbstractNodeDocument::setUnionVisable(bool visible)
{
    m_pForm->setRowVisible(m_pForm->isUnion, visible);
    m_pForm->setRowsVisible({ m_pForm->isAbstract, m_pForm->addSubtypeButton }, !visible);
}

void AbstractNodeDocument::showPartButtons(ZuVideNode *type)
{
    m_pForm->optionalButton->setVisible(type && Instantiator::hasOptionalChildren(type));
    // A placeholder whose type is null cannot be made into a node, so it alone does not bring up
    // the button.
    const auto canBeMade = [](const Instantiator::Placeholder &each) { return each.type; };
    m_pForm->placeholderButton->setVisible(
        type && std::ranges::any_of(offeredPlaceholders(), canBeMade));
}

ZuVideNode *AbstractNodeDocument::declarationOr(ZuVideNode *type) const
{
    ZuVideNode *declaration = m_pNode ? leadersOf(m_pNode).value(0) : nullptr;
    // With no type given any declaration will do. Otherwise its type must be exactly the chosen
    // one: a declaration of type A does not count once a subtype of A is chosen.
    const bool isDeclared
        = declaration && (!type || declaration->typeDefinitionId() == type->nodeId());
    return isDeclared ? declaration : type;
}

QList<Instantiator::Placeholder> AbstractNodeDocument::offeredPlaceholders() const
{
    return Instantiator::offeredPlaceholders(
        m_pNode, ZuVideNode::findNode(m_pForm->typeDefinition->nodeId()));
}

void AbstractNodeDocument::checkValueRankForVariables()
{
    m_pForm->restrictValueRank(VariableShape::of(m_pNode).valueRankBound());
}

void AbstractNodeDocument::followDeclarations()
{
    DeclaredPlaces places;
    // Both may apply to one node, and each can restrict the fields further.
    followDeclaration(DeclarationLinks::inheritedInPlaceOf(m_pNode, places));
    followDeclaration(m_pNode->instanceDeclarationNode());
}

void AbstractNodeDocument::followDeclaration(const ZuVideNode *declaration)
{
    if (!declaration)
        return;
    m_pForm->setNameEnabled(false);
    const UaNodeId rule = declaration->modellingRule();
    const bool isOverridden = declaration != m_pNode->instanceDeclarationNode();
    DialogWidgetModellingRule *field = m_pForm->modellingRule;
    if (rule == BaseNodeId::Optional) {
        // Read before setOptionalBox() changes the choice. Optional then stays Optional, and any
        // other rule is shown as Mandatory.
        const bool isOptional = field->modellingRuleId() == BaseNodeId::Optional;
        field->setOptionalBox();
        field->setModellingRule(isOptional ? BaseNodeId::Optional : BaseNodeId::Mandatory);
    } else if (rule == BaseNodeId::Mandatory || (isOverridden && Placeholders::isRule(rule))) {
        // Mandatory cannot be tightened. A placeholder rule is fixed just for an overriding node;
        // a node made from a placeholder leaves the field enabled.
        field->setEnabled(false);
    }
}

const ZuVideNode *AbstractNodeDocument::narrowedNode() const
{
    // The supertype is read from the form, so a parent that was just chosen already sets the
    // limits. Other nodes are bound by their declaration, whatever the form shows.
    return nodeClass() == ZuVideNode::VariableType ? parentNode()
                                                   : VariableShape::declarationOf(m_pNode);
}

VariableShape AbstractNodeDocument::shownShape() const
{
    const ValueShape shape{ m_pForm->dataType->nodeId(), m_pForm->valueRank->valueRank(),
                            m_pForm->arrayDimensions->arrayDimensions() };
    const bool isInstance = nodeClass() == ZuVideNode::Variable;
    // A VariableType has no type definition, so an empty one is passed, whatever the hidden
    // chooser holds.
    return { shape, isInstance ? m_pForm->typeDefinition->nodeId() : UaNodeId(), narrowedNode() };
}

// --- Choosers that follow others ---

void AbstractNodeDocument::sltNodeClassChanged(ZuVideNode::NodeClass nodeClass)
{
    // Setting the type here is no choice of the user. Unblocked, it would reach
    // sltTypeDefinitionChanged(), which marks the children as modified and overwrites a remembered
    // type.
    const QSignalBlocker notChosen(m_pForm->typeDefinition);
    if (nodeClass == ZuVideNode::Object) {
        NodeForm::setRoots(m_pForm->typeDefinition, BaseNodeId::BaseObjectType);
        // Brings back the last choice for this class: with FolderType chosen for an object,
        // switching to Variable and back shows FolderType again.
        m_pForm->typeDefinition->setNodeId(m_objectType);
        NodeForm::setRoots(m_pForm->referenceType, BaseNodeId::Organizes, BaseNodeId::HasComponent);
    } else if (nodeClass == ZuVideNode::Variable) {
        NodeForm::setRoots(m_pForm->typeDefinition, BaseNodeId::BaseDataVariableType,
                           BaseNodeId::PropertyType);
        m_pForm->typeDefinition->setNodeId(m_variableType);
        NodeForm::setRoots(m_pForm->referenceType, BaseNodeId::Organizes, BaseNodeId::Aggregates);
    }
    setNodeClass(nodeClass);
}

void AbstractNodeDocument::sltTypeDefinitionChanged(const UaNodeId &typeId)
{
    followTypeDefinition(typeId);
    // The children depend on the type, so choosing one counts as an edit of the table even if no
    // row was touched.
    m_pForm->childrenTable->setModified(true);
    (nodeClass() == ZuVideNode::Variable ? m_variableType : m_objectType) = typeId;
    m_pFieldRules->typeDefinitionChosen(typeId, narrowedNode());
    disableNamespaces();
}

void AbstractNodeDocument::sltReferenceTypeChanged(const UaNodeId &referenceTypeId)
{
    // The rules must know the new reference type first, as typeDefinition() answers for it on the
    // next line.
    m_pFieldRules->referenceTypeChosen(referenceTypeId);
    const UaNodeId type = m_pFieldRules->typeDefinition();
    DialogWidgetType *field = m_pForm->typeDefinition;
    const ZuVideNode *declaration = narrowedNode();
    // HasProperty asks for PropertyType, which does not fit a declaration of BaseDataVariableType.
    // The chooser then keeps its type, and shapeRefusal() takes up the wanted one.
    const bool isForbidden = declaration && !typeFits(type, declaration->typeDefinitionId());
    if (nodeClass() != ZuVideNode::Variable || type == field->nodeId() || isForbidden)
        return disableNamespaces(); // OK refuses what is forbidden
    // The call below runs the slot itself, or what a derived document does in its place. With the
    // signal it would run twice.
    const QSignalBlocker notChosen(field);
    field->setNodeId(type);
    followReferenceType(type);
}

void AbstractNodeDocument::followTypeDefinition(const UaNodeId &typeId)
{
    // In OPC UA a property cannot have children, so the table is closed for it.
    m_pForm->childrenTable->setEnabled(typeId != BaseNodeId::PropertyType);
    const bool isFolder = ZuVideNode::isTypeOrSubtype(typeId, BaseNodeId::FolderType);
    m_pForm->toolBox->setItemText(NodeForm::ChildrenPage,
                                  isFolder ? tr("Children / Organized Instances") : tr("Children"));
}

void AbstractNodeDocument::followSupertype(ZuVideNode *supertype)
{
    // Rows that override something depend on the supertype, so they are matched with the new one.
    followWithOverrides(m_pForm->childrenTable, supertype);
    // For a VariableType the supertype is both the type to fit and the limit, in line with
    // narrowedNode().
    if (nodeClass() == ZuVideNode::VariableType)
        m_pFieldRules->fitToType(supertype, supertype);
}
