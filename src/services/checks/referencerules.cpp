/*
 * Decides whether a reference of a given type may join two nodes, existing or planned, and gives
 * the reason when it may not. Each rule is a small function of both ends that returns an empty
 * string when they fit. A constant table says to which reference types a rule applies, with or
 * without their subtypes, and from which extent on. obstacle() goes through the table in order and
 * returns the first reason. The ends are PlannedChild values whose node can be null, so most rules
 * read the planned class and type, and few look at the node itself.
 */
#include "referencerules.h"

#include "nodes/nodeclasses.h"
#include "services/checks/childnames.h"

#include <array>

using namespace Qt::StringLiterals;
using ReferenceRules::Extent;
using ReferenceRules::isProperty;

namespace {

using ReferenceEnd = PlannedChild;

constexpr BaseNodeId BaseInterfaceType{ 17602 };
constexpr BaseNodeId HasInterface{ 17603 };

// The second argument is a mask, and one common bit is enough: Object | Method accepts an end of
// either class. An end whose class is still 0 passes no such test.
bool hasClass(const ReferenceEnd &end, int nodeClasses)
{
    return end.nodeClass & nodeClasses;
}

// Goes by the planned type definition, so it also works for an end that has no node yet.
bool isInstanceOf(const ReferenceEnd &end, BaseNodeId type)
{
    return ZuVideNode::isTypeOrSubtype(end.typeDefinition, type);
}

// Here the end is itself the type in question, so its own id is compared. An end without a node
// fails, because there is no id to look up.
bool isTypeBelow(const ReferenceEnd &end, BaseNodeId type)
{
    return end.node && ZuVideNode::isTypeOrSubtype(end.node->nodeId(), type);
}

// Bit 0 of the EventNotifier is SubscribeToEvents: a value of 5 passes, a value of 4 does not. A
// planned end without a node counts as not set.
bool letsSubscribeToEvents(const ReferenceEnd &end)
{
    return end.node && (end.node->eventNotifier() & 1);
}

// One rule for each reference type: why the ends do not fit, or nothing.

QString organizes(const ReferenceEnd &source, const ReferenceEnd &)
{
    // A view may organize without being a folder, so it has to pass before the tests for objects.
    if (hasClass(source, ZuVideNode::View))
        return {};
    if (!hasClass(source, ZuVideNode::Object))
        return u"Source has wrong nodeClass. "_s;
    if (!isInstanceOf(source, BaseNodeId::FolderType))
        return u"Source is not (a subtype of) FolderType. "_s;
    return {};
}

QString hasEventSource(const ReferenceEnd &source, const ReferenceEnd &)
{
    if (!hasClass(source, ZuVideNode::Object))
        return u"Source has wrong nodeClass (Object). "_s;
    if (!letsSubscribeToEvents(source))
        return u"SubscribeToEventsBit is not set in source. "_s;
    return {};
}

QString hasModellingRule(const ReferenceEnd &source, const ReferenceEnd &target)
{
    if (!hasClass(source, NodeClasses::Members))
        return u"Source has wrong nodeClass. "_s;
    if (!hasClass(target, ZuVideNode::Object))
        return u"Target's nodeClass is not Object. "_s;
    if (isInstanceOf(target, BaseNodeId::ModellingRuleType))
        return {};
    // The type can be unknown, and then the sentence ends without a name.
    const ZuVideNode *type = ZuVideNode::findNode(target.typeDefinition);
    return u"Target's typeDefinition is not (a subtype of) ModellingRule, but "_s
        + (type ? type->displayName().text() : QString());
}

QString hasEncoding(const ReferenceEnd &source, const ReferenceEnd &target)
{
    if (!hasClass(source, ZuVideNode::DataType))
        return u"Source has wrong nodeClass (DataType). "_s;
    if (!hasClass(target, ZuVideNode::Object))
        return u"Target has wrong nodeClass (Object). "_s;
    if (!isInstanceOf(target, BaseNodeId::DataTypeEncodingType))
        return u"Target has wrong DataType (DataTypeEncodingType). "_s;
    return {};
}

QString hasDescription(const ReferenceEnd &source, const ReferenceEnd &target)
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

// Objects and variables are tested apart, because each needs its own kind of type: an object that
// leads to a VariableType is refused, although both ends are allowed classes as such.
QString hasTypeDefinition(const ReferenceEnd &source, const ReferenceEnd &target)
{
    if (!hasClass(source, NodeClasses::Instances))
        return u"Source has wrong nodeClass. "_s;
    if (hasClass(source, ZuVideNode::Object) && !hasClass(target, ZuVideNode::ObjectType))
        return u"Target has not nodeClass ObjectType. "_s;
    if (hasClass(source, ZuVideNode::Variable) && !hasClass(target, ZuVideNode::VariableType))
        return u"Target has not nodeClass VariableType. "_s;
    return {};
}

QString generatesEvent(const ReferenceEnd &source, const ReferenceEnd &)
{
    return hasClass(source, NodeClasses::InstanceTypes | ZuVideNode::Method)
        ? QString()
        : u"Source has wrong nodeClass (ObjectType, VariableType, Method). "_s;
}

// Looks at the target alone and can give both reasons in one text. The source is left to
// generatesEvent(), which applies to fewer reference types and just when unusual cases are asked
// for.
QString leadsToEventType(const ReferenceEnd &, const ReferenceEnd &target)
{
    QString text;
    if (!hasClass(target, ZuVideNode::ObjectType))
        text += u"Target has wrong nodeClass (ObjectType). "_s;
    if (!isTypeBelow(target, BaseNodeId::BaseEventType))
        text += u"Target does not represent EventTypes"_s;
    return text;
}

QString hasInterface(const ReferenceEnd &, const ReferenceEnd &target)
{
    return isTypeBelow(target, BaseInterfaceType) ? QString()
                                                  : u"Target is not an interface type. "_s;
}

QString hasSubtype(const ReferenceEnd &source, const ReferenceEnd &target)
{
    if (!hasClass(source, NodeClasses::Types))
        return u"Source has wrong nodeClass. "_s;
    // This compares the classes themselves and not a mask, since an ObjectType cannot have a
    // DataType below it even though both are types.
    if (source.nodeClass != target.nodeClass)
        return u"Source and target must have the same nodeClass. "_s;
    // A type has one supertype at most. A target that is just planned has no node and therefore
    // none yet.
    if (target.node && target.node->superType())
        return u"Target has a supertype already. "_s;
    return {};
}

// Both faults can show up together: an object below a property gives a text with two sentences.
QString hasProperty(const ReferenceEnd &source, const ReferenceEnd &target)
{
    QString text;
    if (!hasClass(target, ZuVideNode::Variable))
        text += u"Target of HasProperty has to be a node with nodeClass Variable. "_s;
    if (isProperty(source))
        text += u"Source is already a property and properties must not have properties. "_s;
    return text;
}

QString leadsToProperty(const ReferenceEnd &, const ReferenceEnd &target)
{
    // A new node may get its type after the reference.
    return target.typeDefinition.isNull() || target.typeDefinition == BaseNodeId::PropertyType
        ? QString()
        : u"Target is not of the type PropertyType. "_s;
}

// What the source may be depends on the target. Objects and methods need an object or ObjectType
// above them; variables may also stand below a VariableType or a variable that is no property. So
// a method below a variable is refused, while a variable below the same variable is accepted.
QString hasComponent(const ReferenceEnd &source, const ReferenceEnd &target)
{
    const bool objectOrType = hasClass(source, ZuVideNode::Object | ZuVideNode::ObjectType);
    if (hasClass(target, ZuVideNode::Object | ZuVideNode::Method)) {
        return objectOrType ? QString()
                            : u"Source has wrong nodeClass, neither Object nor ObjectType. "_s;
    }
    if (!hasClass(target, ZuVideNode::Variable))
        return u"Target has wrong nodeClass, neither Object nor Method nor Variable. "_s;
    if (objectOrType || hasClass(source, ZuVideNode::VariableType)
        || (hasClass(source, ZuVideNode::Variable) && !isProperty(source)))
        return {};
    return u"Source has wrong nodeClass, neither Object nor ObjectType nor VariableType. "
           u"And it is not a DataVariable. "_s;
}

// Unlike for HasEventSource, a view may be the source, but it needs the event bit as well.
QString hasNotifier(const ReferenceEnd &source, const ReferenceEnd &)
{
    if (!hasClass(source, ZuVideNode::Object | ZuVideNode::View))
        return u"Source has wrong nodeClass (Object or View). "_s;
    if (!letsSubscribeToEvents(source))
        return u"SubscribeToEventsBit is not set in source. "_s;
    return {};
}

QString hasModelParent(const ReferenceEnd &source, const ReferenceEnd &)
{
    if (!hasClass(source, NodeClasses::Members))
        return u"Source has wrong nodeClass. "_s;
    return {};
}

/// But for a history configuration.
QString standsBelowNoProperty(const ReferenceEnd &source, const ReferenceEnd &)
{
    return isProperty(source) ? u"Source is a property, and nothing stands below those. "_s
                              : QString();
}

// Whether a rule is meant for the reference type alone or also for what is derived from it.
enum class Scope { TypeOnly, WithSubtypes };

// One line of the table. The check is a plain function pointer without state, which lets the whole
// table be a constant.
struct ReferenceRule
{
    BaseNodeId referenceType;
    Scope scope;
    Extent extent;
    QString (*check)(const ReferenceEnd &source, const ReferenceEnd &target);

