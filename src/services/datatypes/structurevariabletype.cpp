/*
 * Keeps a VariableType in step with a structure data type: one component for each field that is
 * readable or writeable. The VariableType is found by a name derived from that of the data type,
 * at the place below BaseDataVariableType that matches the structure's supertypes. Changes of
 * fields start with pairing former fields, new fields and components, before anything is renamed
 * or deleted. The same pairing serves the forecast of which parts would go and the edit itself, so
 * both must decide alike. What a user changed on a component is kept where the field change does
 * not concern it.
 */
#include "structurevariabletype.h"

#include "nodes/formernodeids.h"
#include "nodes/forwardreferences.h"
#include "nodes/supertypes.h"
#include "nodes/zuvidenode.h"
#include "services/edits/nodeedit.h"
#include "services/edits/partsthatgo.h"
#include "services/instances/componentbuilder.h"
#include "services/instances/holdingreference.h"
#include "services/values/valuefit.h"
#include "services/values/variableshape.h"

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

constexpr quint8 CurrentRead = 1;
constexpr quint8 CurrentWrite = 2;

// The namespace is that of the data type, so types with equal names in two namespaces have
// distinct VariableTypes.
UaQualifiedName browseNameFor(const ZuVideNode *dataType, bool isArray = false)
{
    return { StructureVariableType::variableTypeName(dataType->browseName().name(), isArray),
             dataType->browseName().namespaceIndex() };
}

/// Where the VariableType of a structure belongs when its supertype has none: below that of the
/// nearest one above.
ZuVideNode *nearestParentFor(const ZuVideNode *structure)
{
    // Takes the first supertype, going upwards, for which parentFor() finds something. If B above
    // the structure has no VariableType but A above B has one, the result is that of A.
    for (const ZuVideNode *above : withSuperTypes(structure->superType())) {
        if (ZuVideNode *parent = StructureVariableType::parentFor(above))
            return parent;
    }
    return nullptr;
}

/// Among the direct subtypes of the start, which is BaseDataVariableType for null.
ZuVideNode *findVariableType(const ZuVideNode *dataType, const ZuVideNode *start,
                             bool isArray = false)
{
    if (!start)
        start = ZuVideNode::findNode(BaseNodeId::BaseDataVariableType);
    if (!start || !dataType)
        return nullptr;
    const UaQualifiedName name = browseNameFor(dataType, isArray);
    for (ZuVideNode *type : forwardTargets(start, BaseNodeId::HasSubtype)) {
        // Both have to match: another subtype for the same data type, made by hand under a name of
        // its own, is not taken for this one.
        if (type->dataTypeId() == dataType->nodeId() && type->browseName() == name)
            return type;
    }
    return nullptr;
}

ZuVideNode *findComponent(const ZuVideNode *variableType, const QString &fieldName)
{
    for (ZuVideNode *component : forwardTargets(variableType, BaseNodeId::HasComponent)) {
        // Compares without the namespace, since a field name has none. The first match counts.
        if (component->browseName().name() == fieldName)
            return component;
    }
    return nullptr;
}

ZuVideNode *createNode(ZuVideNode::NodeClass nodeClass, const ZuVideNode *parent,
                       quint16 namespaceIndex, const UaQualifiedName &name)
{
    ZuVideNode *node = ZuVideNode::createInstance(
        nodeClass,
        FormerNodeIds::findOrNext(parent->nodeId(), namespaceIndex, nodeClass, name.name()));
    // Both names start out equal. renameChild() uses this to tell whether somebody gave the
    // component a display name of its own.
    node->setBrowseName(name);
    node->setDisplayName(UaLocalizedText(name.name(), UaLocalizedText::defaultLocale));
    return node;
}

/// The VariableType of the data type, or of lists of it.
UaNodeId componentType(const UaNodeId &dataTypeId, bool isArray)
{
    // Null as the start means directly below BaseDataVariableType. When nothing matches there, the
    // component gets that base type itself.
    const ZuVideNode *type = findVariableType(ZuVideNode::findNode(dataTypeId), nullptr, isArray);
    return type ? type->nodeId() : BaseNodeId::BaseDataVariableType;
}

