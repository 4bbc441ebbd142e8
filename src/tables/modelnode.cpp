/*
 * Keeps the working copy of one child: its attributes live in m_attributes, its arguments in the
 * rows below. A row starts empty or as a copy of a node, and the copy ends with a snapshot against
 * which isChanged() compares the present state. Setters write the attributes themselves or go
 * through m_linkedFields, which adjusts fields that depend on each other. A change of class throws
 * the rows below away and builds them anew, so pointers to them do not outlast it.
 */
#include "modelnode.h"

#include "nodes/nodeclasses.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instantiator.h"
#include "services/values/valuefit.h"
#include "tables/argumentsnode.h"
#include "tables/propertynode.h"

#include <algorithm>

using namespace Qt::StringLiterals;

ModelNode::ModelNode(bool isOverride)
    : m_bOverride(isOverride)
{}

ModelNode::ModelNode(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex, bool isOverride)
    : m_eParentClass(parentClass)
    , m_iMinNamespaceIndex(namespaceIndex)
    , m_bOverride(isOverride)
{
    m_attributes.namespaceIndex = namespaceIndex;
    m_attributes.browseName.setNamespaceIndex(namespaceIndex);
}

ModelNode::ModelNode(ZuVideNode *node, bool isOverride)
    : m_pBaseNode(node)
    , m_bOverride(isOverride)
{
    copyFromBaseNode(node);
    markUnchanged();
}

void ModelNode::copyFromBaseNode(ZuVideNode *node)
{
    m_attributes = ChildAttributes::of(node);
    // A copied child has its names already, so a later setTypeDefinitionId() must not name it
    // after the type.
    m_bNamesSet = true;
    rememberTypeDefinition();

    ZuVideNode *declaration = node->instanceDeclarationNode();
    m_pTypeNode = declaration ? declaration : node;
    // The type chooser starts at the declaration's type only if the node also has a model parent;
    // otherwise it starts at the type that the node itself has.
    const ZuVideNode *origin = declaration && node->hasModelParent() ? declaration : node;
    m_initialTypeDefinitionId = origin->typeDefinitionId();

    const UaReference *holder = holdingReference(node);
    if (holder)
        m_attributes.referenceTypeId = holder->referenceType();
    else if (isProperty())
        m_attributes.referenceTypeId = BaseNodeId::HasProperty;
    if (holder && holder->source()) {
        m_eParentClass = holder->source()->nodeClass();
        m_iMinNamespaceIndex = holder->sourceNodeId().namespaceIndex();
    }
    m_linkedFields.restart();
    // The node is passed on because m_pBaseNode may still be null here: copying does not link the
    // node.
    rebuildRows(node);
}

// The argument groups go in first, since argumentGroup() finds them by position: Input at 0,
// Output at 1. Rows of attributes come after them.
void ModelNode::rebuildRows(const ZuVideNode *method)
{
    deleteNodes(0, rows());
    if (isOfClass(ZuVideNode::Method)) {
        addNode(new ArgumentsNode(u"InputArguments"_s, method));
        addNode(new ArgumentsNode(u"OutputArguments"_s, method));
    }
    for (const PropertyNode::PropertyType type : PropertyNode::typesOf(m_attributes.nodeClass))
        addNode(new PropertyNode(type));
}

bool ModelNode::isOfClass(int nodeClasses) const
{
    // Node classes are single bits in OPC UA: Object is 1, Variable 2, Method 4. A mask of 3 thus
    // matches an Object or a Variable, but no Method.
    return m_attributes.nodeClass & nodeClasses;
}

ArgumentsNode *ModelNode::argumentGroup(InputOutput direction) const
{
    // In other classes an attribute row stands at this position. The cast then gives null, which
    // callers have to check.
    return dynamic_cast<ArgumentsNode *>(at(direction));
}

QList<UaArgument> ModelNode::arguments(InputOutput direction) const
{
    const ArgumentsNode *group = argumentGroup(direction);
    return group ? group->arguments() : QList<UaArgument>();
}

void ModelNode::setArguments(InputOutput direction, const QList<UaArgument> &arguments)
{
    ArgumentsNode *group = argumentGroup(direction);
    if (!group)
        return;
    // Leaves the last row of the group standing, whereas rebuildRows() passes the full count to
    // clear everything.
    group->deleteNodes(0, group->rows() - 1);
    for (const UaArgument &argument : arguments)
        group->addUaArgument(argument);
}