    [[nodiscard]] bool appliesTo(const UaNodeId &type, Extent asked) const
    {
        // Relies on the order of Extent, where Forbidden comes before Unusual. Who asks for
        // Forbidden skips the unusual rules; who asks for Unusual gets both kinds. Another order
        // of the enumerators would turn this round.
        if (extent > asked)
            return false;
        return scope == Scope::WithSubtypes ? ZuVideNode::isTypeOrSubtype(type, referenceType)
                                            : type == referenceType;
    }
};

// Several lines can apply to one type: HasProperty meets the rule for itself and its subtypes,
// then the one for itself alone. The order decides which reason the user reads. HasNotifier is a
// subtype of HasEventSource and accepts views, which the rule of its supertype refuses, so that
// one must stay TypeOnly.
const auto &allRules()
{
    using enum Scope;
    using enum Extent;
    static constexpr std::array rules{
        ReferenceRule{ BaseNodeId::Organizes, TypeOnly, Unusual, organizes },
        ReferenceRule{ BaseNodeId::HasEventSource, TypeOnly, Unusual, hasEventSource },
        ReferenceRule{ BaseNodeId::HasNotifier, TypeOnly, Unusual, hasNotifier },
        ReferenceRule{ BaseNodeId::GeneratesEvent, TypeOnly, Unusual, generatesEvent },
        ReferenceRule{ BaseNodeId::GeneratesEvent, WithSubtypes, Forbidden, leadsToEventType },
        ReferenceRule{ HasInterface, WithSubtypes, Forbidden, hasInterface },
        ReferenceRule{ BaseNodeId::HasModellingRule, TypeOnly, Forbidden, hasModellingRule },
        ReferenceRule{ BaseNodeId::HasEncoding, TypeOnly, Forbidden, hasEncoding },
        ReferenceRule{ BaseNodeId::HasDescription, TypeOnly, Forbidden, hasDescription },
        ReferenceRule{ BaseNodeId::HasTypeDefinition, TypeOnly, Forbidden, hasTypeDefinition },
        ReferenceRule{ BaseNodeId::HasModelParent, TypeOnly, Forbidden, hasModelParent },
        ReferenceRule{ BaseNodeId::HasSubtype, TypeOnly, Forbidden, hasSubtype },
        ReferenceRule{ BaseNodeId::HasProperty, WithSubtypes, Forbidden, hasProperty },
        ReferenceRule{ BaseNodeId::HasProperty, TypeOnly, Forbidden, leadsToProperty },
        ReferenceRule{ BaseNodeId::HasComponent, WithSubtypes, Forbidden, hasComponent },
        ReferenceRule{ BaseNodeId::Organizes, WithSubtypes, Forbidden, standsBelowNoProperty },
    };
    return rules;
}

} // namespace

