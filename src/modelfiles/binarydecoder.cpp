/*
 * Turns bytes back into the values and objects of a model, strictly in the order in which they
 * were written, since the names passed to the methods are ignored. Simple values go through
 * readPlain() and readValue(), composite ones through several such reads in turn, and arrays
 * through readArray(), which is given the method for one element. Objects that decode themselves
 * get this decoder and call back into it. All reads share one state: once one fails or
 * setCorrupt() is called, later ones take nothing more from the reader. The namespace list has to
 * be set before node IDs and qualified names are read.
 */
#include "binarydecoder.h"

#include "core/iencodeable.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaoptionset.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/xmlbodynamespaces.h"
#include "core/xmltext.h"
#include "modelfiles/binaryformat.h"

using namespace Qt::StringLiterals;

// These three numbers have to be the first thing that is read. All of them are taken before any is
// judged, so one look at isGood() covers them together, and after a refusal the caller can still
// ask isOfLaterVersion() for the reason.
bool BinaryDecoder::initialize()
{
    int magic = 0;
    int version = 0;
    int encoding = -1;
    readInt32(u"Magic"_s, magic);
    readInt32(u"Encodingversion"_s, version);
    readInt32(u"EncodingType"_s, encoding);
    // Has to come before the check below, because isOfLaterVersion() compares the version that is
    // stored here.
    setEncodingVersionDocument(EncodingVersion(version));
    return isGood() && !isOfLaterVersion() && magic == BinaryFormat::Magic
        && encoding == encodingType();
}

bool BinaryDecoder::isOfLaterVersion() const
{
    // The comparison is unsigned, so a negative version counts as a later one and not as a very
    // old one.
    return quint32(encodingVersionDocument()) > CurrentEncodingVersion;
}

QDataStream::Status BinaryDecoder::status() const
{
    // Faults that the decoder finds itself, such as an unknown type code, don't show in the
    // reader's own status, so they are asked for first.
    return isCorrupt() ? QDataStream::ReadCorruptData : m_pReader->status();
}

bool BinaryDecoder::readVariant(const QString & /*name*/, QVariant &value)
{
    // The value is replaced even when the data end halfway through it; only the result tells
    // whether it is whole.
    if (isGood())
        value = readTagged(false);
    return isGood();
}

/// Builds only what the format knows: other type codes may stand for any type of the toolkit.
QVariant BinaryDecoder::readTagged(bool isElement)
{
    // Code and null flag precede each value, also each element of a list. Both have to be taken,
    // in this order, or the value's data would be read from the wrong place.
    const auto code = readValue<quint32>();
    readValue<quint8>(); // whether it is null, which its data tell too
    switch (code) {
    case BinaryFormat::Empty:
        // Even an empty value has a text behind its flag. It is read only to get to the start of
        // the next value.
        readValue<QString>();
        return {};
    case BinaryFormat::Boolean:
        return readValue<bool>();
    case BinaryFormat::Int32:
        return readValue<qint32>();
    case BinaryFormat::UInt32:
        return readValue<quint32>();
    case BinaryFormat::Int64:
        return readValue<qint64>();
    case BinaryFormat::UInt64:
        return readValue<quint64>();
    case BinaryFormat::Double:
        return readValue<double>();
    case BinaryFormat::Float:
        // The data hold a double here, as they do for readFloat(). Reading a float instead could
        // take the wrong number of bytes.
        return float(readValue<double>());
    case BinaryFormat::String:
        // This is the wide form, as in readWideText(), and not the UTF-8 bytes that readString()
        // expects.
        return readValue<QString>();
    case BinaryFormat::ByteString:
        return readValue<QByteArray>();
    case BinaryFormat::DateTime: {
        QDateTime value;
        readDateTime({}, value);
        return value;
    }
    default:
        break;
    }
    // Lists are accepted only at the outermost level. An element with a list code gets to
    // setCorrupt() below, so the recursion is never deeper than one level, whatever the data say.
    if (code == BinaryFormat::StringList && !isElement) {
        QStringList values;
        readStringArray({}, values);
        return values;
    }
    if (code == BinaryFormat::List && !isElement) {
        QVariantList values;
        // No memory is reserved for the count, as damaged data may hold a huge one. With a count
        // of 1000 but data for three elements, the fourth read fails and isGood() ends the loop.
        const auto count = readValue<quint32>();
        for (quint32 i = 0; i < count && isGood(); ++i)
            values.append(readTagged(true));
        return values;
    }
    // How many bytes belong to an unknown code is unknown too, so there is no way to skip them and
    // go on with the next value.
    setCorrupt();
    return {};
}

