/*
 * Builds rows for the Children table from the parts that a type declares, from a single
 * declaration, or from children that exist already. Rows for new children copy the declaration and
 * take the given namespace, while rows for existing ones wrap the node and are linked to what it
 * stands for. For an instance, the places and the placeholders in use are worked out once in the
 * constructor of InstanceParts, and each call of rowFor then relies on them.
 */
#include "rowfactory.h"

#include "nodes/placeholders.h"
#include "project/modellocking.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/instantiator.h"
#include "services/values/variableshape.h"
#include "tables/modelnodeinstance.h"

namespace RowFactory {

/// Of a supertype also what it only organizes counts, but no placeholder.
static bool getsRow(const DeclaredPlace::Part &part, const ZuVideNode *type)
{
    return part.declaration->modelParent() == type
        ? Placeholders::isMandatoryRule(part.rule) && part.aggregatingType()
        : part.rule == BaseNodeId::Mandatory;
}

static ModelNode *copyOf(ZuVideNode *declaration, quint16 namespaceIndex, bool typeMode)
{
    auto *row = new ModelNodeInstance(false);
    row->copyFromType(declaration);
    // In type mode a placeholder stays one and keeps its name. An instance fills it instead, so
    // its row gets a name made from the placeholder's, which may be edited.
    if (!typeMode && Placeholders::isRule(declaration->modellingRule())) {
        const UaQualifiedName name = Placeholders::partName(declaration);
        if (name != declaration->browseName())
            row->rename(name.name());
        row->setNameEditable(true);
    }
    row->setNamespaceIndex(namespaceIndex);
    return row;
}

QList<ModelNode *> fromType(const ZuVideNode *type, quint16 namespaceIndex, bool typeMode,
                            const std::set<UaQualifiedName> &names)
{
    QList<ModelNode *> rows;
    DeclaredPlaces places;
    for (const DeclaredPlace::Part &part :
         places.placeOfInstance(type ? type->nodeId() : UaNodeId()).parts()) {
        // The names are compared with their namespace, so an equal text from another namespace
        // does not hold a part back.
        if (!getsRow(part, type) || names.contains(part.declaration->browseName()))
            continue;
        rows.append(copyOf(part.declaration, namespaceIndex, typeMode));
        // A part may be declared with several reference types, but a row has room for one: the
        // first.
        rows.last()->setReferenceType(part.referenceTypes.first());
        rows.last()->setModellingRule(part.rule); // the declaration may say less
    }
    return rows;
}

ModelNode *instanceOf(ZuVideNode *declaration, quint16 namespaceIndex)
{
    return copyOf(declaration, namespaceIndex, false);
}

ModelNode *repetitionOf(ZuVideNode *declaration, quint16 namespaceIndex)
{
    // The same flag as forDeclaration passes for a child that overrides something.
    auto *row = new ModelNode(true);
    row->copyFromBaseNode(declaration);
    row->setNamespaceIndex(namespaceIndex);
    return row;
}

ModelNode *forDeclaration(ZuVideNode *parent, ZuVideNode *child, DeclaredPlaces &places)
{
    // A child that is merely referenced here has another model parent, so it overrides nothing at
    // this place and gets an ordinary row.
    ZuVideNode *overridden = child->modelParent() == parent
        ? DeclarationLinks::inheritedInPlaceOf(child, places)
        : nullptr;
    auto *row = new ModelNode(child, overridden != nullptr);
    row->setOverridedNode(overridden);
    // The initial type is that of the overridden declaration, which can differ from the child's
    // own.
    if (overridden)
        row->setInitialTypeDefinition(overridden->typeDefinitionId());
    return row;
}

// The place is a reference obtained from m_places, so m_places must stay declared before it.
InstanceParts::InstanceParts(ZuVideNode *instance, const UaNodeId &typeId)
    : m_place(m_places.placeIfTyped(instance, typeId))
    , m_bOtherType(typeId != instance->typeDefinitionId())
    , m_iNamespaceIndex(instance->nodeId().namespaceIndex())
{
    // Mostly none are offered: then the children, which may be thousands, need not be asked.
    for (const Instantiator::Placeholder &offered :
         Instantiator::offeredPlaceholders(instance, ZuVideNode::findNode(typeId)))
        m_lstPlaceholders.append(offered.declaration);
    // With the list empty, placeholderOf returns null for each child without comparing types or
    // shapes.
    if (!m_lstPlaceholders.isEmpty() && !Instantiator::hasPlaceholderChildren(instance))
        m_lstPlaceholders.clear();
}

ModelNode *InstanceParts::rowFor(ZuVideNode *child) const
{
    const DeclaredPlace::Part *named = m_place.part(child->browseName());
    // A child with the name of a part is judged by its own link to a declaration. Any other name
    // can only be that of something that fills a placeholder.
    ZuVideNode *declaration = named ? child->instanceDeclarationNode() : placeholderOf(child);
    const DeclaredPlace::Part *part = declaration ? m_place.partFor(child) : nullptr;
    UaNodeId rule = declaration ? declaration->modellingRule() : UaNodeId();
    if (rule.isNull() && part)
        rule = part->rule; // which another declaration says
    const bool isDeclared = !rule.isNull();
    // For a named part the model of the instance counts, else that of the child. A child from
    // namespace 3 with a name of its own below an instance of namespace 2 is thus editable only if
    // model 3 is.
    const quint16 model = named ? m_iNamespaceIndex : child->nodeId().namespaceIndex();

    auto *row = new ModelNodeInstance(
        child, !isDeclared && ModelLocking::createInstace()->canEditModel(model));
    if (isDeclared) {
        row->setTypeNode(declaration);
        row->setModellingRule(rule);
        // Some programs give what fills a placeholder the name of that, with its brackets.
        const bool isCopied = named && Placeholders::isRule(named->rule)
            && Placeholders::isInBrackets(child->browseName().name());
        // The name of an ordinary part is fixed by the type; what fills a placeholder is named
        // freely.
        row->setNameEditable(!named || isCopied);
    }
    // Where several declarations bind the part, or the instance is to get another type, the last
    // bound replaces the declaration set above, and the initial type is read from it. This must
    // therefore come second.
    if (isDeclared && part && (part->bounds().size() > 1 || m_bOtherType)) {
        row->setTypeNode(part->bounds().last());
        row->setInitialTypeDefinition(row->typeNode()->typeDefinitionId());
    }
    row->setMinNamespaceIndex(m_iNamespaceIndex);
    return row;
}

ZuVideNode *InstanceParts::placeholderOf(const ZuVideNode *child) const
{
    // An explicit link to an offered placeholder goes before any guess by type.
    if (m_lstPlaceholders.contains(child->instanceDeclarationNode()))
        return child->instanceDeclarationNode();
    // Otherwise the first placeholder is taken whose type exists and covers the child's type, and
    // whose bounds on the value the child keeps. The order of the offer decides between several.
    for (ZuVideNode *placeholder : m_lstPlaceholders) {
        const UaNodeId typeId = placeholder->typeDefinitionId();
        const ValueShape bound = ValueShape::of(placeholder);
        if (ZuVideNode::findNode(typeId)
            && ZuVideNode::isTypeOrSubtype(child->typeDefinitionId(), typeId)
            && (child->hasInstanceDeclarationNode() // it may get the shape with another type
                || ValueShape::of(child).fits(bound.asBound(placeholder->modellingRule()))))
            return placeholder;
    }
    return nullptr;
}

} // namespace RowFactory
