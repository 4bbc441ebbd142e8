/*
 * Turns rows of a Children table into nodes and references below one parent, and passes the
 * changes through the NodeEdit. A new child gets its attributes and references from the row first,
 * and then its parts from the declaration or type, its arguments from the row, or copies of what
 * stands below another node. An existing child is compared with its row and only the differences
 * are written, unless its class changes: then it is deleted and made like a new one.
 */
#include "rowwriter.h"

#include "core/uaargument.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodeclasses.h"
#include "services/checks/propertyparts.h"
#include "services/datatypes/methodarguments.h"
#include "services/edits/nodeedit.h"
#include "services/instances/componentbuilder.h"
#include "services/instances/instantiator.h"
#include "services/values/attributechanges.h"
#include "services/values/valuefit.h"
#include "tables/argumentsnode.h"
#include "tables/modelnode.h"

using namespace Qt::StringLiterals;

RowWriter::RowWriter(ZuVideNode *parent, NodeEdit &edit, bool typeMode)
    : m_pParent(parent)
    , m_edit(edit)
    , m_bTypeMode(typeMode)
{}

ZuVideNode *RowWriter::createChild(ModelNode *row)
{
    ZuVideNode *node = baseNodeFromModelNode(row);
    // Must come before the steps below, which ask the node for its overridden node and its type
    // definition; both are set here.
    referencesFromModelNode(node, row);

    ZuVideNode *source = ZuVideNode::findNode(row->typeForCreation());
    // Only a declaration becomes the instance declaration, not a type. A node that overrides
    // something is linked by that instead.
    if (source && (source->nodeClass() & NodeClasses::Members) && !node->overridedNode())
        node->setInstanceDeclarationNode(source);
    if (source)
        AwaitedReferences::copyType(source, node);
    // What a method has as arguments is entered in the row itself, so it is written even when
    // there is no source.
    if (node->nodeClass() == ZuVideNode::Method)
        writeArguments(node, row, source);
    else if (source)
        createParts(node, source);
    row->setBaseNodeWithoutCopy(node);
    return node;
}

/// The source is the node's type, or the declaration that it is made from or overrides.
void RowWriter::createParts(ZuVideNode *node, const ZuVideNode *source) const
{
    // An Object made from an Object declaration has the class of its source, whereas its type
    // would be an ObjectType.
    const bool isDeclaration = source->nodeClass() == node->nodeClass();
    ComponentBuilder builder(m_bTypeMode);
    if (isDeclaration)
        builder.createComponents(node, source->nodeId());
    // The parts of the declaration are enough while the node keeps its type. If the row names
    // another type, the parts of that are added after them. When the source is the type itself,
    // this is the only step that creates parts.
    if (!isDeclaration || source->typeDefinitionId() != node->typeDefinitionId()) {
        builder.createComponents(node, node->typeDefinitionId());
        builder.narrowParts(node); // the type does not know what is declared at this place
    }
}

// The row supplies the attributes and the references to parent, type and rule; the rest comes from
// the source. Unlike in createChild, the row is not linked to the new node.
ZuVideNode *RowWriter::copyNodeAndChildren(const ModelNode *row, ZuVideNode *source)
{
    ZuVideNode *node = baseNodeFromModelNode(row);
    referencesFromModelNode(node, row);
    AwaitedReferences::copyType(source, node);
    ComponentBuilder(m_bTypeMode).copyComponentsRecursive(node, source);
    node->setNodeAccessInfo(source->nodeAccessInfo());
    return node;
}

ZuVideNode *RowWriter::updateChildNode(UaReference *reference, ModelNode *row)
{
    ZuVideNode *node = reference->target();
    const ChildAttributes &wanted = row->attributes();
    // The class of a node is fixed when it is created. The holders have to be collected while the
    // old child is deleted, since they tell where the new one needs followers. They are kept in
    // QPointers, which turn null if one of them is deleted meanwhile.
    if (wanted.nodeClass != node->nodeClass()) {
        const QList<QPointer<ZuVideNode>> holders = m_edit.deleteWithFollowers(node);
        ZuVideNode *child = createChild(row);
        m_edit.createFollowers(child, holders);
        return child;
    }

    // The edit is told of the node before anything about it changes.
    m_edit.remember(node);
    if (m_bTypeMode && wanted.modellingRuleId != node->modellingRule())
        m_edit.setModellingRule(node, wanted.modellingRuleId); // tells which names follow
    // Has to be compared before writeAttributes, which writes the new name and so makes both
    // equal.
    if (wanted.browseName != node->browseName())
        node->setOverridedNode(nullptr); // what another supertype has under the former name
    writeAttributes(node, row);
    if (row->isOfClass(NodeClasses::Instances)
        && wanted.typeDefinitionId != node->typeDefinitionId()) {
        // In OPC UA a Property has no components or Properties of its own, so they go before the
        // type changes.
        if (wanted.typeDefinitionId == BaseNodeId::PropertyType)
            PropertyParts(node).remove(m_edit);
        m_edit.setTypeDefinition(node, wanted.typeDefinitionId);
    }
    // A reference is replaced rather than altered, so the one passed in must not be used after
    // this.
    if (wanted.referenceTypeId != reference->referenceType()) {
        m_edit.deleteReference(reference);
        m_edit.addReference(m_pParent, node, wanted.referenceTypeId);
    }
    // Without a declaration, a property that is created here gets no link to one.
    if (node->nodeClass() == ZuVideNode::Method)
        writeArguments(node, row, nullptr);
    return node;
}

