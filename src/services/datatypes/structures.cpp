/*
 * Translates between the definition of a structure or union data type and a list of editable
 * fields, and judges what a change of that list does to existing values. Reading numbers the
 * fields by their place, and that number is what later tells a renamed field from a new or moved
 * one. The checks compare such lists without changing anything. Writing is the last step: it
 * settles distinct symbolic names, provides a definition of the right kind, rebuilds the fields if
 * their layout differs, and then sets names and descriptions.
 */
#include "structures.h"

#include "core/daunion.h"
#include "core/daunionfield.h"
#include "core/symbolicnamevalidator.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodeclasses.h"
#include "nodes/supertypes.h"
#include "nodes/uadatatype.h"
#include "services/edits/typeusers.h"
#include "services/instances/instantiator.h"
#include "services/values/valuefit.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Symbolic names and descriptions do not count here. setFields() writes these in any case, without
// rebuilding the fields.
bool haveSameLayout(const QList<FieldEntry> &first, const QList<FieldEntry> &second)
{
    return std::ranges::equal(first, second, [](const FieldEntry &a, const FieldEntry &b) {
        return a.name == b.name && a.holdsSame(b);
    });
}

/// Whether they are the same fields in the same order, of which some may have got other names.
bool areSameFields(const QList<FieldEntry> &before, const QList<FieldEntry> &now)
{
    // Two fields of the same type that change places are found by their position: 0, 1 against 1,
    // 0 is not equal. A new field has -1 and so never equals a stored one.
    return std::ranges::equal(before, now, [](const FieldEntry &a, const FieldEntry &b) {
        return a.storedPosition == b.storedPosition && a.holdsSame(b);
    });
}

/// That of a simple data type is the built-in one.
UaNodeId heldType(const UaNodeId &dataTypeId)
{
    const UaDataType *type = UaDataType::findDataType(dataTypeId);
    if (!type || !type->isSimpleDataType())
        return dataTypeId;
    const UaValue::ValueType valueType = ComplexDataUtils::valueTypeFromDataType(dataTypeId);
    UaNodeId held = dataTypeId;
    // Climbs as long as the value type stays the same and takes the highest such type. If C is
    // below B and B below A, all with one value type, and the type above A has another, the result
    // for C is A. So two simple types on the same built-in one compare as equal in asHeld().
    for (const ZuVideNode *above : withSuperTypes<const ZuVideNode>(type)) {
        if (ComplexDataUtils::valueTypeFromDataType(above->nodeId()) != valueType)
            break;
        held = above->nodeId();
    }
    return held;
}

DaStructure *provideDefinition(UaDataType *type, bool asUnion)
{
    // Null when there is no definition or when it is not one of a structure; both lead to a new
    // one below.
    auto *definition = dynamic_cast<DaStructure *>(type->definition());
    if (definition && Structures::isUnion(type) == asUnion)
        return definition;
    // The former fields can't be read from the type any more after this, so whatever depends on
    // them has to be worked out before the call.
    delete type->definition();
    definition = asUnion ? new DaUnion : new DaStructure;
    definition->setNames(type->browseName(), type->symbolicName());
    type->setDefinition(definition);
    return definition;
}

void addFields(DaStructure *definition, const QList<FieldEntry> &entries)
{
    for (const FieldEntry &entry : entries) {
        // The kind of field has to match the definition. The symbolic name and the description are
        // still missing here; setFields() adds them for kept and new fields alike.
        DaField *field = definition->type() == DaAbstractEncoding::Union
            ? new DaUnionField(entry.name)
            : new DaField(entry.name);
        field->setDataTypeId(entry.dataTypeId);
        field->setValueRank(entry.valueRank);
        field->setOptional(entry.isOptional);
        definition->addField(field);
    }
}

QStringList symbolicNames(const QList<FieldEntry> &fields)
{
    QStringList names;
    for (const FieldEntry &field : fields)
        names.append(field.symbolicName());
    return names;
}

