/*
 * Declares an encoder that appends to a stream of its caller. Its public write methods override
 * those of AbstractEncoder, so an object can encode itself without knowing which form it is
 * written in. The private part holds what they share: the translation of namespace indexes, the
 * loop over arrays and the nesting of bodies. A caller sets the highest namespace before the first
 * write and fetches the namespace mapping after the last one.
 */
#pragma once

#include "core/abstractencoder.h"

class QDataStream;
class UaAbstractGenericValue;

/// Writes objects in the compact big-endian form of binary model files and of the byte strings
/// inside them. Field names are left out.
class BinaryEncoder : public AbstractEncoder
{
public:
    /// The position of a loaded namespace index in the mapping is the index that gets written. The
    /// stream stays the caller's.
    BinaryEncoder(QDataStream *stream, const QList<quint16> &namespaceMapping);

    /// Writes the header of a model file.
    virtual void initialize();

    /// The value as the body of an extension object. The mapping gets the namespaces that it lacks.
    [[nodiscard]] static QByteArray bodyOf(const UaAbstractGenericValue &value,
                                           QList<quint16> &namespaceMapping,
                                           quint16 highestNamespace = AnyNamespace);

    /// Grows while NodeIds and names of further namespaces are written.
    [[nodiscard]] QList<quint16> namespaceMapping() const { return m_lstNamespaceMapping; }
    /// A model file knows no namespace above its own: what refers to one is written without it.
    void setHighestNamespace(quint16 namespaceIndex) { m_iHighestNamespace = namespaceIndex; }

    // The encoder keeps the user and group mappings but doesn't use them in its own write methods.
    // They are there for objects that ask for them while they encode themselves, so they must be
    // set before such an object is written. The encoder made by bodyOf() starts with empty ones.
    void setUserMapping(const QList<quint16> &mapping) { m_lstUserMapping = mapping; }
    void setGroupMapping(const QList<quint16> &mapping) { m_lstGroupMapping = mapping; }
    [[nodiscard]] QList<quint16> userMapping() const override { return m_lstUserMapping; }
    [[nodiscard]] QList<quint16> groupMapping() const override { return m_lstGroupMapping; }

    // Lets objects choose their fields by the form, and is also the third number of the file
    // header.
    [[nodiscard]] EncodingType encodingType() const override { return BinaryEncoding; }
    // Namespaces appear in the stream as numbers and not as URIs in scope, so there is nothing to
    // open or close.
    void pushNamespace(const QString & /*uri*/) override {}
    void popNamespace() override {}

