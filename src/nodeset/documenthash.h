#pragma once

#include <QByteArray>
#include <QString>

/// The digest by which the program recognises a NodeSet file that it wrote itself and that nobody
/// changed since. White space between elements, prefixes and the digest itself don't count.
class DocumentHash
{
public:
    /// Empty when the text is no well-formed XML.
    [[nodiscard]] static QString ofXml(const QByteArray &xml);
};
