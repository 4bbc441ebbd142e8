/*
 * Holds one typed value in private data and gives it out again in other forms. Simple types live
 * in one QVariant, while Guids, node ids, names, texts, status codes and extension objects live in
 * a typed list each, a single one as element 0. Constructors and setters record type, array form
 * and content, and the getters read the store that belongs to their return type without checking
 * the recorded type. A change in place starts with detached(), which must come before any write to
 * the data.
 */
#include "uavalue.h"

#include "core/textforms.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uavalueprivate.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// The names are for display and differ from the enumerators in two places: Boolean gives "Bool"
// and SByte gives "Int8". DataValue and the types from XmlElement on have no case and give an
// empty string.
QString scalarTypeName(UaValue::ValueType type)
{
    switch (type) {
    case UaValue::Boolean:
        return u"Bool"_s;
    case UaValue::ByteString:
        return u"ByteString"_s;
    case UaValue::DateTime:
        return u"DateTime"_s;
    case UaValue::Double:
        return u"Double"_s;
    case UaValue::Float:
        return u"Float"_s;
    case UaValue::Guid:
        return u"Guid"_s;
    case UaValue::SByte:
        return u"Int8"_s;
    case UaValue::Int16:
        return u"Int16"_s;
    case UaValue::Int32:
        return u"Int32"_s;
    case UaValue::Int64:
        return u"Int64"_s;
    case UaValue::ExtensionObject:
        return u"ExtensionObject"_s;
    case UaValue::LocalizedText:
        return u"LocalizedText"_s;
    case UaValue::NodeId:
        return u"NodeId"_s;
    case UaValue::Null:
        return u"Null"_s;
    case UaValue::QualifiedName:
        return u"QualifiedName"_s;
    case UaValue::StatusCode:
        return u"StatusCode"_s;
    case UaValue::String:
        return u"String"_s;
    case UaValue::Byte:
        return u"Byte"_s;
    case UaValue::UInt16:
        return u"UInt16"_s;
    case UaValue::UInt32:
        return u"UInt32"_s;
    case UaValue::UInt64:
        return u"UInt64"_s;
    case UaValue::Enumeration:
        return u"Enumeration"_s;
    default:
        return {};
    }
}

QString extensionObjectText(const UaExtensionObject &object)
{
    // The identifier is tested first because an Argument has a name of its own to show; anything
    // else is read as a unit.
    if (object.identifier() == BaseNodeId::Argument)
        return object.argument().name();
    return object.EUInforamtion().displayName().text(); // empty for other structures
}

} // namespace

UaValue::UaValue()
    : m_pPrivate(sharedEmpty<UaValuePrivate>())
{}

UaValue::UaValue(bool value)
    : m_pPrivate(new UaValuePrivate(Boolean, value))
{}

UaValue::UaValue(const QByteArray &value)
    : m_pPrivate(new UaValuePrivate(ByteString, value))
{}

UaValue::UaValue(const QDateTime &value)
    : m_pPrivate(new UaValuePrivate(DateTime, value))
{}

UaValue::UaValue(double value)
    : m_pPrivate(new UaValuePrivate(Double, value))
{}

UaValue::UaValue(float value)
    : m_pPrivate(new UaValuePrivate(Float, value))
{}

UaValue::UaValue(const QUuid &value)
    : m_pPrivate(new UaValuePrivate(Guid))
{
    // A Guid does not use the variant: the private data is made with the type alone, then its list
    // gets the one element that guid() reads back.
    m_pPrivate.detached()->m_lstGuids = { value };
}

// The number is widened to int, the form that toInt8() and toListOfSByte() also store, so the
// content is held alike however it was set.
UaValue::UaValue(qint8 value)
    : m_pPrivate(new UaValuePrivate(SByte, int(value)))
{}

UaValue::UaValue(qint16 value)
    : m_pPrivate(new UaValuePrivate(Int16, int(value)))
{}

UaValue::UaValue(qint32 value)
    : m_pPrivate(new UaValuePrivate(Int32, value))
{}

UaValue::UaValue(qint64 value)
    : m_pPrivate(new UaValuePrivate(Int64, value))
{}

UaValue::UaValue(const UaLocalizedText &value)
    : m_pPrivate(new UaValuePrivate(LocalizedText))
{
    m_pPrivate.detached()->m_lstLocalizedTexts = { value };
}

UaValue::UaValue(const UaNodeId &value)
    : m_pPrivate(new UaValuePrivate(NodeId))
{
    m_pPrivate.detached()->m_lstNodeIds = { value };
}

