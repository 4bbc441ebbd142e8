#pragma once

#include "core/ualocalizedtext.h"
#include "nodeset/xmlelement.h"

class UaNodeId;
class XmlNames;
class ZuVideNode;

/// Turns the node elements of a NodeSet file into nodes.
///
/// First every node is made, then it gets its references, so that these find their other ends with
/// their names.
class XmlNodeReader
{
public:
    /// The names stay the caller's.
    explicit XmlNodeReader(const XmlNames &names)
        : m_names(names)
    {}

    [[nodiscard]] static bool isUaNode(const XmlElement &element);

    /// The new node, with all but what connects it to others.
    ZuVideNode *parseNode(const XmlElement &element, const UaNodeId &id) const;
    /// Its references and the node below which it stands. Other nodes list the references only when
    /// their own elements do, so that every node keeps the order of its file.
    void parseLinks(ZuVideNode *node, const XmlElement &element) const;
    /// One reference, as parseLinks() does it.
    static void connect(ZuVideNode *node, const UaNodeId &type, const UaNodeId &otherId,
                        bool isForward);
    /// Afterwards: gives the references to the other nodes.
    static void completeReferences(const ZuVideNode *node);

    [[nodiscard]] static UaLocalizedText parseLocalizedText(const XmlElement &element);
    /// An extension that the program does not know, as it is kept.
    [[nodiscard]] static QDomDocument parseExtension(const XmlElement &content);

private:
    void parseChildren(ZuVideNode *node, const XmlElement &element) const;
    void parseValue(ZuVideNode *node, const XmlElement &element) const;
    void parseClassAttributes(ZuVideNode *node, const XmlElement &element) const;
    void parseVariableAttributes(ZuVideNode *node, const XmlElement &element) const;
    void parseExtensions(ZuVideNode *node, const XmlElement &extensions) const;
    void parseReferenceNode(ZuVideNode *node, const XmlElement &reference) const;
    static void linkToParent(ZuVideNode *node, const UaNodeId &parentId);
    static void addReference(ZuVideNode *node, const UaNodeId &type, const UaNodeId &otherId,
                             bool isForward);

    const XmlNames &m_names;
};
