#pragma once

#include <QByteArray>
#include <QList>

class QDomNode;
class UaAbstractGenericValue;
class UaGenericValue;
class UaUnion;

/// Fills a structured value, which has its data type already, from the body of an extension
/// object. The map gives the loaded namespace index for each one of the body.
namespace StructureBodyReader {

void read(UaGenericValue &value, const QList<quint16> &namespaceMap, const QDomNode &body);
void read(UaUnion &value, const QList<quint16> &namespaceMap, const QDomNode &body);
/// False for a body that was written for another definition of the data type; the value is then as
/// it was. One of equal length can't be told.
[[nodiscard]] bool read(UaGenericValue &value, const QList<quint16> &namespaceMap,
                        const QByteArray &body);
[[nodiscard]] bool read(UaUnion &value, const QList<quint16> &namespaceMap, const QByteArray &body);

/// Whether the body of the value passes for one without masks for inherited fields. When it has
/// them, the writer adds a byte, so that it no longer does.
[[nodiscard]] bool endsWithoutMasks(const UaAbstractGenericValue &value, const QByteArray &body);

} // namespace StructureBodyReader
