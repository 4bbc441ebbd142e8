/*
 * Builds the definition of an enumeration or option set from the value of a property. `add`
 * chooses by the kind of data type which property is read; the values are then collected in a new
 * `DaEnumeration`, which `setDefinition` names and hands to the data type.
 */
#include "missingdefinitions.h"

#include "core/daenumeration.h"
#include "core/uaenumvaluetype.h"
#include "nodes/uadatatype.h"

using namespace Qt::StringLiterals;

namespace {

void addValue(DaEnumeration *definition, const QString &name, int number,
              const UaLocalizedText &description = {})
{
    auto *value = new DaEnumValue(name);
    value->setName(name);
    value->setValue(number);
    value->setDescription(description);
    definition->addEnumValue(value);
}

/// Numbered by position.
std::unique_ptr<DaEnumeration> fromTexts(const UaValue &value)
{
    auto definition = std::make_unique<DaEnumeration>();
    int number = 0;
    // "Off", "On" and "Auto" get 0, 1 and 2. For an option set this is the position of the bit,
    // not its mask. An empty text takes a number too, so those after it keep theirs.
    for (const UaLocalizedText &text : value.listOfLocalizedTexts())
        addValue(definition.get(), text.text(), number++);
    return definition;
}

std::unique_ptr<DaEnumeration> fromEnumValues(const UaValue &value)
{
    auto definition = std::make_unique<DaEnumeration>();
    // These entries bring their own numbers, so gaps stay: 1, 5 and 10 are not renumbered.
    for (const UaEnumValueType &entry : value.listOfEnumValues())
        addValue(definition.get(), entry.displayName().text(), int(entry.value()),
                 entry.description());
    return definition;
}

void setDefinition(UaDataType *dataType, std::unique_ptr<DaEnumeration> definition)
{
    definition->setNames(dataType->browseName(), dataType->symbolicName());
    // An enumeration with both properties comes here twice. The definition from the first is
    // deleted, and the later reference wins.
    delete dataType->definition();
    dataType->setDefinition(definition.release());
}

} // namespace

void MissingDefinitions::add(UaDataType *dataType)
{
    if (dataType->definition())
        return;
    if (dataType->isEnum())
        addMissingEnumEncoding(dataType);
    else if (dataType->isBitfield())
        addMissingBitfieldEncoding(dataType);
}

void MissingDefinitions::addMissingEnumEncoding(UaDataType *dataType)
{
    for (const QPointer<UaReference> &reference : dataType->references()) {
        const ZuVideNode *property
            = reference && reference->source() == dataType ? reference->target() : nullptr;
        // A property without a value is passed over, so it can't replace a definition that was
        // made from the other one.
        if (!property || !(reference->referenceType() == BaseNodeId::HasProperty)
            || property->value().isNull())
            continue;
        if (property->browseName() == UaQualifiedName(u"EnumStrings"_s, 0))
            setDefinition(dataType, fromTexts(property->value()));
        else if (property->browseName() == UaQualifiedName(u"EnumValues"_s, 0))
            setDefinition(dataType, fromEnumValues(property->value()));
    }
}

void MissingDefinitions::addMissingBitfieldEncoding(UaDataType *dataType)
{
    if (const ZuVideNode *property = dataType->getProperty({ u"OptionSetValues"_s, 0 }))
        setDefinition(dataType, fromTexts(property->value()));
}
