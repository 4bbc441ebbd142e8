/*
 * Builds the definition of a data type from the Definition element of its node. addEncoding()
 * decides whether the element describes a structure or named values, lets parseStruct() or
 * parseEnum() create the matching object, and hands it to the data type. The supertypes settle
 * that choice; when their chain is incomplete, the attributes of the first field do.
 */
#include "xmldefinitionreader.h"

#include "core/daenumeration.h"
#include "core/daunion.h"
#include "core/daunionfield.h"
#include "nodes/supertypes.h"
#include "nodes/uadatatype.h"
#include "nodeset/missingdefinitions.h"
#include "nodeset/xmlnames.h"
#include "nodeset/xmlnodereader.h"

using namespace Qt::StringLiterals;

namespace {

/// Whether definitions name the type's values or bits.
bool hasNamedValues(const UaDataType *dataType)
{
    if (dataType->isEnum())
        return true;
    using enum BaseNodeId;
    // Types with these supertypes hold bits, whose names are read by parseEnum() like the values
    // of an enumeration.
    static constexpr BaseNodeId superTypes[] = { Byte, UInt16, UInt32, UInt64, OptionSet };
    const ZuVideNode *superType = dataType->superType();
    return superType && std::ranges::any_of(superTypes, [superType](BaseNodeId id) {
               return superType->nodeId() == id;
           });
}

bool lacksSupertype(const ZuVideNode *dataType)
{
    // A chain that ends before BaseDataType has a gap, so it can't tell the kind of the type.
    return !(withSuperTypes(dataType).constLast()->nodeId() == BaseNodeId::BaseDataType);
}

/// What the fields of a definition tell without the supertype.
bool hasDataTypes(const XmlElement &definition)
{
    const XmlElement field = definition.firstChild("Field");
    // Value without DataType means named values, so a field with Name="Red" and Value="1" leads to
    // parseEnum(). A field with neither attribute counts as part of a structure.
    return field.hasAttribute("DataType") || !field.hasAttribute("Value");
}

void parseChild(DaAbstractChild *child, const XmlElement &element)
{
    child->setName(element.attribute("Name"));
    if (element.hasAttribute("SymbolicName"))
        child->setSymbolicName(element.attribute("SymbolicName"));
    for (const XmlElement description : element) {
        if (description.isNamed("Description"))
            child->setDescription(XmlNodeReader::parseLocalizedText(description));
    }
}

} // namespace

void XmlDefinitionReader::addEncoding(UaDataType *dataType, const XmlElement &nodeElement) const
{
    const XmlElement element = nodeElement.firstChild("Definition");
    const bool isKindOpen = !element.isNull() && lacksSupertype(dataType);
    std::unique_ptr<DaAbstractEncoding> definition;
    if (isKindOpen ? hasDataTypes(element) : !element.isNull() && dataType->isStructure())
        definition = parseStruct(element);
    else if (isKindOpen || (!element.isNull() && hasNamedValues(dataType)))
        definition = parseEnum(element, dataType->isEnum() ? -1 : 0); // no bit has the number -1
    if (definition) {
        definition->setName(dataType->browseName());
        if (element.hasAttribute("SymbolicName"))
            definition->setSymbolicName(element.attribute("SymbolicName"));
        // The data type takes over the pointer, so the name must be set before.
        dataType->setDefinition(definition.release());
    }
    // Called with or without a definition, and after setDefinition(), so that one read here is
    // already in place.
    MissingDefinitions::add(dataType);
}

std::unique_ptr<DaAbstractEncoding>
XmlDefinitionReader::parseStruct(const XmlElement &element) const
{
    const bool isUnion = element.boolAttribute("IsUnion", false);
    auto definition = isUnion ? std::make_unique<DaUnion>() : std::make_unique<DaStructure>();
    for (const XmlElement child : element) {
        DaField *field = isUnion ? new DaUnionField(QString()) : new DaField(QString());
        parseField(field, child);
        definition->addField(field);
    }
    return definition;
}

void XmlDefinitionReader::parseField(DaField *field, const XmlElement &element) const
{
    parseChild(field, element);
    // Absent DataType and ValueRank attributes leave what the DaField constructor set.
    if (element.hasAttribute("DataType"))
        field->setDataTypeId(m_names.nodeIdFromDocument(element.attribute("DataType")));
    if (element.hasAttribute("ValueRank"))
        field->setValueRank(element.attribute("ValueRank").toInt());
    field->setOptional(element.boolAttribute("IsOptional", false));
}

std::unique_ptr<DaAbstractEncoding> XmlDefinitionReader::parseEnum(const XmlElement &element,
                                                                   int defaultValue)
{
    auto definition = std::make_unique<DaEnumeration>();
    for (const XmlElement child : element) {
        if (!child.isNamed("Field"))
            continue;
        auto *value = new DaEnumValue(QString());
        parseChild(value, child);
        // Value="3" gives 3. Without the attribute, an enumeration gets -1 and other types get 0.
        value->setValue(child.hasAttribute("Value") ? child.attribute("Value").toInt()
                                                    : defaultValue);
        definition->addEnumValue(value);
    }
    return definition;
}