UaValue::UaValue(const UaQualifiedName &value)
    : m_pPrivate(new UaValuePrivate(QualifiedName))
{
    m_pPrivate.detached()->m_lstQualifiedNames = { value };
}

UaValue::UaValue(const UaStatusCode &value)
    : m_pPrivate(new UaValuePrivate(StatusCode))
{
    m_pPrivate.detached()->m_lstStatusCodes = { value };
}

UaValue::UaValue(const QString &value)
    : m_pPrivate(new UaValuePrivate(String, value))
{}

UaValue::UaValue(quint8 value)
    : m_pPrivate(new UaValuePrivate(Byte, int(value)))
{}

UaValue::UaValue(quint16 value)
    : m_pPrivate(new UaValuePrivate(UInt16, int(value)))
{}

UaValue::UaValue(quint32 value)
    : m_pPrivate(new UaValuePrivate(UInt32, value))
{}

UaValue::UaValue(quint64 value)
    : m_pPrivate(new UaValuePrivate(UInt64, value))
{}

// A unit is wrapped in an extension object, so type() reports ExtensionObject and
// getEUInformation() unwraps it.
UaValue::UaValue(const UaEUInformation &value)
    : m_pPrivate(new UaValuePrivate(ExtensionObject))
{
    m_pPrivate.detached()->m_lstExtensionObjects = { UaExtensionObject(value) };
}

UaValue::UaValue(const UaRange &value)
    : m_pPrivate(new UaValuePrivate(ExtensionObject))
{
    m_pPrivate.detached()->m_lstExtensionObjects = { UaExtensionObject(value) };
}

// Delegating to UaValue() provides private data before the setter calls detached() on it. The
// result is an array, even for a list of one or none.
UaValue::UaValue(const QList<UaLocalizedText> &values)
    : UaValue()
{
    toListOfLocalizedTexts(values);
}

UaValue::UaValue(const QList<UaExtensionObject> &values)
    : UaValue()
{
    toListOfExtensionObjects(values);
}

UaValue::UaValue(const QList<UaEnumValueType> &values)
    : UaValue()
{
    toListOfEnumValues(values);
}

// Defaulted here and not in the class, because the header only declares UaValuePrivate.
UaValue::UaValue(const UaValue &other) = default;
UaValue &UaValue::operator=(const UaValue &other) = default;
UaValue::~UaValue() = default;

// Takes over the data of a new default value and does not write to the old data, so another value
// that shares it keeps its content.
void UaValue::clear()
{
    *this = UaValue();
}

UaValue::ValueType UaValue::type() const
{
    return m_pPrivate->m_eType;
}

void UaValue::setValueType(ValueType type)
{
    if (type == m_pPrivate->m_eType)
        return;
    UaValuePrivate *data = m_pPrivate.detached();
    data->m_eType = type;
    // Content of one type need not suit another, so an Int32 of 5 that is set to String gets the
    // String default and the 5 is gone. An array keeps its content and changes only the recorded
    // type.
    if (data->m_eArrayType == Scalar)
        data->m_variant = UaValuePrivate::defaultVariant(type);
}

UaValue::ValueArrayType UaValue::arrayType() const
{
    return m_pPrivate->m_eArrayType;
}

void UaValue::setArrayType(ValueArrayType arrayType)
{
    if (arrayType == m_pPrivate->m_eArrayType)
        return;
    UaValuePrivate *data = m_pPrivate.detached();
    data->m_eArrayType = arrayType;
    // A simple array loses its elements here. The typed lists are left alone: a Guid array of
    // three, made a scalar, gives its first element through guid().
    if (arrayType == Scalar)
        data->m_variant = UaValuePrivate::defaultVariant(data->m_eType);
}

// The flag tells a scalar from an array of one, since both return 1. The pointer may be null.
int UaValue::arrayLength(bool *isArray) const
{
    const bool array = m_pPrivate->m_eArrayType == Array;
    if (isArray)
        *isArray = array;
    return array ? m_pPrivate->length() : 1;
}

QString UaValue::typeName() const
{
    const QString name = scalarTypeName(m_pPrivate->m_eType);
    // Null gets no prefix, so an array without a type is still "Null"; an SByte array becomes
    // "ListOfInt8".
    return m_pPrivate->m_eArrayType == Array && m_pPrivate->m_eType != Null ? u"ListOf"_s + name
                                                                            : name;
}

bool UaValue::isNull() const
{
    if (m_pPrivate->m_eType != ExtensionObject)
        return m_pPrivate->m_eType == Null;
    // all_of() is true for an empty list, so an extension object value that holds no object counts
    // as null. In an array, one object with an identifier makes the result false.
    return std::ranges::all_of(
        m_pPrivate->m_lstExtensionObjects,
        [](const UaExtensionObject &object) { return object.identifier().isNull(); });
}

