#include "abstractimporter.h"

#include "core/trace.h"
#include "documentation/details.h"
#include "documentation/list.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"
#include "documentation/see.h"
#include "documentation/table.h"
#include "documentation/text.h"
#include "documentation/words.h"
#include "nodes/categoryfactory.h"

#include <QRegularExpression>

#include <utility>

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

bool startsParagraph(const QString &line)
{
    return !line.isEmpty() && !line.contains(u'|') && !line.startsWith(u'-');
}

bool startsList(const QString &line)
{
    return line.startsWith("- "_L1);
}

bool startsTable(const QString &line)
{
    return line.contains(u'|');
}

QString textAfter(const QString &line, QLatin1StringView mark)
{
    return line.mid(line.indexOf(mark) + mark.size());
}

bool reportUnexpectedKeyword(Keywords::Keyword keyword, int lineNumber)
{
    const QString message = u"Unexpected keyword %1 in line %2"_s;
    Trace::writeLine(message.arg(Keywords::toString(keyword), QString::number(lineNumber)),
                     Trace::Error);
    return false;
}

/// Joins what the file wraps.
void addLine(QString &text, const QString &line)
{
    if (!text.isEmpty())
        text += u' ';
    text += line;
}

void note(const QString &message, int lineNumber)
{
    Trace::writeLine(message.arg(lineNumber), Trace::Info);
}

} // namespace

AbstractImporter::AbstractImporter() = default;
AbstractImporter::~AbstractImporter() = default;

void AbstractImporter::start(const QMap<QString, quint16> &prefixes)
{
    m_mapPrefixes = prefixes;
    m_stack.push(State::OutsideComment);
}

bool AbstractImporter::processLine(QString line, int lineNumber)
{
    static const QRegularExpression commentMark(u"/\\*\\*|\\*/"_s);
    while (m_stack.top() != State::OutsideComment && m_stack.top() != State::Mappings) {
        const QRegularExpressionMatch mark = commentMark.match(line);
        if (!mark.hasMatch())
            break;
        if (!processLine(line.first(mark.capturedStart()), lineNumber))
            return false;
        finish();
        m_stack = {};
        m_stack.push(State::CommentStart);
        if (m_pDocumentation && mark.captured() == "/**"_L1)
            skipEntry(); // until a keyword names the next one
        line.remove(0, mark.capturedEnd());
    }

    const State state = m_stack.top();
    if (state != State::List)
        line = line.trimmed();

    switch (state) {
    case State::OutsideComment:
        return processOutsideComment(line, lineNumber);
    case State::CommentStart:
        return processCommentStart(line, lineNumber);
    case State::Mappings:
        return processMappings(line, lineNumber);
    case State::TypeEntry:
    case State::MemberEntry:
        return processEntry(line, lineNumber);
    case State::Details:
        return processDetails(line, lineNumber);
    case State::Brief:
        return processBrief(line, lineNumber);
    case State::Paragraph:
        return processParagraph(line, lineNumber);
    case State::ToDo:
        return processToDo(line);
    case State::List:
        return processList(line, lineNumber);
    case State::Table:
        return processTable(line, lineNumber);
    case State::GroupTitle:
        return processGroupTitle(line);
    }
    return true;
}

void AbstractImporter::finish()
{
    // An empty line ends one text, and the title of a group may have interrupted another.
    for (qsizetype open = m_stack.size(); open > 0; --open)
        processLine(QString(), 0);
}

void AbstractImporter::skipEntry()
{
    m_pSkipped = std::make_unique<NodeDocumentation>();
    setDocumentation(m_pSkipped.get());
}

void AbstractImporter::setDocumentation(NodeDocumentation *documentation)
{
    m_pDocumentation = documentation;
    m_pDocumentation->setGroup(m_groupName);
}

void AbstractImporter::createGroups() const
{
    for (const auto &[name, title] : m_lstGroups)
        CategoryFactory::createInstace()->createCategory(name, title);
}

