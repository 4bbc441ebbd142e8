/*
 * Writes DOM nodes as XML text and parses such text back, with helpers for names, copies and
 * forbidden characters. Writing walks the tree recursively and tracks which namespace declarations
 * are in force, so that each is written only where it is needed. Parsing goes over the text twice:
 * scan() checks the depth and notes prefixes used inside attribute values, then the DOM is built
 * and declareIn() puts those prefixes back. The second pass relies on meeting the elements in the
 * order of the first.
 */
#include "xmltext.h"

#include <QCoreApplication>
#include <QMap>
#include <QXmlStreamReader>

#include <algorithm>
#include <functional>

using namespace Qt::StringLiterals;

namespace {

// The DOM parses, copies and deletes recursively.
constexpr int DeepestElement = 500;

/// Writes nodes one after the other into one text.
class Writer
{
public:
    explicit Writer(int indent)
        : m_iIndent(indent)
    {}

    void writeNode(const QDomNode &node, int depth);
    [[nodiscard]] QString text() const { return m_strText; }

private:
    using Namespaces = QMap<QString, QString>;

    void writeChildren(const QDomNode &node, int depth);
    void writeElement(const QDomElement &element, int depth);
    void writeAttributes(const QDomElement &element);
    void declare(const QDomNode &node, QMap<QString, QString> &attributes);
    void writeEscaped(const QString &text, bool inAttribute);
    void startLine(const QDomNode &node, int depth);
    void endLine(const QDomNode &node);

