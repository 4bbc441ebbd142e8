/*
 * Collects what a variable and its followers hold that a property may not hold, and removes it
 * when the variable becomes a property. The constructor does the search and keeps the first
 * refusal; addTo() then announces the nodes concerned and remove() deletes the collected parts.
 */
#include "propertyparts.h"

#include "nodes/forwardreferences.h"
#include "services/checks/childnames.h"
#include "services/checks/modelrefusals.h"
#include "services/edits/deletionplan.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/nodeedit.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/followers.h"
#include "services/models/editablemodel.h"

PropertyParts::PropertyParts(ZuVideNode *variable)
{
    Followers followers;
    followers.findUnlinked(variable);
    for (const ZuVideNode *holder : QList{ variable } + followers.of(variable)) {
        for (const auto &reference :
             forwardReferences(holder, BaseNodeId::HierarchicalReferences)) {
            // A follower's copy of a declared part is not collected here; addTo() finds such
            // copies by their declarations.
            const bool goesWithDeclaration
                = holder != variable && reference->target()->hasInstanceDeclarationNode();
            if (!goesWithDeclaration)
                add(reference);
        }
    }
}

QString PropertyParts::obstacle(const UaReference *reference)
{
    // The source is taken as if it were a property already, so the rules judge the state after the
    // edit.
    const PlannedChild property
        = PlannedChild::asItIs(reference->source(), BaseNodeId::HasProperty);
    return ModelRefusals::misplaced(property, PlannedChild::of(reference),
                                    reference->referenceType());
}

void PropertyParts::add(const UaReference *reference)
{
    ZuVideNode *part = reference->target();
    if (mayStay(reference) || !isInEditableModel(part))
        return;
    // A target that belongs elsewhere is not deleted. It gives a refusal instead, since the
    // reference to it could not stay.
    const bool isPart = !NodeDeletion::belongsElsewhere(reference);
    if (isPart)
        m_lstParts.append(part);
    if (m_strRefusal.isEmpty())
        m_strRefusal = isPart ? DeletionPlan(part).refusal() : obstacle(reference);
}

void PropertyParts::addTo(EnteredWork &work) const
{
    QList<ZuVideNode *> nodes
        = NodeDeletion::withChildren({ m_lstParts.cbegin(), m_lstParts.cend() });
    // Needs the list with the children, so that copies of deeper nodes are found, too.
    nodes += DeclarationLinks::copiesThatGo(nodes);
    work.addNodes(nodes);
    work.addReferrersOf(nodes);
}

void PropertyParts::remove(NodeEdit &edit) const
{
    for (ZuVideNode *part : m_lstParts) {
        if (part) // else it went with another one
            edit.deleteBaseNode(part);
    }
}
