/*
 * Builds a small base model out of real nodes, which later code finds again by their ids. create()
 * makes the reference types first, then the object, variable and data types, and last the
 * modelling rules and the two top folders. The other functions add single nodes: add() makes one
 * without references, while addSubtype() and addChild() also link it to its parent. Parents are
 * looked up or passed in, so a model has to be built from the top down.
 */
#pragma once

#include "nodes/zuvidenode.h"

/// The part of namespace 0 that types, instances and references need, for tests that build their
/// own nodes.
namespace BaseModel {

// The browse name gets the namespace of the id, and the display name has an empty locale. The node
// has no references yet; linking it is up to the caller.
inline ZuVideNode *add(ZuVideNode::NodeClass nodeClass, const UaNodeId &id, const QString &name)
{
    ZuVideNode *node = ZuVideNode::createInstance(nodeClass, id);
    node->setBrowseName(UaQualifiedName(name, id.namespaceIndex()));
    node->setDisplayName(UaLocalizedText(name, QString()));
    return node;
}

// The new node takes its node class from the super type, so the same function serves object,
// variable, data and reference types. The super type must exist already.
inline ZuVideNode *addSubtype(const UaNodeId &superType, const UaNodeId &id, const QString &name)
{
    ZuVideNode *parent = ZuVideNode::findNode(superType);
    ZuVideNode *node = add(parent->nodeClass(), id, name);
    parent->addReference(node, BaseNodeId::HasSubtype);
    return node;
}

/// A node that belongs to the parent. The modelling rule may be null.
inline ZuVideNode *addChild(ZuVideNode *parent, ZuVideNode::NodeClass nodeClass, const UaNodeId &id,
                            const QString &name, const UaNodeId &typeDefinition,
                            const UaNodeId &modellingRule = {})
{
    ZuVideNode *node = add(nodeClass, id, name);
    // Null is for node classes that have no type definition, such as methods.
    if (!typeDefinition.isNull())
        node->setTypeDefinitionId(typeDefinition);
    if (!modellingRule.isNull())
        node->setModellingRule(modellingRule);
    // The type definition alone picks the reference: PropertyType gives HasProperty, and anything
    // else, even null, gives HasComponent.
    parent->addReference(node,
                         typeDefinition == BaseNodeId::PropertyType ? BaseNodeId::HasProperty
                                                                    : BaseNodeId::HasComponent);
    node->setModelParent(parent);
    return node;
}

/// Registers the namespaces first: that of the base model, then those of the test's own models.
inline void create(const QStringList &namespaceUris = {})
{
    using enum BaseNodeId;
    // The order of the URIs decides the namespace indexes that the ids of a test use, so the base
    // model has to come first.
    for (const QString &uri : namespaceUris)
        UaNodeId::createNamespaces(uri);
    // The top of the reference types has no super type, hence add() and not addSubtype(). The same
    // goes for the other base types below.
    add(ZuVideNode::ReferenceType, References, QStringLiteral("References"));
    const struct
    {
        BaseNodeId superType;
        BaseNodeId id;
        const char *name;
    } referenceTypes[]{
        { References, HierarchicalReferences, "HierarchicalReferences" },
        { References, NonHierarchicalReferences, "NonHierarchicalReferences" },
        { HierarchicalReferences, HasChild, "HasChild" },
        { HierarchicalReferences, Organizes, "Organizes" },
        { HierarchicalReferences, HasEventSource, "HasEventSource" },
        { HasEventSource, HasNotifier, "HasNotifier" },
        { HasChild, Aggregates, "Aggregates" },
        { HasChild, HasSubtype, "HasSubtype" },
        { Aggregates, HasProperty, "HasProperty" },
        { Aggregates, HasComponent, "HasComponent" },
        { NonHierarchicalReferences, HasModellingRule, "HasModellingRule" },
        { NonHierarchicalReferences, HasTypeDefinition, "HasTypeDefinition" },
        { NonHierarchicalReferences, GeneratesEvent, "GeneratesEvent" },
    };
    // Two passes are needed because HasSubtype is itself in the table. All nodes are created
    // first, so that the node of HasSubtype, from the eighth row, exists when the first row is
    // linked with it.
    for (const auto &type : referenceTypes)
        add(ZuVideNode::ReferenceType, type.id, QString::fromLatin1(type.name));
    for (const auto &type : referenceTypes) {
        ZuVideNode::findNode(type.superType)
            ->addReference(ZuVideNode::findNode(type.id), HasSubtype);
    }

    add(ZuVideNode::ObjectType, BaseObjectType, QStringLiteral("BaseObjectType"));
    addSubtype(BaseObjectType, FolderType, QStringLiteral("FolderType"));
    addSubtype(BaseObjectType, ModellingRuleType, QStringLiteral("ModellingRuleType"));
    addSubtype(BaseObjectType, BaseEventType, QStringLiteral("BaseEventType"));
    add(ZuVideNode::VariableType, BaseVariableType, QStringLiteral("BaseVariableType"));
    addSubtype(BaseVariableType, BaseDataVariableType, QStringLiteral("BaseDataVariableType"));
    addSubtype(BaseVariableType, PropertyType, QStringLiteral("PropertyType"));
    // Only a few data types are made here, and a test adds the others it needs. Double and Int32
    // sit directly below Number, without the abstract Integer in between, so tests can't expect
    // the full hierarchy of the standard.
    add(ZuVideNode::DataType, BaseDataType, QStringLiteral("BaseDataType"));
    addSubtype(BaseDataType, Structure, QStringLiteral("Structure"));
    addSubtype(BaseDataType, Enumeration, QStringLiteral("Enumeration"));
    addSubtype(BaseDataType, String, QStringLiteral("String"));
    addSubtype(BaseDataType, Number, QStringLiteral("Number"));
    addSubtype(Number, Double, QStringLiteral("Double"));
    addSubtype(Number, Int32, QStringLiteral("Int32"));

    // The modelling rules are objects, and their ids are what addChild() takes as its last
    // argument.
    const std::pair<BaseNodeId, const char *> rules[]{
        { Mandatory, "Mandatory" },
        { Optional, "Optional" },
        { OptionalPlaceholder, "OptionalPlaceholder" },
        { MandatoryPlaceholder, "MandatoryPlaceholder" },
    };
    for (const auto &[id, name] : rules)
        add(ZuVideNode::Object, id, QString::fromLatin1(name))
            ->setTypeDefinitionId(ModellingRuleType);
    for (const auto &[id, name] :
         { std::pair(RootFolder, "Root"), std::pair(ObjectsFolder, "Objects") })
        add(ZuVideNode::Object, id, QString::fromLatin1(name))->setTypeDefinitionId(FolderType);
    // This is the only link between the two folders. Root itself has no parent.
    ZuVideNode::findNode(RootFolder)->addReference(ZuVideNode::findNode(ObjectsFolder), Organizes);
}

} // namespace BaseModel