void AbstractImporter::setPrefix(const QString &prefix, quint16 namespaceIndex)
{
    m_mapPrefixes.insert(prefix, namespaceIndex);
}

QString AbstractImporter::refNodeText(QString &text)
{
    const auto end = std::find_if_not(text.cbegin(), text.cend(),
                                      [](QChar c) { return c.isLetterOrNumber() || c == u':'; });
    const qsizetype length = end - text.cbegin();
    QString name = text.left(length);
    text.remove(0, length);
    return name;
}

bool AbstractImporter::processOutsideComment(const QString &line, int lineNumber)
{
    if (line.contains("/**"_L1))
        return processInState(State::CommentStart, textAfter(line, "/**"_L1), lineNumber);
    if (line.contains("Mappings:"_L1))
        return processInState(State::Mappings, textAfter(line, "Mappings:"_L1), lineNumber);
    return true;
}

bool AbstractImporter::processMappings(const QString &line, int lineNumber)
{
    const qsizetype colon = line.indexOf(u':');
    if (colon >= 0) {
        const QString mapping = line.endsWith("*/"_L1) ? line.chopped(2) : line;
        addMapping(mapping.left(colon), mapping.mid(colon + 1));
    } else if (line.contains("/**"_L1)) {
        return processInState(State::CommentStart, textAfter(line, "/**"_L1), lineNumber);
    }
    return true;
}

bool AbstractImporter::processCommentStart(const QString &line, int lineNumber)
{
    QString rest = line;
    const Keywords::Keyword keyword = Keywords::getKeyword(rest);
    if (m_pDocumentation) { // else this is the first comment
        return keyword == Keywords::None || keyword == Keywords::Table
            || processInState(State::TypeEntry, line, lineNumber);
    }
    switch (keyword) {
    case Keywords::None:
        return true;
    case Keywords::ToDo: // of the whole file: nobody keeps it
        m_pParagraph = nullptr;
        m_stack.push(State::ToDo);
        return true;
    case Keywords::Member:
    case Keywords::Param:
        return reportUnexpectedKeyword(keyword, lineNumber);
    default:
        return processEntryKeyword(keyword, rest, lineNumber);
    }
}

bool AbstractImporter::processEntry(const QString &line, int lineNumber)
{
    QString rest = line;
    const Keywords::Keyword keyword = Keywords::getKeyword(rest);
    switch (keyword) {
    case Keywords::None:
        if (line.isEmpty())
            return true;
        note(u"Warning: keyword missing in line %1. Estimate keyword \\brief."_s, lineNumber);
        [[fallthrough]];
    case Keywords::Brief:
        m_stack.push(State::Brief);
        return processLine(rest, lineNumber);
    case Keywords::Details:
        if (m_pDocumentation->details())
            note(u"Warning: Overwriting \\details in line %1"_s, lineNumber);
        m_pDocumentation->setDetails(std::make_unique<Details>());
        m_stack.push(State::Details);
        return processLine(rest, lineNumber);
    case Keywords::ToDo: {
        if (m_pDocumentation->toDo())
            note(u"Overwriting ToDo in line %1"_s, lineNumber);
        m_pDocumentation->setToDo(std::make_unique<ToDo>());
        m_stack.push(State::ToDo);
        startParagraph(m_pDocumentation->toDo(), rest);
        return true;
    }
    default:
        return processEntryKeyword(keyword, rest, lineNumber);
    }
}

