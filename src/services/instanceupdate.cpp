/*
 * Brings a node and the parts below it into agreement with their types and declarations. apply()
 * starts at one node; follow() then deletes, adjusts and creates parts, and goes down through
 * updateParts(). The creation mode passed along tells instances, a type's own declarations and
 * repeated ones apart. Places, additional references and the set of followed nodes are kept
 * between calls until forgetTypes() drops them.
 */
#include "instanceupdate.h"

#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "services/editablemodel.h"
#include "services/instantiator.h"
#include "services/nodedeletion.h"
#include "services/variableshape.h"

#include <QDebug>

#include <set>

namespace {

void reportMissingParts(const ZuVideNode *node)
{
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        if (!reference->target()
            && ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Aggregates))
            qDebug("Istantiator::setTypeDefinition: Instances not available");
    }
}

// MandatoryPlaceholder is a rule of its own and does not count here.
bool isMandatory(const DeclaredPlace::Part &part)
{
    return part.declaration && part.declaration->modellingRule() == BaseNodeId::Mandatory;
}

/// The child stays, but hangs by a reference of the type that its declaration has.
void followReferenceType(ZuVideNode *node, UaReference *toChild, const DeclaredPlace::Part &part)
{
    // Any of the declared types will do; only a child that hangs by none of them gets the first.
    if (part.referenceTypes.contains(toChild->referenceType()))
        return;
    ZuVideNode *child = toChild->target();
    delete toChild;
    Instantiator::addReference(node, child, part.referenceTypes.first());
}

} // namespace

// The child keeps its name if the parent cannot take the new one. A display name follows only
// while it repeats the browse name: when Pump becomes Motor, the display name Pump does too, but
// Feed pump stays.
void InstanceUpdate::followName(ZuVideNode *parent, ZuVideNode *child, const UaQualifiedName &name)
{
    const UaQualifiedName formerName = child->browseName();
    if (formerName == name || !Instantiator::canBrowseNameBeAdded(parent, name))
        return;
    child->setBrowseName(name);
    if (child->displayName().text() == formerName.name())
        child->setDisplayName({ name.name(), child->displayName().locale() });
}

void InstanceUpdate::apply(ZuVideNode *node)
{
    if (!ZuVideNode::findNode(node->typeDefinitionId()))
        return;
    if (m_bTypesChanged)
        forgetTypes();
    reportMissingParts(node);
    const bool isInsideType = Instantiator::isInstanceDeclaration(node);
    follow(node, m_places.of(node), isInsideType ? Creation::Declaration : Creation::Instance);
    if (isInsideType)
        forgetTypes();
    addAdditionalReferences(node);
}

void InstanceUpdate::follow(ZuVideNode *node, const DeclaredPlace &place, Creation creation)
{
    if (m_setFollowing.contains(node))
        return;
    // Entered before going down, so that a circle of aggregating references ends here.
    m_setFollowing.insert(node);
    if (m_eGoneParts == GoneParts::Remove)
        removeGoneParts(node, place, creation);
    // Renaming comes before creating, which goes by browse names: a child still under its former
    // name would get a second node beside it.
    updateParts(node, place, creation);
    createMissingParts(node, place, creation);
}

void InstanceUpdate::removeGoneParts(const ZuVideNode *node, const DeclaredPlace &place,
                                     Creation creation)
{
    // Deleting one child may take others of the list along; their pointers are null then.
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        if (!child || place.keeps(child) || !isInEditableModel(child))
            continue;
        // A declaration takes its copies out of other types, too.
        m_bTypesChanged |= creation != Creation::Instance;
        NodeDeletion::deleteWithChildren(child);
    }
}

void InstanceUpdate::updateParts(ZuVideNode *node, const DeclaredPlace &place, Creation creation)
{
    for (const QPointer<UaReference> &toChild : forwardReferences(node, BaseNodeId::Aggregates)) {
        ZuVideNode *child = toChild ? toChild->target() : nullptr;
        if (!child || !NodeDeletion::goesWithHolder(toChild) // a method of the type, for one
            || !isInEditableModel(child))
            continue;
        const DeclaredPlace::Part *part = place.partFor(child);
        if (!part)
            continue;
        // Several nodes may fill one placeholder, so each keeps its own name and reference type.
        if (!Placeholders::isRule(part->declaration->modellingRule())) {
            followName(node, child, part->declaration->browseName());
            followReferenceType(node, toChild, *part);
        }
        child->setInstanceDeclarationNode(part->declaration);
        fitToDeclaration(child, part->declaration);
        follow(child, m_places.below(place, child), creationBelow(place, *part, creation));
    }
}

