#pragma once

class UaDataType;

/// Files without definitions name the values of enumerations and the bits of option sets in
/// properties only.
class MissingDefinitions
{
public:
    /// Gives the data type a definition made from its properties, unless it has one or is of
    /// another kind.
    static void add(UaDataType *dataType);

private:
    static void addMissingEnumEncoding(UaDataType *dataType);
    static void addMissingBitfieldEncoding(UaDataType *dataType);
};
