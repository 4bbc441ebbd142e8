#pragma once

class UaValue;
class XmlEncoder;
class ZuVideNode;

/// Writes the value of a variable as one element of the OPC UA types.
class XmlValueWriter
{
public:
    /// What files hold as the value of the node. Null, with a line in the log, for a body that the
    /// program could not decode: it has a form of its own.
    [[nodiscard]] static UaValue valueOf(const ZuVideNode *node);
    /// Nothing for a type that has no such element.
    static void write(const UaValue &value, XmlEncoder &encoder);

private:
    static void writeScalar(const UaValue &value, XmlEncoder &encoder);
    static void writeArray(const UaValue &value, XmlEncoder &encoder);
};
