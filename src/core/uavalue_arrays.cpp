/*
 * Moves whole lists between C++ containers and the two kinds of storage in a value. Numbers, byte
 * strings, dates and booleans are wrapped one by one into a variant list and unwrapped again by
 * two templates, while lists with typed storage are handed over without conversion. Each toListOf
 * method sets type, array form and content, so no other call is needed first. The type used for
 * storing an element and the one used for reading it must convert into each other.
 */
#include "core/uaenumvaluetype.h"
#include "core/uavalueprivate.h"

// Arrays go into values and out of them.

namespace {

/// Small integers are stored as int, like single values of their types.
template <typename Stored, typename T>
QVariant toVariantList(const QList<T> &values)
{
    QVariantList list;
    list.reserve(values.size());
    // Without the cast a qint8 would be stored under its own meta type; with Stored = int, -5 is
    // held as the int -5. Callers name only Stored, and T follows from the argument.
    for (const T &value : values)
        list.append(QVariant::fromValue(Stored(value)));
    // An empty input still gives a variant that holds a list, not an invalid variant.
    return list;
}

/// Converts each element by way of the type that the variant knows.
template <typename T, typename Stored = T>
QList<T> fromVariantList(const QVariantList &list)
{
    QList<T> values;
    values.reserve(list.size());
    // value<Stored>() gives a default when an element cannot be converted, so the result has as
    // many entries as the input and positions stay the same. The outer cast then narrows to T.
    for (const QVariant &element : list)
        values.append(T(element.value<Stored>()));
    return values;
}

// Wraps each structure in an extension object of its own, in the same order, so that structures
// can use the list that extension objects have.
template <typename T>
QList<UaExtensionObject> toExtensionObjects(const QList<T> &structures)
{
    QList<UaExtensionObject> objects;
    objects.reserve(structures.size());
    for (const T &structure : structures)
        objects.append(UaExtensionObject(structure));
    return objects;
}

} // namespace

void UaValue::toListOfBoolean(const QList<bool> &values)
{
    m_pPrivate.detached()->setVariant(Boolean, Array, toVariantList<bool>(values));
}

void UaValue::toListOfByteString(const QList<QByteArray> &values)
{
    m_pPrivate.detached()->setVariant(ByteString, Array, toVariantList<QByteArray>(values));
}

void UaValue::toListOfDateTime(const QList<QDateTime> &values)
{
    m_pPrivate.detached()->setVariant(DateTime, Array, toVariantList<QDateTime>(values));
}

void UaValue::toListOfDouble(const QList<double> &values)
{
    m_pPrivate.detached()->setVariant(Double, Array, toVariantList<double>(values));
}

void UaValue::toListOfFloat(const QList<float> &values)
{
    m_pPrivate.detached()->setVariant(Float, Array, toVariantList<float>(values));
}

void UaValue::toListOfGuids(const QList<QUuid> &values)
{
    // A Guid list needs no variants: the member pointer names the list that takes it as it is.
    m_pPrivate.detached()->setList(Guid, Array, &UaValuePrivate::m_lstGuids, values);
}

void UaValue::toListOfSByte(const QList<qint8> &values)
{
    // The int matches what the scalar setter toInt8() stores.
    m_pPrivate.detached()->setVariant(SByte, Array, toVariantList<int>(values));
}

void UaValue::toListOfInt16(const QList<qint16> &values)
{
    m_pPrivate.detached()->setVariant(Int16, Array, toVariantList<int>(values));
}

void UaValue::toListOfInt32(const QList<qint32> &values)
{
    m_pPrivate.detached()->setVariant(Int32, Array, toVariantList<int>(values));
}

void UaValue::toListOfInt64(const QList<qint64> &values)
{
    // Stored with all 64 bits; an int could not hold anything beyond 2147483647.
    m_pPrivate.detached()->setVariant(Int64, Array, toVariantList<qint64>(values));
}

void UaValue::toListOfExtensionObjects(const QList<UaExtensionObject> &values)
{
    m_pPrivate.detached()->setList(ExtensionObject, Array, &UaValuePrivate::m_lstExtensionObjects,
                                   values);
}

void UaValue::toListOfEnumValues(const QList<UaEnumValueType> &values)
{
    // The value then has type ExtensionObject, and listOfEnumValues() reads it back.
    toListOfExtensionObjects(toExtensionObjects(values));
}

void UaValue::toListOfLocalizedTexts(const QList<UaLocalizedText> &values)
{
    m_pPrivate.detached()->setList(LocalizedText, Array, &UaValuePrivate::m_lstLocalizedTexts,
                                   values);
}

void UaValue::toListOfNodeIds(const QList<UaNodeId> &values)
{
    m_pPrivate.detached()->setList(NodeId, Array, &UaValuePrivate::m_lstNodeIds, values);
}

void UaValue::toListOfQualifiedNames(const QList<UaQualifiedName> &values)
{
    m_pPrivate.detached()->setList(QualifiedName, Array, &UaValuePrivate::m_lstQualifiedNames,
                                   values);
}

