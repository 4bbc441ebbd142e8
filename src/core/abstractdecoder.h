#pragma once

#include "core/iencoderdecoder.h"

#include <QByteArray>
#include <QDateTime>
#include <QList>
#include <QString>
#include <QStringList>
#include <QUuid>
#include <QVariant>

class IEncodeable;
class QDomNode;
class UaExtensionObject;
class UaGenericValue;
class UaLocalizedText;
class UaNodeId;
class UaQualifiedName;
class UaStatusCode;
class UaUnion;

/// Reads the fields of an object one by one, in the order in which they were written.
///
/// A read answers false when it delivered nothing; the target is then unchanged or empty.
class AbstractDecoder : public IEncoderDecoder
{
public:
    virtual ~AbstractDecoder() = default;

    [[nodiscard]] EncodingVersion encodingVersion() const override { return EncodingVersion1; }
    /// The version of the document that is read; 0 when it has none.
    [[nodiscard]] virtual EncodingVersion encodingVersionDocument() const
    {
        return m_eDocumentVersion;
    }
    virtual void setEncodingVersionDocument(EncodingVersion version)
    {
        m_eDocumentVersion = version;
    }
    [[nodiscard]] virtual EncodingType encodingType() const = 0;

    /// For an object that met data which cannot be right: from now on every read answers false.
    void setCorrupt() { m_bCorrupt = true; }
    [[nodiscard]] bool isCorrupt() const { return m_bCorrupt; }
    /// Around objects that can hold objects of their own kind: false, and corrupt, when they nest
    /// deeper than any model needs.
    [[nodiscard]] bool beginNesting();
    void endNesting() { --m_iDepth; }

    /// Tells the log of wrong data behind which reading goes on.
    void report(const QString &text);
    /// For reading on trial: the reports go into the list, which stays the caller's.
    void collectReports(QStringList *reports) { m_pReports = reports; }

    virtual void pushNamespace(const QString &uri) = 0;
    virtual void popNamespace() = 0;

    virtual bool readVariant(const QString &name, QVariant &value) = 0;
    virtual bool readBoolean(const QString &name, bool &value) = 0;
    virtual bool readInt8(const QString &name, qint8 &value) = 0;
    virtual bool readInt16(const QString &name, qint16 &value) = 0;
    virtual bool readInt32(const QString &name, int &value) = 0;
    virtual bool readEnumerated(const QString &name, int &value, const UaNodeId &dataTypeId) = 0;
    virtual bool readInt64(const QString &name, qint64 &value) = 0;
    virtual bool readUInt8(const QString &name, quint8 &value) = 0;
    virtual bool readUInt16(const QString &name, quint16 &value) = 0;
    virtual bool readUInt32(const QString &name, quint32 &value) = 0;
    virtual bool readUInt64(const QString &name, quint64 &value) = 0;
    virtual bool readDouble(const QString &name, double &value) = 0;
    virtual bool readFloat(const QString &name, float &value) = 0;
    virtual bool readString(const QString &name, QString &value) = 0;
    virtual bool readByteString(const QString &name, QByteArray &value) = 0;
    virtual bool readGuid(const QString &name, QUuid &value) = 0;
    virtual bool readNodeId(const QString &name, UaNodeId &value) = 0;
    virtual bool readQualifiedName(const QString &name, UaQualifiedName &value) = 0;
    virtual bool readLocalizedText(const QString &name, UaLocalizedText &value) = 0;
    virtual bool readDateTime(const QString &name, QDateTime &value) = 0;
    virtual bool readStatusCode(const QString &name, UaStatusCode &value) = 0;
    virtual bool readExtensionObject(const QString &name, UaExtensionObject &value) = 0;
    virtual bool readGenericValue(const QString &name, UaGenericValue &value) = 0;
    virtual bool readUnion(const QString &name, UaUnion &value) = 0;
    virtual bool readEncodeable(const QString &name, IEncodeable *object);
    virtual bool readDomNode(const QString &name, QDomNode &value) = 0;

    virtual bool readBooleanArray(const QString &name, QList<bool> &values) = 0;
    virtual bool readInt8Array(const QString &name, QList<qint8> &values) = 0;
    virtual bool readInt16Array(const QString &name, QList<qint16> &values) = 0;
    virtual bool readInt32Array(const QString &name, QList<int> &values) = 0;
    virtual bool readEnumeratedArray(const QString &name, QList<int> &values,
                                     const UaNodeId &dataTypeId)
        = 0;
    virtual bool readInt64Array(const QString &name, QList<qint64> &values) = 0;
    virtual bool readUInt8Array(const QString &name, QList<quint8> &values) = 0;
    virtual bool readUInt16Array(const QString &name, QList<quint16> &values) = 0;
    virtual bool readUInt32Array(const QString &name, QList<quint32> &values) = 0;
    virtual bool readUInt64Array(const QString &name, QList<quint64> &values) = 0;
    virtual bool readDoubleArray(const QString &name, QList<double> &values) = 0;
    virtual bool readFloatArray(const QString &name, QList<float> &values) = 0;
    virtual bool readStringArray(const QString &name, QStringList &values) = 0;
    virtual bool readByteStringArray(const QString &name, QList<QByteArray> &values) = 0;
    virtual bool readGuidArray(const QString &name, QList<QUuid> &values) = 0;
    virtual bool readNodeIdArray(const QString &name, QList<UaNodeId> &values) = 0;
    virtual bool readQualifiedNameArray(const QString &name, QList<UaQualifiedName> &values) = 0;
    virtual bool readLocalizedTextArray(const QString &name, QList<UaLocalizedText> &values) = 0;
    virtual bool readDateTimeArray(const QString &name, QList<QDateTime> &values) = 0;
    virtual bool readStatusCodeArray(const QString &name, QList<UaStatusCode> &values) = 0;
    virtual bool readExtensionObjectArray(const QString &name, QList<UaExtensionObject> &values)
        = 0;
    virtual bool readGenericValueArray(const QString &name, QList<UaGenericValue> &values,
                                       const UaNodeId &dataTypeId)
        = 0;
    virtual bool readUnionArray(const QString &name, QList<UaUnion> &values,
                                const UaNodeId &dataTypeId)
        = 0;
    virtual bool readEncodeableArray(const QString &name, const QList<IEncodeable *> &objects) = 0;
    virtual bool readDomNodes(const QString &name, QList<QDomNode> &values) = 0;

    /// The id of the user that stands at a position of the file; empty outside model files.
    [[nodiscard]] virtual QList<quint16> userMapping() const { return {}; }
    [[nodiscard]] virtual QList<quint16> groupMapping() const { return {}; }

protected:
    AbstractDecoder() = default;
    Q_DISABLE_COPY_MOVE(AbstractDecoder)

private:
    EncodingVersion m_eDocumentVersion = EncodingVersion0;
    bool m_bCorrupt = false;
    int m_iDepth = 0;
    QStringList *m_pReports = nullptr;
};