/// The component gets the VariableType of its data type with the parts of that, if there is one.
void setComponentType(ZuVideNode *component, const FieldEntry &field, NodeEdit &edit)
{
    const UaNodeId type = componentType(field.dataTypeId, field.isArray());
    edit.setTypeDefinition(component, type); // beside the former one its parts would seem entered
    if (type != BaseNodeId::BaseDataVariableType)
        ComponentBuilder(true).createComponents(component, type);
}

/// Whether the component has to give up its VariableType for the field, with the parts of that. One
/// that somebody chose stays where it allows the field.
bool needsOtherType(const ZuVideNode *component, const FieldEntry &field)
{
    // First compares the types that would be assigned for the old and the new data type, not the
    // one that the component has. If both changes of data type lead to the base type, a type
    // chosen by hand stays, unless it forbids the new data type or rank.
    const ValueShape present = ValueShape::of(component);
    return componentType(present.dataType, present.valueRank > 0)
        != componentType(field.dataTypeId, field.isArray())
        || forbidsChange(component->typeDefinitionId(), present,
                         { field.dataTypeId, field.valueRank, {} });
}

void setAccess(ZuVideNode *component, const FieldEntry &field)
{
    // The bits add up: readable alone gives 1, writeable alone 2, both together 3.
    const quint8 access
        = (field.isReadable ? CurrentRead : 0) | (field.isWriteable ? CurrentWrite : 0);
    component->setAccessLevel(access);
    component->setUserAccessLevel(access);
}

void setRule(ZuVideNode *component, const FieldEntry &field, NodeEdit &edit)
{
    edit.setModellingRule(component,
                          field.isOptional ? BaseNodeId::Optional : BaseNodeId::Mandatory);
}

bool hasComponent(const FieldEntry &field)
{
    // A field with neither right gets no component, and one that loses both gives up its component
    // in pairComponents().
    return field.isReadable || field.isWriteable;
}

void addChildToType(ZuVideNode *variableType, const FieldEntry &field, NodeEdit &edit)
{
    // The component's NodeId and browse name share the namespace of the VariableType, even if its
    // data type is from another one.
    const quint16 namespaceIndex = variableType->nodeId().namespaceIndex();
    ZuVideNode *component = createNode(ZuVideNode::Variable, variableType, namespaceIndex,
                                       { field.name, namespaceIndex });
    component->setSymbolicName(field.symbolicName());
    component->setDataTypeId(field.dataTypeId);
    component->setValueRank(field.valueRank);
    component->setModelParent(variableType);
    setAccess(component, field);
    setRule(component, field, edit);
    edit.addReference(variableType, component, BaseNodeId::HasComponent);
    // Needs the data type and the rank set above, as the type's parts are created along with it.
    setComponentType(component, field, edit);
    // Comes last, when the component is complete with its parts, its rule and its reference.
    edit.touchInstances(variableType);
}

/// What the field does not change may be somebody's own: other rights, say.
void updateChild(ZuVideNode *component, const FieldEntry &former, const FieldEntry &field,
                 NodeEdit &edit)
{
    // Has to precede the first change, so that the former state is what gets remembered.
    edit.remember(component);
    const bool isNewRank = component->valueRank() != field.valueRank;
    // Value and data type are read before they change, because carryValue() below needs the former
    // ones.
    const UaValue value = component->value();
    const UaNodeId formerDataType = component->dataTypeId();
    // The VariableType of a structure, with a part for each field, does not fit a list of them.
    const bool isNewType = needsOtherType(component, field);
    if (isNewType) {
        // The parts of the former type go before setComponentType() creates those of the new one.
        // A deletion may take other references with it, hence the check of each pointer.
        for (const QPointer<UaReference> &reference : component->outgoingReferences()) {
            if (reference && reference->target() && makesChild(reference))
                edit.deleteBaseNode(reference->target());
        }
    }
    if (isNewRank) {
        // Dimensions belong to the former rank: one of 3 for a list would contradict a scalar.
        component->setArrayDimensions({});
        component->setValueRank(field.valueRank);
    }
    component->setDataTypeId(field.dataTypeId);
    if (isNewType)
        setComponentType(component, field, edit);
    // Runs after data type, rank and type are final, so the value is carried over to the new
    // shape.
    if (formerDataType != field.dataTypeId || isNewRank)
        carryValue(component, value, formerDataType);
    // Compares the two fields rather than the field with the component, so rights that were set on
    // the component itself survive an edit of, say, the data type. The same goes for the rule
    // below.
    if (field.isReadable != former.isReadable || field.isWriteable != former.isWriteable)
        setAccess(component, field);
    if (field.isOptional != former.isOptional)
        setRule(component, field, edit);
    edit.touch(component);
}

