#include "structurebodyreader.h"

#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "modelfiles/binarydecoder.h"
#include "nodeset/xmldecoder.h"

#include <QDataStream>
#include <QDomDocument>

namespace {

template <typename Value>
void readXml(Value &value, const QList<quint16> &namespaceMap, const QDomNode &body)
{
    // A body from a model file is a document of its own.
    XmlDecoder decoder(body.isDocument() ? body.toDocument().documentElement() : body);
    decoder.setNamespaceList(namespaceMap);
    value.decode(&decoder);
}

/// The body has no sign whether structures have masks for inherited fields only: the form that
/// ends with the body is the right one.
template <typename Value>
void readBinary(Value &value, const QList<quint16> &namespaceMap, const QByteArray &body)
{
    Value first;
    for (const bool inheritedMasks : { false, true }) {
        QDataStream stream(body);
        stream.setVersion(QDataStream::Qt_4_6);
        BinaryDecoder decoder(&stream);
        decoder.setNamespaceList(namespaceMap);
        decoder.structureBody().setInheritedMasks(inheritedMasks);
        Value read = value;
        read.decode(&decoder);

        if (!inheritedMasks)
            first = read;
        const bool isWhole
            = !decoder.isCorrupt() && decoder.status() == QDataStream::Ok && stream.atEnd();
        if (isWhole || !decoder.structureBody().dependsOnInheritedMasks()) {
            value = read;
            return;
        }
    }
    value = first;
}

} // namespace

void StructureBodyReader::read(UaGenericValue &value, const QList<quint16> &namespaceMap,
                               const QDomNode &body)
{
    readXml(value, namespaceMap, body);
}

void StructureBodyReader::read(UaGenericValue &value, const QList<quint16> &namespaceMap,
                               const QByteArray &body)
{
    readBinary(value, namespaceMap, body);
}

void StructureBodyReader::read(UaUnion &value, const QList<quint16> &namespaceMap,
                               const QDomNode &body)
{
    readXml(value, namespaceMap, body);
}

void StructureBodyReader::read(UaUnion &value, const QList<quint16> &namespaceMap,
                               const QByteArray &body)
{
    readBinary(value, namespaceMap, body);
}
