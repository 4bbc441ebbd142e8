#include "netprinter.h"

#include "documentation/details.h"
#include "documentation/doxygenprinter.h"
#include "documentation/list.h"
#include "documentation/paragraph.h"
#include "documentation/see.h"
#include "documentation/table.h"
#include "documentation/text.h"
#include "documentation/words.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

constexpr int g_iMaxLineLength = 80;

bool needsSpace(const QString &line, const QString &word, bool followsWord)
{
    if (line.endsWith("<para>"_L1) || line.endsWith("<item>"_L1) || word == "</para>"_L1
        || word == "</item>"_L1)
        return false;
    const QChar::Category category = word.front().category();
    return followsWord
        || (category != QChar::Punctuation_Close && category != QChar::Punctuation_Other);
}

QString withoutType(const QString &name)
{
    return name.endsWith("Type"_L1) ? name.chopped(4) : name;
}

/// The class that holds the members of a node.
QString scopeOfMembers(const ZuVideNode *parent)
{
    const QString name = parent->symbolicName();
    return name.endsWith("Type"_L1) ? withoutType(name) + "Model"_L1 : name;
}

QString memberText(const ZuVideNode *node)
{
    QString name = node->symbolicName();
    const ZuVideNode *parent = node->modelParent();
    switch (node->nodeClass()) {
    case ZuVideNode::Object:
    case ZuVideNode::Variable:
        return parent ? u"%1.%2"_s.arg(scopeOfMembers(parent), name) : name;
    case ZuVideNode::Method:
        return parent ? u"I%1Methods.%2"_s.arg(withoutType(parent->symbolicName()), name) : name;
    case ZuVideNode::ObjectType:
    case ZuVideNode::VariableType:
        return withoutType(name) + "Model"_L1;
    default:
        return name;
    }
}

} // namespace

NetPrinter::NetPrinter(int indent, State state)
    : m_iIndent(indent)
    , m_state(state)
{}

void NetPrinter::writeDetails(const Details *details)
{
    addWord(u"<remarks>"_s);
    m_lstLines.append(QString());
    details->print(this);
    removeEmptyLine();
    addWord(u"</remarks>"_s);
}

void NetPrinter::writeLinkText(const LinkText *link)
{
    if (const ZuVideNode *node = link->baseNode())
        addWord(refText(node));
}

void NetPrinter::writePlaintext(const PlainText *text)
{
    bool followsWord = false; // but a link or nothing
    for (const QString &word : splitWords(text->text())) {
        addWord(word, followsWord);
        followsWord = true;
    }
}

void NetPrinter::writeList(const List *list)
{
    m_iContinuationIndent += 2;
    removeEmptyLine();
    for (const std::unique_ptr<Paragraph> &bullet : list->bullets()) {
        m_lstLines.append(u"- "_s);
        writeElements(bullet.get());
    }
    m_iContinuationIndent -= 2;
    m_lstLines.append({ QString(), QString() });
}

void NetPrinter::writeTable(const Table *table)
{
    NetPrinter linkPrinter(0, Inline);
    DoxygenPrinter cellPrinter(DoxygenPrinter::TableCell, 0);
    cellPrinter.setLinkPrinter(&linkPrinter);
    const QString text = table->toString(&cellPrinter);

    const qsizetype count = m_lstLines.size();
    if (count > 2 && m_lstLines.last().isEmpty() && m_lstLines.at(count - 2).isEmpty())
        m_lstLines.removeLast();
    m_lstLines.append(text.split(u'\n'));
    m_lstLines.append({ QString(), QString() });
}

void NetPrinter::writeParagraph(const Paragraph *paragraph)
{
    writeElements(paragraph);
    m_lstLines.append({ QString(), QString() });
}

void NetPrinter::writeBrief(const Paragraph *brief)
{
    addWord(u"<summary>"_s);
    m_lstLines.append(QString());
    writeElements(brief);
    m_lstLines.append(QString());
    addWord(u"</summary>"_s);
    m_lstLines.append(QString());
}

void NetPrinter::writeToDo(const ToDo *toDo)
{
    if (!printToDos())
        return;
    addWord(u"\\todo"_s);
    writeParagraph(toDo);
}

void NetPrinter::writeSee(const See *see)
{
    if (const ZuVideNode *node = see->referencedNode()) {
        removeEmptyLine();
        m_lstLines.append({ refText(node), QString() });
    }
}

QString NetPrinter::content() const
{
    if (m_state != CommentLines)
        return m_lstLines.join(u' ');

    QStringList lines = m_lstLines;
    while (!lines.isEmpty() && lines.last().isEmpty())
        lines.removeLast();
    const QString start = QString(m_iIndent, u' ') + "///"_L1;
    for (QString &line : lines)
        line = line.isEmpty() ? start : start + u' ' + line;
    return lines.join(u'\n');
}

void NetPrinter::initialize()
{
    m_lstLines.clear();
}

void NetPrinter::clear()
{
    m_lstLines.clear();
}

void NetPrinter::addWord(const QString &word, bool followsWord)
{
    QString line = m_lstLines.isEmpty() ? QString() : m_lstLines.takeLast();
    const QString indent(m_iContinuationIndent, u' ');
    if (line.isEmpty()) {
        m_lstLines.append(indent + word);
        return;
    }

    const bool space = needsSpace(line, word, followsWord);
    const bool listNumber = word.length() == 2 && word.front().isDigit();
    const qsizetype length = line.length() + word.length() + (space ? 1 : 0);
    if (length >= g_iMaxLineLength && !listNumber) {
        m_lstLines.append({ line, indent + word });
        return;
    }
    if ((space || listNumber) && !line.endsWith(u' '))
        line += u' ';
    m_lstLines.append(line + word);
}

QString NetPrinter::refText(const ZuVideNode *node)
{
    QString scope = modelVariable(u"Organization"_s, node);
    const QString name = namespaceName(node);
    if (!name.isEmpty())
        scope += u'.' + name;
    return u"<see cref=\"%1.%2\"/>"_s.arg(scope, memberText(node));
}

QString NetPrinter::namespaceName(const ZuVideNode *node)
{
    if (node->nodeId().namespaceIndex() != 0)
        return modelVariable(u"Namespace"_s, node);
    return node->nodeClass() == ZuVideNode::DataType ? QString(baseDataTypeNamespace)
                                                     : u"Pellumet"_s;
}

void NetPrinter::removeEmptyLine()
{
    if (!m_lstLines.isEmpty() && m_lstLines.last().isEmpty())
        m_lstLines.removeLast();
}

} // namespace NodeDocumentation
