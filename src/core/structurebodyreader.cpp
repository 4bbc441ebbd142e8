#include "structurebodyreader.h"

#include "core/trace.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "modelfiles/binarydecoder.h"
#include "nodeset/xmldecoder.h"

#include <QDataStream>
#include <QDomDocument>
#include <QIODevice>

namespace {

template <typename Value>
void readXml(Value &value, const QList<quint16> &namespaceMap, const QDomNode &body)
{
    // A body from a model file is a document of its own.
    XmlDecoder decoder(body.isDocument() ? body.toDocument().documentElement() : body);
    decoder.setNamespaceList(namespaceMap);
    value.decode(&decoder);
}

/// What comes of reading a binary body in one of its two forms.
template <typename Value>
struct Reading
{
    Value value;
    /// The bytes that were left over; -1 when the body did not have enough.
    qint64 rest = -1;
    QStringList reports = {};
};

template <typename Value>
Reading<Value> tryReading(const Value &value, const QList<quint16> &namespaceMap,
                          const QByteArray &body, bool inheritedMasks)
{
    Reading<Value> reading{ value };
    ByteReader reader(body);
    BinaryDecoder decoder(&reader);
    decoder.setNamespaceList(namespaceMap);
    decoder.collectReports(&reading.reports);
    decoder.structureBody().setInheritedMasks(inheritedMasks);
    reading.value.decode(&decoder);
    if (decoder.status() == QDataStream::Ok)
        reading.rest = reader.bytesLeft();
    return reading;
}

/// The body has no sign whether structures have masks for inherited fields only: the form that
/// ends with the body is the right one.
template <typename Value>
bool readBinary(Value &value, const QList<quint16> &namespaceMap, const QByteArray &body)
{
    Reading<Value> reading = tryReading(value, namespaceMap, body, false);
    bool fits = reading.rest == 0;
    if (!fits) {
        const Reading<Value> masked = tryReading(value, namespaceMap, body, true);
        // For one more byte see endsWithoutMasks(). Without such masks both readings are equal.
        fits = masked.rest == 0 || (masked.rest == 1 && !(masked.value == reading.value));
        if (fits)
            reading = masked;
    }
    for (const QString &report : std::as_const(reading.reports))
        Trace::writeLine(report, Trace::Info);
    if (fits)
        value = reading.value;
    return fits;
}

} // namespace

void StructureBodyReader::read(UaGenericValue &value, const QList<quint16> &namespaceMap,
                               const QDomNode &body)
{
    readXml(value, namespaceMap, body);
}

bool StructureBodyReader::read(UaGenericValue &value, const QList<quint16> &namespaceMap,
                               const QByteArray &body)
{
    return readBinary(value, namespaceMap, body);
}

void StructureBodyReader::read(UaUnion &value, const QList<quint16> &namespaceMap,
                               const QDomNode &body)
{
    readXml(value, namespaceMap, body);
}

bool StructureBodyReader::read(UaUnion &value, const QList<quint16> &namespaceMap,
                               const QByteArray &body)
{
    return readBinary(value, namespaceMap, body);
}

bool StructureBodyReader::endsWithoutMasks(const UaAbstractGenericValue &value,
                                           const QByteArray &body)
{
    if (value.kind() == ZuVideStructurePrivate::Union)
        return tryReading(UaUnion(value), {}, body, false).rest == 0;
    return tryReading(UaGenericValue(value), {}, body, false).rest == 0;
}
