/*
 * Turns the XML of structured values into ids, names, texts and extension objects. extensionObject
 * resolves the type and passes the body to readBody, which fills one of the known structure
 * classes through kindOf and read, or else keeps the content as XML. Children are found by local
 * name, so prefixes and the order of different elements make no difference. Namespace indexes go
 * through loadedIndex, which turns those of the file into loaded ones by the map given to the
 * constructor.
 */
#include "xmlstructurereader.h"

#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uaoptionset.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/xmlbodynamespaces.h"
#include "core/xmltext.h"
#include "nodeset/xmlforms.h"

#include <QDomElement>
#include <QMap>
#include <QRegularExpression>
#include <QStringList>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// The child elements by name; the last of a name counts.
using Children = QMap<QString, QDomElement>;

// A null element gives an empty map, and looking up an absent name gives a null element again. The
// readers below can therefore pass on optional parts without testing them first.
Children childrenOf(const QDomElement &element)
{
    Children children;
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        children.insert(XmlText::localName(child), child);
    return children;
}

// One matching name is enough. This tells a structure with some fields left out from an element
// that has nothing of the structure but its name.
bool hasAnyOf(const Children &children, const QStringList &names)
{
    return std::ranges::any_of(names, [&](const QString &name) { return children.contains(name); });
}

bool isNullNodeId(const QString &text)
{
    // Matches empty or blank text and the null ids of each type, such as "i=0", "ns=2;i=0", "s="
    // or a GUID of zeros. "i=85" does not match, nor does an unknown alias name, so nodeId can log
    // the texts that were meant to name a node.
    static const QRegularExpression form(uR"(\A\s*((ns=\d+;)?(i=0+|s=|b=|g=[-0{}]+))?\s*\z)"_s);
    return form.match(text).hasMatch();
}

UaEUInformation readEUInformation(const Children &children)
{
    UaEUInformation information;
    information.setNamespaceUri(children.value(u"NamespaceUri"_s).text());
    // An absent UnitId leaves the default of the class, whereas reading its empty text would set
    // 0.
    if (children.contains(u"UnitId"_s))
        information.setUnitId(children.value(u"UnitId"_s).text().toInt());
    information.setDisplayName(XmlStructureReader::localizedText(children.value(u"DisplayName"_s)));
    information.setDescription(XmlStructureReader::localizedText(children.value(u"Description"_s)));
    return information;
}

UaEnumValueType readEnumValue(const Children &children)
{
    // A missing or unreadable number becomes 0, because toLongLong gives 0 on failure.
    return { children.value(u"Value"_s).text().toLongLong(),
             XmlStructureReader::localizedText(children.value(u"DisplayName"_s)),
             XmlStructureReader::localizedText(children.value(u"Description"_s)) };
}

UaArgument readArgument(const Children &children, const XmlStructureReader &reader)
{
    UaArgument argument;
    argument.setName(children.value(u"Name"_s).text());
    argument.setDataTypeId(reader.nodeId(children.value(u"DataType"_s)));
    // The rank is set only if the element is there. Empty text would be read as 0, which in OPC UA
    // means one or more dimensions.
    if (children.contains(u"ValueRank"_s))
        argument.setValueRank(children.value(u"ValueRank"_s).text().toInt());
    argument.setDescription(XmlStructureReader::localizedText(children.value(u"Description"_s)));

    // Two notations lead to the same list: child elements holding 3 and 0, or the single text
    // "3;0", both give {3, 0}.
    QList<quint32> dimensions;
    const QDomElement list = children.value(u"ArrayDimensions"_s);
    for (QDomElement item = list.firstChildElement(); !item.isNull();
         item = item.nextSiblingElement())
        dimensions.append(item.text().toUInt());
    // An empty element also gets here, but its text has no parts, so the list stays empty.
    if (dimensions.isEmpty()) { // one text in old files
        for (const QString &dimension : list.text().split(u';', Qt::SkipEmptyParts))
            dimensions.append(dimension.toUInt());
    }
    argument.setArrayDimensions(dimensions);
    return argument;
}

} // namespace

// The namespace is compared as well, so an element named ByteString from another schema is not
// taken for a binary body.
bool XmlStructureReader::isBinaryBody(const QDomElement &content)
{
    return content.namespaceURI() == NamespaceGlobals::Schema_OPC_UA_Types
        && XmlText::localName(content) == "ByteString"_L1;
}

// Expects the name without its prefix and does not look at the namespace, which readBody tests
// beforehand.
XmlStructureReader::Kind XmlStructureReader::kindOf(const QString &elementName)
{
    if (elementName == "Argument"_L1)
        return ZuVideStructurePrivate::Argument;
    if (elementName == "Range"_L1)
        return ZuVideStructurePrivate::Range;
    if (elementName == "EUInformation"_L1)
        return ZuVideStructurePrivate::EUInformation;
    if (elementName == "EnumValueType"_L1)
        return ZuVideStructurePrivate::EnumValueType;
    if (elementName == "OptionSet"_L1)
        return ZuVideStructurePrivate::OptionSet;
    return ZuVideStructurePrivate::None;
}

