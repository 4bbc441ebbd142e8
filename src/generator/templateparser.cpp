/*
 * Turns the text of a template into a tree of statements, line by line. readBlock() sends text
 * lines to readText() and lines with "%" to readInstruction(), which calls back into readBlock()
 * for the body of a block. A block does not judge the line that ended it but returns its kind, and
 * the caller decides whether it fits. The position in the lines is shared by these methods and
 * only moves forward. The first error stops the reading at every level.
 */
#include "templateparser.h"

#include "generator/expressionparser.h"

#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

using StatementKind = TemplateStatement::Kind;

namespace {

// Searches the operands at any depth. Only the path "Date" alone counts, not a longer path that
// begins with it.
bool namesDate(const TemplateExpression &expression)
{
    return (expression.kind == TemplateExpression::Kind::Path
            && expression.path == QStringList{ u"Date"_s })
        || std::ranges::any_of(expression.operands, namesDate);
}

} // namespace

bool TemplateParser::parse(const QString &text, std::vector<TemplateStatement> &statements)
{
    m_strError.clear();
    m_iLine = 0;
    // These are views into the text, which is why the list is cleared before parse() returns.
    m_lstLines = QStringView(text).split(u'\n');
    // A line break at the end leaves an empty piece behind it that is no line: "a\n" has one line.
    // An empty text also splits into one empty piece, so last() is valid.
    if (m_lstLines.last().isEmpty())
        m_lstLines.removeLast();

    std::vector<TemplateStatement> result;
    const Closer closer = readBlock(result);
    if (closer == Closer::End)
        fail(int(m_iLine), u"\"end\" without a block"_s);
    refuseBranch(closer);
    m_lstLines.clear();
    if (!m_strError.isEmpty())
        return false;
    // The caller's list is replaced only after success; after an error it is as before.
    statements = std::move(result);
    return true;
}

TemplateParser::Closer TemplateParser::readBlock(std::vector<TemplateStatement> &statements)
{
    // Set back on each return. When the depth check fails, the error keeps the loop from running,
    // and so the recursion ends.
    const QScopedValueRollback depth(m_iDepth, m_iDepth + 1);
    checkDepth();
    while (m_strError.isEmpty() && m_iLine < m_lstLines.size()) {
        // The position moves on as the line is taken, so from here on m_iLine is the number of
        // this line counted from 1.
        QStringView line = m_lstLines.at(m_iLine++);
        if (line.endsWith(u'\r'))
            line.chop(1);
        const QStringView visible = line.trimmed();
        if (!visible.startsWith(u'%') || visible.startsWith(u"%%")) {
            readText(line, statements);
            continue;
        }
        // A lone "%" and "% # note" are comments and leave no statement.
        if (visible.size() == 1 || visible.sliced(1).trimmed().startsWith(u'#'))
            continue;

        ExpressionParser parser(visible.sliced(1));
        const QString word = parser.word();
        if (word == "end"_L1 || word == "else"_L1) {
            parser.expectEnd();
            checkLine(parser);
            return word == "end"_L1 ? Closer::End : Closer::Else;
        }
        if (word == "elif"_L1) {
            // The return value tells only the kind of the closing line, so the condition waits in
            // a member. readBranches() has to take it before it reads the next block.
            m_elifCondition = parser.expression();
            parser.expectEnd();
            checkLine(parser);
            return Closer::Elif;
        }
        TemplateStatement statement;
        statement.line = int(m_iLine);
        readInstruction(word, parser, statement);
        statements.push_back(std::move(statement));
    }
    // Either the lines ran out or an error stopped the loop.
    return Closer::Nothing;
}

void TemplateParser::readText(QStringView line, std::vector<TemplateStatement> &statements)
{
    QString unescaped;
    if (line.trimmed().startsWith(u"%%")) {
        // Takes away one of the two signs and keeps the indent: "  %% x" becomes "  % x". The line
        // then views this string, which is therefore declared outside the condition.
        unescaped = line.toString().remove(line.indexOf(u'%'), 1);
        line = unescaped;
    }
    ExpressionParser parser(line);
    TemplateStatement statement;
    statement.line = int(m_iLine);
    statement.value = parser.text();
    statement.dated = namesDate(statement.value);
    checkLine(parser);
    statements.push_back(std::move(statement));
}

