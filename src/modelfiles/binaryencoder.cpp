/*
 * Turns values into a flat run of bytes on a QDataStream: numbers at a fixed width, texts and byte
 * strings behind their length, arrays behind their count. Since field names are dropped, a reader
 * has to ask for the same fields in the same order. Composite values encode themselves by calling
 * back into this encoder. NodeIds and qualified names share one namespace mapping that turns a
 * loaded index into a position and may grow with each of them, so it is final only after the last
 * value. Generic values in extension objects pass through a second encoder, whose mapping is then
 * taken over.
 */
#include "binaryencoder.h"

#include "core/iencodeable.h"
#include "core/structurebodyreader.h"
#include "core/trace.h"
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

#include <QDataStream>
#include <QIODevice>

using namespace Qt::StringLiterals;

// The version must be set before the first write, because it decides how QDataStream lays out Qt
// types such as QString. It stays set on the caller's stream when the encoder is gone. The stream
// must not be null, as it is used at once.
BinaryEncoder::BinaryEncoder(QDataStream *stream, const QList<quint16> &namespaceMapping)
    : m_pStream(stream)
    , m_lstNamespaceMapping(namespaceMapping)
{
    m_pStream->setVersion(BinaryFormat::StreamVersion);
}

// Has to come before any other write, as a reader expects these three numbers of four bytes at the
// very start. bodyOf() doesn't call it, so a nested body begins directly with its first field.
void BinaryEncoder::initialize()
{
    writeInt32(u"Magic"_s, BinaryFormat::Magic);
    writeInt32(u"EncoderVersion"_s, encodingVersion());
    writeInt32(u"EncodingType"_s, encodingType());
}

/// Whether the stream may name the namespace.
bool BinaryEncoder::isKnown(quint16 namespaceIndex) const
{
    // With a highest namespace of 3 and the mapping {0, 5}, index 2 is known by the first test and
    // 5 by the second, while 4 is not known. An index that the caller has put into the mapping is
    // therefore accepted even above the limit.
    return namespaceIndex <= m_iHighestNamespace || m_lstNamespaceMapping.contains(namespaceIndex);
}

/// The position in the mapping, which gets what it does not hold yet.
quint16 BinaryEncoder::addNamespaceIndex(quint16 namespaceIndex)
{
    // With the mapping {0, 4}, index 4 gives 1, and index 2 is appended and gives 2. Entries are
    // only ever added at the end, so positions already in the stream keep their meaning.
    qsizetype position = m_lstNamespaceMapping.indexOf(namespaceIndex);
    if (position < 0) {
        position = m_lstNamespaceMapping.size();
        m_lstNamespaceMapping.append(namespaceIndex);
    }
    return quint16(position);
}

/// The NodeId with the index that its namespace has in the stream.
UaNodeId BinaryEncoder::storedId(const UaNodeId &id)
{
    // Works on a copy, so the caller's id keeps its loaded index.
    UaNodeId stored = id;
    if (!isKnown(id.namespaceIndex())) {
        Trace::writeLine(
            u"NodeId %1 of a higher model can't be stored and is left out."_s.arg(id.toString()),
            Trace::Info);
        // The replacement is a default id, whose own index still goes through the mapping below. A
        // NodeId is thus written in any case, and the fields behind it stay where a reader expects
        // them.
        stored = UaNodeId();
    }
    stored.setNamespaceIndex(addNamespaceIndex(stored.namespaceIndex()));
    return stored;
}

/// The index that the namespace of the name has in the stream.
quint16 BinaryEncoder::storedIndex(const UaQualifiedName &name)
{
    // Unlike a NodeId, a name isn't dropped: its text is kept and just its namespace changes to
    // the highest one that the stream may name.
    if (isKnown(name.namespaceIndex()))
        return addNamespaceIndex(name.namespaceIndex());
    Trace::writeLine(
        u"The name %1 of a higher model is stored as one of this model."_s.arg(name.name()),
        Trace::Info);
    return addNamespaceIndex(m_iHighestNamespace);
}

