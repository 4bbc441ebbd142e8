/*
 * Decides whether two values are the same, with NaN equal to itself also within lists, ranges,
 * generic structures and unions. The two isSameValue() overloads branch on the type: floating
 * point numbers end in isSameNumber(), extension objects in isSameObject(), which calls back into
 * isSameValue() for nested values. Other types use their own ==.
 */
#include "samevalue.h"

#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uarange.h"
#include "core/uaunion.h"
#include "core/uavalue.h"

#include <QVariant>

#include <algorithm>
#include <cmath>

namespace {

bool isSameNumber(double first, double second)
{
    // There is no tolerance: 0.1 + 0.2 differs from 0.3, while 0.0 and -0.0 are the same.
    return first == second || (std::isnan(first) && std::isnan(second));
}

template <typename T>
bool areSameValues(const QList<T> &first, const QList<T> &second)
{
    return std::ranges::equal(first, second,
                              [](const T &one, const T &other) { return isSameValue(one, other); });
}

bool isSameObject(const UaExtensionObject &first, const UaExtensionObject &second)
{
    // The types must agree first, because the accessors below are chosen by the type of the first
    // object only.
    if (first.type() != second.type() || first.identifier() != second.identifier())
        return false;
    switch (first.type()) {
    case UaExtensionObject::Range:
        return isSameNumber(first.range().low(), second.range().low())
            && isSameNumber(first.range().high(), second.range().high());
    case UaExtensionObject::GenericValue:
        return areSameValues(first.genericeValue().values(), second.genericeValue().values());
    case UaExtensionObject::Union:
        // The chosen field counts as well: 5 in one field is not the same as 5 in another.
        return first.genericUnion().field() == second.genericUnion().field()
            && isSameValue(first.genericUnion().value(), second.genericUnion().value());
    default:
        return first == second;
    }
}

} // namespace

bool isSameValue(const UaValue &first, const UaValue &second)
{
    // A scalar 5 and an array with the single element 5 are different.
    if (first.type() != second.type() || first.arrayType() != second.arrayType())
        return false;
    switch (first.type()) {
    case UaValue::Double:
    case UaValue::Float:
        return first.arrayType() == UaValue::Scalar
            ? isSameNumber(first.getDouble(), second.getDouble())
            : std::ranges::equal(first.listOfDouble(), second.listOfDouble(), isSameNumber);
    case UaValue::ExtensionObject:
        // Scalars come through here too, so this relies on the list holding the single object.
        return std::ranges::equal(first.listOfExtensionObjects(), second.listOfExtensionObjects(),
                                  isSameObject);
    default:
        return first == second;
    }
}

bool isSameValue(const QVariant &first, const QVariant &second)
{
    // QVariant's == converts between numeric types, so int 1 and double 1.0 are the same.
    if (first.metaType() != second.metaType())
        return first == second;
    // The id of a registered type is no compile-time constant, so this can't be a case of the
    // switch below.
    if (first.metaType() == QMetaType::fromType<UaValue>())
        return isSameValue(first.value<UaValue>(), second.value<UaValue>());
    switch (first.typeId()) {
    case QMetaType::Double:
    case QMetaType::Float:
        return isSameNumber(first.toDouble(), second.toDouble());
    case QMetaType::QVariantList:
        return areSameValues(first.toList(), second.toList());
    default:
        return first == second;
    }
}
