/*
 * Finds what names DataTypes and ReferenceTypes that are about to go, and moves it to types that
 * stay. The constructor sorts the deleted types into two sets and collects their users in lists;
 * release() later works through these lists, references first, then DataTypes, then the arguments
 * inside values. Both need the deleted types still in place, since the replacement for a reference
 * is found by climbing from its present type to the supertypes.
 */
#include "typeusers.h"

#include "core/changevalues.h"
#include "core/trace.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "documentation/nodedocumentation.h"
#include "nodes/awaitedreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/shownpath.h"
#include "nodes/supertypes.h"
#include "services/checks/dialogcheck.h"
#include "services/instances/instantiator.h"
#include "services/models/storingmodel.h"
#include "services/values/nameddatatypes.h"
#include "services/values/valuefit.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool namesOneOf(const ZuVideNode *node, const std::set<UaNodeId> &dataTypes)
{
    return std::ranges::any_of(namedDataTypes(node),
                               [&](const UaNodeId &id) { return dataTypes.contains(id); });
}

/// Whether the target hangs by no other reference, or by none from the node to which it belongs.
bool isOnlyPlace(const UaReference *reference)
{
    const ZuVideNode *child = reference->target();
    if (!child || !reference->source() || !reference->isHierarchical())
        return false;
    // Where the child has a parent, other references count only if they come from that parent. A
    // child of A that B organizes as well still has its only place in the reference from A.
    const ZuVideNode *parent = child->modelParent();
    return std::ranges::none_of(child->references(), [&](const UaReference *other) {
        return other != reference && other->target() == child && other->isHierarchical()
            && (!parent || other->source() == parent);
    });
}

/// Between the same ends, of which one may be missing.
void addAlike(const UaReference *reference, const UaNodeId &typeId)
{
    if (reference->source() && reference->target())
        reference->source()->addReference(reference->target(), typeId);
    else if (reference->source())
        reference->source()->addReference(reference->targetNodeId(), typeId);
    else
        reference->target()->addInverseReference(reference->sourceNodeId(), typeId);
}

UaArgument withBaseDataType(const UaArgument &original)
{
    UaArgument argument = original;
    argument.setDataTypeId(BaseNodeId::BaseDataType);
    if (const auto *documentation = original.documentation()) { // a changed copy has none
        argument.setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(documentation->toString()).release());
    }
    return argument;
}

/// Variables and VariableTypes that lost their DataType may not leave more choice than their types
/// and what they follow.
void narrowToBounds(QList<QPointer<ZuVideNode>> nodes)
{
    const auto isType
        = [](const ZuVideNode *node) { return node->nodeClass() == ZuVideNode::VariableType; };
    nodes.removeIf([](const ZuVideNode *node) {
        return !node || node->dataTypeId() != BaseNodeId::BaseDataType;
    });
    // A node may take over the DataType of its bound, so the bound must be settled before the
    // nodes it limits. VariableTypes come first, supertypes before their subtypes, then variables
    // with fewer leaders before those with more: (0, 4) sorts before (1, 0), and (1, 1) before (1,
    // 2).
    std::ranges::sort(nodes, {}, [&](const ZuVideNode *node) {
        return isType(node) ? std::pair(0, withSuperTypes(node).size())
                            : std::pair(1, leadersOf(node).size());
    });
    for (ZuVideNode *node : std::as_const(nodes)) {
        ZuVideNode *type
            = isType(node) ? node->superType() : ZuVideNode::findNode(node->typeDefinitionId());
        // The declaration is compared with what the type has left. If the type has Number and the
        // declaration Int32, the node goes from BaseDataType to Number and then to Int32.
        for (const ZuVideNode *bound : { type, leadersOf(node).value(0) }) {
            if (!bound || typeFits(node->dataTypeId(), bound->dataTypeId()))
                continue;
            node->setDataTypeId(bound->dataTypeId());
            Trace::writeLine(
                u"%1 has the DataType of its type or declaration now"_s.arg(shownPath(node)),
                Trace::Info);
        }
    }
}

} // namespace

TypeUsers::TypeUsers(const QList<QPointer<ZuVideNode>> &deleted)
{
    for (const ZuVideNode *node : deleted) {
        if (node->nodeClass() == ZuVideNode::DataType)
            m_setDataTypes.insert(node->nodeId());
        else if (node->nodeClass() == ZuVideNode::ReferenceType)
            m_setReferenceTypes.insert(node->nodeId());
    }
    if (!m_setDataTypes.empty())
        findDataTypeUsers();
    if (!m_setReferenceTypes.empty())
        findReferences();
}

void TypeUsers::add(ZuVideNode *node)
{
    m_lstNodes.append(node);
    m_models.addNamespace(node->nodeId().namespaceIndex());
}

std::set<UaNodeId> TypeUsers::withHolders(const std::set<UaNodeId> &dataTypes)
{
    const QList<UaNodeId> structures = ZuVideNode::allSubTypesOf(BaseNodeId::Structure, false);
    std::set<UaNodeId> outdated = dataTypes;
    // Runs until a round adds nothing. If A goes, B has a field of A and C one of B, and C is
    // looked at before B, the first round adds B, the second C, and the third leaves the size at
    // 3. An empty set gets no round.
    for (std::size_t known = 0; std::exchange(known, outdated.size()) != outdated.size();) {
        for (const UaNodeId &id : structures) {
            if (outdated.contains(id) || !namesOneOf(ZuVideNode::findNode(id), outdated))
                continue;
            // Subtypes inherit the fields, so they are outdated with their supertype.
            const QList<UaNodeId> withSubtypes = ZuVideNode::allSubTypesOf(id, true);
            outdated.insert(withSubtypes.cbegin(), withSubtypes.cend());
        }
    }
    return outdated;
}

