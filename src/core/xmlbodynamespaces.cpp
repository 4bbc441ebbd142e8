#include "xmlbodynamespaces.h"

#include "core/namespaceglobals.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/xmltext.h"

#include <QDomElement>

using namespace Qt::StringLiterals;

namespace {

/// The names of the elements in it, in alphabetical order.
QStringList childNames(const QDomNode &node)
{
    QStringList names;
    for (QDomElement child = node.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        names.append(XmlText::localName(child));
    names.sort();
    return names;
}

/// Not a field of a structure that is called like a part.
bool isInNamespaceOfParts(const QDomElement &element)
{
    return element.localName().isEmpty()
        || element.namespaceURI() == NamespaceGlobals::Schema_OPC_UA_Types;
}

/// Whether the element is the last of these parts of a NodeId or name, not a field of a structure
/// that is called like it. Some programs write the parts in the XML namespace of the structure.
/// There they are known by being all that a field holds.
bool isPartOfValue(const QDomElement &element, const QStringList &parts)
{
    const QDomNode value = element.parentNode();
    return XmlText::localName(element) == parts.last()
        && (isInNamespaceOfParts(element)
            || (!value.parentNode().isNull() && childNames(value) == parts));
}

void renumber(const QDomElement &element, const XmlBodyNamespaces::NewId &newId,
              const XmlBodyNamespaces::NewNameIndex &newNameIndex)
{
    const QString text = element.firstChild().nodeValue().trimmed();
    if (isPartOfValue(element, { u"Identifier"_s }) && text.startsWith("ns="_L1)) {
        const UaNodeId id = newId(UaNodeId::fromXmlString(text));
        if (!id.isNull() || isInNamespaceOfParts(element)) // else it was no NodeId
            element.firstChild().setNodeValue(id.toXmlString());
    } else if (isPartOfValue(element, { u"Name"_s, u"NamespaceIndex"_s }) && text.toUShort() != 0) {
        const UaQualifiedName name(element.nextSiblingElement().text(), text.toUShort());
        const quint16 index = newNameIndex(name);
        if (index != 0 || isInNamespaceOfParts(element))
            element.firstChild().setNodeValue(QString::number(index));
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