/// Elements of values may bear these names, so those of supertypes and subtypes count, too, and
/// the element that tells which fields are there. What was alike before stays.
QStringList distinctNames(const UaDataType *type, const QList<FieldEntry> &newFields, bool isUnion)
{
    // Inherited fields come first, then those of subtypes. The type's own are left out, since the
    // new ones replace them.
    const QList<FieldEntry> others
        = Structures::withInherited(type->superType(), Structures::fieldsBelow(type));
    const QStringList names = symbolicNames(others);
    QSet<QString> taken(names.cbegin(), names.cend());
    // Names that the type has now are allowed even where an inherited field has them as well. If
    // both the supertype and this type have "Value", an edit elsewhere does not rename it.
    for (const QString &former : symbolicNames(Structures::fields(type)))
        taken.remove(former);
    // Inserted after the removal above, so these names stay reserved even if a former field had
    // one of them. The mask counts as soon as one field is optional, be it inherited, new or of a
    // subtype.
    if (isUnion)
        taken.insert(u"SwitchField"_s);
    else if (std::ranges::any_of(others + newFields, &FieldEntry::isOptional))
        taken.insert(u"EncodingMask"_s);
    return SymbolicNameValidator::distinctNames(
        symbolicNames(newFields), &SymbolicNameValidator::toStoredName, std::move(taken));
}

} // namespace

QList<FieldEntry> Structures::fields(const UaDataType *type)
{
    const auto *definition = dynamic_cast<const DaStructure *>(type->definition());
    QList<FieldEntry> entries;
    // Without a structure definition the loop ends at once and the list is empty.
    for (int i = 0; definition && i < definition->numChildren(); ++i) {
        const DaField *field = definition->child(i);
        // The position is the index in the definition, so the list read here always runs 0, 1, 2
        // and so on. The access flags keep their defaults; they are not part of a definition.
        entries.append({ .name = field->name(),
                         .dataTypeId = field->dataTypeId(),
                         .valueRank = field->valueRank(),
                         .description = field->description(),
                         .isOptional = field->isOptional(),
                         .storedPosition = i });
        // Needs the name set above: a symbolic name that equals it is stored as empty and follows
        // later renames.
        entries.last().setSymbolicName(field->symbolicName());
    }
    return entries;
}

QList<FieldEntry> Structures::withInherited(const ZuVideNode *supertype, QList<FieldEntry> fields)
{
    // Goes upwards and puts each type's fields in front, so the topmost come first, as in an
    // encoded value. With m in the supertype, b above it and c given, the list becomes m, c and
    // then b, m, c.
    for (const ZuVideNode *above : withSuperTypes(supertype)) {
        if (const auto *type = dynamic_cast<const UaDataType *>(above))
            fields = Structures::fields(type) + fields;
    }
    return fields;
}

QList<FieldEntry> Structures::fieldsBelow(const UaDataType *type)
{
    QList<FieldEntry> below;
    // The false leaves out the type itself.
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(type->nodeId(), false)) {
        if (const UaDataType *subtype = UaDataType::findDataType(id))
            below += fields(subtype);
    }
    return below;
}

bool Structures::isUnion(const UaDataType *type)
{
    return type->definition() && type->definition()->type() == DaAbstractEncoding::Union;
}

QList<FieldEntry> Structures::asHeld(QList<FieldEntry> fields)
{
    for (FieldEntry &field : fields)
        field.dataTypeId = heldType(field.dataTypeId);
    return fields;
}

// Fields of a union are alternatives, so more of them move nothing. In a structure with a mask,
// added optional fields count as absent. After a and optional b, an optional c may follow, but a
// mandatory c may not, as old values have no data for it. After a alone, not even an optional c
// may.
bool Structures::mayFollow(const QList<FieldEntry> &added, const QList<FieldEntry> &fields,
                           bool isUnion)
{
    // The first optional field brings a mask.
    return added.isEmpty() || isUnion
        || (std::ranges::any_of(fields, &FieldEntry::isOptional)
            && std::ranges::all_of(added, &FieldEntry::isOptional));
}