void renameChild(ZuVideNode *component, const FieldEntry &field, NodeEdit &edit)
{
    const UaQualifiedName former = component->browseName();
    // A display name that differs from the browse name was given separately and stays. The check
    // has to come before the new browse name is set.
    if (component->displayName().text() == former.name())
        component->setDisplayName({ field.name, component->displayName().locale() });
    component->setBrowseName({ field.name, former.namespaceIndex() });
    component->setSymbolicName(field.symbolicName());
    edit.touchWithFollowers(component);
}

/// Where the field was; -1 for a new one. One that was removed and added anew is the same.
qsizetype formerPosition(const FieldEntry &field, const QList<FieldEntry> &before,
                         const QList<FieldEntry> &now)
{
    // A field that has a stored position is found by it, even under another name. A new one is
    // looked up by its name.
    const auto former = field.storedPosition >= 0
        ? std::ranges::find(before, field.storedPosition, &FieldEntry::storedPosition)
        : std::ranges::find(before, field.name, &FieldEntry::name);
    // A new field may take over a former one just if no other field still claims it. Say a and b
    // were at 0 and 1, a is renamed to c and a new a is added: c keeps position 0, so the new a
    // gets -1. Had the old a been removed, the new one would get 0. The comparison with end() must
    // come first, as the rest dereferences the iterator.
    const bool isTaken = former == before.end()
        || (field.storedPosition < 0
            && std::ranges::find(now, former->storedPosition, &FieldEntry::storedPosition)
                != now.end());
    return isTaken ? -1 : former - before.begin();
}

/// The components of a VariableType beside the fields that its structure gets.
struct PairedComponents
{
    /// For each field the former one and its component; null where it has none yet, or needs none.
    QList<std::pair<const FieldEntry *, ZuVideNode *>> kept;
    /// Those of the other former fields, and null for each that has none.
    QList<QPointer<ZuVideNode>> unused;
};

/// Before any component gets another name: fields may take that of each other.
PairedComponents pairComponents(const ZuVideNode *variableType, const QList<FieldEntry> &before,
                                const QList<FieldEntry> &now)
{
    // At first all former components are listed as unused, in the order of the former fields, so
    // that a position is an index into both lists.
    PairedComponents pairs;
    for (const FieldEntry &field : before)
        pairs.unused.append(findComponent(variableType, field.name));
    // Each field that stays takes its component out of the unused list and leaves null there. What
    // is left over belongs to removed fields or to those that lost both rights, and followFields()
    // deletes it. The result points into the list of former fields, which therefore has to outlive
    // it.
    for (const FieldEntry &field : now) {
        const qsizetype position = formerPosition(field, before, now);
        // Somebody may have taken the rights from the component itself.
        if (position < 0 || (!hasComponent(field) && hasComponent(before.at(position))))
            pairs.kept.append({ nullptr, nullptr });
        else
            pairs.kept.append(
                { &before.at(position), std::exchange(pairs.unused[position], nullptr) });
    }
    return pairs;
}

/// Whether more than its names and its place changed.
bool isOtherField(const FieldEntry &field, FieldEntry former)
{
    // Levels out the members that do not count and compares the rest with the operator. A member
    // that is added to FieldEntry thus counts as a change unless it is levelled out here, too.
    former.name = field.name;
    former.explicitSymbolicName = field.explicitSymbolicName;
    former.description = field.description;
    former.storedPosition = field.storedPosition;
    return field != former;
}

