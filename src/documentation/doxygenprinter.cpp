/*
 * Builds Doxygen comment text as a list of lines whose last entry is the open line, on which the
 * next text goes on. The write methods take that line out with takeOpenLine(), extend it through
 * addWord(), which wraps at the width, and put it back; appending an empty string therefore closes
 * the line before it. Two empty entries at the end make a blank line between blocks. m_state
 * decides about indentation, wrapping and comment marks, and content() derives the result without
 * changing the lines.
 */
#include "doxygenprinter.h"

#include "documentation/details.h"
#include "documentation/list.h"
#include "documentation/paragraph.h"
#include "documentation/see.h"
#include "documentation/table.h"
#include "documentation/text.h"
#include "documentation/words.h"
#include "nodes/uadatatype.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

constexpr int g_iDefaultWidth = 80;

QString quoted(const QString &text)
{
    return u'"' + text + u'"';
}

/// The Doxygen command at the start of a line that has no meaning in the middle of a comment.
QString leadingCommand(const QString &line)
{
    for (const QString &command : { u"\\brief"_s, u"\\details"_s }) {
        if (line.startsWith(command))
            return command;
    }
    return {};
}

} // namespace

DoxygenPrinter::DoxygenPrinter(State state, int indent)
    : DoxygenPrinter(state, indent, g_iDefaultWidth)
{}

DoxygenPrinter::DoxygenPrinter(State state, int indent, int width)
    : m_state(state)
    , m_iIndent(indent)
    , m_iWidth(width)
{}

void DoxygenPrinter::writeDetails(const Details *details)
{
    // After a brief, which has already closed its line, this second empty entry leaves a blank
    // line between the two.
    m_lstLines.append(QString());
    details->print(this);
}

void DoxygenPrinter::writeLinkText(const LinkText *link)
{
    if (const ZuVideNode *node = link->baseNode())
        writeReference(link, node, u"ref"_s);
}

void DoxygenPrinter::writePlaintext(const PlainText *text)
{
    QString line = takeOpenLine();
    bool followsWord = false; // but a link or nothing
    for (const QString &word : splitWords(text->text())) {
        addWord(word, line, followsWord);
        followsWord = true;
    }
    m_lstLines.append(line);
}

void DoxygenPrinter::writeList(const List *list)
{
    trimEmptyLines(2);
    m_state = InList;
    for (const std::unique_ptr<Paragraph> &bullet : list->bullets()) {
        // writeParagraph() takes this mark as its open line and goes on behind it; in this state
        // it adds no empty lines, so the bullets stay together.
        m_lstLines.append(u"- "_s);
        writeParagraph(bullet.get());
    }
    m_state = Normal;
    m_lstLines.append({ QString(), QString() });
}

void DoxygenPrinter::writeTable(const Table *table)
{
    // The one-line state keeps wrapping and comment marks out of the cells.
    DoxygenPrinter cellPrinter(TableCell, 0);
    writeTableText(table, &cellPrinter);
}

void DoxygenPrinter::writeTableText(const Table *table, AbstractTextPrinter *cellPrinter)
{
    const QString text = table->toString(cellPrinter);
    trimEmptyLines(3);
    m_lstLines.append(text.split(u'\n'));
    m_lstLines.append({ QString(), QString() });
}

void DoxygenPrinter::writeParagraph(const Paragraph *paragraph)
{
    writeElements(paragraph);
    // In a bullet or a cell the caller places the breaks.
    if (m_state == Normal)
        m_lstLines.append({ QString(), QString() });
}

void DoxygenPrinter::writeBrief(const Paragraph *brief)
{
    writeElements(brief);
    m_lstLines.append(QString());
}

void DoxygenPrinter::writeToDo(const ToDo *toDo)
{
    if (!printToDos())
        return;
    trimEmptyLines(2);
    // The command gets a line to itself; the empty string is the open line for the text that
    // follows.
    m_lstLines.append({ u"\\todo"_s, QString() });
    writeParagraph(toDo);
}

void DoxygenPrinter::writeSee(const See *see)
{
    if (const ZuVideNode *node = see->referencedNode()) {
        writeReference(see, node, u"see"_s);
        m_lstLines.append(QString());
    }
}

QString DoxygenPrinter::content() const
{
    // Trims a copy, because the empty entries at the end still separate whatever is written next.
    QStringList lines = m_lstLines;
    while (!lines.isEmpty() && lines.last().isEmpty())
        lines.removeLast();
    if (m_state != Normal)
        return lines.join(u'\n');

    for (QString &line : lines)
        line.prepend(line.isEmpty() ? " *"_L1 : " *  "_L1);
    // With an indent of 4, later lines have five blanks before the star: four from here and one
    // from the mark itself.
    return lines.join(u'\n' + QString(m_iIndent, u' '));
}

void DoxygenPrinter::initialize()
{
    m_lstLines.clear();
}

void DoxygenPrinter::clear()
{
    m_lstLines.clear();
}

