/*
 * Turns a value into a row text and, where it has parts, into rows below it. setValue() picks the
 * way by type: enumerations, arrays, single structures or plain text. Fields of structures and
 * unions go back through setValue() with their own data type, so nested structures become nested
 * rows. NodeIds in a list are split up by setNodeId(), which can also be called directly.
 */
#include "valuerows.h"

#include "core/dastructure.h"
#include "core/structurelevel.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "views/attributesmodelnode.h"

using namespace Qt::StringLiterals;
using Row = AttributesModelNode;

namespace {

QString structureName(const UaAbstractGenericValue &value)
{
    // The definition's name goes first, then the browse name of the data type; with neither the
    // text is empty.
    if (const DaStructure *definition = value.daStructure())
        return definition->name().name();
    return value.dataType() ? value.dataType()->browseName().name() : QString();
}

QString structureName(const UaExtensionObject &object)
{
    switch (object.type()) {
    case UaExtensionObject::Argument:
        return u"Argument"_s;
    case UaExtensionObject::Range:
        return u"Range"_s;
    case UaExtensionObject::EUInformation:
        return u"EUInformation"_s;
    case UaExtensionObject::GenericValue:
        return structureName(object.genericeValue());
    default:
        return {};
    }
}

void addField(Row &row, const DaField *field, const UaValue &value)
{
    // The row is added before its value is looked at, so a field whose value setValue() passes
    // over still shows its name.
    ValueRows::setValue(row.add(Row::Plain, field->name()), value, field->dataTypeId());
}

/// Those of the value's own data type, which may be a subtype of the variable's.
void addFields(Row &row, const UaExtensionObject &object)
{
    if (object.type() != UaExtensionObject::GenericValue)
        return;
    const UaGenericValue structure = object.genericeValue();
    const QList<UaValue> values = structure.values();
    const QList<const DaField *> fields = StructureLevel::fieldsOf(structure.dataType());
    // The fields set the number of rows. When there are fewer values, value() supplies a default
    // one instead of reading past the end.
    for (qsizetype i = 0; i < fields.size(); ++i)
        addField(row, fields.at(i), values.value(i));
}

void setStructure(Row &row, const UaExtensionObject &object)
{
    // For a union this text is empty and is replaced below, where the choice is at hand;
    // addFields() adds rows for generic values alone.
    row.setValue(structureName(object));
    addFields(row, object);
    if (object.type() == UaExtensionObject::EUInformation) {
        const UaEUInformation unit = object.EUInforamtion();
        row.add(Row::Plain, u"NamespaceUri"_s, unit.namespaceUri());
        row.add(Row::Plain, u"UnitId"_s, QString::number(unit.unitId()));
        row.add(Row::Plain, u"DisplayName"_s, unit.displayName().text());
        row.add(Row::Plain, u"Description"_s, unit.description().text());
    } else if (object.type() == UaExtensionObject::Union) {
        const UaUnion choice = object.genericUnion();
        row.setValue(structureName(choice));
        // A union may have no field chosen; a row named Null then says so.
        if (choice.field())
            addField(row, choice.field(), choice.value());
        else
            row.add(Row::Plain, u"Null"_s);
    }
}

void setEnumeration(Row &row, const UaValue &value, const UaNodeId &dataTypeId)
{
    const ZuVideNode *dataType = ZuVideNode::findNode(dataTypeId);
    // The names come from the data type's node. When it is not loaded, the row stays without a
    // value.
    if (!dataType)
        return;
    const QString name = dataType->displayName().text();
    // A single value is shown in the row itself as type name, colon and text. An array of 3 gets
    // the list's name here and 3 rows below, each with the type name.
    if (value.arrayType() == UaValue::Scalar) {
        row.setValue(name + ": "_L1 + ComplexDataUtils::enumString(dataTypeId, value.getInt()));
        return;
    }
    row.setValue("ListOf"_L1 + name);
    for (const int element : value.listOfInt32())
        row.add(Row::Plain, name, ComplexDataUtils::enumString(dataTypeId, element));
}

template <typename Element>
void setList(Row &row, const QString &typeName, const QList<Element> &elements)
{
    row.setValue("ListOf"_L1 + typeName);
    for (const Element &element : elements) {
        // Six significant digits hide the rounding of floats: 0.1 stored as a float reads 0.1 and
        // not 0.10000000149, while 1234567 becomes 1.23457e+06. The other element types get their
        // text from UaValue.
        if constexpr (std::is_floating_point_v<Element>)
            row.add(Row::Plain, typeName, QString::number(double(element), 'g', 6));
        else
            row.add(Row::Plain, typeName, UaValue(element).setString());
    }
}

void setArray(Row &row, const UaValue &value)
{
    // The list getter has to fit the element type, so each type has its own case. A type without
    // one leaves the row as it was.
    switch (value.type()) {
    case UaValue::Boolean:
        return setList(row, u"Boolean"_s, value.listOfBoolean());
    case UaValue::ByteString:
        return setList(row, u"ByteString"_s, value.listOfByteString());
    case UaValue::DateTime:
        return setList(row, u"DateTime"_s, value.listOfDateTime());
    case UaValue::Double:
        return setList(row, u"Double"_s, value.listOfDouble());
    case UaValue::Float:
        return setList(row, u"Float"_s, value.listOfFloat());
    case UaValue::Guid:
        return setList(row, u"Guid"_s, value.listOfGuids());
    case UaValue::SByte:
        return setList(row, u"SByte"_s, value.listOfSByte());
    case UaValue::Int16:
        return setList(row, u"Int16"_s, value.listOfInt16());
    case UaValue::Int32:
        return setList(row, u"Int32"_s, value.listOfInt32());
    case UaValue::Int64:
        return setList(row, u"Int64"_s, value.listOfInt64());
    case UaValue::Byte:
        return setList(row, u"Byte"_s, value.listOfByte());
    case UaValue::UInt16:
        return setList(row, u"UInt16"_s, value.listOfUInt16());
    case UaValue::UInt32:
        return setList(row, u"UInt32"_s, value.listOfUInt32());
    case UaValue::UInt64:
        return setList(row, u"UInt64"_s, value.listOfUInt64());
    case UaValue::String:
        return setList(row, u"String"_s, value.listOfString());
    case UaValue::LocalizedText:
        return setList(row, u"LocalizedText"_s, value.listOfLocalizedTexts());
    case UaValue::QualifiedName:
        return setList(row, u"QualifiedName"_s, value.listOfQualifiedNames());
    case UaValue::StatusCode:
        // Status codes get the heading alone, with no rows for the elements.
        return row.setValue(u"ListOfStatusCode"_s);
    case UaValue::NodeId:
        row.setValue(u"ListOfNodeId"_s);
        // These rows have no name; setNodeId() fills in the value and puts the parts of the id
        // below it.
        for (const UaNodeId &id : value.listOfNodeIds())
            ValueRows::setNodeId(row.add(Row::Value, {}), id);
        return;
    case UaValue::ExtensionObject:
        row.setValue(u"ListOfExtensionObject"_s);
        for (const UaExtensionObject &object : value.listOfExtensionObjects())
            addFields(row.add(Row::Plain, structureName(object)), object);
        return;
    default:
        return;
    }
}

} // namespace

