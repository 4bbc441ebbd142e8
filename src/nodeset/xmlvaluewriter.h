#pragma once

class UaValue;
class XmlEncoder;

/// Writes the value of a variable as one element of the OPC UA types.
class XmlValueWriter
{
public:
    /// Nothing for a type that has no such element.
    static void write(const UaValue &value, XmlEncoder &encoder);

private:
    static void writeScalar(const UaValue &value, XmlEncoder &encoder);
    static void writeArray(const UaValue &value, XmlEncoder &encoder);
};