bool UaValue::operator==(const UaValue &other) const
{
    return m_pPrivate == other.m_pPrivate || *m_pPrivate == *other.m_pPrivate;
}

void UaValue::setBool(bool value)
{
    m_pPrivate.detached()->setVariant(Boolean, Scalar, value);
}

void UaValue::setByteString(const QByteArray &value)
{
    m_pPrivate.detached()->setVariant(ByteString, Scalar, value);
}

void UaValue::toDateTime(const QDateTime &value)
{
    m_pPrivate.detached()->setVariant(DateTime, Scalar, value);
}

void UaValue::toDouble(double value)
{
    m_pPrivate.detached()->setVariant(Double, Scalar, value);
}

void UaValue::toFloat(float value)
{
    m_pPrivate.detached()->setVariant(Float, Scalar, value);
}

void UaValue::toGuid(const QUuid &value)
{
    // The member pointer picks the list to fill, here with exactly one element.
    m_pPrivate.detached()->setList(Guid, Scalar, &UaValuePrivate::m_lstGuids, QList{ value });
}

void UaValue::toInt8(qint8 value)
{
    m_pPrivate.detached()->setVariant(SByte, Scalar, int(value));
}

void UaValue::toInt16(qint16 value)
{
    m_pPrivate.detached()->setVariant(Int16, Scalar, int(value));
}

void UaValue::toInt32(qint32 value)
{
    m_pPrivate.detached()->setVariant(Int32, Scalar, value);
}

void UaValue::toInt64(qint64 value)
{
    m_pPrivate.detached()->setVariant(Int64, Scalar, value);
}

void UaValue::toExtensionObject(const UaExtensionObject &value)
{
    m_pPrivate.detached()->setList(ExtensionObject, Scalar, &UaValuePrivate::m_lstExtensionObjects,
                                   QList{ value });
}

// Goes through toExtensionObject(), so a unit and a range use the same list and replace each
// other.
void UaValue::toEUInformation(const UaEUInformation &value)
{
    toExtensionObject(UaExtensionObject(value));
}

void UaValue::toRange(const UaRange &value)
{
    toExtensionObject(UaExtensionObject(value));
}

void UaValue::toLocalizedText(const UaLocalizedText &value)
{
    m_pPrivate.detached()->setList(LocalizedText, Scalar, &UaValuePrivate::m_lstLocalizedTexts,
                                   QList{ value });
}

void UaValue::toNodeId(const UaNodeId &value)
{
    m_pPrivate.detached()->setList(NodeId, Scalar, &UaValuePrivate::m_lstNodeIds, QList{ value });
}

void UaValue::toQualifiedName(const UaQualifiedName &value)
{
    m_pPrivate.detached()->setList(QualifiedName, Scalar, &UaValuePrivate::m_lstQualifiedNames,
                                   QList{ value });
}

void UaValue::toStatusCode(const UaStatusCode &value)
{
    m_pPrivate.detached()->setList(StatusCode, Scalar, &UaValuePrivate::m_lstStatusCodes,
                                   QList{ value });
}

void UaValue::setString(const QString &value)
{
    m_pPrivate.detached()->setVariant(String, Scalar, value);
}

void UaValue::toByte(quint8 value)
{
    m_pPrivate.detached()->setVariant(Byte, Scalar, int(value));
}

void UaValue::toUInt16(quint16 value)
{
    m_pPrivate.detached()->setVariant(UInt16, Scalar, int(value));
}

void UaValue::toUInt32(quint32 value)
{
    m_pPrivate.detached()->setVariant(UInt32, Scalar, value);
}

void UaValue::toUInt64(quint64 value)
{
    m_pPrivate.detached()->setVariant(UInt64, Scalar, value);
}

void UaValue::toEnumeration(int value)
{
    m_pPrivate.detached()->setVariant(Enumeration, m_pPrivate->m_eArrayType, value);
}

bool UaValue::boolean() const
{
    return m_pPrivate->m_variant.toBool();
}

QByteArray UaValue::getByteString() const
{
    return m_pPrivate->m_variant.toByteArray();
}

QDateTime UaValue::dateTime() const
{
    return m_pPrivate->m_variant.toDateTime();
}

double UaValue::getDouble() const
{
    return m_pPrivate->m_variant.toDouble();
}

float UaValue::getFloat() const
{
    return m_pPrivate->m_variant.toFloat();
}