void followField(ZuVideNode *component, const FieldEntry &former, const FieldEntry &field,
                 NodeEdit &edit)
{
    // Renaming and updating are independent: a mere rename does not touch the value, the type or
    // the rights.
    if (field.name != former.name || field.symbolicName() != former.symbolicName())
        renameChild(component, field, edit);
    if (isOtherField(field, former))
        updateChild(component, former, field, edit);
}

} // namespace

// "DataType" is looked for first, because it contains "Type". "PointDataType" gives "PointType",
// or "PointArrayType" for lists; "PointType" gives "PointVariableType", since the plain name would
// stay the same; "Point" gives "PointType". Saved VariableTypes are found by this name, so another
// rule would no longer find them.
QString StructureVariableType::variableTypeName(QString dataTypeName, bool isArray)
{
    if (dataTypeName.contains("DataType"_L1))
        return dataTypeName.replace("DataType"_L1, isArray ? "ArrayType"_L1 : "Type"_L1);
    if (dataTypeName.contains("Type"_L1))
        return dataTypeName.replace("Type"_L1, isArray ? "ArrayType"_L1 : "VariableType"_L1);
    return dataTypeName + (isArray ? "Arraytype"_L1 : "Type"_L1);
}

ZuVideNode *StructureVariableType::parentFor(const ZuVideNode *supertype)
{
    // Collects the supertypes from the top down, without Structure itself. The check for
    // repetition ends the loop if supertypes form a circle.
    QList<const ZuVideNode *> chain;
    for (; supertype && supertype->nodeId() != BaseNodeId::Structure && !chain.contains(supertype);
         supertype = supertype->superType())
        chain.prepend(supertype);

    ZuVideNode *parent = ZuVideNode::findNode(BaseNodeId::BaseDataVariableType);
    // Descends in parallel with the data types: for A and B below it, first A's VariableType below
    // the base, then B's below that of A. With an empty chain the base type is the result; it is
    // null when the last data type has none.
    for (const ZuVideNode *dataType : std::as_const(chain))
        parent = findVariableType(dataType, parent);
    return parent;
}

ZuVideNode *StructureVariableType::find(const ZuVideNode *structure)
{
    // Looks in the one place where the VariableType belongs at present. After a change of the
    // supertype that place is another one; findBelow() takes the parent from the caller instead.
    return findVariableType(structure, nearestParentFor(structure));
}

ZuVideNode *StructureVariableType::findBelow(const ZuVideNode *parent, const ZuVideNode *structure)
{
    return findVariableType(structure, parent);
}

void StructureVariableType::readAccess(const ZuVideNode *variableType, QList<FieldEntry> &fields)
{
    // The component is the source of the rights, not the definition. A field without one gets
    // neither right, which hasComponent() in turn reads as needing none.
    for (FieldEntry &field : fields) {
        const ZuVideNode *component = findComponent(variableType, field.name);
        field.isReadable = component && (component->accessLevel() & CurrentRead);
        field.isWriteable = component && (component->accessLevel() & CurrentWrite);
    }
}

ZuVideNode *StructureVariableType::add(const ZuVideNode *structure, const QList<FieldEntry> &fields,
                                       NodeEdit &edit)
{
    // Requires a VariableType for the direct supertype, where nearestParentFor() would go further
    // up. Nothing has been created yet when this returns null.
    ZuVideNode *parent = parentFor(structure->superType());
    if (!parent)
        return nullptr;
    ZuVideNode *type = createNode(ZuVideNode::VariableType, parent,
                                  structure->nodeId().namespaceIndex(), browseNameFor(structure));
    // Starts from a scalar and is fitted to what the parent allows, since a subtype may not
    // contradict the rank and dimensions of its supertype.
    const ValueShape shape
        = ValueShape{ structure->nodeId(), -1, {} }.within(ValueShape::of(parent));
    type->setDataTypeId(structure->nodeId());
    type->setAbstract(structure->isAbstract());
    type->setValueRank(shape.valueRank);
    type->setArrayDimensions(shape.arrayDimensions);
    // There are no former fields, so pairing finds nothing and a component is made for each field
    // that has a right.
    followFields(type, {}, fields, edit);
    edit.addReference(parent, type, BaseNodeId::HasSubtype);
    return type;
}

