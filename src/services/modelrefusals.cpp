/*
 * Puts into words why a change to a model is refused. The first functions only build a sentence,
 * and the caller has already decided. noRoomAbove(), misplaced(), lockedUser() and
 * lockedFollower() decide themselves and return an empty text when nothing stands in the way. They
 * have to be asked before the change, since they look at the present nodes and values.
 */
#include "modelrefusals.h"

#include "core/samevalue.h"
#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "services/modeldependencies.h"
#include "services/nodeedit.h"
#include "services/typeusers.h"

// A node placed in model 2 that uses something from model 3 is too low: lowest is 3, the lowest
// model that could hold it.
QString ModelRefusals::tooLow(const QString &node, quint16 model, quint16 lowest)
{
    return tr("%1 cannot lie in the model %2: it needs the higher model %3.")
        .arg(node, UaNodeId::namespaceUri(model), UaNodeId::namespaceUri(lowest));
}

// The reverse case: a node placed in model 3 that model 2 needs is too high, and highest is 2.
QString ModelRefusals::tooHigh(const QString &node, quint16 model, quint16 highest)
{
    return tr("%1 cannot lie in the model %2: the lower model %3 needs it.")
        .arg(node, UaNodeId::namespaceUri(model), UaNodeId::namespaceUri(highest));
}

QString ModelRefusals::noRoomAbove(quint16 model)
{
    // A single model that can be edited, with this index or a higher one, is enough for an empty
    // text.
    return ModelLocking::createInstace()->allModelsLockedWithEqualOrHigherNamespace(model)
        ? tr("Nothing can build on %1: no model that can be edited has its NamespaceIndex or a "
             "higher one.")
              .arg(UaNodeId::namespaceUri(model))
        : QString();
}

QString ModelRefusals::repeated(const QString &owner, const QString &name)
{
    return tr("%1 would have %2 twice.").arg(owner, name);
}

QString ModelRefusals::locked(const ZuVideNode *node, quint16 model)
{
    return tr("%1 cannot be changed: the locked model %2 would have to change.")
        .arg(node->displayName().text(), UaNodeId::namespaceUri(model));
}

QString ModelRefusals::hasField(const ZuVideNode *referenceType)
{
    return tr("References of the type %1 cannot be added here: they come with the type, supertype, "
              "rule and encodings of a node.")
        .arg(referenceType->displayName().text());
}

// Checks whether the target suits the reference type. Types without a rule below may lead
// anywhere.
QString ModelRefusals::misplaced(const ZuVideNode *target, const ZuVideNode *referenceType)
{
    const UaNodeId type = referenceType->nodeId();
    const auto is = &ZuVideNode::isTypeOrSubtype;
    const UaNodeId hasInterface(17603, 0);
    const UaNodeId baseInterfaceType(17602, 0);
    QString rule;
    // Subtypes of HasComponent fall under this rule too, while the rule for HasProperty below
    // applies to that exact type.
    if (is(type, BaseNodeId::HasComponent) && !(target->nodeClass() & NodeClasses::Members))
        rule = tr("they lead to objects, variables and methods");
    else if (type == BaseNodeId::HasProperty
             && target->typeDefinitionId() != BaseNodeId::PropertyType)
        rule = tr("they lead to properties");
    else if (is(type, BaseNodeId::GeneratesEvent)
             && !is(target->nodeId(), BaseNodeId::BaseEventType))
        rule = tr("they lead to event types");
    else if (is(type, hasInterface) && !is(target->nodeId(), baseInterfaceType))
        rule = tr("they lead to interface types");
    if (rule.isEmpty())
        return {};
    return tr("References of the type %1 cannot lead to %2: %3.")
        .arg(referenceType->displayName().text(), target->displayName().text(), rule);
}

QString ModelRefusals::lockedUser(ZuVideNode *node)
{
    // Collects the models that use the node as a type and those that refer to it, because both
    // would have to change with it. The first locked one among them is named.
    ModifiedNamespaceList models = TypeUsers({ node }).models();
    ModelDependencies::addReferringModels(node, models);
    const auto model = ModelLocking::createInstace()->firstLocked(models.namespaces());
    return model ? locked(node, *model) : QString();
}

QString ModelRefusals::lockedFollower(ZuVideNode *node, bool isRenamed, bool hasNewValue)
{
    const ModelLocking *locking = ModelLocking::createInstace();
    // Nothing that followers take over changes, or no locked model depends on the node: then the
    // followers need not be searched.
    if ((!isRenamed && !hasNewValue) || !locking->hasDependeciesToLockedModels(node))
        return {};
    for (const ZuVideNode *follower : NodeEdit::followersOf(node)) {
        // A new name reaches each follower. A new value matters only for followers that have the
        // present value: if the node has 5, a locked follower with 5 is a reason to refuse, while
        // one with 7 keeps its own value.
        const quint16 model = follower->nodeId().namespaceIndex();
        if (!locking->canEditModel(model)
            && (isRenamed || isSameValue(follower->value(), node->value())))
            return locked(node, model);
    }
    return {};
}
