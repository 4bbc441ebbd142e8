#pragma once

#include <QList>

class QDomElement;
class UaValue;

/// Reads the values of variables from NodeSet files.
class XmlValueReader
{
public:
    /// The value inside the element "Value"; the Null value when nothing in it is understood. The
    /// map gives the loaded namespace index for each one of the file.
    [[nodiscard]] static UaValue read(const QDomElement &valueElement,
                                      const QList<quint16> &namespaceMap);
};
