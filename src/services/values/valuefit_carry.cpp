/*
 * Carries a value over to another data type or value rank, or gives Null where its meaning would
 * be lost. carriedValue() first asks whether the numbers keep their names, lets through what fits
 * already, and otherwise splits the value into elements, converts them one by one and joins them
 * again. One element that cannot be converted gives up the whole value. carryValue() does this for
 * a variable that has its new data type and rank already, and leaves the rest to clearValue().
 */
#include "core/arrayelements.h"
#include "core/textforms.h"
#include "core/trace.h"
#include "core/ualocalizedtext.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/enumerations.h"
#include "services/values/valuefit.h"

#include <algorithm>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

constexpr int rankOfScalar = -1;
constexpr int anyRank = -2;

// --- Numbers ---

/// Holds each integer and each floating-point number exactly.
using ExactNumber = long double;

bool isInteger(UaValue::ValueType type)
{
    return isSignedInteger(type) || isUnsignedInteger(type) || type == UaValue::Enumeration;
}

bool isNumber(UaValue::ValueType type)
{
    return isInteger(type) || type == UaValue::Float || type == UaValue::Double;
}

ExactNumber exactNumber(const UaValue &value)
{
    // Unsigned values are read as such, since a UInt64 above the maximum of Int64 would not
    // survive getInt64().
    if (isUnsignedInteger(value.type()))
        return ExactNumber(value.getUInt64());
    return isInteger(value.type()) ? ExactNumber(value.getInt64()) : ExactNumber(value.getDouble());
}

template <typename T>
UaValue exactValue(ExactNumber number)
{
    using Limits = std::numeric_limits<T>;
    // The range is checked before the cast, because casting a floating-point number to an integer
    // type that cannot hold it is undefined. NaN fails both comparisons and becomes Null. lowest()
    // is needed for Float and Double, whose min() is the smallest positive number.
    const bool isInside
        = number >= ExactNumber(Limits::lowest()) && number <= ExactNumber(Limits::max());
    // Casting back shows whether anything was cut off: 2.5 as qint32 gives 2, which differs, so
    // the result is Null.
    return isInside && ExactNumber(T(number)) == number ? UaValue(T(number)) : UaValue();
}

/// 0.1 reads the same as Float and as Double, though it is not the same number.
UaValue otherPrecision(const UaValue &number)
{
    // Going through the text makes the Float 0.1 the Double 0.1, not the slightly larger number
    // that the Float really holds.
    if (number.type() == UaValue::Float)
        return UaValue(TextForms::fromNumber(number.getFloat()).toDouble());
    const float single = number.getFloat();
    return TextForms::fromNumber(single) == TextForms::fromNumber(number.getDouble())
        ? UaValue(single)
        : UaValue();
}

UaValue carriedNumber(const UaValue &number, UaValue::ValueType type)
{
    // carriedElement() has returned equal types already, so two floating-point types are Float and
    // Double here, in either direction.
    if (!isInteger(type) && !isInteger(number.type()))
        return otherPrecision(number);
    const ExactNumber exact = exactNumber(number);
    switch (type) {
    case UaValue::SByte:
        return exactValue<qint8>(exact);
    case UaValue::Int16:
        return exactValue<qint16>(exact);
    case UaValue::Int32:
        return exactValue<qint32>(exact);
    case UaValue::Int64:
        return exactValue<qint64>(exact);
    case UaValue::Byte:
        return exactValue<quint8>(exact);
    case UaValue::UInt16:
        return exactValue<quint16>(exact);
    case UaValue::UInt32:
        return exactValue<quint32>(exact);
    case UaValue::UInt64:
        return exactValue<quint64>(exact);
    case UaValue::Float:
        return exactValue<float>(exact);
    case UaValue::Double:
        return exactValue<double>(exact);
    default: // an enumeration: its numbers are no quantities
        return {};
    }
}

// --- Names of numbers ---

/// What the numbers of an enumeration, or the bits of an option set, stand for.
QList<EnumEntry> entriesOf(const UaNodeId &dataTypeId)
{
    const UaDataType *type = UaDataType::findDataType(dataTypeId);
    // A type that is not loaded has no entries, which keepsNames() takes as no names to compare.
    return type ? Enumerations::entries(type) : QList<EnumEntry>();
}

QList<qint64> numbersIn(const UaValue &value, bool asBits)
{
    QList<qint64> numbers;
    const QList<UaValue> elements = value.arrayType() == UaValue::Array
        ? ArrayElements::split(value, value.type())
        : QList{ value };
    for (const UaValue &element : elements) {
        if (!asBits)
            numbers.append(element.getInt64());
        for (int bit = 0; asBits && bit < 64; ++bit) {
            // The shift binds tighter than the &, so this tests one bit at a time: the value 5
            // gives the numbers 0 and 2.
            if (element.getUInt64() >> bit & 1)
                numbers.append(bit);
        }
    }
    return numbers;
}

