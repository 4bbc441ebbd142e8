/*
 * Declares a value that carries its own type tag and array flag, for data whose type is known only
 * at run time. Methods whose names start with "to" store content and decide the type; the getters
 * convert without changing anything, so type() and arrayType() tell which getter fits. setString()
 * exists twice: with an argument it stores text, without one it returns text for display. encode()
 * and decode() carry the type, the array form and the content to and from a record.
 */
#pragma once

#include "core/iencodeable.h"
#include "core/sharedvalueptr.h"

#include <QByteArray>
#include <QDateTime>
#include <QList>
#include <QString>
#include <QStringList>
#include <QUuid>

// Declarations are enough because these types appear only in signatures and as template arguments;
// code that passes or receives one needs its own header.
class UaEUInformation;
class UaEnumValueType;
class UaExtensionObject;
class UaLocalizedText;
class UaNodeId;
class UaQualifiedName;
class UaRange;
class UaStatusCode;
class UaValuePrivate;

/// The OPC UA variant: a value of one of the built-in types, single or as an array.
class UaValue : public IEncodeable
{
public:
    /// Stored in model files. The types from XmlElement on hold nothing.
    enum ValueType : int {
        // encode() writes these numbers and decode() casts them back, so a number must keep its
        // meaning: if Int32 were moved, a stored 9 would be read as another type.
        Boolean = 0,
        ByteString = 1,
        // No constructor or setter gives this type; it comes from setValueType() or from a decoded
        // record.
        DataValue = 2,
        DateTime = 3,
        Double = 4,
        Float = 5,
        Guid = 6,
        SByte = 7,
        Int16 = 8,
        Int32 = 9,
        Int64 = 10,
        // Covers units, ranges and enum values too: they are wrapped in extension objects, so the
        // type alone does not tell them apart.
        ExtensionObject = 11,
        LocalizedText = 12,
        NodeId = 13,
        // Not zero: a zeroed type would mean Boolean, so code that needs an empty type must name
        // it, as decode() does.
        Null = 14,
        QualifiedName = 15,
        StatusCode = 16,
        String = 17,
        Byte = 18,
        UInt16 = 19,
        UInt32 = 20,
        UInt64 = 21,
        // Held as a plain int; the value carries no names for its choices.
        Enumeration = 22,
        XmlElement = 23,
        ExpandedNodeId = 24,
        DiagnosticInfo = 25,
        AnyValue = 26,
    };
    // A scalar Guid, node id or the like still sits in a list, with one element, so the length of
    // a list does not tell the form.
    enum ValueArrayType : int { Scalar = 0, Array = 1 };

    UaValue();
    // Explicit, like the constructors below that take content. The C++ type of the argument
    // decides the ValueType: UaValue(5) is an Int32 and UaValue(5.0) a Double.
    explicit UaValue(bool value);
    explicit UaValue(const QByteArray &value);
    explicit UaValue(const QDateTime &value);
    explicit UaValue(double value);
    explicit UaValue(float value);
    explicit UaValue(const QUuid &value);
    explicit UaValue(qint8 value);
    explicit UaValue(qint16 value);
    explicit UaValue(qint32 value);
    explicit UaValue(qint64 value);
    explicit UaValue(const UaLocalizedText &value);
    explicit UaValue(const UaNodeId &value);
    explicit UaValue(const UaQualifiedName &value);
    explicit UaValue(const UaStatusCode &value);
    // Takes text only as a QString; a plain literal is refused by the deleted overload below.
    explicit UaValue(const QString &value);
    explicit UaValue(quint8 value);
    explicit UaValue(quint16 value);
    explicit UaValue(quint32 value);
    explicit UaValue(quint64 value);
    explicit UaValue(const UaEUInformation &value);
    explicit UaValue(const UaRange &value);
    // Only these three lists have a constructor; for another array, make an empty value and call
    // its toListOf method.
    explicit UaValue(const QList<UaLocalizedText> &values);
    explicit UaValue(const QList<UaExtensionObject> &values);
    explicit UaValue(const QList<UaEnumValueType> &values);
    UaValue(const char *) = delete; // would become a Boolean
    UaValue(const UaValue &other);
    UaValue &operator=(const UaValue &other);
    ~UaValue() override;

    [[nodiscard]] ValueType type() const;
    /// A scalar gets the default content of its new type.
    void setValueType(ValueType type);
    [[nodiscard]] ValueArrayType arrayType() const;
    void setArrayType(ValueArrayType arrayType);
    /// 1 for a scalar.
    int arrayLength(bool *isArray = nullptr) const;
    /// "Int32", "ListOfInt32"
    [[nodiscard]] QString typeName() const;

    /// Also true for an extension object without a type.
    [[nodiscard]] bool isNull() const;
    void clear();
    // Compares the contents when the two values do not share their data.
    bool operator==(const UaValue &other) const;

    // Each setter gives the value that type; toEnumeration() alone leaves an array an array.
    void setBool(bool value);
    // Makes the value a scalar, so an array held before is replaced.
    void setByteString(const QByteArray &value);
    void toDateTime(const QDateTime &value);
    void toDouble(double value);
    void toFloat(float value);
    void toGuid(const QUuid &value);
    void toInt8(qint8 value);
    void toInt16(qint16 value);
    void toInt32(qint32 value);
    void toInt64(qint64 value);
    void toExtensionObject(const UaExtensionObject &value);
    void toEUInformation(const UaEUInformation &value);
    void toRange(const UaRange &value);
    void toLocalizedText(const UaLocalizedText &value);
    void toNodeId(const UaNodeId &value);
    void toQualifiedName(const UaQualifiedName &value);
    void toStatusCode(const UaStatusCode &value);
    void setString(const QString &value);
    void toByte(quint8 value);
    void toUInt16(quint16 value);
    void toUInt32(quint32 value);
    void toUInt64(quint64 value);
    void toEnumeration(int value);

