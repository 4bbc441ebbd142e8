/*
 * Words the reasons why an edit is refused because of models, locks or the rules for references.
 * Some methods only fill a sentence for a caller that has already decided. The others look for the
 * obstacle themselves, mostly through ModelLocking, and return an empty text when they find none.
 * lockedUser, lockedInstance and lockedFollower differ in how they find the locked model, and
 * share the sentence of locked.
 */
#include "modelrefusals.h"

#include "core/samevalue.h"
#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "services/checks/childnames.h"
#include "services/checks/referencerules.h"
#include "services/edits/nodeedit.h"
#include "services/edits/typeusers.h"
#include "services/instances/instantiator.h"
#include "services/models/modeldependencies.h"

QString ModelRefusals::tooLow(const QString &node, quint16 model, quint16 lowest)
{
    return tr("%1 cannot lie in the model %2: it needs the higher model %3.")
        .arg(node, UaNodeId::namespaceUri(model), UaNodeId::namespaceUri(lowest));
}

QString ModelRefusals::tooHigh(const QString &node, quint16 model, quint16 highest)
{
    return tr("%1 cannot lie in the model %2: the lower model %3 needs it.")
        .arg(node, UaNodeId::namespaceUri(model), UaNodeId::namespaceUri(highest));
}

QString ModelRefusals::noRoomAbove(quint16 model)
{
    // A single editable model at this NamespaceIndex or above is enough for an empty text.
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

static QString nameOf(const PlannedChild &node)
{
    // A planned child may have no node yet; then its browse name is all there is to show.
    return node.node ? node.node->displayName().text() : node.browseName.name();
}

QString ModelRefusals::misplaced(const PlannedChild &source, const PlannedChild &target,
                                 const UaNodeId &referenceType)
{
    const QString reason = ReferenceRules::obstacle(source, target, referenceType);
    const ZuVideNode *type = ZuVideNode::findNode(referenceType);
    // An unknown reference type gives no sentence either, since the texts below need its node for
    // the name.
    if (reason.isEmpty() || !type)
        return {};
    // For a property as the source of a hierarchical reference, this plainer sentence replaces the
    // reason that the rules gave.
    if (ReferenceRules::isProperty(source)
        && ZuVideNode::isTypeOrSubtype(referenceType, BaseNodeId::HierarchicalReferences))
        return tr("%1 cannot stand below %2, which is a property.")
            .arg(nameOf(target), nameOf(source));
    return tr("References of the type %1 cannot lead from %2 to %3. %4")
        .arg(type->displayName().text(), nameOf(source), nameOf(target), reason.trimmed());
}

QString ModelRefusals::unlockFirst(ZuVideNode *node)
{
    const ModelLocking *locking = ModelLocking::createInstace();
    const quint16 own = node->nodeId().namespaceIndex();
    const QString name = node->displayName().text();
    // Comes first because this is the case in which unlocking the node's own model is possible.
    if (locking->canUnlockModel(own))
        return tr("%1 cannot be edited: its model is locked.").arg(name);
    // Instances outside of type declarations are not tested for locked models that build on them.
    const bool isInstance = (node->nodeClass() & NodeClasses::Instances)
        && !Instantiator::isInstanceDeclaration(node);
    // The search runs only when the node's own model can be edited. If that model can be neither
    // unlocked nor edited, the text stays empty.
    const auto user = !isInstance && locking->canEditModel(own) ? locking->lockedModelUsing(node)
                                                                : std::nullopt;
    return user ? tr("%1 cannot be edited: the locked model %2 builds on it.")
                      .arg(name, UaNodeId::namespaceUri(*user))
                : QString();
}

QString ModelRefusals::lockedUser(ZuVideNode *node)
{
    ModifiedNamespaceList models = TypeUsers({ node }).models();
    // Adds to the list that TypeUsers has filled, so one search for a locked model covers both the
    // users of the type and the models with references to the node.
    ModelDependencies::addReferringModels(node, models);
    const auto model = ModelLocking::createInstace()->firstLocked(models.namespaces());
    return model ? locked(node, *model) : QString();
}

QString ModelRefusals::lockedInstance(const ZuVideNode *part, const ZuVideNode *holder)
{
    // The lock is looked up for the holder, but the sentence names the part. Without a holder the
    // text is empty.
    const auto user
        = holder ? ModelLocking::createInstace()->lockedModelUsing(holder) : std::nullopt;
    return user ? locked(part, *user) : QString();
}

QString ModelRefusals::lockedFollower(ZuVideNode *node, bool isRenamed, bool hasNewValue)
{
    const ModelLocking *locking = ModelLocking::createInstace();
    // If neither the name nor the value changes, no follower has to change with the node.
    if ((!isRenamed && !hasNewValue) || !locking->hasDependeciesToLockedModels(node))
        return {};
    for (const ZuVideNode *follower : NodeEdit::followersOf(node)) {
        const quint16 model = follower->nodeId().namespaceIndex();
        // A new name concerns each follower, a new value only those that still have the same value
        // as the node. If the node has 5 and two followers in locked models have 5 and 7, only the
        // first stands in the way. The node must therefore still have its old value when this is
        // called.
        if (!locking->canEditModel(model)
            && (isRenamed || isSameValue(follower->value(), node->value())))
            return locked(node, model);
    }
    return {};
}
