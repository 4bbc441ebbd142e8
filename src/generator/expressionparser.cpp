/*
 * Turns a template line into expression trees by recursive descent. Each public reading method
 * takes its part from the front of what is left, so a caller calls them in the order in which the
 * parts stand in the line. Precedence lies in the call chain expression(), conjunction(), test(),
 * sum(), product(), factor(): what comes later binds tighter. Symbols are not stored; next() finds
 * the coming one anew from the shared position, and the callers step over it. An error moves that
 * position to the end, which makes the loops stop, so errorText() can be checked once after
 * reading.
 */
#include "expressionparser.h"

#include <array>

using namespace Qt::StringLiterals;

using ExpressionKind = TemplateExpression::Kind;

namespace {

// Counts the calls of test() and factor() over the whole line, not the depth: "1 + 2" takes three
// steps. All recursion passes through one of the two, so the depth is limited as well.
constexpr int maximumSteps = 1000;

// name() refuses these words but word() does not, so they may follow a dot: "node.file" is a path,
// "file.node" is not.
constexpr std::array<QStringView, 16> languageWords{ u"set",     u"if",      u"elif", u"else",
                                                     u"for",     u"in",      u"end",  u"file",
                                                     u"include", u"message", u"and",  u"or",
                                                     u"not",     u"defined", u"true", u"false" };

bool isDigit(QChar character)
{
    // Only ASCII digits count, whereas QChar::isDigit() would also accept those of other scripts.
    return character >= u'0' && character <= u'9';
}

bool isWordCharacter(QChar character)
{
    return isDigit(character) || character == u'_' || (character >= u'a' && character <= u'z')
        || (character >= u'A' && character <= u'Z');
}

bool isLanguageWord(QStringView word)
{
    return std::ranges::find(languageWords, word) != languageWords.end();
}

TemplateExpression textExpression(const QString &text)
{
    return { .kind = ExpressionKind::Text, .text = text, .path = {}, .operands = {} };
}

TemplateExpression operation(ExpressionKind kind, TemplateExpression left)
{
    TemplateExpression result{ .kind = kind, .text = {}, .path = {}, .operands = {} };
    result.operands.push_back(std::move(left));
    return result;
}

TemplateExpression operation(ExpressionKind kind, TemplateExpression left, TemplateExpression right)
{
    TemplateExpression result = operation(kind, std::move(left));
    result.operands.push_back(std::move(right));
    return result;
}

} // namespace

// Only a view is kept, so the characters of the line have to outlive the parser. Texts and names
// in the results are copies.
ExpressionParser::ExpressionParser(QStringView line)
    : m_line(line)
{}

TemplateExpression ExpressionParser::text()
{
    return joined(false);
}

TemplateExpression ExpressionParser::joined(bool quoted)
{
    TemplateExpression result;
    QString text;
    // Looks at the raw characters, because next() would skip blanks that belong to the text.
    const auto startsWith
        = [this](QStringView symbol) { return m_line.sliced(m_iPosition).startsWith(symbol); };
    while (m_iPosition < m_line.size() && !(quoted && m_line[m_iPosition] == u'"')) {
        // "$${" stands for a literal "${". Without this case the first "$" would be copied and the
        // rest would open an expression.
        if (startsWith(u"$${")) {
            text += "${"_L1;
            m_iPosition += 3;
        } else if (startsWith(u"${")) {
            m_iPosition += 2;
            // Text collected so far goes in before the expression, to keep the order: "a${b}c"
            // gives a Join of the text a, the path b and the text c.
            if (!text.isEmpty())
                result.operands.push_back(textExpression(text));
            text.clear();
            result.operands.push_back(expression());
            expect(u"}");
        } else {
            // Inside quotes a backslash before a quote or another backslash is dropped and the
            // character after it is copied unseen, so such a quote doesn't end the text. Other
            // backslashes stay.
            if (quoted && (startsWith(u"\\\"") || startsWith(u"\\\\")))
                ++m_iPosition;
            text += m_line[m_iPosition++];
        }
    }
    if (quoted && !accept(u"\""))
        fail(u"the text has no closing quote"_s);

    if (result.operands.empty())
        return textExpression(text);
    result.kind = ExpressionKind::Join;
    if (!text.isEmpty())
        result.operands.push_back(textExpression(text));
    return result;
}

TemplateExpression ExpressionParser::expression()
{
    TemplateExpression result = conjunction();
    // As conjunction() reads each side, "a or b and c" becomes a or (b and c).
    while (accept(u"or"))
        result = operation(ExpressionKind::Or, std::move(result), conjunction());
    return result;
}

TemplateExpression ExpressionParser::conjunction()
{
    TemplateExpression result = test();
    while (accept(u"and"))
        result = operation(ExpressionKind::And, std::move(result), test());
    return result;
}

TemplateExpression ExpressionParser::test()
{
    countStep();
    // Reads a whole test after the word, so "not a == b" negates the comparison and not just a.
    if (accept(u"not"))
        return operation(ExpressionKind::Not, test());

    static constexpr std::array<std::pair<QStringView, ExpressionKind>, 6> comparisons{ {
        { u"==", ExpressionKind::Equal },
        { u"!=", ExpressionKind::NotEqual },
        { u"<=", ExpressionKind::LessOrEqual },
        { u">=", ExpressionKind::GreaterOrEqual },
        { u"<", ExpressionKind::Less },
        { u">", ExpressionKind::Greater },
    } };
    TemplateExpression result = sum();
    // At most one comparison is read. In "a < b < c" the second "<" stays unread, for the caller
    // to meet.
    for (const auto &[symbol, kind] : comparisons) {
        if (accept(symbol))
            return operation(kind, std::move(result), sum());
    }
    return result;
}