void ValueRows::setValue(Row &row, const UaValue &value, const UaNodeId &dataTypeId)
{
    // Nothing is written for these two, so the row keeps what the caller has given it.
    if (value.type() == UaValue::Null || value.type() == UaValue::DataValue)
        return;
    // The order matters. Enumerations go first because setEnumeration() handles their arrays
    // itself, and arrays come before structures because extensionObject() is read for a single
    // value. The last comparison relies on the order of the type enum: a type declared after
    // Enumeration, and not handled above, gets no text.
    if (value.type() == UaValue::Enumeration)
        setEnumeration(row, value, dataTypeId);
    else if (value.arrayType() == UaValue::Array)
        setArray(row, value);
    else if (value.type() == UaValue::ExtensionObject)
        setStructure(row, value.extensionObject());
    else if (value.type() < UaValue::Enumeration)
        row.setValue(value.setString());
}

void ValueRows::setNodeId(Row &row, const UaNodeId &id)
{
    // Indexed by the identifier type, so the order must match that enum; a number outside the list
    // gives an empty text.
    static const QStringList typeNames{ u"Numeric"_s, u"String"_s, u"Guid"_s, u"Opac"_s };
    const QString index = QString::number(id.namespaceIndex());
    const QString identifier = id.identifierType() == UaNodeId::ByteString
        ? QString::fromUtf8(id.byteString().constData()) // up to the first zero
        : id.identifierString();
    // Namespace 2 and the identifier text Pump make 2:Pump. The rows below repeat the parts one by
    // one.
    row.setValue(index + u':' + identifier);
    row.add(Row::NamespaceIndex, u"NamespaceIndex"_s, index);
    row.add(Row::Identifier, u"Identifier"_s, identifier);
    row.add(Row::IdentifierType, u"IdentifierType"_s, typeNames.value(id.identifierType()));
}
