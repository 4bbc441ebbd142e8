#pragma once

#include "nodeset/xmlelement.h"

#include <memory>

class DaAbstractEncoding;
class DaField;
class UaDataType;
class XmlNames;

/// Gives data types their definitions, when all types of the file and their supertypes are there.
class XmlDefinitionReader
{
public:
    /// The names stay the caller's.
    explicit XmlDefinitionReader(const XmlNames &names)
        : m_names(names)
    {}

    /// From the child "Definition" of the node's element; enumerations and option sets without one
    /// get theirs from their properties.
    void addEncoding(UaDataType *dataType, const XmlElement &nodeElement) const;

private:
    [[nodiscard]] std::unique_ptr<DaAbstractEncoding> parseStruct(const XmlElement &element) const;
    [[nodiscard]] static std::unique_ptr<DaAbstractEncoding> parseEnum(const XmlElement &element,
                                                                       int defaultValue);
    void parseField(DaField *field, const XmlElement &element) const;

    const XmlNames &m_names;
};