    // The one value that carries its own type code; for the other plain values a reader must know
    // the type beforehand.
    void writeVariant(const QString &name, const QVariant &value) override;
    void writeBoolean(const QString &name, bool value) override;
    void writeInt8(const QString &name, qint8 value) override;
    void writeInt16(const QString &name, qint16 value) override;
    void writeInt32(const QString &name, int value) override;
    void writeEnumerated(const QString &name, int value, const UaNodeId &dataTypeId) override;
    void writeInt64(const QString &name, qint64 value) override;
    void writeUInt8(const QString &name, quint8 value) override;
    void writeUInt16(const QString &name, quint16 value) override;
    void writeUInt32(const QString &name, quint32 value) override;
    void writeUInt64(const QString &name, quint64 value) override;
    void writeDouble(const QString &name, double value) override;
    void writeFloat(const QString &name, float value) override;
    void writeString(const QString &name, const QString &value) override;
    void writeByteString(const QString &name, const QByteArray &value) override;
    void writeGuid(const QString &name, const QUuid &value) override;
    // May add a namespace to the mapping, as may qualified names and whatever contains either of
    // them.
    void writeNodeId(const QString &name, const UaNodeId &value) override;
    void writeQualifiedName(const QString &name, const UaQualifiedName &value) override;
    void writeLocalizedText(const QString &name, const UaLocalizedText &value) override;
    // Nine bytes: four for the day, four for the time and one for the kind of time. Zones and
    // offsets are lost, but the moment in time is kept.
    void writeDateTime(const QString &name, const QDateTime &value) override;
    void writeStatusCode(const QString &name, const UaStatusCode &value) override;
    void writeExtensionObject(const QString &name, const UaExtensionObject &value) override;
    void writeGenericValue(const QString &name, const UaGenericValue &value) override;
    void writeUnion(const QString &name, const UaUnion &value) override;
    // Takes the object by pointer and calls its encode() at once; the encoder doesn't keep the
    // pointer.
    void writeEncodeable(const QString &name, const IEncodeable *object) override;
    void writeDomNode(const QString &name, const QDomNode &value) override;
    void writeBooleanArray(const QString &name, const QList<bool> &values) override;
    void writeInt8Array(const QString &name, const QList<qint8> &values) override;
    void writeInt16Array(const QString &name, const QList<qint16> &values) override;
    void writeInt32Array(const QString &name, const QList<int> &values) override;
    void writeEnumeratedArray(const QString &name, const QList<int> &values,
                              const UaNodeId &dataTypeId) override;
    void writeInt64Array(const QString &name, const QList<qint64> &values) override;
    void writeUInt8Array(const QString &name, const QList<quint8> &values) override;
    void writeUInt16Array(const QString &name, const QList<quint16> &values) override;
    void writeUInt32Array(const QString &name, const QList<quint32> &values) override;
    void writeUInt64Array(const QString &name, const QList<quint64> &values) override;
    void writeDoubleArray(const QString &name, const QList<double> &values) override;
    void writeFloatArray(const QString &name, const QList<float> &values) override;
    // Differs from the other arrays: its elements don't have the form that writeString() gives a
    // single text.
    void writeStringArray(const QString &name, const QStringList &values) override;
    void writeByteStringArray(const QString &name, const QList<QByteArray> &values) override;
    void writeGuidArray(const QString &name, const QList<QUuid> &values) override;
    void writeNodeIdArray(const QString &name, const QList<UaNodeId> &values) override;
    void writeQualifiedNameArray(const QString &name,
                                 const QList<UaQualifiedName> &values) override;
    void writeLocalizedTextArray(const QString &name,
                                 const QList<UaLocalizedText> &values) override;
    void writeDateTimeArray(const QString &name, const QList<QDateTime> &values) override;
    void writeStatusCodeArray(const QString &name, const QList<UaStatusCode> &values) override;
    void writeExtensionObjectArray(const QString &name,
                                   const QList<UaExtensionObject> &values) override;
    void writeGenericValueArray(const QString &name, const QList<UaGenericValue> &values) override;
    void writeUnionArray(const QString &name, const QList<UaUnion> &values) override;
    // The objects stay the caller's, and none of the pointers may be null.
    void writeEncodeableArray(const QString &name, const QList<IEncodeable *> &objects) override;
    void writeDomNodes(const QString &name, const QList<QDomNode> &values) override;

private:
    // The largest quint16, so that the comparison with the highest namespace holds for every index
    // and nothing is left out.
    static constexpr quint16 AnyNamespace = 0xFFFF;

    // Defined in the source file, so it can be used just there. The method passed in must accept a
    // name and one element.
    template <typename T, typename Write>
    void writeArray(const QList<T> &values, Write write);
    void writeBody(const UaAbstractGenericValue &value);
    [[nodiscard]] bool isKnown(quint16 namespaceIndex) const;
    // Changes the mapping, so it may be called only for an index that really gets written;
    // otherwise the mapping names a namespace that the stream doesn't use.
    [[nodiscard]] quint16 addNamespaceIndex(quint16 namespaceIndex);
    [[nodiscard]] UaNodeId storedId(const UaNodeId &id);
    [[nodiscard]] quint16 storedIndex(const UaQualifiedName &name);

    // Not owned: the stream must outlive the encoder.
    QDataStream *m_pStream;
    // The value is the loaded index and the position is the stored one. Reordering or removing
    // entries would change the meaning of ids already written.
    QList<quint16> m_lstNamespaceMapping;
    // Starts without a limit, which suits byte strings that may refer to any loaded model.
    quint16 m_iHighestNamespace = AnyNamespace;
    QList<quint16> m_lstUserMapping;
    QList<quint16> m_lstGroupMapping;
};