bool ModelNode::isChanged() const
{
    // The test for a snapshot must come first, because the comparisons after it dereference
    // m_unchanged.
    return !m_unchanged || !m_attributes.isSameAs(m_unchanged->attributes)
        || arguments(Input) != m_unchanged->inputs || arguments(Output) != m_unchanged->outputs;
}

void ModelNode::markUnchanged()
{
    m_unchanged = state();
}

void ModelNode::markFilled()
{
    m_filled = state();
}

ModelNode::State ModelNode::state() const
{
    return { m_attributes, arguments(Input), arguments(Output) };
}

ZuVideNode *ModelNode::declaration() const
{
    // The QPointer turns null when the node is deleted, so such a row behaves like one without a
    // declaration.
    return m_pBaseNode ? m_pBaseNode->instanceDeclarationNode() : nullptr;
}

UaNodeId ModelNode::declaredRule() const
{
    return declaration() ? declaration()->modellingRule() : UaNodeId();
}

void ModelNode::setOverridedNode(ZuVideNode *node)
{
    m_pOverridedNode = node;
    m_bOverride = node != nullptr;
}

// A new row with rank -1 and no value gives nothing, with rank 1 it gives 1. A linked Variable
// gives its rank even if that is -1.
std::optional<int> ModelNode::neededRank() const
{
    constexpr int scalar = -1; // which a new row has
    if (!isOfClass(ZuVideNode::Variable)
        || (!m_pBaseNode && m_attributes.value.isNull() && m_attributes.valueRank == scalar))
        return {};
    return m_attributes.valueRank;
}

bool ModelNode::takeRankOf(const ZuVideNode *declaration)
{
    const int rank = declaration->valueRank();
    // An equal rank does not stop here, so the dimensions of the declaration are still taken over.
    if (!m_attributes.value.isNull() || !m_attributes.arrayDimensions.isEmpty()
        || (m_attributes.valueRank != rank && rankFits(m_attributes.valueRank, rank)))
        return false;
    m_attributes.arrayDimensions = declaration->arrayDimensions();
    // Compares the old rank after storing the new one: from -1 to 1 returns true, from 1 to 1
    // false.
    return std::exchange(m_attributes.valueRank, rank) != rank;
}

VariableShape ModelNode::shape() const
{
    return m_linkedFields.shape(narrowedNode());
}

QString ModelNode::shapeObstacle() const
{
    // An unchanged row is not checked, so an existing Variable that does not fit raises no
    // objection until somebody edits it.
    if (!isOfClass(ZuVideNode::Variable) || !isChanged())
        return {};
    const VariableShape wanted = shape();
    return wanted.obstacle(m_attributes.displayName.text(),
                           m_pBaseNode ? m_pBaseNode.data() : wanted.declaration);
}

const ZuVideNode *ModelNode::narrowedNode() const
{
    if (!m_bOverride)
        return VariableShape::declarationOf(m_pBaseNode);
    const ZuVideNode *overridden = overridedNode();
    return overridden ? overridden : m_pTypeNode.data();
}

UaNodeId ModelNode::typeForCreation() const
{
    const ZuVideNode *overridden = overridedNode();
    return overridden ? overridden->nodeId() : m_attributes.typeDefinitionId;
}

quint16 ModelNode::minNamespaceIndex() const
{
    quint16 lowest = m_iMinNamespaceIndex;
    // Despite its name, lowest grows to the highest index included: a minimum of 1 with types from
    // namespaces 0, 3 and 2 gives 3. Type definition and DataType count only for classes that use
    // them, as a change of class can leave old ones behind.
    const auto include
        = [&lowest](const UaNodeId &type) { lowest = std::max(lowest, type.namespaceIndex()); };
    include(m_attributes.referenceTypeId);
    if (isOfClass(NodeClasses::Instances))
        include(m_attributes.typeDefinitionId);
    if (isOfClass(ZuVideNode::Variable))
        include(m_attributes.dataTypeId);
    for (const UaArgument &argument : arguments(Input) + arguments(Output))
        include(argument.dataTypeId());
    return lowest;
}

