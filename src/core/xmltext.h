#pragma once

#include <QDomDocument>
#include <QString>

/// XML text of DOM nodes: the one way in which the program turns them into text and back. The same
/// node always gives the same text, because attributes are written in the order of their names.
namespace XmlText {

/// The node with everything below it, a line per element, indented by this many blanks a level.
[[nodiscard]] QString fromNode(const QDomNode &node, int indent = 1);

/// Why a text is no document, and where.
struct ParseError
{
    QString message;
    int line = 0;
    int column = 0;
};

/// Names come with their namespaces. An empty document when the text is no well-formed XML or nests
/// too deeply.
[[nodiscard]] QDomDocument toDocument(const QString &text, ParseError *error = nullptr);

/// The element's name without its prefix, whether or not it was parsed with namespaces.
[[nodiscard]] QString localName(const QDomElement &element);

/// Whether XML allows the text as the name of an element.
[[nodiscard]] bool isElementName(const QString &text);
/// The text as the name of an element: "_" stands for what XML does not allow, and before a digit.
[[nodiscard]] QString toElementName(QString text);

/// A copy that may outlive the node's document. Other nodes must not: Qt still writes into the
/// memory of their document when they are copied.
[[nodiscard]] QDomNode independentCopy(const QDomNode &node);

/// Appends a deep copy of the node; of a document, its root element.
void appendCopy(QDomNode parent, const QDomNode &node);

/// The text without the characters that no XML file may hold.
[[nodiscard]] QString withoutForbiddenCharacters(const QString &text);

} // namespace XmlText