// Each case tests for known fields before it touches the object. A false result makes readBody
// keep the element as XML, so its content is not replaced by an empty structure.
bool XmlStructureReader::read(Kind kind, const QDomElement &element,
                              UaExtensionObject &object) const
{
    const Children children = childrenOf(element);
    switch (kind) {
    case ZuVideStructurePrivate::Argument:
        if (!hasAnyOf(children, { u"Name"_s, u"DataType"_s, u"ValueRank"_s, u"ArrayDimensions"_s }))
            return false;
        object.setArgument(readArgument(children, *this));
        return true;
    case ZuVideStructurePrivate::Range:
        // One limit is enough: an element with Low alone is read as a range, with High converted
        // from an empty text. An element with neither is refused.
        if (!hasAnyOf(children, { u"Low"_s, u"High"_s }))
            return false;
        object.setRange(UaRange(XmlForms::toNumber(children.value(u"Low"_s).text()),
                                XmlForms::toNumber(children.value(u"High"_s).text())));
        return true;
    case ZuVideStructurePrivate::EUInformation:
        if (!hasAnyOf(children,
                      { u"NamespaceUri"_s, u"UnitId"_s, u"DisplayName"_s, u"Description"_s }))
            return false;
        object.setEUInformation(readEUInformation(children));
        return true;
    case ZuVideStructurePrivate::EnumValueType:
        if (!hasAnyOf(children, { u"Value"_s, u"DisplayName"_s, u"Description"_s }))
            return false;
        object.setEnumValue(readEnumValue(children));
        return true;
    case ZuVideStructurePrivate::OptionSet:
        if (!hasAnyOf(children, { u"Value"_s, u"ValidBits"_s }))
            return false;
        object.setOptionSet(
            UaOptionSet(XmlForms::toByteString(children.value(u"Value"_s).text()),
                        XmlForms::toByteString(children.value(u"ValidBits"_s).text())));
        return true;
    // None ends up here, so names that kindOf does not know are refused like elements without
    // fitting fields.
    default:
        return false;
    }
}

UaExtensionObject XmlStructureReader::extensionObject(const QDomElement &element) const
{
    const Children children = childrenOf(element);
    UaExtensionObject object;
    // Without a TypeId the object stays as constructed, and a Body beside it is not read.
    if (!children.contains(u"TypeId"_s))
        return object;
    object.setIdentifier(nodeId(children.value(u"TypeId"_s)));
    readBody(children.value(u"Body"_s), object);
    return object;
}

void XmlStructureReader::readBody(const QDomElement &body, UaExtensionObject &object) const
{
    // If the body holds several elements, the last one counts. A body that is absent or has no
    // element gives a null content, and the object keeps just its identifier.
    const QDomElement content = body.lastChildElement();
    const QString name = XmlText::localName(content);
    const bool isOpcUaType = content.namespaceURI() == NamespaceGlobals::Schema_OPC_UA_Types;
    // The namespace is tested before read is called, so an element named Range from another schema
    // stays XML. An element of the OPC UA types is kept as XML when read returns false.
    if (!content.isNull() && (!isOpcUaType || !read(kindOf(name), content, object))) {
        // Indexes inside the kept XML are translated now, because the object does not receive the
        // map of the file.
        object.setXml(XmlBodyNamespaces::translated(
            content, [this, &name](quint16 index) { return loadedIndex(index, name); }));
    }
}

UaLocalizedText XmlStructureReader::localizedText(const QDomElement &element)
{
    // A single text node is the short form: an element with the attribute Locale="en" and the text
    // Pump gives "Pump" in "en". Everything else is read from child elements, and a null element
    // gives two empty texts.
    if (element.childNodes().size() == 1 && element.firstChild().isText())
        return { element.text(), element.attribute(u"Locale"_s) };
    const Children children = childrenOf(element);
    return { children.value(u"Text"_s).text(), children.value(u"Locale"_s).text() };
}

UaNodeId XmlStructureReader::nodeId(const QDomElement &element) const
{
    const Children children = childrenOf(element);
    const QString text = children.value(u"Identifier"_s).text();
    UaNodeId id = XmlForms::toNodeId(text);
    // The line in the log does not end the reading; the index is still resolved below.
    if (id.isNull() && !isNullNodeId(text))
        Trace::writeLine(u"\"%1\" in a value is no NodeId and no alias"_s.arg(text), Trace::Error);
    quint16 index = id.namespaceIndex();
    // A separate NamespaceIndex overrides the one in the identifier. "ns=1;i=5" with
    // NamespaceIndex 2 and the map {0, 3, 7} ends in the loaded namespace 7.
    if (children.contains(u"NamespaceIndex"_s))
        index = children.value(u"NamespaceIndex"_s).text().toUShort();
    const std::optional<quint16> loaded = loadedIndex(index, id.toXmlString());
    // A null id is returned here, because keeping the index of the file could point to a node of
    // an unrelated loaded namespace.
    if (!loaded)
        return {};
    id.setNamespaceIndex(*loaded);
    return id;
}

UaQualifiedName XmlStructureReader::qualifiedName(const QDomElement &element) const
{
    const Children children = childrenOf(element);
    const QString name = children.value(u"Name"_s).text();
    // An absent or unreadable index is read as 0.
    const quint16 index = children.value(u"NamespaceIndex"_s).text().toUShort();
    return { name, loadedIndex(index, name).value_or(0) };
}

std::optional<quint16> XmlStructureReader::loadedIndex(quint16 fileIndex, const QString &name) const
{
    // An empty map passes indexes through unchanged. With the map {0, 4}, index 1 becomes 4, and
    // index 2 is logged and has no result. The optional is needed because 0 is a valid index and
    // can't stand for a failure.
    if (m_lstNamespaceMap.isEmpty())
        return fileIndex;
    if (fileIndex < m_lstNamespaceMap.size())
        return m_lstNamespaceMap.at(fileIndex);
    Trace::writeLine(u"The file has no namespace %1 for %2"_s.arg(QString::number(fileIndex), name),
                     Trace::Error);
    return std::nullopt;
}
