#include "structures.h"

#include "core/daunion.h"
#include "core/daunionfield.h"
#include "core/symbolicnamevalidator.h"
#include "nodes/supertypes.h"
#include "nodes/uadatatype.h"
#include "services/instantiator.h"

#include <algorithm>

namespace {

bool haveSameLayout(const QList<FieldEntry> &first, const QList<FieldEntry> &second)
{
    return std::ranges::equal(first, second, [](const FieldEntry &a, const FieldEntry &b) {
        return a.name == b.name && a.dataTypeId == b.dataTypeId && a.valueRank == b.valueRank
            && a.isOptional == b.isOptional;
    });
}

DaStructure *provideDefinition(UaDataType *type, bool asUnion)
{
    auto *definition = dynamic_cast<DaStructure *>(type->definition());
    if (definition && Structures::isUnion(type) == asUnion)
        return definition;
    delete type->definition();
    definition = asUnion ? new DaUnion : new DaStructure;
    definition->setNames(type->browseName(), type->symbolicName());
    type->setDefinition(definition);
    return definition;
}

void addFields(DaStructure *definition, const QList<FieldEntry> &entries)
{
    for (const FieldEntry &entry : entries) {
        DaField *field = definition->type() == DaAbstractEncoding::Union
            ? new DaUnionField(entry.name)
            : new DaField(entry.name);
        field->setDataTypeId(entry.dataTypeId);
        field->setValueRank(entry.valueRank);
        field->setOptional(entry.isOptional);
        definition->addField(field);
    }
}

} // namespace

QList<FieldEntry> Structures::fields(const UaDataType *type)
{
    const auto *definition = dynamic_cast<const DaStructure *>(type->definition());
    QList<FieldEntry> entries;
    for (int i = 0; definition && i < definition->numChildren(); ++i) {
        const DaField *field = definition->child(i);
        entries.append({ .name = field->name(),
                         .dataTypeId = field->dataTypeId(),
                         .valueRank = field->valueRank(),
                         .description = field->description(),
                         .isOptional = field->isOptional() });
        entries.last().setSymbolicName(field->symbolicName());
    }
    return entries;
}

QList<FieldEntry> Structures::withInherited(const ZuVideNode *supertype, QList<FieldEntry> fields)
{
    for (const ZuVideNode *above : withSuperTypes(supertype)) {
        if (const auto *type = dynamic_cast<const UaDataType *>(above))
            fields = Structures::fields(type) + fields;
    }
    return fields;
}

bool Structures::isUnion(const UaDataType *type)
{
    return type->definition() && type->definition()->type() == DaAbstractEncoding::Union;
}

bool Structures::keepsValues(const UaDataType *type, const ZuVideNode *supertype,
                             const QList<FieldEntry> &newFields, bool asUnion)
{
    return (!type->definition() || isUnion(type) == asUnion)
        && haveSameLayout(withInherited(type->superType(), fields(type)),
                          withInherited(supertype, newFields));
}

void Structures::clearValues(const UaDataType *type)
{
    Instantiator::clearValues(type->nodeId(), type->nodeId());
    Instantiator::updateStructures(type->nodeId(), type->nodeId());
}

void Structures::setFields(UaDataType *type, const QList<FieldEntry> &newFields, bool asUnion)
{
    DaStructure *definition = provideDefinition(type, asUnion);
    if (!haveSameLayout(fields(type), newFields)) {
        definition->clearFields();
        addFields(definition, newFields);
    }
    for (int i = 0; i < newFields.size(); ++i) {
        const FieldEntry &entry = newFields.at(i);
        DaField *field = definition->child(i);
        field->setSymbolicName(SymbolicNameValidator().repalceInvalidChars(entry.symbolicName()));
        field->setDescription(entry.description);
    }
}

bool Structures::makesLoop(const FieldEntry &field, const UaNodeId &structureId)
{
    if (field.isArray() || field.isOptional)
        return false;
    const auto isOwn = [&structureId](const UaNodeId &id) {
        return ZuVideNode::isTypeOrSubtype(id, structureId);
    };
    const UaDataType *type = UaDataType::findDataType(field.dataTypeId);
    return isOwn(field.dataTypeId)
        || (type && type->isStructure() && type->definition()
            && std::ranges::any_of(type->usedScalarNonOptionalDataTypes(), isOwn));
}
