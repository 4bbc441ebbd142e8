#include "xmlelement.h"

#include "core/namespaceglobals.h"
#include "nodeset/xmlforms.h"

#include <cstring>
#include <libxml/tree.h>

using namespace Qt::StringLiterals;

namespace {

const char *chars(const xmlChar *text)
{
    return reinterpret_cast<const char *>(text);
}

QString toString(const xmlChar *text)
{
    return QString::fromUtf8(chars(text));
}

// The node itself counts if it is an element, so callers pass the first child or the next sibling
// as the start.
const xmlNode *elementFrom(const xmlNode *node)
{
    while (node && node->type != XML_ELEMENT_NODE)
        node = node->next;
    return node;
}

const xmlAttr *findAttribute(const xmlNode *node, const char *name)
{
    const xmlAttr *attribute = node ? node->properties : nullptr;
    // Attributes with a namespace are passed over: looking for "type" does not find "xsi:type".
    while (attribute && (attribute->ns || std::strcmp(chars(attribute->name), name) != 0))
        attribute = attribute->next;
    return attribute;
}

bool isText(const xmlNode *node)
{
    return node && (node->type == XML_TEXT_NODE || node->type == XML_CDATA_SECTION_NODE);
}

/// The text of the nodes and of all that is inside them.
void appendText(const xmlNode *first, QString &text)
{
    // Comments add nothing: "one<b>two</b><!-- x -->three" gives "onetwothree".
    for (const xmlNode *node = first; node; node = node->next) {
        if (isText(node))
            text += toString(node->content);
        else if (node->type == XML_ELEMENT_NODE)
            appendText(node->children, text);
    }
}

QString textOf(const xmlNode *first)
{
    // A lone text node needs no gathering. Null falls through and gives an empty text.
    if (first && !first->next && first->type == XML_TEXT_NODE)
        return toString(first->content);
    QString text;
    appendText(first, text);
    return text;
}

QString qualifiedName(const xmlNs *xmlNamespace, const xmlChar *name)
{
    return xmlNamespace && xmlNamespace->prefix
        ? toString(xmlNamespace->prefix) + u':' + toString(name)
        : toString(name);
}

/// Whether it is "xsi:type".
bool isSchemaType(const xmlAttr *attribute)
{
    return attribute->ns && toString(attribute->ns->href) == XmlForms::SchemaInstanceNamespace
        && toString(attribute->name) == "type"_L1;
}

/// The value of "xsi:type" gets the prefixes that every file of the program declares.
QString attributeValue(const xmlAttr *attribute)
{
    const QString value = textOf(attribute->children);
    if (!isSchemaType(attribute))
        return value;
    // What stands before the last colon: "s" for "s:string", empty for "string".
    const QByteArray prefix = value.section(u':', 0, -2).trimmed().toUtf8();
    // A null prefix asks for the default namespace, which is what a type name without a prefix
    // refers to. The search starts at the element that has the attribute and goes outwards.
    const xmlNs *declared = xmlSearchNs(
        attribute->doc, attribute->parent,
        prefix.isEmpty() ? nullptr : reinterpret_cast<const xmlChar *>(prefix.constData()));
    const QString uri = declared ? toString(declared->href) : QString();
    // With "s" declared as the schema namespace, "s:string" becomes "xsd:string". Types of other
    // namespaces keep their text as it is.
    if (uri == XmlForms::SchemaNamespace)
        return "xsd:"_L1 + value.section(u':', -1);
    if (uri == NamespaceGlobals::Schema_OPC_UA_Types)
        return "uax:"_L1 + value.section(u':', -1);
    return value;
}

/// The DOM forgets prefixes that only values use, as in kind="p:Hint".
void declarePrefixOf(const xmlAttr *attribute, const QString &value, QDomElement &element)
{
    const QString prefix = value.section(u':', 0, -2).trimmed();
    // Many values have a colon without meaning a prefix: "urn:a:b" gives "urn:a", for which no
    // declaration is found, and nothing is added.
    const xmlNs *declared = prefix.isEmpty()
        ? nullptr
        : xmlSearchNs(attribute->doc, attribute->parent,
                      reinterpret_cast<const xmlChar *>(prefix.toUtf8().constData()));
    if (declared)
        element.setAttribute("xmlns:"_L1 + prefix, toString(declared->href));
}

void appendCopy(QDomDocument &document, QDomNode &parent, const xmlNode *node,
                const QString &xmlNamespace, const QString &replaced)
{
    const QString own = node->ns ? toString(node->ns->href) : QString();
    // The element keeps its own namespace and prefix if there is no new one, or if one to replace
    // is named and the element is in another. Otherwise it moves to the new namespace and loses
    // its prefix.
    QDomElement element = xmlNamespace.isEmpty() || (!replaced.isEmpty() && own != replaced)
        ? document.createElementNS(own, qualifiedName(node->ns, node->name))
        : document.createElementNS(xmlNamespace, toString(node->name));
    for (const xmlAttr *attribute = node->properties; attribute; attribute = attribute->next) {
        const QString name = qualifiedName(attribute->ns, attribute->name);
        if (attribute->ns)
            element.setAttributeNS(toString(attribute->ns->href), name, attributeValue(attribute));
        else
            element.setAttribute(name, textOf(attribute->children));
        // The prefix of "xsi:type" is left to attributeValue(), which may have exchanged it.
        if (!isSchemaType(attribute))
            declarePrefixOf(attribute, textOf(attribute->children), element);
    }
    for (const xmlNode *child = node->children; child; child = child->next) {
        if (child->type == XML_ELEMENT_NODE)
            appendCopy(document, element, child, xmlNamespace, replaced);
        else if (isText(child) && isText(child->prev))
            element.lastChild().toText().appendData(toString(child->content));
        else if (isText(child))
            element.appendChild(document.createTextNode(toString(child->content)));
        else if (child->type == XML_COMMENT_NODE)
            element.appendChild(document.createComment(toString(child->content)));
    }
    parent.appendChild(element);
}

} // namespace

