/*
 * Adds data types with definitions to the nodes of BaseModel. field() and enumeration() prepare
 * the parts of a definition, and add() or addStructure() creates the type node and attaches the
 * definition to it. createBase() has to run before any of the functions that add nodes, as these
 * look up super types that it creates. addTypeSystems() is a separate step for tests that deal
 * with dictionaries.
 */
#pragma once

#include "core/daenumeration.h"
#include "core/daunion.h"
#include "nodes/uadatatype.h"
#include "support/basemodel.h"

/// Data types with definitions, for tests that build their own models.
namespace DataTypes {

// By default the field is a mandatory scalar. It belongs to no structure until addStructure() adds
// it to one.
inline DaField *field(const QString &name, const UaNodeId &dataTypeId, int valueRank = -1,
                      bool optional = false)
{
    auto *field = new DaField(name);
    field->setDataTypeId(dataTypeId);
    field->setValueRank(valueRank);
    field->setOptional(optional);
    return field;
}

inline DaField *optionalField(const QString &name, const UaNodeId &dataTypeId)
{
    // The rank is spelled out only to reach the last parameter.
    return field(name, dataTypeId, -1, true);
}

// The numbers are given one by one, so they may have gaps: { "Hot", 0 } and { "Dry", 2 } leave out
// 1.
inline DaEnumeration *enumeration(const QList<std::pair<QString, int>> &values)
{
    auto *definition = new DaEnumeration;
    for (const auto &[name, number] : values) {
        auto *value = new DaEnumValue(name);
        value->setValue(number);
        definition->addEnumValue(value);
    }
    return definition;
}

inline UaDataType *add(const UaNodeId &superType, const UaNodeId &id, const QString &name,
                       DaAbstractEncoding *definition = nullptr)
{
    // The cast holds only if the super type is a data type, because addSubtype() creates a node of
    // the same class as the super type.
    auto *type = static_cast<UaDataType *>(BaseModel::addSubtype(superType, id, name));
    // The definition takes its name from the node, so the two agree. Simple and abstract types
    // come without a definition.
    if (definition)
        definition->setName(type->browseName());
    type->setDefinition(definition);
    return type;
}

inline UaDataType *addStructure(const UaNodeId &superType, const UaNodeId &id, const QString &name,
                                const QList<DaField *> &fields)
{
    // Only a direct subtype of Union gets a DaUnion. A type derived from such a subtype would get
    // a DaStructure.
    auto *definition = superType == BaseNodeId::Union ? new DaUnion : new DaStructure;
    for (DaField *field : fields)
        definition->addField(field);
    return add(superType, id, name, definition);
}

/// The number is that of the data type and 10000 for "Default Binary", 20000 for "Default XML".
inline ZuVideNode *addEncoding(UaDataType *type, const QString &name)
{
    UaNodeId id = type->nodeId();
    // A type with the number 3001 gets 13001 for "Default Binary" and 23001 for "Default XML".
    // Types whose numbers are 10000 apart would therefore clash, as 13001 also leads to 23001.
    id.setNumeric(id.numeric() + (name.endsWith(u"XML") ? 20000 : 10000));
    ZuVideNode *encoding = BaseModel::add(ZuVideNode::Object, id, name);
    // Replaces the browse name from add(), which has the namespace of the type: the names of the
    // default encodings belong to namespace 0.
    encoding->setBrowseName(UaQualifiedName(name, 0));
    type->addReference(encoding, BaseNodeId::HasEncoding);
    return encoding;
}

/// The base model with the data types that structures need.
inline void createBase(const QStringList &namespaceUris = {})
{
    using enum BaseNodeId;
    BaseModel::create(namespaceUris);
    // addEncoding() links its nodes with HasEncoding, which BaseModel::create() leaves out.
    for (const auto &[id, name] :
         { std::pair(HasEncoding, "HasEncoding"), std::pair(HasDescription, "HasDescription") })
        BaseModel::addSubtype(NonHierarchicalReferences, id, QString::fromLatin1(name));
    // ByteString comes before OptionSet, whose two fields use it.
    add(BaseDataType, ByteString, QStringLiteral("ByteString"));
    add(Number, UInt32, QStringLiteral("UInt32"));
    // Union itself gets no definition; addStructure() compares with its id to tell unions from
    // structures.
    add(Structure, Union, QStringLiteral("Union"));
    addStructure(Structure, OptionSet, QStringLiteral("OptionSet"),
                 { field(QStringLiteral("Value"), ByteString),
                   field(QStringLiteral("ValidBits"), ByteString) });
    addStructure(Structure, Range, QStringLiteral("Range"),
                 { field(QStringLiteral("Low"), Double), field(QStringLiteral("High"), Double) });
}

/// What type dictionaries and encodings need.
inline void addTypeSystems()
{
    using enum BaseNodeId;
    // The super types come from BaseModel::create(), so the base has to be created before this is
    // called.
    BaseModel::addSubtype(BaseDataVariableType, DataTypeDictionaryType,
                          QStringLiteral("DataTypeDictionaryType"));
    BaseModel::addSubtype(BaseDataVariableType, DataTypeDescriptionType,
                          QStringLiteral("DataTypeDescriptionType"));
    BaseModel::addSubtype(BaseObjectType, DataTypeEncodingType,
                          QStringLiteral("DataTypeEncodingType"));
    // The two type systems get neither a type definition nor a parent here, so they can be reached
    // by id but not by browsing from Root.
    BaseModel::add(ZuVideNode::Object, XmlSchemaTypeSystem, QStringLiteral("XML Schema"));
    BaseModel::add(ZuVideNode::Object, OpcBinaryTypeSystem, QStringLiteral("OPC Binary"));
}

} // namespace DataTypes
