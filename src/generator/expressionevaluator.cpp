/*
 * Calculates parsed template expressions by walking their tree. text() and condition() are the
 * ways in, and each passes the kinds it doesn't handle to the other; arithmetic and ordering read
 * their operands through number(), which starts from text again. Values thus travel as strings
 * between the levels, numbers included. An error doesn't stop the walk: the first message stays in
 * the object for good, so the caller has to look at errorText() before using a result.
 */
#include "expressionevaluator.h"

#include "core/textforms.h"
#include "generator/browser.h"

using namespace Qt::StringLiterals;

using ExpressionKind = TemplateExpression::Kind;

ExpressionEvaluator::ExpressionEvaluator(Browser *browser)
    : m_pBrowser(browser)
{}

QString ExpressionEvaluator::text(const TemplateExpression &expression)
{
    switch (expression.kind) {
    case ExpressionKind::Text:
        return expression.text;
    case ExpressionKind::Join: {
        QString result;
        for (const TemplateExpression &operand : expression.operands)
            result += text(operand);
        return result;
    }
    case ExpressionKind::Path: {
        // Text is required here, so a node is an error, whereas condition() accepts one as true.
        const std::optional<BrowseResult> value = m_pBrowser->value(expression.path);
        if (!value)
            fail(m_pBrowser->errorText());
        else if (!value->isText())
            fail(u"\"%1\" is a node, not a text"_s.arg(expression.path.join(u'.')));
        else
            return value->text();
        return {};
    }
    case ExpressionKind::Add:
    case ExpressionKind::Subtract:
    case ExpressionKind::Multiply:
    case ExpressionKind::Divide:
    case ExpressionKind::Negate:
        return QString::number(calculated(expression));
    // Logic and comparisons end up here, while condition() sends texts, joins and arithmetic back
    // to text(). A new kind has to be handled in one of the two, or their defaults would call each
    // other without end.
    default:
        return TextForms::fromBool(condition(expression));
    }
}

bool ExpressionEvaluator::condition(const TemplateExpression &expression)
{
    // A lambda, so that an operand is worked out only when || or && gets to it. In "defined a and
    // a == 1" a missing variable is then never looked up by the right side, which would record an
    // error.
    const auto operand = [&](std::size_t i) { return condition(expression.operands[i]); };
    switch (expression.kind) {
    case ExpressionKind::Defined:
        return m_pBrowser->variable(expression.path.first()).has_value();
    case ExpressionKind::Or:
        return operand(0) || operand(1);
    case ExpressionKind::And:
        return operand(0) && operand(1);
    case ExpressionKind::Not:
        return !operand(0);
    case ExpressionKind::Equal:
        // Equality compares characters, not numbers: 01 == 1 is false, though 01 <= 1 and 01 >= 1
        // are both true.
        return text(expression.operands[0]) == text(expression.operands[1]);
    case ExpressionKind::NotEqual:
        return text(expression.operands[0]) != text(expression.operands[1]);
    case ExpressionKind::Less:
    case ExpressionKind::LessOrEqual:
    case ExpressionKind::Greater:
    case ExpressionKind::GreaterOrEqual:
        return compared(expression);
    case ExpressionKind::Path: {
        const std::optional<BrowseResult> value = m_pBrowser->value(expression.path);
        if (value)
            return !value->isText() || truth(value->text());
        fail(m_pBrowser->errorText());
        return false;
    }
    default:
        return truth(text(expression));
    }
}

bool ExpressionEvaluator::truth(const QString &text)
{
    // An empty text counts as false without an error. Other texts, "1" or "True" for example, are
    // refused rather than converted.
    if (text != "true"_L1 && text != "false"_L1 && !text.isEmpty())
        fail(u"\"%1\" is neither true nor false"_s.arg(text));
    return text == "true"_L1;
}

bool ExpressionEvaluator::compared(const TemplateExpression &expression)
{
    const qint64 left = number(expression.operands[0]);
    const qint64 right = number(expression.operands[1]);
    switch (expression.kind) {
    case ExpressionKind::Less:
        return left < right;
    case ExpressionKind::LessOrEqual:
        return left <= right;
    case ExpressionKind::Greater:
        return left > right;
    default:
        return left >= right;
    }
}

qint64 ExpressionEvaluator::calculated(const TemplateExpression &expression)
{
    const bool negate = expression.kind == ExpressionKind::Negate;
    // Negate has a single operand, which back() reads below. With 0 on the left, the default
    // branch calculates -5 as 0 - 5.
    const qint64 left = negate ? 0 : number(expression.operands.front());
    const qint64 right = number(expression.operands.back());
    qint64 result = 0;
    bool overflow = false;
    switch (expression.kind) {
    case ExpressionKind::Add:
        overflow = __builtin_add_overflow(left, right, &result);
        break;
    case ExpressionKind::Multiply:
        overflow = __builtin_mul_overflow(left, right, &result);
        break;
    case ExpressionKind::Divide:
        if (right == 0)
            fail(u"division by zero"_s);
        else if (right == -1)
            overflow = __builtin_sub_overflow(0, left, &result);
        else
            result = left / right;
        break;
    default:
        overflow = __builtin_sub_overflow(left, right, &result);
        break;
    }
    if (overflow)
        fail(u"the number is out of range"_s);
    return result;
}

qint64 ExpressionEvaluator::number(const TemplateExpression &expression)
{
    const QString value = text(expression);
    // The digits are checked separately because toLongLong() also accepts forms such as "+5". A
    // lone minus leaves no digits and is refused as well.
    const QStringView digits = QStringView(value).sliced(value.startsWith(u'-') ? 1 : 0);
    const bool whole = !digits.isEmpty()
        && std::ranges::all_of(digits, [](QChar digit) { return digit >= u'0' && digit <= u'9'; });
    bool inRange = false;
    const qint64 result = value.toLongLong(&inRange);
    // toLongLong() fails for both faults, so the form is tested first. 9223372036854775808
    // consists of digits only and is therefore reported as out of range.
    if (!whole)
        fail(u"\"%1\" is not a whole number"_s.arg(value));
    else if (!inRange)
        fail(u"the number is out of range"_s);
    return result;
}

void ExpressionEvaluator::fail(const QString &text)
{
    // Later errors are often mere results of the first, which left an empty text or 0 behind, so
    // only the first is kept.
    if (m_strError.isEmpty())
        m_strError = text;
}
