/*
 * Translates the names and NodeIds in a NodeSet file from the file's own namespace numbers to
 * those of the loaded models. The mapping is a list whose position is the file's index and whose
 * entry is the loaded one. Aliases have to be parsed before texts that use them are looked up.
 * They are kept twice: as translated NodeIds for attributes and references, and as the file's text
 * for values, which are still in the file's numbering when aliases are replaced.
 */
#include "xmlnames.h"

#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "nodes/zuvidenode.h"
#include "nodeset/xmlforms.h"

#include <QSet>

using namespace Qt::StringLiterals;

void XmlNames::parseAliases(const XmlElement &root)
{
    // The standard types come first, so that an alias which the file declares under the same name
    // overwrites theirs.
    addStandardTypes(root);
    for (const XmlElement alias : root.firstChild("Aliases")) {
        if (alias.isNamed("Alias"))
            addAlias(alias.attribute("Alias"), alias.text());
    }
}

/// Who writes a file by hand may leave out their aliases. A name that the file also gives to a type
/// of its own may mean either.
void XmlNames::addStandardTypes(const XmlElement &root)
{
    QSet<QString> ownNames;
    for (const XmlElement element : root) {
        // Only the part after the last colon counts: a data type "1:Range" keeps the standard
        // "Range" from becoming an alias.
        if (element.isNamed("UADataType") || element.isNamed("UAReferenceType"))
            ownNames.insert(element.attribute("BrowseName").section(u':', -1));
    }
    for (const BaseNodeId base : { BaseNodeId::References, BaseNodeId::BaseDataType }) {
        for (const UaNodeId &typeId : ZuVideNode::allSubTypesOf(base, true)) {
            const ZuVideNode *type = ZuVideNode::findNode(typeId);
            if (type && typeId.namespaceIndex() == 0
                && !ownNames.contains(type->browseName().name()))
                addAlias(type->browseName().name(), typeId.toXmlString());
        }
    }
}

void XmlNames::addAlias(const QString &name, const QString &nodeId)
{
    m_mapAliases.insert(name, nodeIdFromString(nodeId));
    m_mapAliasTexts.insert(name, nodeId);
}

UaNodeId XmlNames::nodeIdFromString(const QString &text) const
{
    UaNodeId id = XmlForms::toNodeId(text);
    if (id.isNull())
        return id;
    const int index = fileIndexOf(text);
    // With the mapping {0, 3}, "ns=1;i=5001" gets the index 3, while "ns=2;i=5001" is refused.
    if (index < 0 || index >= m_lstMapping.size()) {
        Trace::writeLine(u"The file has no namespace for the NodeId %1"_s.arg(text), Trace::Error);
        return {};
    }
    id.setNamespaceIndex(m_lstMapping.at(index));
    return id;
}

UaNodeId XmlNames::nodeIdFromDocument(const QString &text) const
{
    auto alias = m_mapAliases.constFind(text);
    if (alias == m_mapAliases.cend())
        alias = m_mapAliases.constFind(text.trimmed());
    return alias == m_mapAliases.cend() ? nodeIdFromString(text) : *alias;
}

void XmlNames::resolveAliases(const QDomElement &value) const
{
    // Beside other fields it is one of a structure, and no NodeId.
    const bool isAlone
        = value.previousSiblingElement().isNull() && value.nextSiblingElement().isNull();
    if (isAlone && value.localName() == "Identifier"_L1
        && value.namespaceURI() == NamespaceGlobals::Schema_OPC_UA_Types) {
        const auto alias = m_mapAliasTexts.constFind(value.firstChild().nodeValue().trimmed());
        // A QDomElement is a shared handle, so this changes the caller's document although the
        // parameter is const.
        if (alias != m_mapAliasTexts.cend())
            value.firstChild().setNodeValue(*alias);
    }
    for (QDomElement child = value.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        resolveAliases(child);
}

UaQualifiedName XmlNames::qualifiedNameFromText(const QString &text) const
{
    bool hasIndex = false;
    const qsizetype colon = text.indexOf(u':');
    // A prefix that is no number belongs to the name: "Flow:Rate" stays whole, with index 0.
    // "1:Rate" is split.
    const quint16 index = colon < 0 ? 0 : QStringView(text).left(colon).toUShort(&hasIndex);
    const QString name = hasIndex ? text.mid(colon + 1) : text;
    if (index < m_lstMapping.size())
        return { name, m_lstMapping.at(index) };
    const quint16 last = m_lstMapping.last();
    Trace::writeLine(u"NamespaceIndex of QualifiedName invalid. Setting to \"%1:%2\""_s.arg(
                         QString::number(last), name),
                     Trace::Error);
    return { name, last };
}

QList<quint32> XmlNames::arrayDimensionsFromString(const QString &text)
{
    QList<quint32> dimensions;
    // An empty text would give one dimension of 0, because split() returns one empty part; callers
    // have to catch it before.
    for (const QString &part : text.split(u','))
        dimensions.append(part.trimmed().toUInt());
    return dimensions;
}

int XmlNames::fileIndexOf(const QString &nodeId)
{
    const QString text = nodeId.trimmed();
    if (UaNodeId::fromXmlString(text).isNull())
        return -1;
    bool isNumber = true;
    // In "ns=1;i=5001" the semicolon is at 4, so one character is taken from position 3. Without
    // the prefix the index is 0.
    const int index
        = text.startsWith("ns="_L1) ? text.mid(3, text.indexOf(u';') - 3).toUShort(&isNumber) : 0;
    return isNumber ? index : -1;
}
