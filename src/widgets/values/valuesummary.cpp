/*
 * Turns a value into one line of text by branching on its shape: arrays first, then structures,
 * then enumerations, with the value's own string as the fallback. Structures and unions call back
 * into valueSummary() for their fields, so nested values are written out in place.
 */
#include "valuesummary.h"

#include "core/dafield.h"
#include "core/structurelevel.h"
#include "core/textforms.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/uarange.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "nodes/complexdatautils.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

static QString summaryOf(const UaRange &range)
{
    return u"%1 … %2"_s.arg(TextForms::fromNumber(range.low()),
                            TextForms::fromNumber(range.high()));
}

// A union without a chosen field reads like a null value, otherwise like "name: value".
static QString summaryOf(const UaUnion &choice)
{
    const DaField *field = choice.field();
    if (!field)
        return UaValue().setString();
    return u"%1: %2"_s.arg(field->name(), valueSummary(choice.value(), field->dataTypeId()));
}

static QString summaryOf(const UaGenericValue &structure)
{
    const QList<UaValue> values = structure.values();
    QStringList parts;
    // The number of parts so far is the index of the field's value. Where there are fewer values
    // than fields, value() yields a null UaValue instead of reading past the end.
    for (const DaField *field : StructureLevel::fieldsOf(structure.dataType()))
        parts.append(valueSummary(values.value(parts.size()), field->dataTypeId()));
    return u"(%1)"_s.arg(parts.join("; "_L1));
}

static QString summaryOfStructure(const UaValue &value)
{
    const UaExtensionObject object = value.extensionObject();
    switch (object.type()) {
    case UaExtensionObject::Range:
        return summaryOf(object.range());
    case UaExtensionObject::Union:
        return summaryOf(object.genericUnion());
    case UaExtensionObject::GenericValue:
        return summaryOf(object.genericeValue());
    case UaExtensionObject::OptionSet:
        // The bytes in hexadecimal with spaces between them: 0x01 and 0x80 become "01 80".
        return QString::fromLatin1(object.optionSet().value().toHex(' '));
    default:
        return value.setString();
    }
}

QString valueSummary(const UaValue &value, const UaNodeId &dataTypeId)
{
    // Comes before the checks of the type, so that an array of structures or enumerations isn't
    // treated as a single one.
    if (value.arrayType() == UaValue::Array) {
        return value.arrayLength() > 0
            ? value.setString()
            : QCoreApplication::translate("GenericValueModel", "Empty Array");
    }
    if (value.type() == UaValue::ExtensionObject)
        return summaryOfStructure(value);
    if (value.type() != UaValue::Enumeration)
        return value.setString();
    // A number without a name in the data type gives an empty string here and is shown as the
    // plain value.
    const QString name = ComplexDataUtils::enumString(dataTypeId, value.getInt());
    return name.isEmpty() ? value.setString() : name;
}
