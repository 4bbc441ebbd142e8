#pragma once

#include "modelfiles/abstractimporter.h"

/// Reads models from NodeSet XML files.
class AbstractXmlReader : public AbstractImporter
{
public:
    /// The reader for the file's schema; null, with the reason told to the user, when there is none
    /// or the file is not valid.
    [[nodiscard]] static std::unique_ptr<AbstractXmlReader> createReader(const QString &fileName);
};
