/*
 * Decodes by walking an XML tree by field name instead of reading a stream in order. Its state is
 * a current node, a stack of XML namespaces and a list of namespace indexes. The public read
 * methods search below the current node, and private templates share the work of lookup,
 * conversion and nesting. A caller sets the list and the option first, then pushes a namespace and
 * reads.
 */
#pragma once

#include "core/abstractdecoder.h"

#include <QDomElement>

/// Reads values from the elements of the OPC UA XML encoding: a field is a child element with the
/// field's name, in the XML namespace that was pushed last.
class XmlDecoder : public AbstractDecoder
{
public:
    /// The child elements of the node are the first fields.
    explicit XmlDecoder(const QDomNode &node)
        : m_node(node)
    {}

    /// The loaded namespace index for each one of the file.
    void setNamespaceList(const QList<quint16> &namespaces) { m_lstNamespaces = namespaces; }
    /// Fields that are not in their XML namespace are found in others: some programs write
    /// structures in the namespace of the model, or of the OPC UA types.
    void allowOtherNamespaces() { m_bOtherNamespaces = true; }

    [[nodiscard]] EncodingType encodingType() const override { return XmlEncoding; }
    // The URIs form a stack, so a nested structure can be read in its own namespace and the outer
    // one comes back with popNamespace().
    void pushNamespace(const QString &uri) override { m_lstXmlNamespaces.append(uri); }
    // Needs a matching pushNamespace() before it, as removeLast() must not be called on an empty
    // list.
    void popNamespace() override { m_lstXmlNamespaces.removeLast(); }

    /// Tells whether the element is there; the value stays as it is.
    bool readVariant(const QString &name, QVariant &value) override;
    // Like the other readers of single values, this returns false when the element is missing. The
    // value then stays as it was, except in readGenericValue(), which resets it.
    bool readBoolean(const QString &name, bool &value) override;
    bool readInt8(const QString &name, qint8 &value) override;
    bool readInt16(const QString &name, qint16 &value) override;
    bool readInt32(const QString &name, int &value) override;
    // The data type is not used: the number comes from the text alone.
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
    // The readers that fill a list append to it and do not clear it. Pass an empty list to get
    // just the items of the element.
    bool readBooleanArray(const QString &name, QList<bool> &values) override;
    bool readInt8Array(const QString &name, QList<qint8> &values) override;
    bool readInt16Array(const QString &name, QList<qint16> &values) override;
    bool readInt32Array(const QString &name, QList<int> &values) override;
    // Here the data type matters, as its definition gives the name of the item elements.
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
    // The data type names the items and is set on each value. For a type without a definition
    // nothing is appended.
    bool readGenericValueArray(const QString &name, QList<UaGenericValue> &values,
                               const UaNodeId &dataTypeId) override;
    bool readUnionArray(const QString &name, QList<UaUnion> &values,
                        const UaNodeId &dataTypeId) override;
    bool readEncodeableArray(const QString &name, const QList<IEncodeable *> &objects) override;
    // Hands out the children undecoded, as copies.
    bool readDomNodes(const QString &name, QList<QDomNode> &values) override;

private:
    /// Null when there is none.
    [[nodiscard]] QDomElement findChild(const QString &name) const;
    // The converter takes the element and returns what is assigned to the value; it is called only
    // when the element exists.
    template <typename T, typename Convert>
    bool readField(const QString &name, T &value, Convert convert) const;
    // The converter is called once for each child with the item name.
    template <typename T, typename Convert>
    bool readItems(const QString &name, const QString &itemName, QList<T> &values,
                   Convert convert) const;
    /// Lets the object read its fields from the element.
    template <typename T>
    void decodeFrom(const QDomElement &element, T &object);
    template <typename T>
    bool readStructures(const QString &name, QList<T> &values, const UaNodeId &dataTypeId);
    // This and the next two are members, unlike the other converters, because they need
    // m_lstNamespaces.
    [[nodiscard]] UaNodeId toNodeId(const QDomElement &element) const;
    [[nodiscard]] UaQualifiedName toQualifiedName(const QDomElement &element) const;
    [[nodiscard]] UaExtensionObject toExtensionObject(const QDomElement &element) const;

    // The node whose direct children are searched. decodeFrom() swaps it during a nested decode
    // and then restores it.
    QDomNode m_node;
    QList<quint16> m_lstNamespaces;
    // XML namespace URIs, not to be confused with the indexes above. Only the last one is used for
    // lookups.
    QStringList m_lstXmlNamespaces;
    // While this is false, a field outside the expected namespace counts as missing.
    bool m_bOtherNamespaces = false;
};
