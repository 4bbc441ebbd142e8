/*
 * Declares the writing side of serialization: one pure virtual call per value type, in a form for
 * a single value and one for a list, which a concrete encoder turns into its own format. An
 * object's encode() is handed the encoder and makes these calls field by field, as DaAbstractChild
 * does. AbstractDecoder has the matching reads and expects the fields in the order in which they
 * were written, so the order of calls in encode() is part of the format. The write calls return
 * nothing, so a caller learns of no failure through them.
 */
#pragma once

#include "core/iencoderdecoder.h"

#include <QByteArray>
#include <QDateTime>
#include <QList>
#include <QString>
#include <QStringList>
#include <QUuid>
#include <QVariant>

// Forward declarations are enough here, as the calls take these types only by reference, by
// pointer or as elements of a list. Code that makes or implements the calls needs the full
// headers.
class IEncodeable;
class QDomNode;
class UaExtensionObject;
class UaGenericValue;
class UaLocalizedText;
class UaNodeId;
class UaQualifiedName;
class UaStatusCode;
class UaUnion;

/// Writes the fields of an object one by one. Each call gets the field's name, which only the XML
/// form uses.
class AbstractEncoder : public IEncoderDecoder
{
public:
    // Virtual, so that a concrete encoder can be deleted through a pointer to this class.
    virtual ~AbstractEncoder() = default;

    // Writing states the current version, while AbstractDecoder answers EncodingVersion1 here and
    // keeps the version of the document it reads apart from that.
    [[nodiscard]] EncodingVersion encodingVersion() const override
    {
        return CurrentEncodingVersion;
    }
    [[nodiscard]] virtual EncodingType encodingType() const = 0;

    /// The XML namespace of the fields up to the matching popNamespace().
    virtual void pushNamespace(const QString &uri) = 0;
    // Each pushNamespace() needs one call of this, also where encode() returns early; otherwise
    // the fields that follow would land in the wrong namespace.
    virtual void popNamespace() = 0;

    virtual void writeVariant(const QString &name, const QVariant &value) = 0;
    virtual void writeBoolean(const QString &name, bool value) = 0;
    virtual void writeInt8(const QString &name, qint8 value) = 0;
    virtual void writeInt16(const QString &name, qint16 value) = 0;
    virtual void writeInt32(const QString &name, int value) = 0;
    // The value comes as a plain int, which does not tell its enumeration, so the id of the data
    // type goes along. The decoder's readEnumerated() asks for the id as well.
    virtual void writeEnumerated(const QString &name, int value, const UaNodeId &dataTypeId) = 0;
    virtual void writeInt64(const QString &name, qint64 value) = 0;
    virtual void writeUInt8(const QString &name, quint8 value) = 0;
    virtual void writeUInt16(const QString &name, quint16 value) = 0;
    virtual void writeUInt32(const QString &name, quint32 value) = 0;
    virtual void writeUInt64(const QString &name, quint64 value) = 0;
    virtual void writeDouble(const QString &name, double value) = 0;
    virtual void writeFloat(const QString &name, float value) = 0;
    virtual void writeString(const QString &name, const QString &value) = 0;
    virtual void writeByteString(const QString &name, const QByteArray &value) = 0;
    virtual void writeGuid(const QString &name, const QUuid &value) = 0;
    virtual void writeNodeId(const QString &name, const UaNodeId &value) = 0;
    virtual void writeQualifiedName(const QString &name, const UaQualifiedName &value) = 0;
    virtual void writeLocalizedText(const QString &name, const UaLocalizedText &value) = 0;
    virtual void writeDateTime(const QString &name, const QDateTime &value) = 0;
    virtual void writeStatusCode(const QString &name, const UaStatusCode &value) = 0;
    virtual void writeExtensionObject(const QString &name, const UaExtensionObject &value) = 0;
    virtual void writeGenericValue(const QString &name, const UaGenericValue &value) = 0;
    virtual void writeUnion(const QString &name, const UaUnion &value) = 0;
    // The object is const, as writing must not change it. AbstractDecoder has a ready body for its
    // counterpart, which just calls decode(); here each encoder has to supply its own.
    virtual void writeEncodeable(const QString &name, const IEncodeable *object) = 0;
    virtual void writeDomNode(const QString &name, const QDomNode &value) = 0;