QString UaValue::getString() const
{
    // The test is on what the variant holds, not on type(). Floating-point numbers go through
    // TextForms as in setString(), so a Double or Float scalar reads the same in both.
    switch (m_pPrivate->m_variant.typeId()) {
    case QMetaType::Double:
        return TextForms::fromNumber(getDouble());
    case QMetaType::Float:
        return TextForms::fromNumber(getFloat());
    default:
        return m_pPrivate->m_variant.toString();
    }
}

qint8 UaValue::getInt8() const
{
    // The cast keeps the low 8 bits of the int: content 300 comes back as 44 (300 - 256).
    return qint8(m_pPrivate->m_variant.toInt());
}

qint16 UaValue::getInt16() const
{
    return qint16(m_pPrivate->m_variant.toInt());
}

qint32 UaValue::getInt32() const
{
    return m_pPrivate->m_variant.toInt();
}

qint64 UaValue::getInt64() const
{
    return m_pPrivate->m_variant.toLongLong();
}

quint8 UaValue::getUInt8() const
{
    return quint8(m_pPrivate->m_variant.toUInt());
}

quint16 UaValue::getUInt16() const
{
    // Cut to 16 bits by the cast: 65537 comes back as 1.
    return quint16(m_pPrivate->m_variant.toUInt());
}

quint32 UaValue::getUInt32() const
{
    return m_pPrivate->m_variant.toUInt();
}

quint64 UaValue::getUInt64() const
{
    return m_pPrivate->m_variant.toULongLong();
}

QUuid UaValue::guid() const
{
    // value(0) returns a default Guid when the list is empty, where first() would need an element.
    // The getters for the other typed lists rely on this as well.
    return m_pPrivate->m_lstGuids.value(0);
}

UaNodeId UaValue::nodeId() const
{
    return m_pPrivate->m_lstNodeIds.value(0);
}

UaLocalizedText UaValue::localizedText() const
{
    return m_pPrivate->m_lstLocalizedTexts.value(0);
}

UaQualifiedName UaValue::qualifiedName() const
{
    return m_pPrivate->m_lstQualifiedNames.value(0);
}

UaStatusCode UaValue::statusCode() const
{
    return m_pPrivate->m_lstStatusCodes.value(0);
}

UaExtensionObject UaValue::extensionObject() const
{
    return m_pPrivate->m_lstExtensionObjects.value(0);
}

UaEUInformation UaValue::getEUInformation() const
{
    return extensionObject().EUInforamtion();
}

UaRange UaValue::getRange() const
{
    return extensionObject().range();
}

QString UaValue::setString() const
{
    // Arrays are settled first, since the cases below read single elements. An array of type Null
    // gives an empty string, but a Null scalar gives the word "Null".
    if (m_pPrivate->m_eArrayType != Scalar)
        return m_pPrivate->m_eType == Null ? QString() : u"Array"_s;
    switch (m_pPrivate->m_eType) {
    case Boolean:
        return TextForms::fromBool(boolean());
    case ByteString:
        // Bytes need not be printable, so they are shown as Base64, which is plain ASCII: the
        // bytes of "abc" give "YWJj".
        return QString::fromLatin1(getByteString().toBase64());
    case DateTime:
        return dateTime().toString(Qt::ISODate);
    case Double:
        return TextForms::fromNumber(getDouble());
    case Float:
        return TextForms::fromNumber(getFloat());
    case Guid:
        // The list can be empty after setValueType(Guid), which resets only the variant. Without
        // the test a default QUuid would be printed as a row of zeros.
        return m_pPrivate->m_lstGuids.isEmpty() ? QString() : guid().toString();
    case SByte:
    case Int16:
    case Int32:
    case Enumeration:
        // These types share the int in the variant, so one getter serves them. An Enumeration
        // shows its number, not a name.
        return QString::number(getInt32());
    case Int64:
        return QString::number(getInt64());
    case ExtensionObject:
        return extensionObjectText(extensionObject());
    case LocalizedText: {
        const UaLocalizedText text = localizedText();
        // With a locale the parts are joined by a semicolon, as in "en;Pump"; without one the text
        // has no leading semicolon.
        return text.locale().isEmpty() ? text.text() : text.locale() + u';' + text.text();
    }
    case NodeId:
        return m_pPrivate->m_lstNodeIds.isEmpty() ? QString() : nodeId().toString();
    case Null:
        return u"Null"_s;
    case QualifiedName:
        return qualifiedName().toString();
    case StatusCode:
        return u"StatusCode"_s;
    case String:
        return getString();
    case Byte:
    case UInt16:
    case UInt32:
        return QString::number(getUInt32());
    case UInt64:
        return QString::number(getUInt64());
    default:
        return {};
    }
}
