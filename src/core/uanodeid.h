#pragma once

#include "core/basenodeid.h"

#include <QByteArray>
#include <QSharedData>
#include <QString>
#include <QStringList>
#include <QUuid>

/// An OPC UA NodeId, and the process-wide table of namespaces that its namespace index points into.
///
/// Small enough to be copied everywhere: numbers are held in place, only the other identifiers
/// live in shared data of their own.
class UaNodeId
{
public:
    enum IdentifierType : quint16 { Numeric = 0, String = 1, Guid = 2, ByteString = 3 };

    UaNodeId() = default;
    UaNodeId(BaseNodeId identifier)
        : m_iNumeric(quint32(identifier))
    {}
    UaNodeId(quint32 identifier, quint16 namespaceIndex)
        : m_iNamespaceIndex(namespaceIndex)
        , m_iNumeric(identifier)
    {}
    UaNodeId(const QString &identifier, quint16 namespaceIndex);
    UaNodeId(const QUuid &identifier, quint16 namespaceIndex);
    UaNodeId(const QByteArray &identifier, quint16 namespaceIndex);
    template <std::size_t N>
    UaNodeId(const char (&)[N], quint16) = delete; // would become a ByteString

    [[nodiscard]] quint16 namespaceIndex() const { return m_iNamespaceIndex; }
    void setNamespaceIndex(quint16 index) { m_iNamespaceIndex = index; }

    [[nodiscard]] IdentifierType identifierType() const { return m_eType; }
    [[nodiscard]] bool isNull() const
    {
        return m_iNamespaceIndex == 0 && m_eType == Numeric && m_iNumeric == 0;
    }

    /// The identifier converted to the asked kind: the string "12" is the number 12 too.
    [[nodiscard]] quint32 numeric() const { return m_eType == Numeric ? m_iNumeric : toNumeric(); }
    [[nodiscard]] QString string() const;
    [[nodiscard]] QUuid guid() const;
    [[nodiscard]] QByteArray byteString() const;

    /// Replace the identifier and its type; the namespace index stays.
    void setNumeric(quint32 identifier);
    void setString(const QString &identifier);
    void setGuid(const QUuid &identifier);
    void setByteString(const QByteArray &identifier);

    /// The identifier alone: "85", "MyObject", "{6f9619ff-...}" or hexadecimal bytes.
    [[nodiscard]] QString identifierString() const;
    /// The display form "2:5001", without the index in namespace 0.
    [[nodiscard]] QString toString() const;
    [[nodiscard]] static UaNodeId fromString(const QString &text);
    /// The form "ns=2;i=5001" of NodeSet files.
    [[nodiscard]] QString toXmlString() const;
    [[nodiscard]] static UaNodeId fromXmlString(const QString &text);

    bool operator==(const UaNodeId &other) const
    {
        return m_iNamespaceIndex == other.m_iNamespaceIndex && m_eType == other.m_eType
            && (m_eType == Numeric ? m_iNumeric == other.m_iNumeric : hasEqualIdentifier(other));
    }
    /// By namespace index, then identifier type, then identifier: the order of every model.
    bool operator<(const UaNodeId &other) const
    {
        if (m_iNamespaceIndex != other.m_iNamespaceIndex)
            return m_iNamespaceIndex < other.m_iNamespaceIndex;
        if (m_eType != other.m_eType)
            return m_eType < other.m_eType;
        return m_eType == Numeric ? m_iNumeric < other.m_iNumeric : hasLesserIdentifier(other);
    }

    [[nodiscard]] static int namespaceNumber();
    /// -1 when the table does not hold the URI.
    [[nodiscard]] static int namespaceIndex(const QString &uri);
    /// Empty for an index outside the table.
    [[nodiscard]] static QString namespaceUri(quint16 index);
    /// The XML namespace of the model's own types.
    [[nodiscard]] static QString xsdNamespaceUri(quint16 index);
    /// Appends the URI, even when the table holds it already, and returns its index.
    static int createNamespaces(const QString &uri);
    /// Refuses a URI that the table holds and an index beyond its end.
    static bool insertNamespace(quint16 index, const QString &uri);
    /// Drops the URI with everything kept for its model except the nodes.
    static void removeNamespace(const QString &uri);
    static void updateNamespaceIndex(quint16 index, const QString &uri);
    static void deleteNamespaces();

private:
    /// What is no number; the member that the type names is set.
    struct Identifier : QSharedData
    {
        QString string;
        QUuid guid;
        QByteArray bytes;
    };

    [[nodiscard]] quint32 toNumeric() const;
    [[nodiscard]] bool hasEqualIdentifier(const UaNodeId &other) const;
    [[nodiscard]] bool hasLesserIdentifier(const UaNodeId &other) const;

    quint16 m_iNamespaceIndex = 0;
    IdentifierType m_eType = Numeric;
    quint32 m_iNumeric = 0;
    QExplicitlySharedDataPointer<const Identifier> m_pIdentifier;

    static QStringList ms_lstNamespaceUris;
};
Q_DECLARE_TYPEINFO(UaNodeId, Q_RELOCATABLE_TYPE);