// Objects and variables with a model parent are referred to by their accessors: a variable Speed
// of the object type Motor leads to MotorBase::getSpeed and MotorBase::setSpeed, an object only to
// the getter. A method leads to the member of its parent, and what remains to the type itself.
void DoxygenPrinter::linkNodeText(QString &line, const ZuVideNode *node, const QString &command)
{
    QString scope = modelVariable(u"NamespacePrefix"_s, node);
    if (!scope.isEmpty()) // a word that starts with a colon would stick to the command
        scope += "::"_L1;
    const QString name = node->symbolicName();
    const ZuVideNode *parent = node->modelParent();
    const int nodeClass = node->nodeClass();

    addWord(u'\\' + command, line);
    if (parent && (nodeClass == ZuVideNode::Object || nodeClass == ZuVideNode::Variable)) {
        QString parentName = parent->symbolicName();
        if (parent->nodeClass() == ZuVideNode::ObjectType)
            parentName += "Base"_L1;
        const auto addAccessor = [&](const QString &accessor) {
            addWord(scope + parentName + "::"_L1 + accessor, line);
            addWord(quoted(accessor), line);
        };
        addAccessor("get"_L1 + name);
        if (nodeClass == ZuVideNode::Variable) {
            addWord(u"or \\"_s + command, line);
            addAccessor("set"_L1 + name);
        }
    } else if (parent && nodeClass == ZuVideNode::Method) {
        addWord(scope + parent->symbolicName() + "::"_L1 + name, line);
        addWord(quoted(name), line);
    } else if (nodeClass == ZuVideNode::DataType && node->nodeId().namespaceIndex() == 0) {
        // Data types of namespace 0 are written without the scope, and the link shows the browse
        // name instead of the generated one.
        addWord(typeName(node, name), line);
        addWord(quoted(node->browseName().name()), line);
    } else {
        addWord(scope + typeName(node, name), line);
        addWord(quoted(typeName(node, name)), line);
    }
}

// In namespace 0 a structure named Range becomes UaRange and other data types get OpcUa_ in front.
// Elsewhere just event types change, by the ending "Data".
QString DoxygenPrinter::typeName(const ZuVideNode *node, const QString &name)
{
    if (node->nodeClass() == ZuVideNode::DataType && node->nodeId().namespaceIndex() == 0) {
        const auto *dataType = dynamic_cast<const UaDataType *>(node);
        const bool structure = dataType && !dataType->isEnum() && dataType->isStructure();
        return (structure ? u"Ua"_s : u"OpcUa_"_s) + name;
    }
    return node->isSubtypeOf(BaseNodeId::BaseEventType, true) ? name + "Data"_L1 : name;
}

void DoxygenPrinter::writeReference(const IPrintable *element, const ZuVideNode *node,
                                    const QString &command)
{
    QString line = takeOpenLine();
    if (m_pLinkPrinter) {
        m_pLinkPrinter->initialize();
        element->print(m_pLinkPrinter);
        // The whole content goes in as one word, so a line never breaks inside it.
        addWord(m_pLinkPrinter->content(), line);
        m_pLinkPrinter->clear();
    } else {
        linkNodeText(line, node, command);
    }
    m_lstLines.append(line);
}

// With an empty start, the break " " and the empty line "|", the lines "a", "", "b" give "a| b":
// the break also follows an empty line.
QString DoxygenPrinter::joinedLines(const QString &start, const QString &lineBreak,
                                    const QString &emptyLine) const
{
    QString text;
    for (const QString &line : m_lstLines) {
        const QString command = leadingCommand(line);
        if (line.isEmpty()) {
            if (!text.isEmpty())
                text += emptyLine;
        } else if (command.isEmpty()) {
            text += (text.isEmpty() ? start : lineBreak) + line;
        } else if (!text.isEmpty() && line.length() > command.length()) {
            text += lineBreak + line.mid(command.length());
        }
    }
    // The empty-line text must not be an empty string: every text ends with that, and the loop
    // would not stop.
    while (text.endsWith(emptyLine))
        text.chop(emptyLine.length());
    return text;
}

void DoxygenPrinter::addWord(const QString &word, QString &line, bool followsWord)
{
    if (word.isEmpty())
        return;

    // Wrapped lines of a bullet are indented by the width of "- " and so line up with its text.
    const QString indent = m_state == InList ? u"  "_s : QString();
    if (line.isEmpty()) {
        line = indent + word;
    } else if (m_state == InList && line == "- "_L1) {
        line += word;
    } else if (isFull(line, word)) {
        m_lstLines.append(line);
        line = indent + word;
    } else {
        if (!line.endsWith(u' ') && (followsWord || needsSpace(word)))
            line += u' ';
        line += word;
    }
}

QString DoxygenPrinter::takeOpenLine()
{
    return m_lstLines.isEmpty() ? QString() : m_lstLines.takeLast();
}

// The word must not be empty, as front() needs a character; addWord() returns early for that
// reason.
bool DoxygenPrinter::needsSpace(const QString &word)
{
    const QChar first = word.front();
    return !u".;,:?!"_s.contains(first) && first.category() != QChar::Punctuation_Close;
}

// The sum includes the blank between: at width 80 a line of 73 characters still takes a word of 5
// and reaches 79, while a line of 74 does not.
bool DoxygenPrinter::isFull(const QString &line, const QString &word) const
{
    if (m_state == TableCell || line.length() + word.length() + 1 < m_iWidth)
        return false;
    // A number with its point at the start of a line would begin a numbered list.
    const bool listNumber = word.length() == 2 && word.front().isDigit();
    // These words stay on the full line even if it then exceeds the width.
    return !listNumber && word != "."_L1 && !word.startsWith(u')');
}

// Callers append a complete line next instead of filling the open one, so "a", "", "" has to
// shrink to "a", "" to leave one blank line. The minimum has to be at least 2, or count - 2 could
// be negative.
void DoxygenPrinter::trimEmptyLines(qsizetype minimumLines)
{
    const qsizetype count = m_lstLines.size();
    if (count >= minimumLines && m_lstLines.last().isEmpty() && m_lstLines.at(count - 2).isEmpty())
        m_lstLines.removeLast();
}

} // namespace NodeDocumentation