TemplateExpression ExpressionParser::sum()
{
    TemplateExpression result = product();
    // What was read so far becomes the left operand each time, so 10 - 4 - 3 is (10 - 4) - 3 = 3.
    while (true) {
        if (accept(u"+"))
            result = operation(ExpressionKind::Add, std::move(result), product());
        else if (accept(u"-"))
            result = operation(ExpressionKind::Subtract, std::move(result), product());
        else
            return result;
    }
}

TemplateExpression ExpressionParser::product()
{
    TemplateExpression result = factor();
    // Grouped from the left like sums: 7 / 2 * 2 is (7 / 2) * 2 = 6 in whole numbers.
    while (true) {
        if (accept(u"*"))
            result = operation(ExpressionKind::Multiply, std::move(result), factor());
        else if (accept(u"/"))
            result = operation(ExpressionKind::Divide, std::move(result), factor());
        else
            return result;
    }
}

TemplateExpression ExpressionParser::factor()
{
    countStep();
    // The sign is never part of a number, so "5 -3" is a subtraction, and in "-2 * 3" only the 2
    // is negated.
    if (accept(u"-"))
        return operation(ExpressionKind::Negate, factor());
    if (accept(u"(")) {
        TemplateExpression result = expression();
        expect(u")");
        return result;
    }
    // accept() steps over the quote alone, so blanks right behind it remain part of the text.
    if (accept(u"\""))
        return joined(true);
    if (accept(u"defined"))
        return { .kind = ExpressionKind::Defined, .text = {}, .path = { name() }, .operands = {} };

    // Numbers are kept as text with their leading zeros; their range is not looked at here.
    const QStringView symbol = next();
    if (symbol == "true"_L1 || symbol == "false"_L1
        || (!symbol.isEmpty() && isDigit(symbol.front()))) {
        m_iPosition += symbol.size();
        return textExpression(symbol.toString());
    }
    return path();
}

TemplateExpression ExpressionParser::path()
{
    TemplateExpression result{
        .kind = ExpressionKind::Path, .text = {}, .path = { name() }, .operands = {}
    };
    // Tests the character itself, as next() would skip blanks: "a .b" ends the path after a.
    while (m_iPosition < m_line.size() && m_line[m_iPosition] == u'.') {
        ++m_iPosition;
        // word() skips blanks too, so "a. b" has to be caught before it is called.
        const bool blank = m_iPosition < m_line.size() && m_line[m_iPosition].isSpace();
        const QString part = blank ? QString() : word();
        if (part.isEmpty())
            failUnexpected();
        result.path.append(part);
    }
    return result;
}

QString ExpressionParser::name()
{
    // Checked before anything is taken, so that the message can still show the word.
    if (isLanguageWord(next())) {
        failUnexpected();
        return {};
    }
    QString result = word();
    if (result.isEmpty())
        failUnexpected();
    return result;
}

QString ExpressionParser::word()
{
    const QStringView symbol = next();
    if (symbol.isEmpty() || !isWordCharacter(symbol.front()) || isDigit(symbol.front()))
        return {};
    m_iPosition += symbol.size();
    return symbol.toString();
}

bool ExpressionParser::accept(QStringView symbol)
{
    // Compares the whole symbol: "or" doesn't match the start of "order", nor "<" that of "<=".
    if (next() != symbol)
        return false;
    m_iPosition += symbol.size();
    return true;
}

void ExpressionParser::expect(QStringView symbol)
{
    if (accept(symbol))
        return;
    const QStringView found = next();
    if (found.isEmpty())
        fail(u"expected \"%1\" at the end of the line"_s.arg(symbol));
    else
        fail(u"expected \"%1\" before \"%2\""_s.arg(symbol, found));
}

void ExpressionParser::expectEnd()
{
    if (!next().isEmpty())
        failUnexpected();
}

void ExpressionParser::countStep()
{
    if (++m_iSteps > maximumSteps)
        fail(u"the line is too long to calculate"_s);
}

void ExpressionParser::skipBlanks()
{
    while (m_iPosition < m_line.size() && m_line[m_iPosition].isSpace())
        ++m_iPosition;
}

/// The symbol, word or number that comes next, empty at the end of the line.
QStringView ExpressionParser::next()
{
    skipBlanks();
    const QStringView rest = m_line.sliced(m_iPosition);
    if (rest.isEmpty())
        return rest;

    qsizetype length = 1;
    // Digits are tested before word characters, which include them: "2x" is read as the number 2
    // and then the word x.
    if (isDigit(rest.front())) {
        while (length < rest.size() && isDigit(rest[length]))
            ++length;
    } else if (isWordCharacter(rest.front())) {
        while (length < rest.size() && isWordCharacter(rest[length]))
            ++length;
    } else if (rest.size() > 1
               && (rest.front().isHighSurrogate()
                   || (rest[1] == u'=' && u"=!<>"_s.contains(rest.front())))) {
        // Two characters for "==", "!=", "<=" and ">=", and for a surrogate pair, so that a
        // message never quotes half a character.
        length = 2;
    }
    return rest.first(length);
}

void ExpressionParser::fail(const QString &text)
{
    if (m_strError.isEmpty())
        m_strError = text;
    // With nothing left to read, next() stays empty and no symbol is accepted any more. That ends
    // the loops and recursions under way.
    m_iPosition = m_line.size();
}

void ExpressionParser::failUnexpected()
{
    // Has to be read before fail() moves to the end of the line.
    const QStringView found = next();
    if (found.isEmpty())
        fail(u"unexpected end of the line"_s);
    else
        fail(u"unexpected \"%1\""_s.arg(found));
}