bool XmlElement::isNamed(const char *name) const
{
    return m_pNode && std::strcmp(chars(m_pNode->name), name) == 0;
}

bool XmlElement::isIn(const QString &xmlNamespace) const
{
    // An element without a namespace is in none, not even when asked with an empty URI.
    return m_pNode && m_pNode->ns && QLatin1StringView(chars(m_pNode->ns->href)) == xmlNamespace;
}

QString XmlElement::name() const
{
    return m_pNode ? toString(m_pNode->name) : QString();
}

QString XmlElement::text() const
{
    return m_pNode ? textOf(m_pNode->children) : QString();
}

bool XmlElement::hasAttribute(const char *name) const
{
    return findAttribute(m_pNode, name);
}

QString XmlElement::attribute(const char *name, const QString &defaultValue) const
{
    const xmlAttr *attribute = findAttribute(m_pNode, name);
    // An attribute that is there but empty gives the empty text, not the default.
    return attribute ? textOf(attribute->children) : defaultValue;
}

bool XmlElement::boolAttribute(const char *name, bool defaultValue) const
{
    if (!hasAttribute(name))
        return defaultValue;
    const QString text = attribute(name).trimmed();
    // Any other text, "TRUE" or an empty one included, is false; the default stands in just for a
    // missing attribute.
    return text == "true"_L1 || text == "1"_L1;
}

XmlElement XmlElement::firstChild() const
{
    return XmlElement(elementFrom(m_pNode ? m_pNode->children : nullptr));
}

XmlElement XmlElement::firstChild(const char *name) const
{
    XmlElement child = firstChild();
    while (!child.isNull() && !child.isNamed(name))
        child = child.nextSibling();
    return child;
}

XmlElement XmlElement::nextSibling() const
{
    return XmlElement(elementFrom(m_pNode ? m_pNode->next : nullptr));
}

QDomDocument XmlElement::toDocument(const QString &xmlNamespace, const QString &replaced) const
{
    QDomDocument document;
    if (m_pNode)
        appendCopy(document, document, m_pNode, xmlNamespace, replaced);
    return document;
}