void ModelNode::setNodeClass(ZuVideNode::NodeClass nodeClass)
{
    // Views may still ask the rows of the old class while these go.
    deleteNodes(0, rows());

    m_attributes.nodeClass = nodeClass;
    const UaNodeId beforeMethod = std::exchange(m_referenceTypeBeforeMethod, {});
    const bool isChosen = m_attributes.referenceTypeId != BaseNodeId::HasComponent;
    // Brings back what the Method displaced: Organizes became HasComponent and returns, unless
    // another type was chosen meanwhile. A property gets its former type back in any case. This
    // precedes the Method branch below, which may have to remember the type again.
    if (!beforeMethod.isNull() && (isProperty() || !isChosen))
        m_attributes.referenceTypeId = beforeMethod;
    if (nodeClass == ZuVideNode::Object)
        setTypeDefinitionId(m_lastObjectTypeId);
    else if (nodeClass == ZuVideNode::Variable)
        setTypeDefinitionId(m_lastVariableTypeId);
    else if (nodeClass == ZuVideNode::Method
             && !ZuVideNode::isTypeOrSubtype(m_attributes.referenceTypeId,
                                             BaseNodeId::HasComponent))
        m_referenceTypeBeforeMethod
            = std::exchange(m_attributes.referenceTypeId, BaseNodeId::HasComponent);
    rebuildRows(m_pBaseNode);
}

// setTypeDefinitionId() does not call this. A type that shall return after a change of class must
// be remembered by the caller.
void ModelNode::rememberTypeDefinition()
{
    if (isOfClass(ZuVideNode::Object))
        m_lastObjectTypeId = m_attributes.typeDefinitionId;
    else if (isOfClass(ZuVideNode::Variable))
        m_lastVariableTypeId = m_attributes.typeDefinitionId;
}

bool ModelNode::isProperty() const
{
    return m_attributes.typeDefinitionId == BaseNodeId::PropertyType;
}

void ModelNode::setTypeDefinitionId(const UaNodeId &id)
{
    // Looked up before the id is overwritten, since the rank of the former type is needed below.
    const ZuVideNode *former = ZuVideNode::findNode(m_attributes.typeDefinitionId);
    m_linkedFields.setTypeDefinition(id);
    const ZuVideNode *type = ZuVideNode::findNode(id);
    // A type that is not loaded is still stored, but rank and name stay as they are.
    if (!type)
        return;
    if (type->nodeClass() == ZuVideNode::VariableType) {
        // The rank is out of sight: a new row does not stay an array for a type that it had.
        if (!m_pBaseNode && former && former->nodeClass() == ZuVideNode::VariableType
            && former->valueRank() >= 0 && type->valueRank() < 0)
            setValueRank(-1);
        m_linkedFields.fitToType(narrowedNode());
    }
    if (!m_bNamesSet)
        nameAfterType(type->displayName().text());
}

void ModelNode::setReferenceType(const UaNodeId &id)
{
    const bool wasProperty = isProperty();
    m_linkedFields.setReferenceType(id);
    if (wasProperty == isProperty())
        return;
    // Changing between property and component settles the type, so it is no longer a proposal.
    if (std::exchange(m_bProposedType, false))
        m_linkedFields.forgetOtherType();
    m_linkedFields.fitToType(narrowedNode());
}

bool ModelNode::hadNoValue() const
{
    const State &before = m_unchanged ? *m_unchanged : m_filled;
    return before.attributes.value.type() == UaValue::Null;
}

void ModelNode::setValueRank(int valueRank)
{
    const qsizetype dimensions = m_attributes.arrayDimensions.size();
    // Rank 1 with three dimensions becomes 3, so that rank and dimensions agree. With one
    // dimension or none it stays 1.
    m_linkedFields.setValueRank(valueRank == 1 && dimensions > 1 ? int(dimensions) : valueRank);
}

void ModelNode::setWriteMask(quint32 mask)
{
    m_attributes.writeMask = mask;
    // The user's mask never exceeds the general one: 6 and a user mask of 3 leave 2. Bits lost
    // this way do not return when the mask widens.
    m_attributes.userWriteMask &= mask;
}

void ModelNode::setAccessLevel(quint8 level)
{
    // Must be read before the level is overwritten. If both were 1, level 3 makes both 3; if they
    // were 3 and 1, level 2 leaves the user 0.
    const bool userFollows = m_attributes.userAccessLevel == m_attributes.accessLevel;
    m_attributes.accessLevel = level;
    setUserAccessLevel(userFollows ? level : m_attributes.userAccessLevel);
}

void ModelNode::setUserAccessLevel(quint8 level)
{
    m_attributes.userAccessLevel = level & m_attributes.accessLevel;
}
