/*
 * Turns values into texts and texts into values through one table of function pointers for each
 * supported type. ValueText::of() picks the table, and formOf() fills it from the C++ type and the
 * matching UaValue members. All reading goes through fromText(): isValid() returns its flag, while
 * scalar() and array() drop the flag and take the value as it is. So a caller has to ask isValid()
 * first where wrong text must not become a value.
 */
#include "valuetext.h"

#include "core/textforms.h"

#include <type_traits>
#include <utility>

using namespace Qt::StringLiterals;

template <typename T>
static QString toText(const T &value)
{
    // The 8-bit integers end in QString::number(), which promotes them to int: 65 becomes "65" and
    // not "A".
    if constexpr (std::is_same_v<T, QString>)
        return value;
    else if constexpr (std::is_same_v<T, bool>)
        return TextForms::fromBool(value);
    else if constexpr (std::is_floating_point_v<T>)
        return TextForms::fromNumber(value);
    else
        return QString::number(value);
}

template <typename T, typename Wide>
static std::pair<T, bool> narrowed(Wide number, bool isNumber)
{
    // For quint8, "300" gives 44 and false. A text of "-1" is already refused by toULongLong(), so
    // it gives 0 and false.
    return { T(number), isNumber && std::in_range<T>(number) };
}

/// The value, and whether the text is valid.
template <typename T>
static std::pair<T, bool> fromText(const QString &text)
{
    bool ok = false;
    if constexpr (std::is_same_v<T, QString>) {
        return { text, true };
    } else if constexpr (std::is_same_v<T, bool>) {
        // The case counts: "True" is not valid, and reads as false.
        return { text == "true"_L1, text == "true"_L1 || text == "false"_L1 };
    } else if constexpr (std::is_same_v<T, float>) {
        // QString::toFloat() refuses the common text of the largest one, 3.4028235e38.
        const double number = text.toDouble(&ok);
        const auto value = float(number);
        // A number may neither overflow to infinity nor shrink to zero on its way to float: "1e39"
        // and "1e-50" are refused, while "inf" and "0" pass.
        return { value, ok && qIsInf(value) == qIsInf(number) && (value == 0) == (number == 0) };
    } else if constexpr (std::is_same_v<T, double>) {
        return { text.toDouble(&ok), ok };
    } else if constexpr (std::is_signed_v<T>) {
        const qint64 number = text.toLongLong(&ok);
        return narrowed<T>(number, ok);
    } else {
        const quint64 number = text.toULongLong(&ok);
        return narrowed<T>(number, ok);
    }
}

template <typename T, auto getScalar, auto getList, auto setList>
static const ValueText *formOf()
{
    // The lambdas capture nothing and so become plain function pointers. The object is static, so
    // callers may keep the pointer and never delete it.
    static constexpr ValueText s_form{
        .isValid = [](const QString &text) { return fromText<T>(text).second; },
        .texts =
            [](const UaValue &value) {
                if (value.arrayType() == UaValue::Scalar)
                    return QStringList(toText<T>((value.*getScalar)()));
                QStringList texts;
                for (const T &element : (value.*getList)())
                    texts.append(toText(element));
                return texts;
            },
        .scalar = [](const QString &text) { return UaValue(fromText<T>(text).first); },
        .array =
            [](const QStringList &texts) {
                QList<T> elements;
                for (const QString &text : texts)
                    elements.append(fromText<T>(text).first);
                UaValue value;
                (value.*setList)(elements);
                return value;
            },
    };
    return &s_form;
}

const ValueText *ValueText::of(UaValue::ValueType type)
{
    using V = UaValue;
    // The first argument has to be the exact C++ type of the value: it sets the range that is
    // checked and the UaValue constructor that scalar() calls.
    switch (type) {
    case V::Boolean:
        return formOf<bool, &V::boolean, &V::listOfBoolean, &V::toListOfBoolean>();
    case V::Double:
        return formOf<double, &V::getDouble, &V::listOfDouble, &V::toListOfDouble>();
    case V::Float:
        return formOf<float, &V::getFloat, &V::listOfFloat, &V::toListOfFloat>();
    case V::SByte:
        return formOf<qint8, &V::getInt8, &V::listOfSByte, &V::toListOfSByte>();
    case V::Int16:
        return formOf<qint16, &V::getInt16, &V::listOfInt16, &V::toListOfInt16>();
    case V::Int32:
        return formOf<qint32, &V::getInt32, &V::listOfInt32, &V::toListOfInt32>();
    case V::Int64:
        return formOf<qint64, &V::getInt64, &V::listOfInt64, &V::toListOfInt64>();
    case V::Byte:
        return formOf<quint8, &V::getUInt8, &V::listOfByte, &V::toListOfByte>();
    case V::UInt16:
        return formOf<quint16, &V::getUInt16, &V::listOfUInt16, &V::toListOfUInt16>();
    case V::UInt32:
        return formOf<quint32, &V::getUInt32, &V::listOfUInt32, &V::toListOfUInt32>();
    case V::UInt64:
        return formOf<quint64, &V::getUInt64, &V::listOfUInt64, &V::toListOfUInt64>();
    case V::String:
        return formOf<QString, &V::getString, &V::listOfString, &V::toListOfString>();
    default:
        return nullptr;
    }
}