/// Whether each number stands for the same under both types.
bool keepsNames(const UaValue &value, const UaNodeId &formerTypeId, const UaNodeId &typeId)
{
    // Numbers keep their names under the same type or a supertype. A former type that is not
    // loaded cannot contradict.
    if (formerTypeId == typeId || !ZuVideNode::findNode(formerTypeId)
        || ZuVideNode::isTypeOrSubtype(formerTypeId, typeId))
        return true;
    const QList<EnumEntry> entries = entriesOf(typeId);
    if (entries.isEmpty())
        return true;
    if (!isInteger(value.type())) // an option set that is a structure
        return ZuVideNode::isTypeOrSubtype(typeId, formerTypeId);

    const QList<EnumEntry> formerEntries = entriesOf(formerTypeId);
    // Without former names, a plain number becomes an entry only if it needs no conversion: an
    // Int32 may become one of an enumeration, an Int16 may not.
    if (formerEntries.isEmpty() && !valueFits(value, typeId, anyRank))
        return false;
    const QList<qint64> numbers = numbersIn(value, !ComplexDataUtils::isEnum(typeId));
    // A number needs an entry in the new type, with the same name as before if the former type has
    // entries. If 2 was "Closed" and is now "Open", the value is not kept. An option set without
    // any bit set passes.
    return std::ranges::all_of(numbers, [&](qint64 number) {
        const auto now = std::ranges::find(entries, number, &EnumEntry::value);
        const auto before = std::ranges::find(formerEntries, number, &EnumEntry::value);
        return now != entries.end()
            && (formerEntries.isEmpty()
                || (before != formerEntries.end() && before->name.text() == now->name.text()));
    });
}

// --- Any value ---

/// Null for a type that only a value which fits already can have.
UaValue::ValueType typeToCarryTo(const UaNodeId &dataTypeId)
{
    // Integer and UInteger are abstract, so the widest concrete type of the same sign stands in
    // for them.
    if (dataTypeId == BaseNodeId::Integer)
        return UaValue::Int64;
    return dataTypeId == BaseNodeId::UInteger ? UaValue::UInt64
                                              : ComplexDataUtils::valueTypeFromDataType(dataTypeId);
}

UaValue carriedElement(const UaValue &element, UaValue::ValueType type)
{
    // A structure passes unchanged here, even one of another data type; the last valueFits() in
    // carriedValue() sorts it out.
    if (element.type() == type)
        return element;
    if (isNumber(element.type()) && isNumber(type))
        return carriedNumber(element, type);
    if (element.type() == UaValue::String && type == UaValue::LocalizedText)
        return UaValue(UaLocalizedText(element.getString(), {}));
    // Only the text goes on, as a String has no place for a locale.
    if (element.type() == UaValue::LocalizedText && type == UaValue::String)
        return UaValue(element.localizedText().text());
    return {};
}

} // namespace

UaValue asEntries(const UaValue &value, const UaNodeId &dataTypeId)
{
    if (value.type() != UaValue::Int32 || !ComplexDataUtils::isEnum(dataTypeId))
        return value;
    UaValue entries;
    if (value.arrayType() == UaValue::Array)
        entries.toListOfEnumerations(value.listOfInt32());
    else
        entries.toEnumeration(value.getInt());
    return entries;
}

UaValue carriedValue(const UaValue &value, const UaNodeId &formerDataTypeId,
                     const UaNodeId &dataTypeId, int valueRank)
{
    // The names are asked before the fit, because an entry of one enumeration fits any other by
    // its type, yet may stand for something else there.
    if (value.type() == UaValue::Null || !keepsNames(value, formerDataTypeId, dataTypeId))
        return {};
    if (valueFits(value, dataTypeId, valueRank))
        return asEntries(value, dataTypeId);

    const bool wasList = value.arrayType() == UaValue::Array;
    // Rank 0 or more makes a list and -1 a scalar; -2 and -3 keep the form that the value had.
    const bool isList = valueRank >= 0 || (valueRank != rankOfScalar && wasList);
    QList<UaValue> elements = wasList ? ArrayElements::split(value, value.type()) : QList{ value };
    // A list becomes a scalar only with exactly one element: [7] gives 7, while [7, 8] and [] give
    // Null.
    if (!isList && elements.size() != 1)
        return {};
    const bool fitsAsElement = std::ranges::all_of(elements, [&dataTypeId](const UaValue &element) {
        return valueFits(element, dataTypeId, rankOfScalar);
    });
    // If the elements fit one by one, only the rank was wrong and they keep their type, as an
    // Int16 does under Number. An empty list proves nothing about its type, so it gets that of the
    // new data type.
    const UaValue::ValueType type
        = fitsAsElement && !elements.isEmpty() ? value.type() : typeToCarryTo(dataTypeId);
    for (UaValue &element : elements) {
        element = carriedElement(element, type);
        if (element.type() == UaValue::Null)
            return {};
    }
    // A scalar 7 becomes the list [7] for rank 1.
    const UaValue carried = isList ? ArrayElements::join(elements, type) : elements.first();
    return valueFits(carried, dataTypeId, valueRank) ? asEntries(carried, dataTypeId) : UaValue();
}

void carryValue(ZuVideNode *variable, const UaValue &value, const UaNodeId &formerDataTypeId,
                const UaValue &otherwise)
{
    // The new data type and rank are read from the variable, so they must be set before, and the
    // value must have been fetched before that.
    const UaValue carried
        = carriedValue(value, formerDataTypeId, variable->dataTypeId(), variable->valueRank());
    // A value that was null already is set without a line in the output, as nothing is lost.
    if (carried.isNull() && !value.isNull())
        clearValue(variable, otherwise);
    else
        variable->setValue(carried);
}

void clearValue(ZuVideNode *variable, const UaValue &otherwise)
{
    variable->setValue(otherwise);
    Trace::writeLine(u"Value of node %1 (%2) is cleared."_s.arg(variable->browseName().name(),
                                                                variable->nodeId().toString()),
                     Trace::Info);
}