// An instance stays one all the way down, and a Copy never turns back into a Declaration. Below a
// Declaration without a nearest one, a Mandatory part gives Copy, a placeholder gives Declaration.
// Comparing the sources relies on the order of their enumerators.
InstanceUpdate::Creation InstanceUpdate::creationBelow(const DeclaredPlace &place,
                                                       const DeclaredPlace::Part &part,
                                                       Creation creation)
{
    // What an override repeats of the overridden declaration is its own, and so is a placeholder.
    const bool isOwn = creation == Creation::Declaration
        && ((place.nearest() && part.source <= DeclaredPlace::Source::Declaration)
            || Placeholders::isRule(part.declaration->modellingRule()));
    return creation == Creation::Instance || isOwn ? creation : Creation::Copy;
}

void InstanceUpdate::createMissingParts(ZuVideNode *node, const DeclaredPlace &place,
                                        Creation creation)
{
    std::set<UaQualifiedName> names;
    for (const ZuVideNode *child : forwardTargets(node, BaseNodeId::Aggregates))
        names.insert(child->browseName());
    for (const DeclaredPlace::Part &part : place.parts()) {
        const UaNodeId *referenceType = part.aggregatingType();
        if (part.declaration && referenceType && !names.contains(part.declaration->browseName())
            && isRequired(node, place, part, creation)) {
            // Inside a type the new nodes keep their modelling rules and bring their optional
            // parts; in an instance neither holds.
            const bool isInsideType = creation != Creation::Instance;
            Instantiator::createComponentsRecursive(node, part.declaration, *referenceType,
                                                    isInsideType, isInsideType, &m_places);
        }
    }
}

// A declaration of its own, or an instance that fills a placeholder, needs only what its type
// definition makes mandatory. A Copy takes everything from the nearest source, even an Optional
// part, which an instance would not get. Otherwise the part must be mandatory and not come from
// DeclaredType.
bool InstanceUpdate::isRequired(const ZuVideNode *node, const DeclaredPlace &place,
                                const DeclaredPlace::Part &part, Creation creation)
{
    using enum DeclaredPlace::Source;
    const bool isForPlaceholder = creation == Creation::Instance && place.nearest()
        && Placeholders::isRule(place.nearest()->modellingRule());
    if (creation == Creation::Declaration || isForPlaceholder) {
        const DeclaredPlace &ofType = m_places.ofInstances(node->typeDefinitionId());
        const DeclaredPlace::Part *own = ofType.part(part.declaration->browseName());
        return own && isMandatory(*own);
    }
    if (creation == Creation::Copy && part.source == Nearest)
        return true;
    return part.source != DeclaredType && isMandatory(part);
}

void InstanceUpdate::addAdditionalReferences(ZuVideNode *node)
{
    if (ZuVideNode *declaration = node->instanceDeclarationNode()) {
        auto references = m_mapDeclarations.constFind(declaration);
        if (references == m_mapDeclarations.cend())
            references = m_mapDeclarations.insert(declaration, AdditionalReferences(declaration));
        references->addTo(node);
        return;
    }
    const UaNodeId typeId = node->typeDefinitionId();
    auto references = m_mapTypes.constFind(typeId);
    if (references == m_mapTypes.cend()) {
        references = m_mapTypes.insert(typeId, AdditionalReferences(ZuVideNode::findNode(typeId)));
    }
    references->addTo(node);
}

// Not to be called while follow() runs: the set ends its recursion, and the places are in use.
// Once the set is empty, nodes can be followed again.
void InstanceUpdate::forgetTypes()
{
    m_bTypesChanged = false;
    m_setFollowing.clear();
    m_places.clear();
    m_mapTypes.clear();
    m_mapDeclarations.clear();
}
