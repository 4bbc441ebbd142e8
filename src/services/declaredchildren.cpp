/*
 * Decides which declared parts an instance can be offered, whether a child may go, and adds or
 * removes such parts. The questions are answered from a DeclaredPlaces built afresh in each call,
 * so its cached places can't outlive an edit of the nodes. Adding and removing look the child up
 * with find() and mark the affected models themselves.
 */
#include "declaredchildren.h"

#include "core/usermessage.h"
#include "nodes/forwardreferences.h"
#include "nodes/placeholders.h"
#include "services/instantiator.h"
#include "services/nodedeletion.h"
#include "services/nodeedit.h"
#include "services/referenceediting.h"

#include <algorithm>

static void markWithChildren(ZuVideNode *node)
{
    ReferenceEditing::markWithReferences(node);
    for (const ZuVideNode *child : Instantiator::childNodes(node))
        ReferenceEditing::markWithReferences(child);
    for (const QPointer<ZuVideNode> &child : node->modelChildrenAll())
        ReferenceEditing::markWithReferences(child); // some are held by other kinds of reference
}

QList<DeclaredPlace::Part> DeclaredChildren::offeredTo(const ZuVideNode *instance)
{
    DeclaredPlaces places;
    const DeclaredPlace &place = places.placeOf(instance);
    // A nested node without a declaration is offered nothing. A top instance has no declaration
    // either, but its type decides, so it goes on.
    if (instance->hasModelParent() && !place.nearest())
        return {};
    QList<DeclaredPlace::Part> parts = place.components();
    // Drops what comes merely from the type definition of the nearest declaration or that type's
    // supertypes. What the declarations themselves or a narrower type bring stays.
    parts.removeIf([](const DeclaredPlace::Part &part) {
        return part.source == DeclaredPlace::Source::DeclaredType;
    });
    return parts;
}

ZuVideNode *DeclaredChildren::typeRequiring(const ZuVideNode *child)
{
    const ZuVideNode *holder = child->modelParent();
    if (!holder || !child->hasInstanceDeclarationNode())
        return nullptr;
    DeclaredPlaces places;
    const DeclaredPlace &place = places.placeOf(holder);
    const DeclaredPlace::Part *part = place.partFor(child);
    if (!part || !Placeholders::isMandatoryRule(part->rule))
        return nullptr;
    // Comparing pointers suffices, as partFor() returns addresses within the one list of this
    // place.
    const auto isOtherOfThat = [&](const ZuVideNode *sibling) {
        return sibling != child && place.partFor(sibling) == part;
    };
    // While another sibling stands for the same part, the requirement remains met and this child
    // is free to go.
    return std::ranges::any_of(holder->modelChildren(), isOtherOfThat)
        ? nullptr
        : Instantiator::findType(part->declaration);
}

bool DeclaredChildren::mayLeaveHolder(const ZuVideNode *child, const QString &title,
                                      const QString &question, const QString &consequence)
{
    const ZuVideNode *type = typeRequiring(child);
    if (!type)
        return true;
    using Answer = UserMessage::Answer;
    // The question needs %1 for the child and %2 for the type. Both go into one arg() call, so a
    // "%2" within the child's name is not replaced.
    const UserMessage message{ .kind = UserMessage::Kind::Warning,
                               .title = title,
                               .text = question.arg(child->displayName().text(),
                                                    type->displayName().text()),
                               .informativeText = consequence,
                               .answers = { Answer::Yes, Answer::Cancel },
                               .harmlessAnswer = Answer::Cancel };
    return message.show() == Answer::Yes;
}

ZuVideNode *DeclaredChildren::find(const ZuVideNode *instance, const ZuVideNode *declaration)
{
    // The name made for a part comes first; the declaration's plain browse name is the fallback.
    ZuVideNode *child
        = forwardTarget(instance, BaseNodeId::Aggregates, Placeholders::partName(declaration));
    return child ? child
                 : forwardTarget(instance, BaseNodeId::Aggregates, declaration->browseName());
}

void DeclaredChildren::add(ZuVideNode *instance, const DeclaredPlace::Part &child)
{
    if (find(instance, child.declaration))
        return;
    // The part must have a reference type at or below Aggregates, because the pointer is
    // dereferenced unchecked.
    Instantiator::createComponentsRecursive(instance, child.declaration, *child.aggregatingType(),
                                            false, false);
    // Marking follows the creation, since it has to reach the new child and its parts. The lookup
    // is repeated because nothing may have been created.
    if (ZuVideNode *created = find(instance, child.declaration))
        markWithChildren(created);
    NodeEdit edit;
    edit.addAdditionalForwardReferences(
        instance); // to other parts, as of a transition to its states
    edit.report();
}

void DeclaredChildren::remove(ZuVideNode *instance, const ZuVideNode *declaration)
{
    const ZuVideNode *child = find(instance, declaration);
    for (const auto &reference : forwardReferences(instance, BaseNodeId::Aggregates)) {
        if (reference->target() != child)
            continue;
        if (NodeDeletion::goesWithHolder(reference)) {
            // Marking has to precede the deletion, which takes away the nodes and references it
            // reads. The loop then ends, as its child is gone.
            markWithChildren(reference->target());
            NodeDeletion::deleteWithChildren(reference->target());
            return;
        }
        // The loop goes on from here, so a child held by two aggregating references can lose both.
        ReferenceEditing::remove(reference);
    }
}
