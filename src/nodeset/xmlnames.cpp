#include "xmlnames.h"

#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "nodeset/xmlforms.h"

using namespace Qt::StringLiterals;

void XmlNames::parseAliases(const XmlElement &aliases)
{
    for (const XmlElement alias : aliases) {
        if (!alias.isNamed("Alias"))
            continue;
        m_mapAliases.insert(alias.attribute("Alias"), nodeIdFromString(alias.text()));
        m_mapAliasTexts.insert(alias.attribute("Alias"), alias.text());
    }
}

UaNodeId XmlNames::nodeIdFromString(const QString &text) const
{
    UaNodeId id = XmlForms::toNodeId(text);
    if (id.isNull())
        return id;
    const int index = fileIndexOf(text);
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
    if (value.localName() == "Identifier"_L1
        && value.namespaceURI() == NamespaceGlobals::Schema_OPC_UA_Types) {
        const auto alias = m_mapAliasTexts.constFind(value.firstChild().nodeValue().trimmed());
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
    const int index
        = text.startsWith("ns="_L1) ? text.mid(3, text.indexOf(u';') - 3).toUShort(&isNumber) : 0;
    return isNumber ? index : -1;
}
