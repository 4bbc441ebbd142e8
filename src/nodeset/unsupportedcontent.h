#pragma once

class XmlElement;

/// What NodeSet files can say about nodes and nodes have no place for.
class UnsupportedContent
{
public:
    /// Names each kind that the file has once: it will be missing when the model is saved.
    static void trace(const XmlElement &root);
};