    int m_iIndent;
    QString m_strText;
    // Holds what is in force at the current element; writeElement() restores it on the way out.
    Namespaces m_mapDeclared; // by the name of the declaring attribute
};

void Writer::writeNode(const QDomNode &node, int depth)
{
    switch (node.nodeType()) {
    case QDomNode::DocumentNode:
    case QDomNode::DocumentFragmentNode:
        writeChildren(node, depth);
        break;
    case QDomNode::ElementNode:
        writeElement(node.toElement(), depth);
        break;
    case QDomNode::TextNode:
    case QDomNode::CDATASectionNode:
        // CDATA sections come out as ordinary escaped text, so their content survives but not
        // their form.
        writeEscaped(node.nodeValue(), false);
        break;
    case QDomNode::CommentNode: {
        QString comment = XmlText::withoutForbiddenCharacters(node.nodeValue());
        // XML forbids "--" inside a comment. One pass is not enough: "---" first becomes "- --"
        // and only then "- - -".
        while (comment.contains("--"_L1))
            comment.replace("--"_L1, "- -"_L1);
        // A hyphen at the end would run into the closing "-->".
        if (comment.endsWith(u'-'))
            comment += u' ';
        startLine(node, depth);
        m_strText += "<!--"_L1 + comment + "-->"_L1;
        endLine(node);
        break;
    }
    default: // declarations and processing instructions carry no content of ours
        break;
    }
}

void Writer::writeChildren(const QDomNode &node, int depth)
{
    for (QDomNode child = node.firstChild(); !child.isNull(); child = child.nextSibling())
        writeNode(child, depth);
}

void Writer::writeElement(const QDomElement &element, int depth)
{
    // Declarations made in this element hold for its children but not for its siblings, which must
    // write their own.
    const Namespaces outer = m_mapDeclared;
    startLine(element, depth);
    m_strText += u'<' + element.nodeName();
    writeAttributes(element);
    if (element.hasChildNodes()) {
        m_strText += u'>';
        // Line breaks go only where no text touches the tag. With an indent of 1, an a holding an
        // empty b gives three lines, the middle one indented by one blank; an a holding only text
        // stays on one line.
        if (!element.firstChild().isText())
            m_strText += u'\n';
        writeChildren(element, depth + 1);
        if (!element.lastChild().isText())
            m_strText += QString(qsizetype(depth) * m_iIndent, u' ');
        m_strText += "</"_L1 + element.nodeName() + u'>';
    } else {
        m_strText += "/>"_L1;
    }
    endLine(element);
    m_mapDeclared = outer;
}

void Writer::writeAttributes(const QDomElement &element)
{
    // The map sorts by name, which makes the order of the output independent of the order in the
    // DOM.
    QMap<QString, QString> attributes;
    const QDomNamedNodeMap nodes = element.attributes();
    for (int i = 0; i < nodes.size(); ++i) {
        const QString name = nodes.item(i).nodeName();
        const QString value = nodes.item(i).nodeValue();
        const bool isDeclaration = name == "xmlns"_L1 || name.startsWith("xmlns:"_L1);
        // An empty value is kept, since value() also gives an empty text for a name that was never
        // declared.
        if (isDeclaration && m_mapDeclared.value(name) == value && !value.isEmpty())
            continue;
        attributes.insert(name, value);
        if (isDeclaration)
            m_mapDeclared.insert(name, value);
    }
    // Runs after the loop above, so that declarations the element already carries are not added
    // again. Attributes without a prefix are skipped below because they belong to no namespace.
    declare(element, attributes);
    for (int i = 0; i < nodes.size(); ++i) {
        if (!nodes.item(i).prefix().isEmpty())
            declare(nodes.item(i), attributes);
    }
    for (auto it = attributes.cbegin(); it != attributes.cend(); ++it) {
        m_strText += u' ' + it.key() + "=\""_L1;
        writeEscaped(it.value(), true);
        m_strText += u'"';
    }
}

/// Adds the declaration of the node's namespace unless an element around it has it already. Nodes
/// that were made without namespaces have no local name, and are in that of their surroundings.
void Writer::declare(const QDomNode &node, QMap<QString, QString> &attributes)
{
    const QString prefix = node.prefix();
    if (node.localName().isNull() || prefix == "xml"_L1 || prefix == "xmlns"_L1)
        return;
    const QString name = prefix.isEmpty() ? u"xmlns"_s : "xmlns:"_L1 + prefix;
    // Without a default namespace around it, an element in no namespace needs nothing. Inside one
    // it gets xmlns="", or it would slip into that namespace when read back.
    if (m_mapDeclared.value(name) == node.namespaceURI())
        return;
    m_mapDeclared.insert(name, node.namespaceURI());
    attributes.insert(name, node.namespaceURI());
}

// A parser turns a raw carriage return into a line feed, and line feeds and tabs in attributes
// into blanks; as character references they survive.
void Writer::writeEscaped(const QString &text, bool inAttribute)
{
    for (const QChar c : XmlText::withoutForbiddenCharacters(text)) {
        if (c == u'&')
            m_strText += "&amp;"_L1;
        else if (c == u'<')
            m_strText += "&lt;"_L1;
        else if (c == u'>')
            m_strText += "&gt;"_L1;
        else if (c == u'\r')
            m_strText += "&#xd;"_L1;
        else if (inAttribute && c == u'"')
            m_strText += "&quot;"_L1;
        else if (inAttribute && c == u'\n')
            m_strText += "&#xa;"_L1;
        else if (inAttribute && c == u'\t')
            m_strText += "&#x9;"_L1;
        else
            m_strText += c;
    }
}

// Beside text nothing may be indented: it would become part of the text.
void Writer::startLine(const QDomNode &node, int depth)
{
    if (!node.previousSibling().isText())
        m_strText += QString(qsizetype(depth) * m_iIndent, u' ');
}

void Writer::endLine(const QDomNode &node)
{
    if (!node.nextSibling().isText())
        m_strText += u'\n';
}

/// Some signs that Unicode counts as letters or numbers, like "µ" and "²", are none for XML.
bool isSign(QChar c)
{
    return (c.unicode() >= 0x80 && c.unicode() < 0xC0)
        || (c.unicode() >= 0x2190 && c.unicode() < 0x2C00);
}

// Digits, "-" and "." may only follow. A colon fails here and in isNameChar(), so a name with a
// prefix is no element name.
bool isNameStart(QChar c)
{
    return (c.isLetter() && !isSign(c)) || c == u'_';
}

bool isNameChar(QChar c)
{
    return ((c.isLetterOrNumber() || c.isMark()) && !isSign(c)) || c == u'_' || c == u'-'
        || c == u'.';
}

/// Prefixes that values of attributes use, as in kind="p:Hint". The DOM forgets them when no name
/// uses them, too.
class ValuePrefixes
{
public:
    // Must be called at a start element, and matched by endElement() at its end. The scope goes
    // onto the stack first, so an element's own declarations count for its attribute values.
    void beginElement(const QXmlStreamReader &reader);
    void endElement() { m_lstScopes.removeLast(); }
    /// Declares them in the element and in those inside it.
    void declareIn(QDomElement element);

private:
    /// Empty when the prefix is not declared.
    [[nodiscard]] QString namespaceOf(QStringView prefix) const;

