/*
 * Lets objects decode themselves from binary data through the AbstractDecoder interface, without
 * knowing the format. A caller creates the decoder on a reader, calls initialize() when the data
 * start with a file header, sets the namespace list and then reads in the order of writing.
 * Failures are remembered, not thrown, so many reads can be made in a row and status() asked once
 * at the end. The private templates do the common work; they are defined in the source file, so
 * only code there can use them.
 */
#pragma once

#include "core/abstractdecoder.h"
#include "modelfiles/bytereader.h"

/// Reads what BinaryEncoder wrote. After the first failed read nothing more is read.
class BinaryDecoder : public AbstractDecoder
{
public:
    /// The reader stays the caller's.
    explicit BinaryDecoder(ByteReader *reader)
        : m_pReader(reader)
    {}

    /// Reads the header of a model file; false when this program can't read such a file.
    virtual bool initialize();
    /// After that: whether a later version of the program wrote the file.
    [[nodiscard]] bool isOfLaterVersion() const;

    /// The loaded namespace index for each one that the data holds.
    void setNamespaceList(const QList<quint16> &namespaces) { m_lstNamespaces = namespaces; }
    // Both mappings are merely kept for whoever asks for them through the getters below. Unlike
    // the namespace list, no read method here applies them, so they have to be set before an
    // object that needs them is decoded.
    void setUserMapping(const QList<quint16> &mapping) { m_lstUserMapping = mapping; }
    void setGroupMapping(const QList<quint16> &mapping) { m_lstGroupMapping = mapping; }
    [[nodiscard]] QList<quint16> userMapping() const override { return m_lstUserMapping; }
    [[nodiscard]] QList<quint16> groupMapping() const override { return m_lstGroupMapping; }

    // Gives ReadCorruptData for faults that the decoder found, otherwise the reader's status.
    // Anything but Ok stops further reading.
    [[nodiscard]] QDataStream::Status status() const;
    [[nodiscard]] EncodingType encodingType() const override { return BinaryEncoding; }
    // Names play no part in this format, so there is nothing that a namespace URI could qualify.
    void pushNamespace(const QString & /*uri*/) override {}
    void popNamespace() override {}

    // The position in the data alone decides what these methods get, so a call that is left out or
    // misplaced makes later ones read the wrong bytes. The result tells whether reading still
    // works, not just whether this one value was read.
    bool readVariant(const QString &name, QVariant &value) override;
    bool readBoolean(const QString &name, bool &value) override;
    bool readInt8(const QString &name, qint8 &value) override;
    bool readInt16(const QString &name, qint16 &value) override;
    bool readInt32(const QString &name, int &value) override;
    bool readEnumerated(const QString &name, int &value, const UaNodeId &dataTypeId) override;
    bool readInt64(const QString &name, qint64 &value) override;
    bool readUInt8(const QString &name, quint8 &value) override;
    bool readUInt16(const QString &name, quint16 &value) override;
    bool readUInt32(const QString &name, quint32 &value) override;
    bool readUInt64(const QString &name, quint64 &value) override;
    bool readDouble(const QString &name, double &value) override;
    bool readFloat(const QString &name, float &value) override;
    bool readString(const QString &name, QString &value) override;
    bool readByteString(const QString &name, QByteArray &value) override;
    bool readGuid(const QString &name, QUuid &value) override;
    bool readNodeId(const QString &name, UaNodeId &value) override;
    bool readQualifiedName(const QString &name, UaQualifiedName &value) override;
    bool readLocalizedText(const QString &name, UaLocalizedText &value) override;
    bool readDateTime(const QString &name, QDateTime &value) override;
    bool readStatusCode(const QString &name, UaStatusCode &value) override;
    bool readExtensionObject(const QString &name, UaExtensionObject &value) override;
    bool readGenericValue(const QString &name, UaGenericValue &value) override;
    bool readUnion(const QString &name, UaUnion &value) override;
    bool readEncodeable(const QString &name, IEncodeable *object) override;
    bool readDomNode(const QString &name, QDomNode &value) override;
    // Arrays of Booleans, numbers, enumerated values, strings and byte strings replace what the
    // list holds; the others append to it. Who reuses a list for those has to clear it first.
    bool readBooleanArray(const QString &name, QList<bool> &values) override;
    bool readInt8Array(const QString &name, QList<qint8> &values) override;
    bool readInt16Array(const QString &name, QList<qint16> &values) override;
    bool readInt32Array(const QString &name, QList<int> &values) override;
    bool readEnumeratedArray(const QString &name, QList<int> &values,
                             const UaNodeId &dataTypeId) override;
    bool readInt64Array(const QString &name, QList<qint64> &values) override;
    bool readUInt8Array(const QString &name, QList<quint8> &values) override;
    bool readUInt16Array(const QString &name, QList<quint16> &values) override;
    bool readUInt32Array(const QString &name, QList<quint32> &values) override;
    bool readUInt64Array(const QString &name, QList<quint64> &values) override;
    bool readDoubleArray(const QString &name, QList<double> &values) override;
    bool readFloatArray(const QString &name, QList<float> &values) override;
    bool readStringArray(const QString &name, QStringList &values) override;
    bool readByteStringArray(const QString &name, QList<QByteArray> &values) override;
    bool readGuidArray(const QString &name, QList<QUuid> &values) override;
    bool readNodeIdArray(const QString &name, QList<UaNodeId> &values) override;
    bool readQualifiedNameArray(const QString &name, QList<UaQualifiedName> &values) override;
    bool readLocalizedTextArray(const QString &name, QList<UaLocalizedText> &values) override;
    bool readDateTimeArray(const QString &name, QList<QDateTime> &values) override;
    bool readStatusCodeArray(const QString &name, QList<UaStatusCode> &values) override;
    bool readExtensionObjectArray(const QString &name, QList<UaExtensionObject> &values) override;
    // The data type is given to each element before it is decoded.
    bool readGenericValueArray(const QString &name, QList<UaGenericValue> &values,
                               const UaNodeId &dataTypeId) override;
    bool readUnionArray(const QString &name, QList<UaUnion> &values,
                        const UaNodeId &dataTypeId) override;
    bool readEncodeableArray(const QString &name, const QList<IEncodeable *> &objects) override;
    bool readDomNodes(const QString &name, QList<QDomNode> &values) override;

private:
    // The method that reads one element. Only those with exactly these two parameters fit.
    template <typename T>
    using Read = bool (BinaryDecoder::*)(const QString &name, T &value);

    // Asked before each access to the reader, which is what keeps a failed decoder from reading
    // on.
    [[nodiscard]] bool isGood() const { return status() == QDataStream::Ok; }
    // Returns an empty value after a failure, while readPlain() leaves the caller's variable alone
    // and returns the state.
    template <typename T>
    T readValue();
    template <typename T>
    bool readPlain(T &value);
    // Elements start as copies of the last argument, which matters for types that need something
    // set before they are read.
    template <typename T>
    bool readArray(QList<T> &values, Read<T> read, const T &empty = T());
    template <typename T>
    bool readNewArray(QList<T> &values, Read<T> read);
    bool readWideText(const QString &name, QString &value);
    // For an element of a list, a further list counts as corrupt data.
    [[nodiscard]] QVariant readTagged(bool isElement);

    // Not owned, so it has to outlive the decoder. Reads by others in between would move its
    // position.
    ByteReader *m_pReader;
    // The place in the list is the index in the data, the entry is the loaded one. While the list
    // is empty, readNodeId() reports each index it meets.
    QList<quint16> m_lstNamespaces;
    QList<quint16> m_lstUserMapping;
    QList<quint16> m_lstGroupMapping;
};
