/*
 * Rewrites a DOM tree in place between the old layout and the current encoding. Each direction
 * treats the element itself and then its children, recursively. `QDomElement` is only a handle, so
 * passing it by value still changes the caller's tree. The directions aren't exact inverses:
 * removed `Null` elements, for instance, don't come back.
 */
#include "oldlayout.h"

#include "core/uanodeid.h"

#include <QDomDocument>
#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

/// The index of the namespace may follow the identifier, and bytes stand as text.
QString currentNodeId(const QString &text)
{
    QString index;
    QStringList identifier;
    // "s=a;b;ns=2" becomes "ns=2;s=a;b". A semicolon inside the identifier survives, because the
    // join puts back what the split took out.
    for (const QString &part : text.split(u';')) {
        if (part.startsWith("ns="_L1))
            index = part + u';';
        else
            identifier.append(part);
    }
    const QString id = identifier.join(u';');
    // The bytes are the UTF-8 form of the text: "b=abc" becomes "b=YWJj".
    return index
        + (id.startsWith("b="_L1) ? "b="_L1 + QString::fromLatin1(id.mid(2).toUtf8().toBase64())
                                  : id);
}

QString oldNodeId(const QString &text)
{
    const UaNodeId id = UaNodeId::fromXmlString(text);
    // Without a semicolon `indexOf` gives -1, so the index stays empty.
    const QString index = text.left(text.indexOf(u';') + 1);
    if (id.identifierType() == UaNodeId::Guid)
        return index + "g="_L1 + id.guid().toString();
    if (id.identifierType() == UaNodeId::ByteString)
        return index + "b="_L1 + QString::fromUtf8(id.byteString().constData());
    return text;
}

bool isLocalizedText(const QDomElement &element)
{
    static const QStringList names{ u"DisplayName"_s, u"Description"_s, u"InverseName"_s,
                                    u"LocalizedText"_s };
    // The name alone doesn't decide. An element with plain text or with other children first is
    // left as it is, while one without any content counts and gets both parts.
    const QString child = element.firstChildElement().tagName();
    return names.contains(element.tagName())
        && (!element.hasChildNodes() || child == "Locale"_L1 || child == "Text"_L1);
}

void addEmptyParts(QDomElement &text)
{
    QDomDocument document = text.ownerDocument();
    // `Text` comes first, so that there is a child before which `Locale` can be put. The result
    // has `Locale` in front.
    if (text.firstChildElement(u"Text"_s).isNull())
        text.appendChild(document.createElement(u"Text"_s));
    if (text.firstChildElement(u"Locale"_s).isNull())
        text.insertBefore(document.createElement(u"Locale"_s), text.firstChild());
}

} // namespace

void OldLayout::toCurrentEncoding(QDomElement element)
{
    if (element.tagName() == "Identifier"_L1 && element.firstChild().isText())
        element.firstChild().setNodeValue(currentNodeId(element.firstChild().nodeValue()));
    else if (element.tagName() == "ListOfLocalizedTexts"_L1)
        element.setTagName(u"ListOfLocalizedText"_s);
    else if (element.tagName() == "Null"_L1)
        element.parentNode().removeChild(element);
    for (QDomElement child = element.firstChildElement(); !child.isNull();) {
        // Fetched before the call, because a `Null` child removes itself from the tree and then
        // has no sibling to go on from.
        const QDomElement next = child.nextSiblingElement();
        toCurrentEncoding(child);
        child = next;
    }
}

void OldLayout::fromCurrentEncoding(QDomElement element)
{
    if (element.tagName() == "Identifier"_L1 && element.firstChild().isText())
        element.firstChild().setNodeValue(oldNodeId(element.firstChild().nodeValue()));
    else if (isLocalizedText(element))
        addEmptyParts(element);
    // Nothing is removed in this direction, so the child still knows its sibling after the call.
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        fromCurrentEncoding(child);
}