bool AbstractImporter::processDetails(const QString &line, int lineNumber)
{
    QString rest = line;
    const Keywords::Keyword keyword = Keywords::getKeyword(rest);
    switch (keyword) {
    case Keywords::None:
        if (startsParagraph(line)) {
            auto paragraph = std::make_unique<Paragraph>();
            m_stack.push(State::Paragraph);
            startParagraph(paragraph.get(), line);
            details()->addElement(std::move(paragraph));
        } else if (startsList(line)) {
            startNewList(line);
        } else if (startsTable(line)) {
            startNewTable(line);
        }
        return true;
    case Keywords::Table:
        startNewTable(line);
        return true;
    case Keywords::ToDo:
        startToDoInDetails(rest);
        return true;
    case Keywords::See:
        addSee(rest);
        return true;
    default:
        return processEntryKeyword(keyword, rest, lineNumber);
    }
}

bool AbstractImporter::processBrief(const QString &line, int lineNumber)
{
    QString rest = line;
    const Keywords::Keyword keyword = Keywords::getKeyword(rest);
    switch (keyword) {
    case Keywords::None:
        if (startsParagraph(line)) {
            if (m_pDocumentation->brief())
                note(u"Overwriting brief in line %1."_s, lineNumber);
            m_pDocumentation->setBrief(std::make_unique<Paragraph>());
            setEntryState(State::Paragraph);
            startParagraph(m_pDocumentation->brief(), line);
        }
        return true;
    case Keywords::Details:
        m_pDocumentation->setDetails(std::make_unique<Details>());
        return processInState(State::Details, rest, lineNumber);
    case Keywords::See:
        addSee(rest);
        return true;
    default:
        return processEntryKeyword(keyword, rest, lineNumber);
    }
}

bool AbstractImporter::processParagraph(const QString &line, int lineNumber)
{
    if (line.isEmpty()) {
        completeParagraph();
        m_stack.pop();
        return true;
    }
    if (startsList(line)) {
        completeParagraph();
        startNewList(line);
        return true;
    }
    if (startsTable(line)) {
        completeParagraph();
        m_stack.pop();
        startNewTable(line);
        return true;
    }

    QString rest = line;
    const Keywords::Keyword keyword = Keywords::getKeyword(rest);
    switch (keyword) {
    case Keywords::None:
        addLine(m_strText, line);
        return true;
    case Keywords::Class:
    case Keywords::Member:
        completeParagraph();
        m_stack = {};
        m_stack.push(State::TypeEntry);
        return processEntryKeyword(keyword, rest, lineNumber);
    case Keywords::ToDo:
        completeParagraph();
        m_stack.pop();
        startToDoInDetails(rest);
        return true;
    case Keywords::InGroup:
    case Keywords::DefGroup:
        return processEntryKeyword(keyword, rest, lineNumber);
    default:
        return reportUnexpectedKeyword(keyword, lineNumber);
    }
}

bool AbstractImporter::processToDo(const QString &line)
{
    if (!line.isEmpty()) {
        addLine(m_strText, line);
        return true;
    }
    if (m_pParagraph)
        completeParagraph();
    m_stack.pop();
    return true;
}

bool AbstractImporter::processList(const QString &line, int lineNumber)
{
    if (startsList(line)) {
        addListBullet();
        m_strText = line.mid(2);
        return true;
    }
    if (line.startsWith("  "_L1)) {
        m_strText += line.mid(1);
        return true;
    }
    addListBullet();
    m_stack.pop();
    return line == "."_L1 || processLine(line, lineNumber);
}

bool AbstractImporter::processTable(const QString &line, int lineNumber)
{
    QString rest = line;
    if (Keywords::getKeyword(rest) == Keywords::Table) {
        addTableContent(line);
        return true;
    }
    m_stack.pop();
    return processLine(line, lineNumber);
}

bool AbstractImporter::processGroupTitle(const QString &line)
{
    if (line.isEmpty()) {
        m_lstGroups.append({ m_groupName, m_strGroupTitle });
        m_stack.pop();
    } else {
        addLine(m_strGroupTitle, line);
    }
    return true;
}

