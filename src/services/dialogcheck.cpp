/*
 * Decides whether a reference of a given type may lead from one node to another, and adds it to
 * the source when nothing speaks against it. checkReference asks in turn whether the reference
 * would close a loop, whether its type exists and is concrete, and whether the ends fit; the first
 * objection ends the search and comes back as text. The fit is judged by refusal, which looks at
 * the references the source has, then at its class, and last at a table of functions for single
 * reference types. An empty string means no objection throughout.
 */
#include "dialogcheck.h"

#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"

#include <QList>

#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace {

// The classes are bits, so one mask can name several of them: with Object | Method a node passes
// when it is either.
bool hasClass(const ZuVideNode *node, int nodeClasses)
{
    return node->nodeClass() & nodeClasses;
}

bool isInstanceOf(const ZuVideNode *node, BaseNodeId type)
{
    return ZuVideNode::isTypeOrSubtype(node->typeDefinitionId(), type);
}

// Only the lowest bit counts: a notifier of 5 passes because 5 & 1 is 1, while 4 fails whatever
// its other bits say.
bool letsSubscribeToEvents(const ZuVideNode *node)
{
    return node->eventNotifier() & 1;
}

// One rule for each reference type: why the ends do not fit, or nothing.

QString organizes(const ZuVideNode *source, const ZuVideNode *)
{
    // A View needs no further test. It has to be let through before the next check, which would
    // turn it away for not being an Object.
    if (hasClass(source, ZuVideNode::View))
        return {};
    if (!hasClass(source, ZuVideNode::Object))
        return u"Source has wrong nodeClass. "_s;
    if (!isInstanceOf(source, BaseNodeId::FolderType))
        return u"Source is not (a subtype of) FolderType. "_s;
    return {};
}

QString hasEventSource(const ZuVideNode *source, const ZuVideNode *)
{
    if (!hasClass(source, ZuVideNode::Object))
        return u"Source has wrong nodeClass (Object). "_s;
    if (!letsSubscribeToEvents(source))
        return u"SubscribeToEventsBit is not set in source. "_s;
    return {};
}

// The source may be any class in the Members mask, but the target must be an Object whose type
// definition is ModellingRuleType or lies below it.
QString hasModellingRule(const ZuVideNode *source, const ZuVideNode *target)
{
    if (!hasClass(source, NodeClasses::Members))
        return u"Source has wrong nodeClass. "_s;
    if (!hasClass(target, ZuVideNode::Object))
        return u"Target's nodeClass is not Object. "_s;
    if (isInstanceOf(target, BaseNodeId::ModellingRuleType))
        return {};
    // The type is looked up only to name it in the message. The type definition may lead to no
    // node, and then the sentence ends without a name.
    const ZuVideNode *type = ZuVideNode::findNode(target->typeDefinitionId());
    return u"Target's typeDefinition is not (a subtype of) ModellingRule, but "_s
        + (type ? type->displayName().text() : QString());
}

// Leads from a data type to its encoding object. hasDescription takes up at such an object and
// goes on to a variable, so both test for DataTypeEncodingType, here at the target and there at
// the source.
QString hasEncoding(const ZuVideNode *source, const ZuVideNode *target)
{
    if (!hasClass(source, ZuVideNode::DataType))
        return u"Source has wrong nodeClass (DataType). "_s;
    if (!hasClass(target, ZuVideNode::Object))
        return u"Target has wrong nodeClass (Object). "_s;
    if (!isInstanceOf(target, BaseNodeId::DataTypeEncodingType))
        return u"Target has wrong DataType (DataTypeEncodingType). "_s;
    return {};
}

QString hasDescription(const ZuVideNode *source, const ZuVideNode *target)
{
    if (!hasClass(source, ZuVideNode::Object))
        return u"Source has wrong nodeClass (Object). "_s;
    if (!isInstanceOf(source, BaseNodeId::DataTypeEncodingType))
        return u"Source has wrong DataType (DataTypeEncodingType). "_s;
    if (!hasClass(target, ZuVideNode::Variable))
        return u"Target has wrong nodeClass (Variable). "_s;
    if (!isInstanceOf(target, BaseNodeId::DataTypeDescriptionType))
        return u"Target has wrong DataType (DataTypeDescriptionType). "_s;
    return {};
}

QString hasTypeDefinition(const ZuVideNode *source, const ZuVideNode *target)
{
    if (!hasClass(source, NodeClasses::Instances))
        return u"Source has wrong nodeClass. "_s;
    // The class of the type has to match the class of the instance: an Object with a VariableType
    // as its target is refused here, a Variable with an ObjectType by the next test.
    if (hasClass(source, ZuVideNode::Object) && !hasClass(target, ZuVideNode::ObjectType))
        return u"Target has not nodeClass ObjectType. "_s;
    if (hasClass(source, ZuVideNode::Variable) && !hasClass(target, ZuVideNode::VariableType))
        return u"Target has not nodeClass VariableType. "_s;
    return {};
}