    // The list forms get the whole list in one call, so an encoder knows the length before the
    // first element, and an empty list reaches it too.
    virtual void writeBooleanArray(const QString &name, const QList<bool> &values) = 0;
    virtual void writeInt8Array(const QString &name, const QList<qint8> &values) = 0;
    virtual void writeInt16Array(const QString &name, const QList<qint16> &values) = 0;
    virtual void writeInt32Array(const QString &name, const QList<int> &values) = 0;
    // One id serves for the whole list, so all elements have to be of the same enumeration.
    virtual void writeEnumeratedArray(const QString &name, const QList<int> &values,
                                      const UaNodeId &dataTypeId)
        = 0;
    virtual void writeInt64Array(const QString &name, const QList<qint64> &values) = 0;
    virtual void writeUInt8Array(const QString &name, const QList<quint8> &values) = 0;
    virtual void writeUInt16Array(const QString &name, const QList<quint16> &values) = 0;
    virtual void writeUInt32Array(const QString &name, const QList<quint32> &values) = 0;
    virtual void writeUInt64Array(const QString &name, const QList<quint64> &values) = 0;
    virtual void writeDoubleArray(const QString &name, const QList<double> &values) = 0;
    virtual void writeFloatArray(const QString &name, const QList<float> &values) = 0;
    virtual void writeStringArray(const QString &name, const QStringList &values) = 0;
    virtual void writeByteStringArray(const QString &name, const QList<QByteArray> &values) = 0;
    virtual void writeGuidArray(const QString &name, const QList<QUuid> &values) = 0;
    virtual void writeNodeIdArray(const QString &name, const QList<UaNodeId> &values) = 0;
    virtual void writeQualifiedNameArray(const QString &name, const QList<UaQualifiedName> &values)
        = 0;
    virtual void writeLocalizedTextArray(const QString &name, const QList<UaLocalizedText> &values)
        = 0;
    virtual void writeDateTimeArray(const QString &name, const QList<QDateTime> &values) = 0;
    virtual void writeStatusCodeArray(const QString &name, const QList<UaStatusCode> &values) = 0;
    virtual void writeExtensionObjectArray(const QString &name,
                                           const QList<UaExtensionObject> &values)
        = 0;
    // The values are all that is passed here, whereas readGenericValueArray() also wants the id of
    // the data type. The reading code must know that id from elsewhere.
    virtual void writeGenericValueArray(const QString &name, const QList<UaGenericValue> &values)
        = 0;
    virtual void writeUnionArray(const QString &name, const QList<UaUnion> &values) = 0;
    // The decoder's counterpart takes a constant list of pointers as well and so cannot add to it:
    // whoever reads must have created the objects, and thus know their number, beforehand.
    virtual void writeEncodeableArray(const QString &name, const QList<IEncodeable *> &objects) = 0;
    virtual void writeDomNodes(const QString &name, const QList<QDomNode> &values) = 0;

    /// The position that a user's id has in the file, indexed by the id; empty outside model files.
    [[nodiscard]] virtual QList<quint16> userMapping() const { return {}; }
    // The same for groups. If id 5 stands at position 2, entry 5 holds 2 here; the decoder's list
    // runs the other way, and its entry 2 holds 5.
    [[nodiscard]] virtual QList<quint16> groupMapping() const { return {}; }

protected:
    // Has to be spelled out, since the macro below declares a copy constructor and so suppresses
    // the implicit default one that derived encoders call.
    AbstractEncoder() = default;
    Q_DISABLE_COPY_MOVE(AbstractEncoder)
};
