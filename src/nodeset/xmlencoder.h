#pragma once

#include "core/abstractencoder.h"
#include "nodeset/filenamespaces.h"

#include <QDomElement>

class UaAbstractGenericValue;

/// Writes values in the OPC UA XML encoding, each field as an element below a DOM node.
///
/// Push the namespace of the first element before it is written.
class XmlEncoder : public AbstractEncoder
{
public:
    explicit XmlEncoder(const QDomNode &parent);

    /// The namespaces that the file numbers. Further ones are appended when they are met.
    void setNamespaceMapping(const QList<quint16> &namespaces);
    [[nodiscard]] QList<quint16> namespaceMapping() const { return m_namespaces.namespaces(); }
    /// For a NodeSet file, which declares this prefix for the OPC UA types: they get it, and long
    /// byte strings are broken into lines.
    void setTypesPrefix(const QString &prefix) { m_strTypesPrefix = prefix; }

    [[nodiscard]] EncodingType encodingType() const override { return XmlEncoding; }
    void pushNamespace(const QString &uri) override { m_lstNamespaceStack.append(uri); }
    void popNamespace() override { m_lstNamespaceStack.removeLast(); }

    /// Writes nothing, like writeEncodeableArray(): no value in XML form has such fields.
    void writeVariant(const QString & /*name*/, const QVariant & /*value*/) override {}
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
    void writeNodeId(const QString &name, const UaNodeId &value) override;
    void writeQualifiedName(const QString &name, const UaQualifiedName &value) override;
    void writeLocalizedText(const QString &name, const UaLocalizedText &value) override;
    void writeDateTime(const QString &name, const QDateTime &value) override;
    void writeStatusCode(const QString &name, const UaStatusCode &value) override;
    void writeExtensionObject(const QString &name, const UaExtensionObject &value) override;
    void writeGenericValue(const QString &name, const UaGenericValue &value) override;
    void writeUnion(const QString &name, const UaUnion &value) override;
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
    void writeEncodeableArray(const QString & /*name*/,
                              const QList<IEncodeable *> & /*objects*/) override
    {}
    void writeDomNodes(const QString &name, const QList<QDomNode> &values) override;

private:
    [[nodiscard]] bool isInTypesNamespace() const;
    /// Appends the element in the namespace on top of the stack.
    QDomElement appendElement(const QString &name);
    void writeText(const QString &name, const QString &text);
    /// Appends the element and lets the function write into it.
    template <typename Write>
    void writeInside(const QString &name, Write write);
    template <typename Write>
    void writeInNamespace(const QString &uri, Write write);
    /// The children are elements of the OPC UA types.
    template <typename Write>
    void writeTypesInside(const QString &name, Write write);
    template <auto WriteItem, typename List>
    void writeItems(const QString &name, const QString &itemName, const List &values);

    void writeBody(const UaExtensionObject &object);
    /// An element that is named by the definition of the value's type.
    void writeStructure(const UaAbstractGenericValue &value);
    /// The schema of the OPC UA types has extension objects for fields of abstract types.
    [[nodiscard]] bool needsTypeId(const UaGenericValue &value) const;

    QDomNode m_currentNode;
    FileNamespaces m_namespaces;
    QStringList m_lstNamespaceStack;
    QString m_strTypesPrefix;
};
