#include "xmlbodynamespaces.h"

#include "core/namespaceglobals.h"
#include "core/uanodeid.h"
#include "core/xmltext.h"

#include <QDomElement>

using namespace Qt::StringLiterals;

namespace {

/// The number or text of a NodeId or name, not a field of a structure that is called like it.
bool isPartOfValue(const QDomElement &element, const QString &name)
{
    return XmlText::localName(element) == name
        && (element.localName().isEmpty()
            || element.namespaceURI() == NamespaceGlobals::Schema_OPC_UA_Types);
}

void renumber(QDomElement element, const std::function<UaNodeId(UaNodeId)> &newId)
{
    const QString text = element.firstChild().nodeValue().trimmed();
    if (isPartOfValue(element, u"Identifier"_s) && text.startsWith("ns="_L1)) {
        element.firstChild().setNodeValue(newId(UaNodeId::fromXmlString(text)).toXmlString());
    } else if (isPartOfValue(element, u"NamespaceIndex"_s) && text.toUShort() != 0) {
        const UaNodeId id = newId(UaNodeId(0, text.toUShort()));
        element.firstChild().setNodeValue(QString::number(id.namespaceIndex()));
    }
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        renumber(child, newId);
}

} // namespace

QDomNode XmlBodyNamespaces::translated(const QDomNode &body, const NewIndex &newIndex)
{
    return renumbered(body, [&newIndex](UaNodeId id) {
        const std::optional<quint16> index = newIndex(id.namespaceIndex());
        if (!index)
            return UaNodeId();
        id.setNamespaceIndex(*index);
        return id;
    });
}

QDomNode XmlBodyNamespaces::renumbered(const QDomNode &body,
                                       const std::function<UaNodeId(UaNodeId)> &newId)
{
    const QDomNode copy = XmlText::independentCopy(body);
    renumber(copy.toElement(), newId);
    return copy;
}
