#include "textforms.h"

#include <QRegularExpression>
#include <QStringDecoder>

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr int s_iMinDigits = 6;
constexpr int s_iMaxDigits = 17;

template <typename Number, typename ReadBack>
QString shortestText(Number value, ReadBack readBack)
{
    QString text = QString::number(double(value), 'g', s_iMinDigits);
    if (!std::isfinite(value))
        return text;
    for (int digits = s_iMinDigits + 1; readBack(text) != value && digits <= s_iMaxDigits; ++digits)
        text = QString::number(double(value), 'g', digits);
    return text;
}

/// Whether the second question mark is there of three characters that C may read as one, which can
/// be a backslash.
bool isTrigraph(const QString &text, qsizetype i)
{
    return i > 0 && i + 1 < text.size() && text.at(i) == u'?' && text.at(i - 1) == u'?'
        && u"=/'()!<>-"_s.contains(text.at(i + 1));
}

} // namespace

QString TextForms::fromBool(bool value)
{
    return value ? u"true"_s : u"false"_s;
}

QString TextForms::fromNumber(double value)
{
    return shortestText(value, [](const QString &text) { return text.toDouble(); });
}

QString TextForms::fromNumber(float value)
{
    return shortestText(value, [](const QString &text) { return text.toFloat(); });
}

QUuid TextForms::toGuid(const QString &text)
{
    // QUuid itself accepts anything behind a GUID.
    return text.size() == 36 || (text.size() == 38 && text.startsWith(u'{')) ? QUuid(text)
                                                                             : QUuid();
}

QString TextForms::cStringLiteral(const QString &text)
{
    QString literal;
    literal.reserve(text.size());
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text.at(i);
        if (c == u'\\' || c == u'"') {
            literal += u'\\';
            literal += c;
        } else if (c == u'\n' || c == u'\r' || c == QChar(0x85)) {
            literal += u"\\n";
            if (c == u'\r' && i + 1 < text.size() && text.at(i + 1) == u'\n')
                ++i;
        } else if (c == u'\t') {
            literal += u"\\t";
        } else if (c == QChar::LineSeparator || c == QChar::ParagraphSeparator) {
            literal += c == QChar::LineSeparator ? u"\\u2028" : u"\\u2029"; // they end lines in C#
        } else if (isTrigraph(text, i)) {
            literal += u"\\x3f";
        } else if (c.category() != QChar::Other_Control) { // for others there is no common escape
            literal += c;
        }
    }
    return literal;
}

QString TextForms::blockComment(const QString &text)
{
    // Compilers warn of a start inside a comment.
    QString comment = QString(text).replace("*/"_L1, "* /"_L1).replace("/*"_L1, "/ *"_L1);
    // They also join a line that ends in a backslash with the next, which could form an end.
    static const QRegularExpression joint(uR"((\\|\?\?/)(?=[\x00 \t\f\x0b]*(?:[\r\n]|\z)))"_s);
    return comment.replace(joint, uR"(\1.)"_s);
}

QString TextForms::fromFileContent(const QByteArray &content)
{
    const auto marked = QStringConverter::encodingForData(content);
    QStringDecoder decoder(marked.value_or(QStringConverter::Utf8));
    const QString text = decoder(content);
    return decoder.hasError() ? QString::fromLatin1(content) : text;
}