void BinaryEncoder::writeVariant(const QString & /*name*/, const QVariant &value)
{
    // Starts a variant with its code in four bytes and one byte that is 1 for an empty value and 0
    // otherwise. It returns the stream, so that the data can follow in the same expression.
    const auto start = [this](BinaryFormat::VariantCode code) -> QDataStream & {
        return *m_pStream << quint32(code) << quint8(code == BinaryFormat::Empty ? 1 : 0);
    };
    switch (value.typeId()) {
    case QMetaType::Bool:
        start(BinaryFormat::Boolean) << value.toBool();
        break;
    case QMetaType::Int:
        start(BinaryFormat::Int32) << qint32(value.toInt());
        break;
    case QMetaType::UInt:
        start(BinaryFormat::UInt32) << quint32(value.toUInt());
        break;
    case QMetaType::LongLong:
        start(BinaryFormat::Int64) << value.toLongLong();
        break;
    case QMetaType::ULongLong:
        start(BinaryFormat::UInt64) << value.toULongLong();
        break;
    case QMetaType::Double:
        start(BinaryFormat::Double) << value.toDouble();
        break;
    case QMetaType::Float:
        // Widened to eight bytes like a single float, but under a code of its own, so a reader can
        // tell it from a Double.
        start(BinaryFormat::Float) << double(value.toFloat());
        break;
    case QMetaType::QString:
        // A text in a variant is written as a QString with two bytes per UTF-16 unit, not as the
        // UTF-8 of writeString(). The text "ab" takes 4 + 4 bytes here and 4 + 2 there, both
        // counts including the length.
        start(BinaryFormat::String) << value.toString();
        break;
    case QMetaType::QByteArray:
        start(BinaryFormat::ByteString) << value.toByteArray();
        break;
    case QMetaType::QDateTime:
        // The code goes out first and the helper then adds the data without any code, as for the
        // string list below.
        start(BinaryFormat::DateTime);
        writeDateTime({}, value.toDateTime());
        break;
    case QMetaType::QStringList:
        start(BinaryFormat::StringList);
        writeStringArray({}, value.toStringList());
        break;
    case QMetaType::QVariantList: {
        const QVariantList elements = value.toList();
        // Elements are variants themselves, so each one repeats the five bytes of code and flag,
        // and lists may hold lists. A list of two booleans takes 5 + 4 + 2 * 6 = 21 bytes.
        start(BinaryFormat::List) << quint32(elements.size());
        for (const QVariant &element : elements)
            writeVariant({}, element);
        break;
    }
    default:
        // A further metatype needs a case of its own above, since this branch stores no value. The
        // null QString behind the code is just the length mark 0xFFFFFFFF, which makes an empty
        // variant nine bytes long.
        Q_ASSERT(!value.isValid());
        start(BinaryFormat::Empty) << QString();
        break;
    }
}