QString generatesEvent(const ZuVideNode *source, const ZuVideNode *target)
{
    if (!hasClass(source, NodeClasses::InstanceTypes | ZuVideNode::Method))
        return u"Source has wrong nodeClass (ObjectType, VariableType, Method). "_s;
    // The two faults of the target are independent, so both are collected and the user may read
    // two sentences at once.
    QString text;
    if (!hasClass(target, ZuVideNode::ObjectType))
        text += u"Target has wrong nodeClass (ObjectType). "_s;
    // The target is itself a type, so its own id is compared and not its type definition, as the
    // rules for instances do.
    if (!ZuVideNode::isTypeOrSubtype(target->nodeId(), BaseNodeId::BaseEventType))
        text += u"Target does not represent EventTypes"_s;
    return text;
}

QString hasSubtype(const ZuVideNode *source, const ZuVideNode *target)
{
    if (!hasClass(source, NodeClasses::Types))
        return u"Source has wrong nodeClass. "_s;
    if (source->nodeClass() != target->nodeClass())
        return u"Source and target must have the same nodeClass. "_s;
    // Keeps the types a tree: a type that already has a supertype cannot be put below a second
    // one.
    if (target->superType())
        return u"Target has a supertype already. "_s;
    return {};
}

QString hasProperty(const ZuVideNode *source, const ZuVideNode *target)
{
    // Both ends are tested even when the first fails, so the reasons can add up.
    QString text;
    if (!hasClass(target, ZuVideNode::Variable))
        text += u"Target of HasProperty has to be a node with nodeClass Variable. "_s;
    if (source->isProperty())
        text += u"Source is already a property and properties must not have properties. "_s;
    return text;
}

// The target decides what the source may be. An Object or Method needs an Object or ObjectType
// above it; a Variable may also stand below a VariableType or a data variable. So a data variable
// can hold another Variable, but not a Method.
QString hasComponent(const ZuVideNode *source, const ZuVideNode *target)
{
    const bool objectOrType = hasClass(source, ZuVideNode::Object | ZuVideNode::ObjectType);
    if (hasClass(target, ZuVideNode::Object | ZuVideNode::Method)) {
        return objectOrType ? QString()
                            : u"Source has wrong nodeClass, neither Object nor ObjectType. "_s;
    }
    if (!hasClass(target, ZuVideNode::Variable))
        return u"Target has wrong nodeClass, neither Object nor Method nor Variable. "_s;
    if (objectOrType || hasClass(source, ZuVideNode::VariableType) || source->isDataVariable())
        return {};
    return u"Source has wrong nodeClass, neither Object nor ObjectType nor VariableType. "
           u"And it is not a DataVariable. "_s;
}

QString hasNotifier(const ZuVideNode *source, const ZuVideNode *)
{
    if (!hasClass(source, ZuVideNode::Object | ZuVideNode::View))
        return u"Source has wrong nodeClass (Object or View). "_s;
    if (!letsSubscribeToEvents(source))
        return u"SubscribeToEventsBit is not set in source. "_s;
    return {};
}

QString hasModelParent(const ZuVideNode *source, const ZuVideNode *)
{
    if (!hasClass(source, NodeClasses::Members))
        return u"Source has wrong nodeClass. "_s;
    return {};
}

// Ties a reference type to its check. Every check takes both ends, even where it ignores the
// target, because the table needs one signature for all.
struct ReferenceRule
{
    BaseNodeId referenceType;
    QString (*check)(const ZuVideNode *source, const ZuVideNode *target);
};

// The search takes the first entry that matches, so a second one for the same type would never be
// reached. A type without an entry is not refused by the table.
constexpr std::array s_rules{
    ReferenceRule{ BaseNodeId::Organizes, organizes },
    ReferenceRule{ BaseNodeId::HasEventSource, hasEventSource },
    ReferenceRule{ BaseNodeId::HasModellingRule, hasModellingRule },
    ReferenceRule{ BaseNodeId::HasEncoding, hasEncoding },
    ReferenceRule{ BaseNodeId::HasDescription, hasDescription },
    ReferenceRule{ BaseNodeId::HasTypeDefinition, hasTypeDefinition },
    ReferenceRule{ BaseNodeId::GeneratesEvent, generatesEvent },
    ReferenceRule{ BaseNodeId::HasSubtype, hasSubtype },
    ReferenceRule{ BaseNodeId::HasProperty, hasProperty },
    ReferenceRule{ BaseNodeId::HasComponent, hasComponent },
    ReferenceRule{ BaseNodeId::HasNotifier, hasNotifier },
    ReferenceRule{ BaseNodeId::HasModelParent, hasModelParent },
};

/// The types of which a node may be the source only once.
QList<UaNodeId> singleReferenceTypes(const ZuVideNode *source)
{
    // The limits add up by class, so an Object gets those of each mask that covers it. The list
    // holds exact types: a subtype of a listed type is not limited by it.
    QList<UaNodeId> types;
    if (hasClass(source, NodeClasses::Members))
        types += { BaseNodeId::HasModellingRule, BaseNodeId::HasModelParent };
    if (hasClass(source, NodeClasses::Instances))
        types += BaseNodeId::HasTypeDefinition;
    if (hasClass(source, ZuVideNode::Object))
        types += BaseNodeId::HasDescription;
    return types;
}