bool AbstractImporter::processEntryKeyword(Keywords::Keyword keyword, const QString &rest,
                                           int lineNumber)
{
    const auto leaveText = [this] {
        if (m_stack.top() == State::Details || m_stack.top() == State::Brief)
            m_stack.pop();
    };
    switch (keyword) {
    case Keywords::Class:
        leaveText();
        startNewClass(rest);
        return true;
    case Keywords::Member:
        leaveText();
        startNewMember(rest);
        return true;
    case Keywords::Param:
        leaveText();
        startNewParam(rest);
        return true;
    case Keywords::InGroup:
        startGroup(rest, lineNumber);
        return true;
    case Keywords::DefGroup:
        return startDefGroup(rest, lineNumber);
    default:
        return reportUnexpectedKeyword(keyword, lineNumber);
    }
}

bool AbstractImporter::processInState(State state, const QString &line, int lineNumber)
{
    m_stack.top() = state;
    return processLine(line, lineNumber);
}

Details *AbstractImporter::details()
{
    if (!m_pDocumentation->details())
        m_pDocumentation->setDetails(std::make_unique<Details>());
    return m_pDocumentation->details();
}

void AbstractImporter::addSee(const QString &name)
{
    if (std::unique_ptr<See> see = parseSee(name))
        details()->addElement(std::move(see));
}

void AbstractImporter::startParagraph(Paragraph *paragraph, const QString &text)
{
    m_pParagraph = paragraph;
    m_strText = text;
}

void AbstractImporter::startToDoInDetails(const QString &text)
{
    auto toDo = std::make_unique<ToDo>();
    m_stack.push(State::ToDo);
    startParagraph(toDo.get(), text);
    details()->addElement(std::move(toDo));
}

void AbstractImporter::completeParagraph()
{
    m_pParagraph->setTexts(splitText(std::exchange(m_strText, {})));
}

void AbstractImporter::startNewList(const QString &line)
{
    auto list = std::make_unique<List>();
    m_pList = list.get();
    if (m_stack.top() == State::Paragraph)
        m_pParagraph->addList(std::move(list));
    else
        details()->addElement(std::move(list));
    m_strText = line.mid(2);
    m_stack.push(State::List);
}

void AbstractImporter::addListBullet()
{
    auto bullet = std::make_unique<Paragraph>();
    bullet->setTexts(splitText(std::exchange(m_strText, {})));
    m_pList->addBullet(std::move(bullet));
}

void AbstractImporter::startNewTable(const QString &line)
{
    auto table = std::make_unique<Table>(Table::splitLine(line));
    m_pTable = table.get();
    details()->addElement(std::move(table));
    m_stack.push(State::Table);
}

void AbstractImporter::addTableContent(const QString &line)
{
    const QStringList cells = Table::splitLine(line);
    if (Table::isRuleLine(cells))
        return;
    const int row = m_pTable->addRow();
    for (int column = 0; column < cells.size(); ++column) {
        auto cell = std::make_unique<Paragraph>();
        cell->setTexts(splitText(cells.at(column)));
        m_pTable->setTableElement(row, column, std::move(cell));
    }
}

void AbstractImporter::startGroup(const QString &name, int lineNumber)
{
    if (splitWords(name).size() > 1)
        note(u"No group name specified in line %1"_s, lineNumber);
    m_groupName = qualifiedNameFromName(name);
    if (m_pDocumentation)
        m_pDocumentation->setGroup(m_groupName);
}

bool AbstractImporter::startDefGroup(const QString &line, int lineNumber)
{
    const QString name = splitWords(line).value(0);
    if (!isGroupNameValid(name)) {
        const QString message = u"Group name %1 in line %2 not valid"_s;
        Trace::writeLine(message.arg(name, QString::number(lineNumber)), Trace::Error);
        return false;
    }
    m_groupName = qualifiedNameFromName(name);
    m_strGroupTitle.clear();
    m_stack.push(State::GroupTitle);
    const QString title = line.mid(name.length());
    return title.isEmpty() || processLine(title, lineNumber);
}

} // namespace NodeDocumentation
