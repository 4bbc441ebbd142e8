#pragma once

#include <QString>

#include <memory>

/// Writes models as XML.
class AbstractXmlWriter
{
public:
    virtual ~AbstractXmlWriter() = default;

    /// The writer of NodeSet files.
    [[nodiscard]] static std::unique_ptr<AbstractXmlWriter> createInstance();

    /// False, with a line in the log, when the file could not be written; the old one then stays.
    [[nodiscard]] virtual bool saveFile(const QString &fileName, const QString &namespaceUri) = 0;
};