/// Whether the class of the source admits the type at all.
bool isPossibleForSource(const ZuVideNode *source, const UaNodeId &type)
{
    // Classes without a case of their own are left to the table. Passing here is not enough: a
    // View may be the source of hierarchical references, but HasComponent from a View to an Object
    // is still refused by hasComponent.
    switch (source->nodeClass()) {
    case ZuVideNode::ReferenceType:
        return type == BaseNodeId::HasProperty || type == BaseNodeId::HasSubtype;
    case ZuVideNode::DataType:
        return type == BaseNodeId::HasProperty || type == BaseNodeId::HasSubtype
            || type == BaseNodeId::HasEncoding;
    case ZuVideNode::View:
        return ZuVideNode::isTypeOrSubtype(type, BaseNodeId::HierarchicalReferences);
    default:
        return true;
    }
}

bool hasForwardReference(const ZuVideNode *source, const UaNodeId &type)
{
    // Compares for equality, so a reference of a subtype does not count as one of this type.
    return std::ranges::any_of(source->outgoingReferences(), [&](const UaReference *reference) {
        return reference->referenceType() == type;
    });
}

/// The reason why the node classes and types of the ends forbid the reference, or nothing.
QString refusal(const ZuVideNode *source, const ZuVideNode *target, const UaNodeId &referenceTypeId)
{
    // Tested before the table, so a second HasTypeDefinition is reported as one too many and not
    // by what is wrong with its target.
    if (singleReferenceTypes(source).contains(referenceTypeId)
        && hasForwardReference(source, referenceTypeId)) {
        return u"Source is already source of a reference with this type, but only one is "
               u"allowed. "_s;
    }
    if (!isPossibleForSource(source, referenceTypeId))
        return u"Reference type is not allowed for this source. "_s;

    // Only the exact type is looked up. A subtype of a listed type does not inherit the rule and
    // passes with an empty reason.
    const auto rule = std::ranges::find_if(s_rules, [&](const ReferenceRule &entry) {
        return referenceTypeId == entry.referenceType;
    });
    return rule == s_rules.end() ? QString() : rule->check(source, target);
}

} // namespace

// Both ends must exist, as they are used without a test. The reference is added only after the
// last check, so a refusal leaves the nodes as they were.
QString DialogCheck::checkReference(ZuVideNode *source, ZuVideNode *target,
                                    const UaNodeId &referenceTypeId)
{
    if (!isHierarchicalReferenceAllowed(source, target, referenceTypeId)) {
        return u"Failed: (Subtype of) HasChild Reference not allowed here, because this reference "
               u"would create a loop. "_s;
    }
    const ZuVideNode *type = ZuVideNode::findNode(referenceTypeId);
    // Has to come before the question for abstractness, which needs the node of the type.
    if (!type)
        return u"Failed: Reference type not found."_s;
    if (type->isAbstract())
        return u"Failed: Reference type is abstract."_s;
    QString reason;
    if (!isReferenceTypePossible(source, target, referenceTypeId, reason))
        return u"Failed: Reference type not allowed. "_s + reason;

    source->addReference(target, referenceTypeId);
    return {};
}

QString DialogCheck::modifyReference(UaReference *reference, const UaNodeId &newReferenceTypeId)
{
    // The ends and the old type are read first because the reference object is deleted before the
    // check. The caller's pointer is invalid from then on, even after a refusal, since the old
    // type comes back as a new reference.
    ZuVideNode *source = reference->source();
    ZuVideNode *target = reference->target();
    if (!source || !target)
        return {};
    const UaNodeId oldType = reference->referenceType();
    delete reference; // it must not count against the new one
    QString text = checkReference(source, target, newReferenceTypeId);
    if (!text.isEmpty())
        source->addReference(target, oldType); // unchecked: files hold what the rules refuse
    return text;
}

// The reason is appended to the text, so what the caller has in it stays. The result depends on
// the new reason alone.
bool DialogCheck::isReferenceTypePossible(const ZuVideNode *source, const ZuVideNode *target,
                                          const UaNodeId &referenceTypeId, QString &text)
{
    const QString reason = refusal(source, target, referenceTypeId);
    text += reason;
    return reason.isEmpty();
}

bool DialogCheck::isHierarchicalReferenceAllowed(ZuVideNode *source, ZuVideNode *target,
                                                 const UaNodeId &referenceTypeId)
{
    // Only HasChild and its subtypes are kept free of loops; Organizes is not among them and
    // passes at once. A node cannot be its own child, which the comparison of the ends catches
    // before the search for a path.
    return !ZuVideNode::isTypeOrSubtype(referenceTypeId, BaseNodeId::HasChild)
        || (source != target && !isReachable(source, target, BaseNodeId::HasChild));
}