    void toListOfBoolean(const QList<bool> &values);
    void toListOfByteString(const QList<QByteArray> &values);
    void toListOfDateTime(const QList<QDateTime> &values);
    void toListOfDouble(const QList<double> &values);
    void toListOfFloat(const QList<float> &values);
    void toListOfGuids(const QList<QUuid> &values);
    void toListOfSByte(const QList<qint8> &values);
    void toListOfInt16(const QList<qint16> &values);
    void toListOfInt32(const QList<qint32> &values);
    void toListOfInt64(const QList<qint64> &values);
    void toListOfExtensionObjects(const QList<UaExtensionObject> &values);
    void toListOfEnumValues(const QList<UaEnumValueType> &values);
    void toListOfLocalizedTexts(const QList<UaLocalizedText> &values);
    void toListOfNodeIds(const QList<UaNodeId> &values);
    void toListOfQualifiedNames(const QList<UaQualifiedName> &values);
    void toListOfStatusCodes(const QList<UaStatusCode> &values);
    void toListOfString(const QStringList &values);
    void toListOfStrings(const QStringList &values) { toListOfString(values); }
    void toListOfByte(const QList<quint8> &values);
    void toListOfUInt16(const QList<quint16> &values);
    void toListOfUInt32(const QList<quint32> &values);
    void toListOfUInt64(const QList<quint64> &values);
    void toListOfEnumerations(const QList<int> &values);

    // The content converted to the asked type; what does not fit gives 0, false or an empty value.
    [[nodiscard]] bool boolean() const;
    [[nodiscard]] bool getBool() const { return boolean(); }
    [[nodiscard]] QByteArray getByteString() const;
    [[nodiscard]] QDateTime dateTime() const;
    [[nodiscard]] double getDouble() const;
    [[nodiscard]] float getFloat() const;
    [[nodiscard]] QString getString() const;
    [[nodiscard]] qint8 getInt8() const;
    [[nodiscard]] qint16 getInt16() const;
    [[nodiscard]] qint32 getInt32() const;
    [[nodiscard]] int getInt() const { return getInt32(); }
    [[nodiscard]] qint64 getInt64() const;
    [[nodiscard]] quint8 getUInt8() const;
    [[nodiscard]] quint16 getUInt16() const;
    [[nodiscard]] quint32 getUInt32() const;
    [[nodiscard]] quint32 getUInt() const { return getUInt32(); }
    [[nodiscard]] quint64 getUInt64() const;
    [[nodiscard]] QUuid guid() const;
    [[nodiscard]] UaNodeId nodeId() const;
    [[nodiscard]] UaLocalizedText localizedText() const;
    [[nodiscard]] UaQualifiedName qualifiedName() const;
    [[nodiscard]] UaStatusCode statusCode() const;
    [[nodiscard]] UaExtensionObject extensionObject() const;
    [[nodiscard]] UaEUInformation getEUInformation() const;
    [[nodiscard]] UaRange getRange() const;

    // Built anew on each call from the stored variants, like the number lists below; keep the
    // result instead of calling again inside a loop.
    [[nodiscard]] QList<bool> listOfBoolean() const;
    [[nodiscard]] QList<QByteArray> listOfByteString() const;
    [[nodiscard]] QList<QDateTime> listOfDateTime() const;
    [[nodiscard]] QList<double> listOfDouble() const;
    [[nodiscard]] QList<float> listOfFloat() const;
    [[nodiscard]] QStringList listOfString() const;
    [[nodiscard]] QList<qint8> listOfSByte() const;
    [[nodiscard]] QList<qint16> listOfInt16() const;
    [[nodiscard]] QList<qint32> listOfInt32() const;
    [[nodiscard]] QList<qint64> listOfInt64() const;
    [[nodiscard]] QList<quint8> listOfByte() const;
    [[nodiscard]] QList<quint16> listOfUInt16() const;
    [[nodiscard]] QList<quint32> listOfUInt32() const;
    [[nodiscard]] QList<quint64> listOfUInt64() const;
    [[nodiscard]] QList<UaEnumValueType> listOfEnumValues() const;
    // Constant lists: a loop over one copies nothing.
    [[nodiscard]] const QList<QUuid> listOfGuids() const;
    [[nodiscard]] const QList<UaNodeId> listOfNodeIds() const;
    [[nodiscard]] const QList<UaLocalizedText> listOfLocalizedTexts() const;
    [[nodiscard]] const QList<UaQualifiedName> listOfQualifiedNames() const;
    [[nodiscard]] const QList<UaStatusCode> listOfStatusCodes() const;
    [[nodiscard]] const QList<UaExtensionObject> listOfExtensionObjects() const;

    /// The value as one line for the user: "Array" for an array.
    [[nodiscard]] QString setString() const;

    // Writes type, array form and content in the order in which decode() reads them.
    void encode(AbstractEncoder *encoder) const override;
    // Replaces the whole value, type included; what it held before plays no part.
    void decode(AbstractDecoder *decoder) override;

private:
    // Copying a value copies this handle. Reads go straight through it, but a write has to take
    // the pointer from detached(), or it could change other values that share the data.
    SharedValuePtr<UaValuePrivate> m_pPrivate;
};
