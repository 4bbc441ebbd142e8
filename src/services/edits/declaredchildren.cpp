/*
 * Works out which declared children a node may get, and adds or removes them within an edit. The
 * questions about what is offered or required are answered by the declared place of a node, while
 * adding and removing find the actual child by its name. Whether a child belongs to its holder or
 * is only referenced decides between deleting it and cutting the reference. Asking the user is
 * separate: remove does not call mayLeaveHolder.
 */
#include "declaredchildren.h"

#include "core/usermessage.h"
#include "nodes/forwardreferences.h"
#include "nodes/placeholders.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"

#include <algorithm>

QList<DeclaredPlace::Part> DeclaredChildren::offeredTo(const ZuVideNode *instance)
{
    DeclaredPlaces places;
    const DeclaredPlace &place = places.placeOf(instance);
    // Under a model parent, a place without a nearest declaration offers nothing. A node without a
    // model parent goes on even then.
    if (instance->hasModelParent() && !place.nearest())
        return {};
    QList<DeclaredPlace::Part> parts = place.components();
    parts.removeIf([](const DeclaredPlace::Part &part) {
        return part.source == DeclaredPlace::Source::DeclaredType;
    });
    return parts;
}

ZuVideNode *DeclaredChildren::typeRequiring(const ZuVideNode *child)
{
    // Without a holder or a declaration nothing can require the child, and it may go.
    const ZuVideNode *holder = child->modelParent();
    if (!holder || !child->hasInstanceDeclarationNode())
        return nullptr;
    DeclaredPlaces places;
    const DeclaredPlace &place = places.placeOf(holder);
    const DeclaredPlace::Part *part = place.partFor(child);
    if (!part || !Placeholders::isMandatoryRule(part->rule))
        return nullptr;
    const auto isOtherOfThat = [&](const ZuVideNode *sibling) {
        // Parts are compared by address: siblings stand for the same part when partFor gives the
        // same pointer.
        return sibling != child && place.partFor(sibling) == part;
    };
    // Of two children for one mandatory part either may go, as the other still fills it. With one
    // left, the type is returned.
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
    // The part name is tried first and the browse name of the declaration only when no child has
    // it.
    ZuVideNode *child
        = forwardTarget(instance, BaseNodeId::Aggregates, Placeholders::partName(declaration));
    return child ? child
                 : forwardTarget(instance, BaseNodeId::Aggregates, declaration->browseName());
}

static QList<QPointer<UaReference>> referencesToChild(const ZuVideNode *instance,
                                                      const ZuVideNode *declaration)
{
    const ZuVideNode *child = DeclaredChildren::find(instance, declaration);
    // One child can be held by several aggregating references, so all that lead to it are kept.
    QList<QPointer<UaReference>> references = forwardReferences(instance, BaseNodeId::Aggregates);
    references.removeIf(
        [child](const UaReference *reference) { return reference->target() != child; });
    return references;
}

ZuVideNode *DeclaredChildren::findOwn(const ZuVideNode *instance, const ZuVideNode *declaration)
{
    const QList<QPointer<UaReference>> references = referencesToChild(instance, declaration);
    // One reference that makes the child go with its holder is enough, even if others to the same
    // child do not.
    const auto own = std::ranges::find_if(references, NodeDeletion::goesWithHolder);
    return own == references.end() ? nullptr : (*own)->target();
}

void DeclaredChildren::add(ZuVideNode *instance, const DeclaredPlace::Part &child, NodeEdit &edit)
{
    // Keeps a repeated call from creating a second child, and leaves the edit untouched.
    if (find(instance, child.declaration))
        return;
    const bool isInType = Instantiator::isInstanceDeclaration(instance);
    // The aggregating type is dereferenced without a test, so the part passed in must have one.
    Instantiator::createComponentsRecursive(instance, child.declaration, *child.aggregatingType(),
                                            isInType, false);
    edit.touch(instance);
    edit.touchInstances(instance);
}

void DeclaredChildren::remove(ZuVideNode *instance, const ZuVideNode *declaration, NodeEdit &edit)
{
    if (ZuVideNode *child = findOwn(instance, declaration)) {
        edit.deleteBaseNode(child);
        return;
    }
    // Reached when the child is not the instance's own, or when there is none. The child stays and
    // loses its references from this instance.
    for (const auto &reference : referencesToChild(instance, declaration))
        edit.eraseReference(reference);
}
