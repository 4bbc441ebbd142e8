#pragma once

#include <QByteArray>
#include <QList>

class QDomNode;
class UaGenericValue;
class UaUnion;

/// Fills a structured value, which has its data type already, from the body of an extension
/// object. The map gives the loaded namespace index for each one of the body.
namespace StructureBodyReader {

void read(UaGenericValue &value, const QList<quint16> &namespaceMap, const QDomNode &body);
void read(UaGenericValue &value, const QList<quint16> &namespaceMap, const QByteArray &body);
void read(UaUnion &value, const QList<quint16> &namespaceMap, const QDomNode &body);
void read(UaUnion &value, const QList<quint16> &namespaceMap, const QByteArray &body);

} // namespace StructureBodyReader
