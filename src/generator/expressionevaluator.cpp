#include "expressionevaluator.h"

#include "core/textforms.h"
#include "generator/browser.h"

#include <limits>

using namespace Qt::StringLiterals;

using Kind = TemplateExpression::Kind;

ExpressionEvaluator::ExpressionEvaluator(Browser *browser)
    : m_pBrowser(browser)
{}

QString ExpressionEvaluator::text(const TemplateExpression &expression)
{
    switch (expression.kind) {
    case Kind::Text:
        return expression.text;
    case Kind::Join: {
        QString result;
        for (const TemplateExpression &operand : expression.operands)
            result += text(operand);
        return result;
    }
    case Kind::Path: {
        const std::optional<BrowseResult> value = m_pBrowser->value(expression.path);
        if (!value)
            fail(m_pBrowser->errorText());
        else if (!value->isText())
            fail(u"\"%1\" is a node, not a text"_s.arg(expression.path.join(u'.')));
        else
            return value->text();
        return {};
    }
    case Kind::Add:
    case Kind::Subtract:
    case Kind::Multiply:
    case Kind::Divide:
    case Kind::Negate:
        return QString::number(calculated(expression));
    default:
        return TextForms::fromBool(condition(expression));
    }
}

bool ExpressionEvaluator::condition(const TemplateExpression &expression)
{
    const auto operand = [&](std::size_t i) { return condition(expression.operands[i]); };
    switch (expression.kind) {
    case Kind::Defined:
        return m_pBrowser->variable(expression.path.first()).has_value();
    case Kind::Or:
        return operand(0) || operand(1);
    case Kind::And:
        return operand(0) && operand(1);
    case Kind::Not:
        return !operand(0);
    case Kind::Equal:
        return text(expression.operands[0]) == text(expression.operands[1]);
    case Kind::NotEqual:
        return text(expression.operands[0]) != text(expression.operands[1]);
    case Kind::Less:
    case Kind::LessOrEqual:
    case Kind::Greater:
    case Kind::GreaterOrEqual:
        return compared(expression);
    case Kind::Path: {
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
    if (text != "true"_L1 && text != "false"_L1 && !text.isEmpty())
        fail(u"\"%1\" is neither true nor false"_s.arg(text));
    return text == "true"_L1;
}

bool ExpressionEvaluator::compared(const TemplateExpression &expression)
{
    const qint64 left = number(expression.operands[0]);
    const qint64 right = number(expression.operands[1]);
    switch (expression.kind) {
    case Kind::Less:
        return left < right;
    case Kind::LessOrEqual:
        return left <= right;
    case Kind::Greater:
        return left > right;
    default:
        return left >= right;
    }
}

qint64 ExpressionEvaluator::calculated(const TemplateExpression &expression)
{
    const bool negate = expression.kind == Kind::Negate;
    const qint64 left = negate ? 0 : number(expression.operands.front());
    const qint64 right = number(expression.operands.back());
    qint64 result = 0;
    bool overflow = false;
    switch (expression.kind) {
    case Kind::Add:
        overflow = __builtin_add_overflow(left, right, &result);
        break;
    case Kind::Multiply:
        overflow = __builtin_mul_overflow(left, right, &result);
        break;
    case Kind::Divide:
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
    const QStringView digits = QStringView(value).sliced(value.startsWith(u'-') ? 1 : 0);
    const bool whole = !digits.isEmpty()
        && std::ranges::all_of(digits, [](QChar digit) { return digit >= u'0' && digit <= u'9'; });
    bool inRange = false;
    const qint64 result = value.toLongLong(&inRange);
    if (!whole)
        fail(u"\"%1\" is not a whole number"_s.arg(value));
    else if (!inRange)
        fail(u"the number is out of range"_s);
    return result;
}

void ExpressionEvaluator::fail(const QString &text)
{
    if (m_strError.isEmpty())
        m_strError = text;
}