// The reference type serves as the mark of a property here. HasComponent stands for everything
// else, also for a node that is held by another kind of reference, because the rules just ask
// whether it is HasProperty.
PlannedChild ReferenceRules::endAt(const ZuVideNode *node)
{
    return PlannedChild::asItIs(
        node, node->isProperty() ? BaseNodeId::HasProperty : BaseNodeId::HasComponent);
}

bool ReferenceRules::isProperty(const PlannedChild &end)
{
    return end.referenceType == BaseNodeId::HasProperty;
}

// A reference type to which no rule applies is allowed, as is one whose rules are all content.
QString ReferenceRules::obstacle(const PlannedChild &source, const PlannedChild &target,
                                 const UaNodeId &referenceType, Extent extent)
{
    for (const ReferenceRule &rule : allRules()) {
        if (!rule.appliesTo(referenceType, extent))
            continue;
        if (QString reason = rule.check(source, target); !reason.isEmpty())
            return reason;
    }
    return {};
}

// Asks the rules about a component that has nothing but a class. That suffices because
// hasComponent() reads no more of the target. For a variable as the node, Method gives false;
// Variable gives true unless the node is a property.
bool ReferenceRules::canHaveComponent(const ZuVideNode *node, ZuVideNode::NodeClass nodeClass)
{
    PlannedChild component;
    component.nodeClass = nodeClass;
    return obstacle(endAt(node), component, BaseNodeId::HasComponent).isEmpty();
}
