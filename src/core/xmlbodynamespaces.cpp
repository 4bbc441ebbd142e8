#include "xmlbodynamespaces.h"

#include "core/namespaceglobals.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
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

void renumber(const QDomElement &element, const XmlBodyNamespaces::NewId &newId,
              const XmlBodyNamespaces::NewNameIndex &newNameIndex)
{
    const QString text = element.firstChild().nodeValue().trimmed();
    if (isPartOfValue(element, u"Identifier"_s) && text.startsWith("ns="_L1)) {
        element.firstChild().setNodeValue(newId(UaNodeId::fromXmlString(text)).toXmlString());
    } else if (isPartOfValue(element, u"NamespaceIndex"_s) && text.toUShort() != 0) {
        const UaQualifiedName name(element.nextSiblingElement().text(), text.toUShort());
        element.firstChild().setNodeValue(QString::number(newNameIndex(name)));
    }
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        renumber(child, newId, newNameIndex);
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

QDomNode XmlBodyNamespaces::renumbered(const QDomNode &body, const NewId &newId)
{
    return renumbered(body, newId, [&newId](const UaQualifiedName &name) {
        return newId(UaNodeId(0, name.namespaceIndex())).namespaceIndex();
    });
}

QDomNode XmlBodyNamespaces::renumbered(const QDomNode &body, const NewId &newId,
                                       const NewNameIndex &newNameIndex)
{
    const QDomNode copy = XmlText::independentCopy(body);
    renumber(copy.toElement(), newId, newNameIndex);
    return copy;
}