void TemplateParser::readInstruction(const QString &word, ExpressionParser &line,
                                     TemplateStatement &statement)
{
    if (word == "set"_L1) {
        statement.kind = StatementKind::Set;
        statement.name = line.name();
        line.expect(u"=");
        statement.value = line.expression();
    } else if (word == "for"_L1) {
        statement.kind = StatementKind::For;
        statement.name = line.name();
        line.expect(u"in");
        statement.value = line.path();
    } else if (word == "if"_L1) {
        statement.kind = StatementKind::If;
        statement.value = line.expression();
    } else if (word == "file"_L1) {
        statement.kind = StatementKind::File;
        statement.value = line.expression();
        statement.implementation = line.accept(u"implementation");
    } else if (word == "include"_L1 || word == "message"_L1) {
        statement.kind = word == "include"_L1 ? StatementKind::Include : StatementKind::Message;
        statement.value = line.expression();
    } else if (word == "error"_L1) {
        statement.kind = StatementKind::Error;
        statement.value = line.expression();
    } else if (!word.isEmpty()) {
        fail(int(m_iLine), u"unknown instruction \"%1\""_s.arg(word));
        return;
    }
    line.expectEnd();
    checkLine(line);

    // An "if" reads its branches and its "end" there; of the others, only "for" and "file" have a
    // body.
    if (statement.kind == StatementKind::If)
        readBranches(statement, statement.line);
    if (statement.kind != StatementKind::For && statement.kind != StatementKind::File)
        return;
    const Closer closer = readBlock(statement.body);
    refuseBranch(closer);
    // Names the line that opened the block, not the end of the text. If an inner error ended the
    // block, fail() keeps that one.
    if (closer == Closer::Nothing)
        fail(statement.line, u"\"%1\" has no \"end\""_s.arg(word));
}

// An "elif" becomes an "if" inside the otherwise part of the one before it. For if a, elif b,
// else, end, the "else" belongs to b, and the single "end" closes both. ifLine stays the line of
// the first "if", for the message about a missing "end".
void TemplateParser::readBranches(TemplateStatement &statement, int ifLine)
{
    const QScopedValueRollback depth(m_iDepth, m_iDepth + 1);
    Closer closer = readBlock(statement.body);
    if (closer == Closer::Elif) {
        TemplateStatement branch;
        branch.kind = StatementKind::If;
        branch.line = int(m_iLine);
        branch.value = std::move(m_elifCondition);
        readBranches(branch, ifLine);
        statement.otherwise.push_back(std::move(branch));
        return;
    }
    if (closer == Closer::Else) {
        // After an "else" only "end" may follow, so a second "else" or an "elif" is refused.
        closer = readBlock(statement.otherwise);
        refuseBranch(closer);
    }
    if (closer == Closer::Nothing)
        fail(ifLine, u"\"if\" has no \"end\""_s);
}

/// Fails when an "else" or "elif" ended a block that has no branches.
void TemplateParser::refuseBranch(Closer closer)
{
    if (closer == Closer::Else)
        fail(int(m_iLine), u"\"else\" without \"if\""_s);
    else if (closer == Closer::Elif)
        fail(int(m_iLine), u"\"elif\" without \"if\""_s);
}

void TemplateParser::checkDepth()
{
    // Blocks are read by recursion, so this bounds the use of the stack. readBranches() raises the
    // depth as well, so a long chain of "elif" also counts.
    constexpr int maximumDepth = 1000;
    if (m_iDepth > maximumDepth)
        fail(int(m_iLine), u"the blocks are nested too deeply"_s);
}

void TemplateParser::checkLine(const ExpressionParser &line)
{
    if (!line.errorText().isEmpty())
        fail(int(m_iLine), line.errorText());
}

void TemplateParser::fail(int line, const QString &text)
{
    // Keeps the first error, since later ones may only follow from it.
    if (!m_strError.isEmpty())
        return;
    m_iErrorLine = line;
    m_strError = text;
}
