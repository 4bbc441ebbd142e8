#pragma once

#include "nodes/permissions.h"

#include <QList>
#include <QString>

class QByteArray;
class QDateTime;
class UaNodeId;

/// The texts that values have in NodeSet files.
namespace XmlForms {

// The XML namespaces of XML Schema itself.
inline constexpr QLatin1StringView SchemaNamespace("http://www.w3.org/2001/XMLSchema");
inline constexpr QLatin1StringView
    SchemaInstanceNamespace("http://www.w3.org/2001/XMLSchema-instance");

/// All digits that the number needs; "INF", "-INF" and "NaN".
[[nodiscard]] QString fromNumber(double value);
[[nodiscard]] QString fromNumber(float value);
/// 0 for a text that is no number.
[[nodiscard]] double toNumber(const QString &text, bool *isNumber = nullptr);

/// In UTC, but a local time keeps its clock time. 1900 for an invalid one.
[[nodiscard]] QString dateTimeToString(const QDateTime &dateTime);

/// Base64, in lines that fit into an indented file.
[[nodiscard]] QString formatByteString(const QByteArray &bytes);
[[nodiscard]] QByteArray toByteString(const QString &text);

/// "ns=1;i=5001", with the namespace index of the file. Null for a text that is no NodeId.
[[nodiscard]] UaNodeId toNodeId(const QString &text);

/// "2,0,5"
[[nodiscard]] QString arrayDimensionsHelper(const QList<quint32> &dimensions);

/// "AR;R;W"
[[nodiscard]] QString permissionsToString(const Permissions &permissions);

/// Whether the NodeSet schema allows the text as a symbolic name.
[[nodiscard]] bool isSymbolicName(const QString &text);

} // namespace XmlForms
