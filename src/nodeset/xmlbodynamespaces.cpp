/*
 * Rewrites the namespace indexes in an XML body. The body is copied first, then the copy is walked
 * depth first, and each index found goes through the caller's function.
 */
#include "xmlbodynamespaces.h"

#include "core/uanodeid.h"
#include "core/xmltext.h"
#include "nodeset/namespaceglobals.h"

#include <QDomElement>

using namespace Qt::StringLiterals;

namespace {

/// The number or text of a NodeId or name, not a field of a structure that is called like it.
bool isPartOfValue(const QDomElement &element, const QString &name)
{
    return element.tagName().section(u':', -1) == name
        && (element.localName().isEmpty()
            || element.namespaceURI() == NamespaceGlobals::Schema_OPC_UA_Types);
}

void translate(QDomElement element, const std::function<quint16(quint16)> &newIndex)
{
    const QString text = element.firstChild().nodeValue().trimmed();
    // With a function that gives 4 for 1, "ns=1;i=15" becomes "ns=4;i=15". A text like "i=15"
    // names no index and stays.
    if (isPartOfValue(element, u"Identifier"_s) && text.startsWith("ns="_L1)) {
        UaNodeId id = UaNodeId::fromXmlString(text);
        id.setNamespaceIndex(newIndex(id.namespaceIndex()));
        element.firstChild().setNodeValue(id.toXmlString());
    } else if (isPartOfValue(element, u"NamespaceIndex"_s) && text.toUShort() != 0) {
        element.firstChild().setNodeValue(QString::number(newIndex(text.toUShort())));
    }
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        translate(child, newIndex);
}

} // namespace

QDomNode XmlBodyNamespaces::translated(const QDomNode &body,
                                       const std::function<quint16(quint16)> &newIndex)
{
    // QDomNode handles share their data, so without a copy the walk would change the caller's
    // body.
    const QDomNode copy = XmlText::independentCopy(body);
    translate(copy.toElement(), newIndex);
    return copy;
}
