/*
 * Takes an OPC UA value apart for templates: into the entries of an array, the fields of a
 * structure, or the text of a single property. entries() and fields() return new TemplateValue
 * objects, so a template can go down level by level. read() answers a key from the name and type
 * first, then hands it to the structure or, for other values, to text(). isStructure() decides
 * between these ways.
 */
#include "templatevalue.h"

#include "core/arrayelements.h"
#include "core/dafield.h"
#include "core/structurefields.h"
#include "core/structurelevel.h"
#include "core/symbolicnamevalidator.h"
#include "core/textforms.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/ualocalizedtext.h"
#include "core/uaqualifiedname.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"

using namespace Qt::StringLiterals;

namespace {

/// As OPC UA calls it, also for an array.
QString builtInType(const UaValue &value)
{
    switch (value.type()) {
    case UaValue::Boolean:
        return u"Boolean"_s;
    case UaValue::SByte:
        return u"SByte"_s;
    case UaValue::Enumeration:
        return u"Int32"_s;
    default:
        // The type name of an array has "ListOf" in front; without it, an array and its elements
        // report the same type.
        return value.typeName().remove("ListOf"_L1);
    }
}

TemplateValue field(const DaField *definition, const UaValue &value)
{
    return TemplateValue(value, definition->name(),
                         SymbolicNameValidator::repaired(definition->symbolicName()));
}

QList<TemplateValue> genericFields(const UaGenericValue &structure)
{
    const QList<const DaField *> definitions = StructureLevel::fieldsOf(structure.dataType());
    const QList<UaValue> values = structure.values();
    QList<TemplateValue> fields;
    // Definitions and values are paired by position. With 5 definitions and 3 values only the
    // first 3 pairs are used, and fields without a value are left out.
    for (qsizetype i = 0; i < qMin(definitions.size(), values.size()); ++i) {
        if (!values.at(i).isNull())
            fields.append(field(definitions.at(i), values.at(i)));
    }
    return fields;
}

} // namespace

TemplateValue::TemplateValue(const UaValue &value, const QString &name, const QString &symbolicName)
    : m_value(value)
    , m_strName(name)
    , m_strSymbolicName(symbolicName)
{}

QList<TemplateValue> TemplateValue::entries() const
{
    // Tested before the shape, so that Null never becomes an entry of its own.
    if (m_value.type() == UaValue::Null)
        return {};
    if (m_value.arrayType() == UaValue::Scalar)
        return { *this };
    QList<TemplateValue> entries;
    // Entries get no name, so read() does not answer "Name" from m_strName for them.
    for (const UaValue &element : ArrayElements::split(m_value, m_value.type()))
        entries.append(TemplateValue(element));
    return entries;
}

QList<TemplateValue> TemplateValue::fields() const
{
    if (!isStructure())
        return {};
    const UaExtensionObject object = m_value.extensionObject();
    if (object.type() == UaExtensionObject::GenericValue)
        return genericFields(object.genericeValue());
    if (object.type() == UaExtensionObject::Union) {
        const UaUnion value = object.genericUnion();
        // A union holds at most one field at a time; without a chosen one the list is empty.
        return value.field() ? QList{ field(value.field(), value.value()) }
                             : QList<TemplateValue>();
    }
    QList<TemplateValue> fields;
    // Standard types come with one name for each field, which serves as symbolic name, too.
    for (const auto &[name, value] : StructureFields::ofStandardType(object))
        fields.append(TemplateValue(value, name, name));
    return fields;
}

UaNodeId TemplateValue::structureTypeId() const
{
    return isStructure() ? m_value.extensionObject().identifier() : UaNodeId();
}

// The order of the tests matters: "ValueType" and "IsArray" are answered here even if a structure
// has a field of that name. "Name" goes on to the structure when this value has no name itself.
QString TemplateValue::read(const QString &key) const
{
    if (key == "Name"_L1 && !m_strName.isEmpty())
        return m_strName;
    if (key == "SymbolicName"_L1 && !m_strName.isEmpty())
        return m_strSymbolicName;
    if (key == "ValueType"_L1)
        return builtInType(m_value);
    if (key == "IsArray"_L1)
        return TextForms::fromBool(m_value.arrayType() == UaValue::Array);
    if (key == "Locale"_L1 && m_value.type() == UaValue::LocalizedText)
        return m_value.localizedText().locale();
    if (key == "NamespaceIndex"_L1 && m_value.type() == UaValue::QualifiedName)
        return QString::number(m_value.qualifiedName().namespaceIndex());
    // Takes all remaining keys of a structure, "Value" included, so text() is not reached for it.
    if (isStructure())
        return m_value.extensionObject().read(key);
    return key == "Value"_L1 ? text() : QString();
}

QString TemplateValue::text() const
{
    // An array has no text of its own; templates go through its entries.
    if (m_value.arrayType() == UaValue::Array)
        return {};
    switch (m_value.type()) {
    case UaValue::DateTime:
        // UTC keeps the text independent of the time zone of the computer: 12:00 at two hours
        // ahead of UTC gives "10:00:00.000Z" as its time.
        return m_value.dateTime().toUTC().toString(Qt::ISODateWithMs);
    case UaValue::Guid:
        return m_value.guid().toString(QUuid::WithoutBraces);
    case UaValue::LocalizedText:
        return m_value.localizedText().text();
    case UaValue::NodeId:
        return m_value.nodeId().toXmlString();
    case UaValue::QualifiedName:
        return m_value.qualifiedName().name();
    case UaValue::StatusCode:
        return QString::number(m_value.statusCode().code());
    default:
        return m_value.setString();
    }
}

// An array of structures does not count. Its fields are reached through entries() first.
bool TemplateValue::isStructure() const
{
    return m_value.type() == UaValue::ExtensionObject && m_value.arrayType() == UaValue::Scalar;
}