ZuVideNode *RowWriter::baseNodeFromModelNode(const ModelNode *row)
{
    const ChildAttributes &wanted = row->attributes();
    ZuVideNode *node = ZuVideNode::createInstance(
        wanted.nodeClass,
        Instantiator::nodeIdFromParentNodeId(m_pParent->nodeId(), wanted.namespaceIndex,
                                             wanted.nodeClass, wanted.browseName.name()));
    writeAttributes(node, row);
    return node;
}

void RowWriter::referencesFromModelNode(ZuVideNode *node, const ModelNode *row)
{
    const ChildAttributes &wanted = row->attributes();
    const bool hasRule = !wanted.modellingRuleId.isNull();
    // Below a type each child belongs to the parent. Below an instance only a row with a modelling
    // rule does, as it is then part of a declaration.
    if ((m_pParent->nodeClass() & NodeClasses::InstanceTypes)
        || (hasRule && (m_pParent->nodeClass() & NodeClasses::Instances)))
        node->setModelParent(m_pParent);
    if (m_bTypeMode && hasRule) {
        m_edit.addReference(node, ZuVideNode::findNode(wanted.modellingRuleId),
                            BaseNodeId::HasModellingRule);
    }
    if (row->isOfClass(NodeClasses::Instances)) {
        m_edit.addReference(node, ZuVideNode::findNode(wanted.typeDefinitionId),
                            BaseNodeId::HasTypeDefinition);
    }
    // Asked only after the type definition was added above. A Property is attached by HasProperty,
    // whatever reference type the row shows.
    const bool isProperty = node->typeDefinitionId() == BaseNodeId::PropertyType;
    m_edit.addReference(m_pParent, node,
                        isProperty ? BaseNodeId::HasProperty : wanted.referenceTypeId);
    node->setOverridedNode(row->overridedNode());
}

void RowWriter::writeAttributes(ZuVideNode *node, const ModelNode *row)
{
    const ChildAttributes &wanted = row->attributes();
    // Taken before the first write, as both the changes to apply and the final check for a
    // difference are measured against it.
    const ChildAttributes before = ChildAttributes::of(node);
    m_edit.keep(node, row->changedAttributes());
    AttributeMask changed = wanted.changesSince(before);
    if (changed & (Attribute::DataType | Attribute::ValueRank))
        changed |= Attribute::Value; // the row has carried it over
    applyChanges(node, wanted, changed);
    if (node->nodeClass() == ZuVideNode::Variable && row->isValueLost())
        clearValue(node);
    if (node->symbolicName() != row->symbolicName())
        node->setSymbolicName(wanted.storedSymbolicName);

    // Other nodes may follow these names, so they are touched as well. For the rest the attributes
    // are read again, because a cleared value or a new symbolic name need not be in the mask. A
    // row without differences leaves the node untouched.
    if (changed & (Attribute::DisplayName | Attribute::BrowseName))
        m_edit.touchWithFollowers(node);
    else if (!ChildAttributes::of(node).isSameAs(before))
        m_edit.touch(node);
}

/// New properties become instances of those of the declaration, which may be null.
void RowWriter::writeArguments(ZuVideNode *method, const ModelNode *row,
                               const ZuVideNode *declaration)
{
    // In type mode the argument properties are declarations themselves and need a rule; on an
    // instance they get none.
    const UaNodeId rule = m_bTypeMode ? UaNodeId(BaseNodeId::Mandatory) : UaNodeId();
    for (const ArgumentsNode *group : row->childRows<ArgumentsNode>()) {
        const MethodArguments stored(method, group->name());
        const QList<UaArgument> arguments = group->arguments();
        // Not the property's value itself, which may hold what no row can show.
        if (arguments == ArgumentsNode(group->name(), method).arguments())
            continue;
        // Found out before setArguments, which may create the property. Only a new one needs a
        // NodeId and a link to the declaration; an existing one keeps what it has.
        const bool isNew = !stored.property();
        const UaNodeId newNodeId = isNew
            ? Instantiator::nodeIdFromParentNodeId(method->nodeId(),
                                                   method->nodeId().namespaceIndex(),
                                                   ZuVideNode::Variable, group->name())
            : UaNodeId();
        ZuVideNode *property = stored.setArguments(arguments, m_edit, newNodeId, rule);
        if (isNew && declaration)
            property->setInstanceDeclarationNode(declaration->getProperty(stored.name()));
    }
}
