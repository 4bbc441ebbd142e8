/*
 * Holds one of four kinds of identifier, converts it to the other kinds and to two text forms, and
 * keeps the process-wide list of namespace URIs. Each setter changes the type together with its
 * payload, and the readers choose the payload by that type. The comparison operators settle index,
 * type and numbers themselves and call the helpers here only for two identifiers of the same other
 * type. The namespace functions change the list and pass index shifts on to the data kept per
 * namespace, so the list should change only through them.
 */
#include "uanodeid.h"

#include "core/textforms.h"
#include "services/models/modelextensions.h"
#include "services/models/modelinformation.h"
#include "services/models/modifiednamespaces.h"

using namespace Qt::StringLiterals;

// A URI's position is its namespace index, so an insertion or removal shifts the index of each
// later URI.
QStringList UaNodeId::ms_lstNamespaceUris;

UaNodeId::UaNodeId(const QString &identifier, quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
{
    setString(identifier);
}

UaNodeId::UaNodeId(const QUuid &identifier, quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
{
    setGuid(identifier);
}

UaNodeId::UaNodeId(const QByteArray &identifier, quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
{
    setByteString(identifier);
}

// Goes through the text, so a string or UTF-8 bytes "12" give 12, while text that is no decimal
// number gives 0.
quint32 UaNodeId::toNumeric() const
{
    return string().toUInt();
}

// Reads bytes as UTF-8, unlike identifierString(): the bytes 41 42 are "AB" here and "4142" there.
QString UaNodeId::string() const
{
    return m_eType == ByteString ? QString::fromUtf8(m_pIdentifier->bytes) : identifierString();
}

QUuid UaNodeId::guid() const
{
    return m_eType == Guid ? m_pIdentifier->guid : TextForms::toGuid(string());
}

QByteArray UaNodeId::byteString() const
{
    return m_eType == ByteString ? m_pIdentifier->bytes : string().toUtf8();
}

void UaNodeId::setNumeric(quint32 identifier)
{
    m_eType = Numeric;
    m_iNumeric = identifier;
    m_pIdentifier.reset();
}

void UaNodeId::setString(const QString &identifier)
{
    m_eType = String;
    // A new block instead of a change to the old one, because copies of this NodeId may share
    // that.
    m_pIdentifier = new Identifier{ {}, identifier, {}, {} };
}

void UaNodeId::setGuid(const QUuid &identifier)
{
    m_eType = Guid;
    m_pIdentifier = new Identifier{ {}, {}, identifier, {} };
}

void UaNodeId::setByteString(const QByteArray &identifier)
{
    m_eType = ByteString;
    m_pIdentifier = new Identifier{ {}, {}, {}, identifier };
}

QString UaNodeId::identifierString() const
{
    switch (m_eType) {
    case Numeric:
        return QString::number(m_iNumeric);
    case String:
        return m_pIdentifier->string;
    case Guid:
        return m_pIdentifier->guid.toString();
    case ByteString:
        return QString::fromLatin1(m_pIdentifier->bytes.toHex());
    }
    return {};
}

QString UaNodeId::toString() const
{
    if (m_iNamespaceIndex == 0)
        return identifierString();
    return QString::number(m_iNamespaceIndex) + u':' + identifierString();
}

// The display form carries no type, so it is inferred: a number if the identifier parses as one,
// then a GUID, else a string. "2:5001" gives the number 5001 in namespace 2. Hexadecimal bytes do
// not come back as a ByteString.
UaNodeId UaNodeId::fromString(const QString &text)
{
    const qsizetype colon = text.indexOf(u':');
    const quint16 index = colon < 0 ? 0 : quint16(text.left(colon).toUInt());
    // Without a colon this is mid(0), the whole text.
    const QString identifier = text.mid(colon + 1);

    bool isNumber = false;
    const quint32 number = identifier.toUInt(&isNumber);
    if (isNumber)
        return { number, index };
    const QUuid guid = TextForms::toGuid(identifier);
    // Only the exact spelling that QUuid prints, with braces and in lower case, counts as a GUID;
    // others stay strings and keep their text.
    if (!guid.isNull() && guid.toString() == identifier)
        return { guid, index };
    return { identifier, index };
}

QString UaNodeId::toXmlString() const
{
    QString text;
    if (m_iNamespaceIndex != 0)
        text = "ns="_L1 + QString::number(m_iNamespaceIndex) + u';';
    switch (m_eType) {
    case Numeric:
        return text + "i="_L1 + identifierString();
    case String:
        return text + "s="_L1 + identifierString();
    case Guid:
        // The XML form differs from identifierString(): no braces here, and Base64 instead of
        // hexadecimal for bytes.
        return text + "g="_L1 + m_pIdentifier->guid.toString(QUuid::WithoutBraces);
    case ByteString:
        return text + "b="_L1 + QString::fromLatin1(m_pIdentifier->bytes.toBase64());
    }
    return text;
}

// In "ns=2;i=5001" the semicolon is at 4, so mid(3, 1) is the index "2" and "i=5001" remains; its
// first letter selects the type and mid(2) is the value. An unknown letter gives the null NodeId.
UaNodeId UaNodeId::fromXmlString(const QString &text)
{
    quint16 index = 0;
    QString identifier = text;
    const qsizetype semicolon = text.indexOf(u';');
    // Without the prefix a semicolon belongs to the identifier, as in "s=a;b".
    if (semicolon >= 0 && text.startsWith("ns="_L1)) {
        index = text.mid(3, semicolon - 3).toUShort();
        identifier = text.mid(semicolon + 1);
    }
    if (text.size() < 2 || identifier.isEmpty())
        return {};

    const QString value = identifier.mid(2);
    switch (identifier.front().unicode()) {
    case u'b':
        return { QByteArray::fromBase64(value.toUtf8()), index };
    case u'g':
        return { TextForms::toGuid(value), index };
    case u'i':
        return { value.toUInt(), index };
    case u's':
        return { value, index };
    default:
        return {};
    }
}

bool UaNodeId::hasEqualIdentifier(const UaNodeId &other) const
{
    // Copies share their block, which spares them the comparison of contents.
    if (m_pIdentifier == other.m_pIdentifier)
        return true;
    // Members that the type does not use are default in both blocks, so one test serves the three
    // types.
    return m_pIdentifier->string == other.m_pIdentifier->string
        && m_pIdentifier->guid == other.m_pIdentifier->guid
        && m_pIdentifier->bytes == other.m_pIdentifier->bytes;
}

bool UaNodeId::hasLesserIdentifier(const UaNodeId &other) const
{
    switch (m_eType) {
    case String:
        return m_pIdentifier->string < other.m_pIdentifier->string;
    case Guid:
        return m_pIdentifier->guid < other.m_pIdentifier->guid;
    // Only ByteString gets here, as operator<() handles numbers itself.
    default:
        return m_pIdentifier->bytes < other.m_pIdentifier->bytes;
    }
}

int UaNodeId::namespaceNumber()
{
    return int(ms_lstNamespaceUris.size());
}

int UaNodeId::namespaceIndex(const QString &uri)
{
    return int(ms_lstNamespaceUris.indexOf(uri));
}

QString UaNodeId::namespaceUri(quint16 index)
{
    return ms_lstNamespaceUris.value(index);
}

QString UaNodeId::xsdNamespaceUri(quint16 index)
{
    QString uri = namespaceUri(index);
    // "urn:a" and "urn:a/" both give "urn:a/Types.xsd".
    if (uri.endsWith(u'/'))
        uri.chop(1);
    return uri + "/Types.xsd"_L1;
}

int UaNodeId::createNamespaces(const QString &uri)
{
    ms_lstNamespaceUris.append(uri);
    ModifiedNamespaces::createInstance()->addNamespace();
    return namespaceNumber() - 1;
}

bool UaNodeId::insertNamespace(quint16 index, const QString &uri)
{
    // An index equal to the size is allowed and appends.
    if (ms_lstNamespaceUris.contains(uri) || index > ms_lstNamespaceUris.size())
        return false;
    ms_lstNamespaceUris.insert(index, uri);
    // The later namespaces move up by one, so these stores must shift at the same index. NodeIds
    // that exist already keep their old number.
    ModifiedNamespaces::createInstance()->insertNamespace(index);
    ModelExtensions::insertNamespace(index);
    ModelInformations::insertNamespace(index);
    return true;
}

void UaNodeId::removeNamespace(const QString &uri)
{
    const int index = namespaceIndex(uri);
    if (index < 0)
        return;
    ModifiedNamespaces::createInstance()->removeNamespace(quint16(index));
    ModelExtensions::removeNamespace(quint16(index));
    ModelInformations::removeNamespace(quint16(index));
    // Removed last, so that the index still names this URI while the data of its model is dropped.
    ms_lstNamespaceUris.removeAt(index);
}

void UaNodeId::updateNamespaceIndex(quint16 index, const QString &uri)
{
    if (index < ms_lstNamespaceUris.size())
        ms_lstNamespaceUris[index] = uri;
}

void UaNodeId::deleteNamespaces()
{
    // Existing NodeIds keep their index, for which namespaceUri() then returns an empty string.
    ms_lstNamespaceUris.clear();
    ModelExtensions::deleteExtensions();
    ModelInformations::clearModelInformations();
}