void BinaryEncoder::writeBoolean(const QString & /*name*/, bool value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeInt8(const QString & /*name*/, qint8 value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeInt16(const QString & /*name*/, qint16 value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeInt32(const QString & /*name*/, int value)
{
    *m_pStream << value;
}

// The data type is not stored, so the bytes equal those of writeInt32() and a reader must know the
// enumeration from elsewhere.
void BinaryEncoder::writeEnumerated(const QString & /*name*/, int value,
                                    const UaNodeId & /*dataTypeId*/)
{
    *m_pStream << value;
}

void BinaryEncoder::writeInt64(const QString & /*name*/, qint64 value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeUInt8(const QString & /*name*/, quint8 value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeUInt16(const QString & /*name*/, quint16 value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeUInt32(const QString & /*name*/, quint32 value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeUInt64(const QString & /*name*/, quint64 value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeDouble(const QString & /*name*/, double value)
{
    *m_pStream << value;
}

// Takes eight bytes, so a reader must read a double and narrow it. The way through double loses
// nothing, as it holds every float exactly.
void BinaryEncoder::writeFloat(const QString & /*name*/, float value)
{
    *m_pStream << double(value);
}

// Null and empty texts stay apart: QDataStream writes a null byte array as the length 0xFFFFFFFF
// and an empty one as the length 0. Passing the null on explicitly keeps that difference.
void BinaryEncoder::writeString(const QString & /*name*/, const QString &value)
{
    *m_pStream << (value.isNull() ? QByteArray() : value.toUtf8());
}

void BinaryEncoder::writeByteString(const QString & /*name*/, const QByteArray &value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeGuid(const QString & /*name*/, const QUuid &value)
{
    *m_pStream << value;
}

void BinaryEncoder::writeNodeId(const QString & /*name*/, const UaNodeId &value)
{
    // The id is translated before anything is written, because both the index and the identifier
    // may change when the namespace isn't known. From here on just the translated id may be used.
    // The stream gets two bytes of index, four bytes of identifier type, and then the identifier
    // in the form that the type asks for.
    const UaNodeId id = storedId(value);
    *m_pStream << id.namespaceIndex() << qint32(id.identifierType());
    switch (id.identifierType()) {
    case UaNodeId::Numeric:
        *m_pStream << id.numeric();
        break;
    case UaNodeId::String:
        *m_pStream << id.string();
        break;
    case UaNodeId::Guid:
        *m_pStream << id.guid();
        break;
    case UaNodeId::ByteString:
        *m_pStream << id.byteString();
        break;
    }
}

// The index comes first in two bytes, then the text as UTF-8. storedIndex() may extend the mapping
// even though only a name is written.
void BinaryEncoder::writeQualifiedName(const QString & /*name*/, const UaQualifiedName &value)
{
    *m_pStream << storedIndex(value);
    writeString({}, value.name());
}

void BinaryEncoder::writeLocalizedText(const QString & /*name*/, const UaLocalizedText &value)
{
    // The value picks its fields and calls the write methods of this encoder for them, so its
    // layout is decided in its own encode().
    value.encode(this);
}

void BinaryEncoder::writeDateTime(const QString & /*name*/, const QDateTime &value)
{
    // Local times are stored as they are, and those of other kinds are turned into UTC first:
    // 12:00 at an offset of two hours becomes 10:00 with the code Utc. The date is a Julian day,
    // so 1970-01-01 is 2440588, and an invalid date is 0. The time counts milliseconds from
    // midnight, so 10:00 is 36000000. Midnight itself is 0, which is why an invalid time needs
    // NoTime, a number beyond the length of a day.
    const bool isLocal = value.timeSpec() == Qt::LocalTime;
    // The format has no room for an offset.
    const QDateTime stored = isLocal ? value : value.toUTC();
    *m_pStream << quint32(stored.date().isValid() ? stored.date().toJulianDay() : 0)
               << quint32(stored.time().isValid() ? stored.time().msecsSinceStartOfDay()
                                                  : BinaryFormat::NoTime)
               << qint8(isLocal ? BinaryFormat::LocalTime : BinaryFormat::Utc);
}

void BinaryEncoder::writeStatusCode(const QString & /*name*/, const UaStatusCode &value)
{
    *m_pStream << value.code();
}

void BinaryEncoder::writeExtensionObject(const QString & /*name*/, const UaExtensionObject &value)
{
    const UaExtensionObject::ContentType type = value.type();
    // Generic values and unions leave early because writeBody() writes an id and a content type of
    // its own. Going on to the lines below would put a second pair into the stream.
    if (type == UaExtensionObject::GenericValue) {
        writeBody(value.genericeValue());
        return;
    }
    if (type == UaExtensionObject::Union) {
        writeBody(value.genericUnion());
        return;
    }
    // The id and the content type stand in front of each content, so a reader can choose how to go
    // on. The known structures follow field by field without a length, whereas a binary body
    // carries its length.
    writeNodeId({}, value.identifier());
    writeInt32({}, type);
    switch (type) {
    case UaExtensionObject::Argument:
        value.argument().encode(this);
        break;
    case UaExtensionObject::Range:
        value.range().encode(this);
        break;
    case UaExtensionObject::EUInformation:
        value.EUInforamtion().encode(this);
        break;
    case UaExtensionObject::EnumValueType:
        value.enumValue().encode(this);
        break;
    case UaExtensionObject::OptionSet:
        value.optionSet().encode(this);
        break;
    case UaExtensionObject::BinaryBody:
        writeByteString({}, value.binary());
        break;
    case UaExtensionObject::XmlBody:
        // Ids and names inside the XML text hold namespace indexes as well. They go through the
        // same two translations as those outside, so they may extend the mapping and are subject
        // to the same highest namespace.
        writeDomNode({},
                     XmlBodyNamespaces::renumbered(
                         value.xml(), [this](const UaNodeId &id) { return storedId(id); },
                         [this](const UaQualifiedName &name) { return storedIndex(name); }));
        break;
    default:
        // Other content types consist of the id and the type alone.
        break;
    }
}

QByteArray BinaryEncoder::bodyOf(const UaAbstractGenericValue &value,
                                 QList<quint16> &namespaceMapping, quint16 highestNamespace)
{
    QByteArray body;
    QDataStream stream(&body, QIODevice::WriteOnly);
    // The second encoder starts with a copy of the mapping, so the positions in the body agree
    // with those of the stream around it. The limit has to be set before encoding, as it starts
    // out open to every index.
    BinaryEncoder encoder(&stream, namespaceMapping);
    encoder.setHighestNamespace(highestNamespace);
    value.encode(&encoder);
    // The check needs the finished bytes, which the stream has already put into the array. When
    // both conditions hold, one zero byte is added at the end of the body.
    if (encoder.structureBody().hasInheritedMasks()
        && StructureBodyReader::endsWithoutMasks(value, body))
        encoder.writeUInt8({}, 0);
    // Namespaces first met in the body go back to the caller. As the copy has only grown at its
    // end, replacing the whole list keeps the earlier positions.
    namespaceMapping = encoder.namespaceMapping();
    return body;
}

/// The value as a binary body, which a reader decodes once it knows all data types.
void BinaryEncoder::writeBody(const UaAbstractGenericValue &value)
{
    // The body is encoded ahead of its id because its length has to be known, and the member
    // mapping is passed by reference so that it takes in the namespaces of the body.
    const QByteArray body = bodyOf(value, m_lstNamespaceMapping, m_iHighestNamespace);
    const UaNodeId encodingId = value.binaryIdentifier();
    // A value without an id for its binary encoding is marked with the id of its data type
    // instead.
    writeNodeId({}, encodingId.isNull() ? value.dataTypeId() : encodingId);
    writeInt32({}, UaExtensionObject::BinaryBody);
    writeByteString({}, body);
}

void BinaryEncoder::writeGenericValue(const QString & /*name*/, const UaGenericValue &value)
{
    // Writes the fields straight into this stream, with neither id nor length, unlike the same
    // value in an extension object. A reader must already know the data type here.
    value.encode(this);
}

void BinaryEncoder::writeUnion(const QString & /*name*/, const UaUnion &value)
{
    value.encode(this);
}

void BinaryEncoder::writeEncodeable(const QString & /*name*/, const IEncodeable *object)
{
    // The object is used without a check, so it must not be null.
    object->encode(this);
}

void BinaryEncoder::writeDomNode(const QString & /*name*/, const QDomNode &value)
{
    *m_pStream << XmlText::fromNode(value);
}

template <typename T, typename Write>
void BinaryEncoder::writeArray(const QList<T> &values, Write write)
{
    *m_pStream << quint32(values.size());
    // The method is called with an empty name for each element, without any padding. The list {1,
    // 2} of qint16 gives the count in four bytes and two bytes per element, eight in all; an empty
    // list gives just the count 0.
    for (const T &value : values)
        (this->*write)({}, value);
}

void BinaryEncoder::writeBooleanArray(const QString & /*name*/, const QList<bool> &values)
{
    writeArray(values, &BinaryEncoder::writeBoolean);
}

void BinaryEncoder::writeInt8Array(const QString & /*name*/, const QList<qint8> &values)
{
    writeArray(values, &BinaryEncoder::writeInt8);
}

void BinaryEncoder::writeInt16Array(const QString & /*name*/, const QList<qint16> &values)
{
    writeArray(values, &BinaryEncoder::writeInt16);
}

void BinaryEncoder::writeInt32Array(const QString & /*name*/, const QList<int> &values)
{
    writeArray(values, &BinaryEncoder::writeInt32);
}

void BinaryEncoder::writeEnumeratedArray(const QString & /*name*/, const QList<int> &values,
                                         const UaNodeId & /*dataTypeId*/)
{
    // Uses the plain integer method because writeArray() passes a name and a value, but no data
    // type. The bytes are the same.
    writeArray(values, &BinaryEncoder::writeInt32);
}

void BinaryEncoder::writeInt64Array(const QString & /*name*/, const QList<qint64> &values)
{
    writeArray(values, &BinaryEncoder::writeInt64);
}

void BinaryEncoder::writeUInt8Array(const QString & /*name*/, const QList<quint8> &values)
{
    writeArray(values, &BinaryEncoder::writeUInt8);
}

void BinaryEncoder::writeUInt16Array(const QString & /*name*/, const QList<quint16> &values)
{
    writeArray(values, &BinaryEncoder::writeUInt16);
}

void BinaryEncoder::writeUInt32Array(const QString & /*name*/, const QList<quint32> &values)
{
    writeArray(values, &BinaryEncoder::writeUInt32);
}

void BinaryEncoder::writeUInt64Array(const QString & /*name*/, const QList<quint64> &values)
{
    writeArray(values, &BinaryEncoder::writeUInt64);
}

void BinaryEncoder::writeDoubleArray(const QString & /*name*/, const QList<double> &values)
{
    writeArray(values, &BinaryEncoder::writeDouble);
}

void BinaryEncoder::writeFloatArray(const QString & /*name*/, const QList<float> &values)
{
    writeArray(values, &BinaryEncoder::writeFloat);
}

void BinaryEncoder::writeByteStringArray(const QString & /*name*/, const QList<QByteArray> &values)
{
    writeArray(values, &BinaryEncoder::writeByteString);
}

void BinaryEncoder::writeGuidArray(const QString & /*name*/, const QList<QUuid> &values)
{
    writeArray(values, &BinaryEncoder::writeGuid);
}

void BinaryEncoder::writeNodeIdArray(const QString & /*name*/, const QList<UaNodeId> &values)
{
    writeArray(values, &BinaryEncoder::writeNodeId);
}

void BinaryEncoder::writeQualifiedNameArray(const QString & /*name*/,
                                            const QList<UaQualifiedName> &values)
{
    writeArray(values, &BinaryEncoder::writeQualifiedName);
}

void BinaryEncoder::writeLocalizedTextArray(const QString & /*name*/,
                                            const QList<UaLocalizedText> &values)
{
    writeArray(values, &BinaryEncoder::writeLocalizedText);
}

void BinaryEncoder::writeDateTimeArray(const QString & /*name*/, const QList<QDateTime> &values)
{
    writeArray(values, &BinaryEncoder::writeDateTime);
}

void BinaryEncoder::writeStatusCodeArray(const QString & /*name*/,
                                         const QList<UaStatusCode> &values)
{
    writeArray(values, &BinaryEncoder::writeStatusCode);
}

void BinaryEncoder::writeExtensionObjectArray(const QString & /*name*/,
                                              const QList<UaExtensionObject> &values)
{
    // Each element has its own id and content type, so one array may mix different structures.
    writeArray(values, &BinaryEncoder::writeExtensionObject);
}

void BinaryEncoder::writeGenericValueArray(const QString & /*name*/,
                                           const QList<UaGenericValue> &values)
{
    writeArray(values, &BinaryEncoder::writeGenericValue);
}

void BinaryEncoder::writeUnionArray(const QString & /*name*/, const QList<UaUnion> &values)
{
    writeArray(values, &BinaryEncoder::writeUnion);
}

// Texts of an array have the wide form, single ones have not.
void BinaryEncoder::writeStringArray(const QString & /*name*/, const QStringList &values)
{
    *m_pStream << quint32(values.size());
    // Goes around writeArray(), as writeString() would give UTF-8. The list "ab", "c" takes 4 + 8
    // + 6 = 18 bytes, and a variant of type StringList has the same bytes behind its head.
    for (const QString &value : values)
        *m_pStream << value;
}

void BinaryEncoder::writeEncodeableArray(const QString & /*name*/,
                                         const QList<IEncodeable *> &objects)
{
    writeArray(objects, &BinaryEncoder::writeEncodeable);
}

void BinaryEncoder::writeDomNodes(const QString & /*name*/, const QList<QDomNode> &values)
{
    writeArray(values, &BinaryEncoder::writeDomNode);
}