void UaValue::toListOfStatusCodes(const QList<UaStatusCode> &values)
{
    m_pPrivate.detached()->setList(StatusCode, Array, &UaValuePrivate::m_lstStatusCodes, values);
}

void UaValue::toListOfString(const QStringList &values)
{
    // QVariant knows QStringList, so the list goes in whole, without toVariantList().
    m_pPrivate.detached()->setVariant(String, Array, values);
}

void UaValue::toListOfByte(const QList<quint8> &values)
{
    m_pPrivate.detached()->setVariant(Byte, Array, toVariantList<int>(values));
}

void UaValue::toListOfUInt16(const QList<quint16> &values)
{
    m_pPrivate.detached()->setVariant(UInt16, Array, toVariantList<int>(values));
}

void UaValue::toListOfUInt32(const QList<quint32> &values)
{
    // Not int as for the smaller unsigned types: 4294967295 needs the full unsigned range.
    m_pPrivate.detached()->setVariant(UInt32, Array, toVariantList<quint32>(values));
}

void UaValue::toListOfUInt64(const QList<quint64> &values)
{
    m_pPrivate.detached()->setVariant(UInt64, Array, toVariantList<quint64>(values));
}

void UaValue::toListOfEnumerations(const QList<int> &values)
{
    m_pPrivate.detached()->setVariant(Enumeration, Array, toVariantList<int>(values));
}

QList<bool> UaValue::listOfBoolean() const
{
    // The recorded type is not checked: elements 0 and 3 of an int array come out as false and
    // true.
    return fromVariantList<bool>(m_pPrivate->elements());
}

QList<QByteArray> UaValue::listOfByteString() const
{
    return fromVariantList<QByteArray>(m_pPrivate->elements());
}

QList<QDateTime> UaValue::listOfDateTime() const
{
    return fromVariantList<QDateTime>(m_pPrivate->elements());
}

QList<double> UaValue::listOfDouble() const
{
    return fromVariantList<double>(m_pPrivate->elements());
}

QList<float> UaValue::listOfFloat() const
{
    return fromVariantList<float>(m_pPrivate->elements());
}

QStringList UaValue::listOfString() const
{
    // Works on the variant directly: toStringList() also accepts a list of variants or a single
    // string, which becomes a list of one.
    return m_pPrivate->m_variant.toStringList();
}

QList<qint8> UaValue::listOfSByte() const
{
    return fromVariantList<qint8, int>(m_pPrivate->elements());
}

QList<qint16> UaValue::listOfInt16() const
{
    return fromVariantList<qint16, int>(m_pPrivate->elements());
}

QList<qint32> UaValue::listOfInt32() const
{
    return fromVariantList<qint32>(m_pPrivate->elements());
}

QList<qint64> UaValue::listOfInt64() const
{
    return fromVariantList<qint64>(m_pPrivate->elements());
}

QList<quint8> UaValue::listOfByte() const
{
    // Stored as int but read as quint32; QVariant converts between them, so 200 arrives as 200.
    return fromVariantList<quint8, quint32>(m_pPrivate->elements());
}

QList<quint16> UaValue::listOfUInt16() const
{
    return fromVariantList<quint16, quint32>(m_pPrivate->elements());
}

QList<quint32> UaValue::listOfUInt32() const
{
    return fromVariantList<quint32>(m_pPrivate->elements());
}

QList<quint64> UaValue::listOfUInt64() const
{
    return fromVariantList<quint64>(m_pPrivate->elements());
}

QList<UaEnumValueType> UaValue::listOfEnumValues() const
{
    QList<UaEnumValueType> values;
    values.reserve(m_pPrivate->m_lstExtensionObjects.size());
    // One entry comes out for each object, in order; which structure an object holds is not
    // checked first.
    for (const UaExtensionObject &object : m_pPrivate->m_lstExtensionObjects)
        values.append(object.enumValue());
    return values;
}

const QList<QUuid> UaValue::listOfGuids() const
{
    // QList shares its data, so returning it copies no elements. A scalar Guid gives a list of
    // one.
    return m_pPrivate->m_lstGuids;
}

const QList<UaNodeId> UaValue::listOfNodeIds() const
{
    return m_pPrivate->m_lstNodeIds;
}

const QList<UaLocalizedText> UaValue::listOfLocalizedTexts() const
{
    return m_pPrivate->m_lstLocalizedTexts;
}

const QList<UaQualifiedName> UaValue::listOfQualifiedNames() const
{
    return m_pPrivate->m_lstQualifiedNames;
}

const QList<UaStatusCode> UaValue::listOfStatusCodes() const
{
    return m_pPrivate->m_lstStatusCodes;
}

const QList<UaExtensionObject> UaValue::listOfExtensionObjects() const
{
    // Units and ranges are in this list too, still wrapped.
    return m_pPrivate->m_lstExtensionObjects;
}