bool Structures::keepsValues(const UaDataType *type, const ZuVideNode *supertype,
                             const QList<FieldEntry> &newFields, bool asUnion)
{
    // The first fields are compared with the present ones, the rest counts as added. If fields
    // were removed, the first part is shorter than the present list and the comparison fails.
    const QList<FieldEntry> before = fields(type);
    const QList<FieldEntry> added = newFields.mid(before.size());
    // A type without definition may become either kind. The last condition compares the inherited
    // fields under the old and the new supertype, since they precede the type's own in each value.
    return (!type->definition() || isUnion(type) == asUnion)
        && areSameFields(asHeld(before), asHeld(newFields.mid(0, before.size())))
        && mayFollow(added, before, isUnion(type))
        && (added.isEmpty() || fieldsBelow(type).isEmpty()) // which would no longer be in place
        && haveSameLayout(withInherited(type->superType(), {}), withInherited(supertype, {}));
}

QList<ZuVideNode *> Structures::holders(const UaDataType *type)
{
    const QList<UaNodeId> types = ZuVideNode::allSubTypesOf(type->nodeId(), true);
    const std::set<UaNodeId> held = TypeUsers::withHolders({ types.cbegin(), types.cend() });
    QList<ZuVideNode *> variables;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // Both the data type and the value are asked: a variable of a more general data type may
        // hold such a structure, too. Null values have nothing to lose and are skipped.
        if (node && (node->nodeClass() & NodeClasses::Values) && !node->value().isNull()
            && (held.contains(node->dataTypeId()) || holdsStructureOf(node->value(), held)))
            variables.append(node);
    }
    return variables;
}

bool Structures::renamesFields(const UaDataType *type, const QList<FieldEntry> &newFields)
{
    const QList<FieldEntry> before = fields(type);
    return std::ranges::any_of(newFields, [&before](const FieldEntry &field) {
        // For a new field the position -1 is out of range, so value() returns the field itself and
        // it never counts as renamed.
        const FieldEntry former = before.value(field.storedPosition, field);
        return former.name != field.name || former.symbolicName() != field.symbolicName();
    });
}

void Structures::clearValues(const UaDataType *type)
{
    Instantiator::clearValues(type->nodeId(), type->nodeId());
    Instantiator::updateStructures(type->nodeId(), type->nodeId());
}

void Structures::setFields(UaDataType *type, const QList<FieldEntry> &newFields, bool asUnion)
{
    // Has to come before provideDefinition(), which may delete the former fields whose names are
    // still allowed.
    const QStringList names = distinctNames(type, newFields, asUnion);
    DaStructure *definition = provideDefinition(type, asUnion);
    // With a fresh definition the present list is empty, so the new fields are added. In either
    // case child(i) belongs to newFields.at(i) afterwards, on which the loop below relies.
    if (!haveSameLayout(fields(type), newFields)) {
        definition->clearFields();
        addFields(definition, newFields);
    }
    for (int i = 0; i < newFields.size(); ++i) {
        const FieldEntry &entry = newFields.at(i);
        DaField *field = definition->child(i);
        field->setSymbolicName(names.at(i));
        field->setDescription(entry.description);
    }
}

bool Structures::makesLoop(const FieldEntry &field, const UaNodeId &structureId)
{
    // An array may be empty and an optional field absent, so a value can end there even if the
    // type contains itself.
    if (field.isArray() || field.isOptional)
        return false;
    const auto isOwn = [&structureId](const UaNodeId &id) {
        return ZuVideNode::isTypeOrSubtype(id, structureId);
    };
    const UaDataType *type = UaDataType::findDataType(field.dataTypeId);
    // The second part finds indirect loops: S gets a field of type T, and T has a mandatory scalar
    // field of type S.
    return isOwn(field.dataTypeId)
        || (type && type->isStructure() && type->definition()
            && std::ranges::any_of(type->usedScalarNonOptionalDataTypes(), isOwn));
}