void StructureVariableType::followName(ZuVideNode *variableType, const ZuVideNode *structure,
                                       NodeEdit &edit)
{
    const UaQualifiedName name = browseNameFor(structure);
    if (name == variableType->browseName())
        return;
    // If just the namespace differs, the display name stays as it is.
    if (name.name() != variableType->browseName().name())
        variableType->setDisplayName({ name.name(), variableType->displayName().locale() });
    variableType->setBrowseName(name);
    edit.touch(variableType);
}

void StructureVariableType::followSupertype(ZuVideNode *variableType, const ZuVideNode *structure,
                                            NodeEdit &edit)
{
    // Without a parent, or when it is already in place, the reference stays untouched.
    ZuVideNode *parent = nearestParentFor(structure);
    if (!parent || parent == variableType->superType())
        return;
    // The old reference goes first, so that the type never has two supertypes at once.
    edit.deleteReference(holdingReference(variableType));
    edit.addReference(parent, variableType, BaseNodeId::HasSubtype);
}

void StructureVariableType::addChangesTo(PartsThatGo &parts, const ZuVideNode *variableType,
                                         const QList<FieldEntry> &before,
                                         const QList<FieldEntry> &now)
{
    // This is the forecast of followFields() and changes no node. It uses the same pairing and the
    // same needsOtherType(), and has to be adapted whenever that edit deletes or reshapes
    // something else.
    const auto [kept, unused] = pairComponents(variableType, before, now);
    for (qsizetype i = 0; i < now.size(); ++i) {
        const FieldEntry &field = now.at(i);
        const auto [former, component] = kept.at(i);
        // A field without a component has no parts that could go, and other names or places cost
        // none either.
        if (!component || !isOtherField(field, *former))
            continue;
        ValueShape shape = ValueShape::of(component);
        shape.dataType = field.dataTypeId;
        // Another rank drops the dimensions, just as updateChild() does; with the same rank they
        // stay.
        if (shape.valueRank != field.valueRank)
            shape = { field.dataTypeId, field.valueRank, {} };
        // The component keeps its VariableType here, so its parts stay and it is merely judged
        // with the new shape.
        if (!needsOtherType(component, field)) {
            parts.assumeReshaped(component, component->typeDefinitionId(), shape);
            continue;
        }
        parts.assumeReshaped(component, componentType(field.dataTypeId, field.isArray()), shape);
        // The parts of the former VariableType, which updateChild() deletes before it creates the
        // new ones.
        for (const QPointer<UaReference> &reference : component->outgoingReferences()) {
            if (reference->target() && makesChild(reference))
                parts.assumeDeleted(reference->target());
        }
    }
    for (const QPointer<ZuVideNode> &component : unused) {
        if (component)
            parts.assumeRemoved(component);
    }
}

void StructureVariableType::followFields(ZuVideNode *variableType, const QList<FieldEntry> &before,
                                         const QList<FieldEntry> &now, NodeEdit &edit)
{
    // Pairs are settled while the components still have their former names. If a and b swap names,
    // each field keeps its own component through the stored position, and the renames below can't
    // mix them up.
    const auto [kept, unused] = pairComponents(variableType, before, now);
    // Deleting comes before adding, so a new field never meets an old component of the same name.
    // The pointers turn null if one deletion takes another component with it.
    for (const QPointer<ZuVideNode> &component : unused) {
        if (component)
            edit.deleteBaseNode(component);
    }
    for (qsizetype i = 0; i < now.size(); ++i) {
        const auto [former, component] = kept.at(i);
        if (component)
            followField(component, *former, now.at(i), edit);
        else if (hasComponent(now.at(i)))
            addChildToType(variableType, now.at(i), edit);
    }
}