    QList<QXmlStreamNamespaceDeclarations> m_lstScopes;
    QList<QMap<QString, QString>> m_lstDeclarations; // of the elements in their order
};

void ValuePrefixes::beginElement(const QXmlStreamReader &reader)
{
    m_lstScopes.append(reader.namespaceDeclarations());
    QMap<QString, QString> declarations;
    for (const QXmlStreamAttribute &attribute : reader.attributes()) {
        const QString prefix = attribute.value().toString().section(u':', 0, -2).trimmed();
        if (const QString uri = namespaceOf(prefix); !uri.isEmpty())
            declarations.insert("xmlns:"_L1 + prefix, uri);
    }
    // Added even when empty, because declareIn() takes one entry per element.
    m_lstDeclarations.append(declarations);
}

QString ValuePrefixes::namespaceOf(QStringView prefix) const
{
    // Goes from the innermost element outwards, so an inner declaration hides an outer one of the
    // same prefix.
    for (auto scope = m_lstScopes.crbegin(); scope != m_lstScopes.crend() && !prefix.isEmpty();
         ++scope) {
        const auto declaration
            = std::ranges::find(*scope, prefix, &QXmlStreamNamespaceDeclaration::prefix);
        if (declaration != scope->cend())
            return declaration->namespaceUri().toString();
    }
    return {};
}

// Takes one entry, then visits the children in document order, the order in which beginElement()
// added them. Skipping an element would shift the declarations of those after it.
void ValuePrefixes::declareIn(QDomElement element)
{
    const QMap<QString, QString> declarations = m_lstDeclarations.takeFirst();
    for (auto it = declarations.cbegin(); it != declarations.cend(); ++it)
        element.setAttribute(it.key(), it.value());
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        declareIn(child);
}

/// False when the elements nest too deeply. Faults of the text are found later.
bool scan(const QString &text, ValuePrefixes &prefixes, XmlText::ParseError &error)
{
    QXmlStreamReader reader(text);
    int depth = 0;
    while (!reader.atEnd()) {
        const QXmlStreamReader::TokenType token = reader.readNext();
        if (token == QXmlStreamReader::StartElement) {
            prefixes.beginElement(reader);
            if (++depth > DeepestElement) {
                error = { QCoreApplication::translate("XmlText", "Elements are nested too deeply"),
                          int(reader.lineNumber()), int(reader.columnNumber()) };
                return false;
            }
        }
        if (token == QXmlStreamReader::EndElement) {
            prefixes.endElement();
            --depth;
        }
    }
    return true;
}

} // namespace

QString XmlText::fromNode(const QDomNode &node, int indent)
{
    Writer writer(indent);
    writer.writeNode(node, 0);
    return writer.text();
}

QDomDocument XmlText::toDocument(const QString &text, ParseError *error)
{
    QDomDocument document;
    ParseError found;
    ValuePrefixes prefixes;
    // The DOM parser must not run when scan() fails. Both report into the same local error, and
    // the caller's is written only on failure.
    if (scan(text, prefixes, found)
        && document.setContent(text, true, &found.message, &found.line, &found.column)) {
        prefixes.declareIn(document.documentElement());
        return document;
    }
    if (error)
        *error = found;
    return {};
}

QString XmlText::localName(const QDomElement &element)
{
    return element.tagName().section(u':', -1);
}

bool XmlText::isElementName(const QString &text)
{
    return !text.isEmpty() && isNameStart(text.front()) && std::ranges::all_of(text, isNameChar);
}

// A valid name comes back unchanged. "1a b" becomes "1a_b" and then "_1a_b", and an empty text
// becomes "_". Different texts can meet in one name: "a b" and "a/b" both give "a_b".
QString XmlText::toElementName(QString text)
{
    if (isElementName(text))
        return text;
    std::ranges::replace_if(text, std::not_fn(isNameChar), u'_');
    return isElementName(text) ? text : u'_' + text;
}

QDomNode XmlText::independentCopy(const QDomNode &node)
{
    // The static document lives until the program ends, and with it the memory that the copies
    // belong to.
    static QDomDocument owner;
    return owner.importNode(node, true);
}

// The copy is imported because a node belongs to its own document. An empty document has no root,
// so nothing is appended.
void XmlText::appendCopy(QDomNode parent, const QDomNode &node)
{
    const QDomNode content = node.isDocument() ? node.toDocument().documentElement() : node;
    if (!content.isNull())
        parent.appendChild(parent.ownerDocument().importNode(content, true));
}

QString XmlText::withoutForbiddenCharacters(const QString &text)
{
    QString result;
    result.reserve(text.size());
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text.at(i);
        // Characters beyond 0xFFFF take two units, which are kept as a pair; the inner ++i steps
        // over the second. Half a pair on its own is dropped, like control characters other than
        // tab, line feed and carriage return.
        if (c.isHighSurrogate() && i + 1 < text.size() && text.at(i + 1).isLowSurrogate()) {
            result += c;
            result += text.at(++i);
        } else if (c == u'\t' || c == u'\n' || c == u'\r'
                   || (c.unicode() >= 0x20 && !c.isSurrogate() && c.unicode() < 0xFFFE)) {
            result += c;
        }
    }
    return result;
}