template <typename T>
T BinaryDecoder::readValue()
{
    // Starts as zero or empty, which is also what callers get after a failure. They can't tell it
    // from a stored zero and have to ask isGood() afterwards.
    T value{};
    if (isGood())
        *m_pReader >> value;
    return value;
}

// For values that are streamed just as they are. The type of the argument decides what is taken
// from the data, so another parameter type in a caller means another file format. After an earlier
// failure the caller's value stays untouched.
template <typename T>
bool BinaryDecoder::readPlain(T &value)
{
    if (isGood())
        *m_pReader >> value;
    return isGood();
}

bool BinaryDecoder::readBoolean(const QString & /*name*/, bool &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readInt8(const QString & /*name*/, qint8 &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readInt16(const QString & /*name*/, qint16 &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readInt32(const QString & /*name*/, int &value)
{
    return readPlain(value);
}

// Takes the same 32-bit number as readInt32(). The data type isn't needed for that.
bool BinaryDecoder::readEnumerated(const QString & /*name*/, int &value,
                                   const UaNodeId & /*dataTypeId*/)
{
    return readPlain(value);
}

bool BinaryDecoder::readInt64(const QString & /*name*/, qint64 &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readUInt8(const QString & /*name*/, quint8 &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readUInt16(const QString & /*name*/, quint16 &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readUInt32(const QString & /*name*/, quint32 &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readUInt64(const QString & /*name*/, quint64 &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readDouble(const QString & /*name*/, double &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readByteString(const QString & /*name*/, QByteArray &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readGuid(const QString & /*name*/, QUuid &value)
{
    return readPlain(value);
}

// Narrows a stored double. Streaming straight into the float could shift everything that follows.
bool BinaryDecoder::readFloat(const QString & /*name*/, float &value)
{
    if (isGood())
        value = float(readValue<double>());
    return isGood();
}

bool BinaryDecoder::readString(const QString & /*name*/, QString &value)
{
    if (isGood()) {
        // A null byte array gives a null text and an empty one an empty text, so the difference
        // between them survives.
        const auto bytes = readValue<QByteArray>();
        value = bytes.isNull() ? QString() : QString::fromUtf8(bytes.constData()); // ends at a zero
    }
    return isGood();
}

bool BinaryDecoder::readNodeId(const QString & /*name*/, UaNodeId &value)
{
    if (!isGood())
        return false;
    // The stored index is a position in the namespace list: with the list {0, 4, 2}, a stored 1
    // becomes the loaded index 4. An index beyond the list is reported and the value keeps the
    // namespace that it had, but reading goes on, because the identifier still follows.
    const auto index = readValue<quint16>();
    if (index < m_lstNamespaces.size())
        value.setNamespaceIndex(m_lstNamespaces.at(index));
    else
        report(u"Reading invalid namespace index"_s);
    // The kind of identifier decides what has to be taken next. For any other kind nothing more is
    // read and the value keeps its identifier.
    switch (readValue<qint32>()) {
    case UaNodeId::Numeric:
        value.setNumeric(readValue<quint32>());
        break;
    case UaNodeId::String:
        value.setString(readValue<QString>());
        break;
    case UaNodeId::Guid:
        value.setGuid(readValue<QUuid>());
        break;
    case UaNodeId::ByteString:
        value.setByteString(readValue<QByteArray>());
        break;
    default:
        break;
    }
    return isGood();
}

bool BinaryDecoder::readQualifiedName(const QString & /*name*/, UaQualifiedName &value)
{
    if (!isGood())
        return false;
    const auto index = readValue<quint16>();
    QString name;
    readString({}, name);
    // Unlike in readNodeId(), an index beyond the list is kept without a report: with {0, 4, 2}, a
    // stored 2 stays 2 because the list says so, and a stored 7 stays 7 because there is no entry.
    value
        = UaQualifiedName(name, index < m_lstNamespaces.size() ? m_lstNamespaces.at(index) : index);
    return isGood();
}

bool BinaryDecoder::readLocalizedText(const QString & /*name*/, UaLocalizedText &value)
{
    return readEncodeable({}, &value);
}

bool BinaryDecoder::readDateTime(const QString & /*name*/, QDateTime &value)
{
    if (!isGood())
        return false;
    // The day is a Julian day and the time counts from midnight, so 3600000 milliseconds are
    // 01:00. All three parts are taken even when the day is 0, to get past them.
    const auto day = readValue<quint32>();
    const auto milliseconds = readValue<quint32>();
    const auto spec = readValue<qint8>();
    // No offset is read, so times with a fixed offset count as UTC too. Any other kind is local
    // time.
    const bool isUtc = spec == BinaryFormat::Utc || spec == BinaryFormat::FixedOffset;
    // Day 0 means that there is no date and gives an invalid QDateTime. Without this case,
    // fromJulianDay(0) would make it a real day in the distant past.
    value = QDateTime(day == 0 ? QDate() : QDate::fromJulianDay(day),
                      QTime::fromMSecsSinceStartOfDay(int(milliseconds)),
                      isUtc ? Qt::UTC : Qt::LocalTime);
    return isGood();
}

bool BinaryDecoder::readStatusCode(const QString & /*name*/, UaStatusCode &value)
{
    if (isGood())
        value = UaStatusCode(readValue<quint32>());
    return isGood();
}

bool BinaryDecoder::readExtensionObject(const QString & /*name*/, UaExtensionObject &value)
{
    if (!isGood())
        return false;
    // Fills a structure of its own and returns it, so that the setters below get it after its
    // fields were read.
    const auto read = [this](auto structure) {
        structure.decode(this);
        return structure;
    };
    UaNodeId typeId;
    // The type's node ID comes first, then the kind of body, then the body itself. The identifier
    // is set whatever the kind is.
    readNodeId({}, typeId);
    value.setIdentifier(typeId);
    switch (readValue<qint32>()) {
    case UaExtensionObject::Argument:
        value.setArgument(read(UaArgument()));
        break;
    case UaExtensionObject::Range:
        value.setRange(read(UaRange()));
        break;
    case UaExtensionObject::EUInformation:
        value.setEUInformation(read(UaEUInformation()));
        break;
    case UaExtensionObject::EnumValueType:
        value.setEnumValue(read(UaEnumValueType()));
        break;
    case UaExtensionObject::OptionSet:
        value.setOptionSet(read(UaOptionSet()));
        break;
    case UaExtensionObject::BinaryBody:
        // The body stays a row of bytes; nothing within it is decoded here.
        value.setBinary(readValue<QByteArray>());
        break;
    case UaExtensionObject::XmlBody: {
        QDomNode body;
        readDomNode({}, body);
        // Namespace indexes within the XML go through the same list as those of node IDs. An index
        // without an entry maps to itself.
        value.setXml(XmlBodyNamespaces::translated(
            body, [this](quint16 index) { return m_lstNamespaces.value(index, index); }));
        break;
    }
    default:
        break;
    }
    return isGood();
}

bool BinaryDecoder::readGenericValue(const QString & /*name*/, UaGenericValue &value)
{
    return readEncodeable({}, &value);
}

bool BinaryDecoder::readUnion(const QString & /*name*/, UaUnion &value)
{
    return readEncodeable({}, &value);
}

// This is how structures nest: decode() calls the read methods of this decoder again, which may
// get back here. The object stays the caller's and must not be null.
bool BinaryDecoder::readEncodeable(const QString & /*name*/, IEncodeable *object)
{
    if (isGood())
        object->decode(this);
    return isGood();
}

bool BinaryDecoder::readDomNode(const QString & /*name*/, QDomNode &value)
{
    if (isGood()) {
        const QDomDocument document = XmlText::toDocument(readValue<QString>());
        // The parsed document ends with this block, so the caller gets a copy of its root element
        // that doesn't depend on it.
        value = XmlText::independentCopy(document.documentElement());
    }
    return isGood();
}

/// Appends elements, copies of the empty one, until the count is reached or one can't be read.
template <typename T>
bool BinaryDecoder::readArray(QList<T> &values, Read<T> read, const T &empty)
{
    // A structure without fields takes no bytes, so the data don't limit the count.
    constexpr quint32 MostWithoutData = 10000;
    // After an earlier failure the count is 0 and the loop doesn't run.
    const auto count = readValue<quint32>();
    const qsizetype start = m_pReader->position();
    for (quint32 i = 0; i < count && isGood(); ++i) {
        // A new copy each time matters, since readers such as readNodeId() may leave parts of a
        // value as they were.
        T value = empty;
        if ((this->*read)({}, value))
            values.append(value);
        // Looks once, after element 10001. If a damaged count of 4000000000 meets elements without
        // bytes, the position still equals the start and reading stops here. Elements that take
        // bytes have moved it, and for them the end of the data is the limit.
        if (i == MostWithoutData && m_pReader->position() == start)
            setCorrupt();
    }
    return isGood();
}

template <typename T>
bool BinaryDecoder::readNewArray(QList<T> &values, Read<T> read)
{
    // Clears only while reading still works, so a call after a failure leaves the caller's list
    // alone. When an element within the array fails, the ones before it stay in the list.
    if (isGood())
        values.clear();
    return readArray(values, read);
}

bool BinaryDecoder::readBooleanArray(const QString & /*name*/, QList<bool> &values)
{
    return readNewArray(values, &BinaryDecoder::readBoolean);
}

bool BinaryDecoder::readInt8Array(const QString & /*name*/, QList<qint8> &values)
{
    return readNewArray(values, &BinaryDecoder::readInt8);
}

bool BinaryDecoder::readInt16Array(const QString & /*name*/, QList<qint16> &values)
{
    return readNewArray(values, &BinaryDecoder::readInt16);
}

bool BinaryDecoder::readInt32Array(const QString & /*name*/, QList<int> &values)
{
    return readNewArray(values, &BinaryDecoder::readInt32);
}

bool BinaryDecoder::readInt64Array(const QString & /*name*/, QList<qint64> &values)
{
    return readNewArray(values, &BinaryDecoder::readInt64);
}

bool BinaryDecoder::readUInt8Array(const QString & /*name*/, QList<quint8> &values)
{
    return readNewArray(values, &BinaryDecoder::readUInt8);
}

bool BinaryDecoder::readUInt16Array(const QString & /*name*/, QList<quint16> &values)
{
    return readNewArray(values, &BinaryDecoder::readUInt16);
}

bool BinaryDecoder::readUInt32Array(const QString & /*name*/, QList<quint32> &values)
{
    return readNewArray(values, &BinaryDecoder::readUInt32);
}

bool BinaryDecoder::readUInt64Array(const QString & /*name*/, QList<quint64> &values)
{
    return readNewArray(values, &BinaryDecoder::readUInt64);
}

bool BinaryDecoder::readDoubleArray(const QString & /*name*/, QList<double> &values)
{
    return readNewArray(values, &BinaryDecoder::readDouble);
}

bool BinaryDecoder::readFloatArray(const QString & /*name*/, QList<float> &values)
{
    return readNewArray(values, &BinaryDecoder::readFloat);
}

bool BinaryDecoder::readByteStringArray(const QString & /*name*/, QList<QByteArray> &values)
{
    return readNewArray(values, &BinaryDecoder::readByteString);
}

bool BinaryDecoder::readGuidArray(const QString & /*name*/, QList<QUuid> &values)
{
    // Doesn't clear the list first: new elements go behind those that it already holds.
    return readArray(values, &BinaryDecoder::readGuid);
}

bool BinaryDecoder::readNodeIdArray(const QString & /*name*/, QList<UaNodeId> &values)
{
    return readArray(values, &BinaryDecoder::readNodeId);
}

bool BinaryDecoder::readQualifiedNameArray(const QString & /*name*/, QList<UaQualifiedName> &values)
{
    return readArray(values, &BinaryDecoder::readQualifiedName);
}

bool BinaryDecoder::readLocalizedTextArray(const QString & /*name*/, QList<UaLocalizedText> &values)
{
    return readArray(values, &BinaryDecoder::readLocalizedText);
}

bool BinaryDecoder::readDateTimeArray(const QString & /*name*/, QList<QDateTime> &values)
{
    return readArray(values, &BinaryDecoder::readDateTime);
}

bool BinaryDecoder::readStatusCodeArray(const QString & /*name*/, QList<UaStatusCode> &values)
{
    return readArray(values, &BinaryDecoder::readStatusCode);
}

bool BinaryDecoder::readExtensionObjectArray(const QString & /*name*/,
                                             QList<UaExtensionObject> &values)
{
    return readArray(values, &BinaryDecoder::readExtensionObject);
}

bool BinaryDecoder::readEnumeratedArray(const QString & /*name*/, QList<int> &values,
                                        const UaNodeId & /*dataTypeId*/)
{
    // Uses readInt32() because readEnumerated() has a third parameter and doesn't fit the type
    // Read. Both take the same number from the data.
    return readNewArray(values, &BinaryDecoder::readInt32);
}

// Texts of an array have the wide form, single ones have not.
bool BinaryDecoder::readStringArray(const QString & /*name*/, QStringList &values)
{
    return readNewArray(values, &BinaryDecoder::readWideText);
}

// Streams the QString directly, while readString() takes a byte array and converts it from UTF-8.
// It has the parameters that readNewArray() needs for an element method.
bool BinaryDecoder::readWideText(const QString & /*name*/, QString &value)
{
    return readPlain(value);
}

bool BinaryDecoder::readGenericValueArray(const QString & /*name*/, QList<UaGenericValue> &values,
                                          const UaNodeId &dataTypeId)
{
    // Each element starts as a copy of this one, so it has its data type before its decode() is
    // called.
    UaGenericValue empty;
    empty.setDataType(dataTypeId);
    return readArray(values, &BinaryDecoder::readGenericValue, empty);
}

bool BinaryDecoder::readUnionArray(const QString & /*name*/, QList<UaUnion> &values,
                                   const UaNodeId &dataTypeId)
{
    // As for generic values, the data type has to be there before the union is decoded.
    UaUnion empty;
    empty.setDataType(dataTypeId);
    return readArray(values, &BinaryDecoder::readUnion, empty);
}

/// Can't create the objects; nothing writes such arrays.
bool BinaryDecoder::readEncodeableArray(const QString & /*name*/,
                                        const QList<IEncodeable *> & /*objects*/)
{
    return isGood();
}

bool BinaryDecoder::readDomNodes(const QString & /*name*/, QList<QDomNode> &values)
{
    // Each node is a text of its own in the data, parsed by itself; the nodes are appended to the
    // list.
    return readArray(values, &BinaryDecoder::readDomNode);
}