void TypeUsers::findDataTypeUsers()
{
    const std::set<UaNodeId> outdated = withHolders(m_setDataTypes);
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        const bool losesValue = (node->nodeClass() & NodeClasses::Values)
            && (outdated.contains(node->dataTypeId()) || holdsStructureOf(node->value(), outdated));
        if (losesValue)
            m_lstEmptied.append(node);
        // Only the deleted types themselves are asked for here. If A goes, a structure B with a
        // field of A is changed, but a structure C with a field of B is not, although variables of
        // C lose their values.
        if (losesValue || namesOneOf(node, m_setDataTypes))
            add(node);
    }
}

void TypeUsers::findReferences()
{
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        for (const QPointer<UaReference> &reference : node->references()) {
            if (!m_setReferenceTypes.contains(reference->referenceType()))
                continue;
            // Not through add(): what changes is stored in the model of the reference, which need
            // not be that of this node.
            m_lstNodes.append(node);
            m_lstReferences.append(reference);
            m_models.addNamespace(storingModel(reference));
        }
    }
}

QList<const ZuVideNode *> TypeUsers::nodesLosingReferences() const
{
    QList<const ZuVideNode *> nodes;
    // Asks the same as retype() will. Has to run before release(), which deletes references of
    // this list.
    for (const UaReference *reference : m_lstReferences) {
        if (reference->source() && missingType(reference).isNull()
            && remainingType(reference).isNull())
            nodes.append(reference->source());
    }
    return nodes;
}

bool TypeUsers::retypeArguments(UaValue &value) const
{
    return !value.isNull() && changeOwnObjects(value, [this](UaExtensionObject &object) {
        if (object.type() != UaExtensionObject::Argument
            || !m_setDataTypes.contains(object.argument().dataTypeId()))
            return false;
        object.setArgument(withBaseDataType(object.argument()));
        return true;
    });
}

UaNodeId TypeUsers::remainingType(const UaReference *reference) const
{
    // The nearest type comes first. If a deleted type lies below an abstract one, and that below
    // HasComponent, the reference gets HasComponent.
    const QList<ZuVideNode *> types
        = withSuperTypes(ZuVideNode::findNode(reference->referenceType()));
    const auto staying = std::ranges::find_if(types, [this](const ZuVideNode *type) {
        return !m_setReferenceTypes.contains(type->nodeId()) && !type->isAbstract();
    });
    if (staying != types.end())
        return (*staying)->nodeId();
    // Reached, for instance, for a deleted type directly below HierarchicalReferences, which is
    // abstract like References above it. isOnlyPlace() also makes sure that both ends exist, as
    // the check below needs them.
    if (!isOnlyPlace(reference))
        return {};
    QString reason;
    const bool isComponent = DialogCheck::isReferenceTypePossible(
        reference->source(), reference->target(), BaseNodeId::HasComponent, reason);
    return isComponent ? BaseNodeId::HasComponent : BaseNodeId::Organizes;
}

UaNodeId TypeUsers::missingType(const UaReference *reference) const
{
    const ZuVideNode *top = nullptr;
    for (const ZuVideNode *type :
         withSuperTypes(ZuVideNode::findNode(reference->referenceType()))) {
        if (!m_setReferenceTypes.contains(type->nodeId()))
            break;
        top = type;
    }
    const bool isWhole = reference->source() && reference->target();
    return top && isWhole ? AwaitedReferences::missingSupertype(top) : UaNodeId();
}

void TypeUsers::retype(UaReference *reference) const
{
    if (const UaNodeId missing = missingType(reference); !missing.isNull())
        return AwaitedReferences::awaitReferenceType(reference, missing);

    // A new one, since the ends may have a reference of that type already.
    if (const UaNodeId typeId = remainingType(reference); !typeId.isNull())
        addAlike(reference, typeId);
    // Comes last, because addAlike() reads the ends from it. This also nulls the QPointers in the
    // list, by which release() skips the second entry.
    delete reference;
}

void TypeUsers::release() const
{
    for (const QPointer<UaReference> &reference : m_lstReferences) {
        if (reference) // each is listed for both ends
            retype(reference);
    }
    if (m_setDataTypes.empty())
        return;
    // The order matters: narrowToBounds() picks the nodes by the BaseDataType that they get here.
    Instantiator::replaceDataTypes({ m_setDataTypes.cbegin(), m_setDataTypes.cend() },
                                   BaseNodeId::BaseDataType);
    narrowToBounds(m_lstEmptied);
    // A node that went meanwhile gives a null value, for which retypeArguments() returns false, so
    // nothing is written.
    for (const QPointer<ZuVideNode> &node : m_lstNodes) {
        if (UaValue value = node ? node->value() : UaValue(); retypeArguments(value))
            node->setValue(value);
    }
}
