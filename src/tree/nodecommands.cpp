/*
 * Collects the commands for a node in two steps. classCommands() picks by node class, with closer
 * checks for data types and instances, which commands add something and which modify the node
 * itself. commandsFor() then lets each of the two groups through under a lock check of its own.
 */
#include "nodecommands.h"

#include "core/availablefeatures.h"
#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "services/checks/referencerules.h"
#include "services/instances/instantiator.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

struct AddAndModify
{
    QList<Command> add;
    QList<Command> modify;
};

/// Simple data types are treated like the types of instances.
AddAndModify dataTypeCommands(const UaDataType *dataType)
{
    using enum Command;
    const UaNodeId id = dataType->nodeId();
    // OptionSet itself is caught before the check for bit fields, and Union before the one for its
    // subtypes, so that these two bases offer only adding, and what derives from them only
    // modifying.
    if (id == BaseNodeId::OptionSet)
        return { { AddOptionSetDataType }, {} };
    if (dataType->isBitfield())
        return { {}, { ModifyOptionSetDataType } };
    if (dataType->isEnum())
        return { { AddEnumeratedDataType }, { ModifyEnumeratedDataType } };
    if (id == BaseNodeId::Union)
        return { { AddUnionDataType }, {} };
    if (ZuVideNode::isTypeOrSubtype(id, BaseNodeId::Union))
        return { {}, { ModifyUnionDataType } };
    if (dataType->isStructure())
        return { { AddStructuredDataType }, { ModifyStructuredDataType } };

    static constexpr BaseNodeId unsignedTypes[]{ BaseNodeId::Byte, BaseNodeId::UInt16,
                                                 BaseNodeId::UInt32, BaseNodeId::UInt64 };
    // Exactly these four types offer an option set besides a plain subtype. The comparison is by
    // id, so types derived from them do not.
    if (std::ranges::any_of(unsignedTypes, [&id](BaseNodeId type) { return id == type; }))
        return { { AddType, AddOptionSetDataType }, { ModifyType } };
    return { { AddType }, { ModifyType } };
}

AddAndModify instanceCommands(ZuVideNode *node)
{
    using enum Command;
    const bool isVariable = node->nodeClass() == ZuVideNode::Variable;
    AddAndModify commands;
    if (isVariable && !node->isProperty())
        commands.add.append(AddHistoricalConfiguration);

    if (Instantiator::isHistoricalDataConfiguration(node, BaseNodeId::HasHistoricalConfiguration)) {
        commands.modify.append(ModifyHistoricalConfiguration);
    } else if (Instantiator::isInstanceDeclaration(node)) {
        commands.modify.append(ModifyInstanceDeclaration);
    } else {
        commands.modify.append(ModifyInstance);
        // Historical configurations and instance declarations never get here, so they offer
        // neither a new instance nor the check of children.
        if (ReferenceRules::canHaveComponent(node, ZuVideNode::Variable)) {
            commands.add.append(AddInstance);
            commands.modify.append(CheckChildren);
        }
    }
    // Comes on top of what the branches above chose. Namespace 0 is part of the comparison, so a
    // node of the same name in another model does not count.
    if (node->browseName() == UaQualifiedName(u"AggregateFunctions"_s, 0))
        commands.modify.append(SelectAggregates);
    return commands;
}

AddAndModify classCommands(ZuVideNode *node)
{
    using enum Command;
    switch (node->nodeClass()) {
    case ZuVideNode::ObjectType:
    case ZuVideNode::VariableType:
        return { { AddType }, { ModifyType } };
    case ZuVideNode::ReferenceType:
        return { { AddReferenceType }, { ModifyReferenceType } };
    case ZuVideNode::DataType:
        // The cast rests on the node class alone: a node that reports DataType has to be a
        // UaDataType.
        return dataTypeCommands(static_cast<const UaDataType *>(node));
    case ZuVideNode::Object:
    case ZuVideNode::Variable:
    case ZuVideNode::Method:
        return instanceCommands(node);
    case ZuVideNode::View:
    case ZuVideNode::NoClass:
        break;
    }
    return {};
}

} // namespace

QList<Command> commandsFor(ZuVideNode *node)
{
    const quint16 namespaceIndex = node->nodeId().namespaceIndex();
    const ModelLocking *locking = ModelLocking::createInstace();
    const AddAndModify commands = classCommands(node);

    QList<Command> result;
    // What is added belongs to a model that may build on that of the node.
    if (!locking->allModelsLockedWithEqualOrHigherNamespace(namespaceIndex))
        result += commands.add;
    if (locking->canEditModel(namespaceIndex)) {
        result += commands.modify;
        // These do not depend on the node class, so a view in an editable model gets them although
        // classCommands() returns nothing for it.
        result.append(Command::RecalculateNodeIds);
        if (AvailableFeatures::isSelectAdditionalReferencesEnabled())
            result.append(Command::AdditionalReferences);
    }
    // Asks about the node and not about its model, so deleting can be missing where modifying is
    // offered.
    if (locking->canEditNode(node))
        result.append(Command::DeleteNode);
    return result;
}
