#pragma once

class QDomElement;
class UaDataType;

/// Tells whether a value of a data type can hold all that the XML element of a structure holds.
/// What it can't hold would be lost when the element is decoded: content of fields whose type the
/// program has no values for, of a subtype in a field, of fields that the definition lacks or has
/// in another XML namespace.
class XmlBodyCheck
{
public:
    [[nodiscard]] static bool fits(const QDomElement &element, const UaDataType *dataType);
    /// Whether the definition has all fields of the element, be there a place for them or not.
    [[nodiscard]] static bool hasOnlyFields(const QDomElement &element, const UaDataType *dataType);
};
