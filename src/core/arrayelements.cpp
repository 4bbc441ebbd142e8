/*
 * Converts between an array value and a list of scalar values by way of one table,
 * withAccessors(), which pairs each value type with four member functions of UaValue. split() uses
 * the array getter and the scalar setter, join() the scalar getter and the array setter, so one
 * more case in the table serves both directions. For a type without a case the callback is not
 * run, and the result stays as it was constructed.
 */
#include "arrayelements.h"

#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/uastatuscode.h"

#include <type_traits>

namespace {

/// Calls the function with the accessors of the type: getter and setter of a scalar, then those of
/// an array.
template <typename Function>
void withAccessors(UaValue::ValueType type, Function call)
{
    using V = UaValue;
    // The accessors have other types in each case, so the callback must be a generic lambda whose
    // body compiles for every case.
    switch (type) {
    case V::Boolean:
        return call(&V::getBool, &V::setBool, &V::listOfBoolean, &V::toListOfBoolean);
    case V::ByteString:
        return call(&V::getByteString, &V::setByteString, &V::listOfByteString,
                    &V::toListOfByteString);
    case V::DateTime:
        return call(&V::dateTime, &V::toDateTime, &V::listOfDateTime, &V::toListOfDateTime);
    case V::Double:
        return call(&V::getDouble, &V::toDouble, &V::listOfDouble, &V::toListOfDouble);
    case V::Float:
        return call(&V::getFloat, &V::toFloat, &V::listOfFloat, &V::toListOfFloat);
    case V::Guid:
        return call(&V::guid, &V::toGuid, &V::listOfGuids, &V::toListOfGuids);
    case V::SByte:
        return call(&V::getInt8, &V::toInt8, &V::listOfSByte, &V::toListOfSByte);
    case V::Int16:
        return call(&V::getInt16, &V::toInt16, &V::listOfInt16, &V::toListOfInt16);
    case V::Int32:
        return call(&V::getInt32, &V::toInt32, &V::listOfInt32, &V::toListOfInt32);
    case V::Int64:
        return call(&V::getInt64, &V::toInt64, &V::listOfInt64, &V::toListOfInt64);
    case V::ExtensionObject:
        return call(&V::extensionObject, &V::toExtensionObject, &V::listOfExtensionObjects,
                    &V::toListOfExtensionObjects);
    case V::LocalizedText:
        return call(&V::localizedText, &V::toLocalizedText, &V::listOfLocalizedTexts,
                    &V::toListOfLocalizedTexts);
    case V::NodeId:
        return call(&V::nodeId, &V::toNodeId, &V::listOfNodeIds, &V::toListOfNodeIds);
    case V::QualifiedName:
        return call(&V::qualifiedName, &V::toQualifiedName, &V::listOfQualifiedNames,
                    &V::toListOfQualifiedNames);
    case V::StatusCode:
        return call(&V::statusCode, &V::toStatusCode, &V::listOfStatusCodes,
                    &V::toListOfStatusCodes);
    case V::String:
        // setString() is overloaded, and its bare address could not be deduced for an auto
        // parameter; qOverload picks the variant to use.
        return call(&V::getString, qOverload<const QString &>(&V::setString), &V::listOfString,
                    &V::toListOfString);
    case V::Byte:
        return call(&V::getUInt8, &V::toByte, &V::listOfByte, &V::toListOfByte);
    case V::UInt16:
        return call(&V::getUInt16, &V::toUInt16, &V::listOfUInt16, &V::toListOfUInt16);
    case V::UInt32:
        return call(&V::getUInt32, &V::toUInt32, &V::listOfUInt32, &V::toListOfUInt32);
    case V::UInt64:
        return call(&V::getUInt64, &V::toUInt64, &V::listOfUInt64, &V::toListOfUInt64);
    case V::Enumeration:
        // Enumerations share the getters of Int32; only the setters differ from that case.
        return call(&V::getInt32, &V::toEnumeration, &V::listOfInt32, &V::toListOfEnumerations);
    default:
        return;
    }
}

} // namespace

QList<UaValue> ArrayElements::split(const UaValue &array, UaValue::ValueType type)
{
    QList<UaValue> elements;
    withAccessors(type, [&](auto, auto setScalar, auto list, auto) {
        // emplace_back() returns the new, still default element, which the setter then fills: the
        // Int32 array 4, 7 becomes two scalars, 4 and 7, in the same order.
        for (const auto &content : (array.*list)())
            (elements.emplace_back().*setScalar)(content);
    });
    return elements;
}

UaValue ArrayElements::join(const QList<UaValue> &elements, UaValue::ValueType type)
{
    UaValue array;
    withAccessors(type, [&](auto scalar, auto, auto, auto setList) {
        // The element type follows from the getter's result, so a getter in the table has to
        // return by value, and its type has to fit the list that the array setter takes.
        QList<std::invoke_result_t<decltype(scalar), UaValue>> contents;
        contents.reserve(elements.size());
        // The elements are read with the getter of the given type, so the caller must pass
        // elements of that type. With no elements the array setter still runs, on an empty list.
        for (const UaValue &element : elements)
            contents.append((element.*scalar)());
        (array.*setList)(contents);
    });
    return array;
}
