/*
 * Looks for a part whose declaration asks for a type that its own type would no longer descend
 * from under the new supertype.
 */
#include "narrowerpart.h"

#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"

QString NarrowerPart::obstacle(ZuVideNode *type, const ZuVideNode *supertype)
{
    DeclaredPlaces places;
    for (const ZuVideNode *part : Instantiator::findInstances(type)) {
        for (const ZuVideNode *declaration : places.placeOf(part).declarations()) {
            const UaNodeId declared = declaration->typeDefinitionId();
            // With a declared type A and the edited type below A, a new supertype that is A or
            // leads to A passes; one from another branch is refused.
            if (type->isSubtypeOf(declared, false) && !supertype->isSubtypeOf(declared, true)) {
                return tr("%1 in %2 needs the type %3 or a subtype of it, because its declaration "
                          "has that.")
                    .arg(part->displayName().text(), part->modelParent()->displayName().text(),
                         ZuVideNode::findNode(declared)->displayName().text());
            }
        }
    }
    return {};
}
