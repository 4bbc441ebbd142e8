#include "symbolicnamevalidator.h"

#include <QRegularExpression>

#include <algorithm>
#include <functional>
#include <string_view>

using namespace Qt::StringLiterals;

// The languages of the generated code, in the order that the binary search needs.
static constexpr std::u16string_view reservedWords[]
    = { u"abstract",  u"alignas",  u"alignof",       u"and",
        u"and_eq",    u"as",       u"asm",           u"auto",
        u"base",      u"bitand",   u"bitor",         u"bool",
        u"break",     u"byte",     u"case",          u"catch",
        u"char",      u"char16_t", u"char32_t",      u"class",
        u"compl",     u"const",    u"const_cast",    u"constexpr",
        u"continue",  u"decimal",  u"decltype",      u"default",
        u"delete",    u"do",       u"double",        u"dynamic_cast",
        u"else",      u"enum",     u"explicit",      u"export",
        u"extern",    u"false",    u"final",         u"finally",
        u"float",     u"for",      u"foreach",       u"friend",
        u"goto",      u"if",       u"implicit",      u"in",
        u"inline",    u"int",      u"interface",     u"internal",
        u"lock",      u"long",     u"mutable",       u"namespace",
        u"new",       u"noexcept", u"not",           u"not_eq",
        u"null",      u"nullptr",  u"object",        u"operator",
        u"or",        u"or_eq",    u"out",           u"override",
        u"params",    u"private",  u"protected",     u"public",
        u"readonly",  u"ref",      u"register",      u"reinterpret_cast",
        u"return",    u"sealed",   u"short",         u"signed",
        u"sizeof",    u"static",   u"static_assert", u"static_cast",
        u"string",    u"struct",   u"super",         u"switch",
        u"template",  u"this",     u"thread_local",  u"throw",
        u"true",      u"try",      u"typedef",       u"typeid",
        u"typename",  u"typeof",   u"uint",          u"ulong",
        u"unchecked", u"union",    u"unsigned",      u"ushort",
        u"using",     u"virtual",  u"void",          u"volatile",
        u"wchar_t",   u"while",    u"xor",           u"xor_eq" };
static_assert(std::size(reservedWords) == 112);
static_assert(std::ranges::is_sorted(reservedWords));

static bool isReserved(const QString &word)
{
    const std::u16string_view text(QStringView(word).utf16(), size_t(word.size()));
    return std::ranges::binary_search(reservedWords, text);
}

static bool isAsciiLetter(QChar c)
{
    return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z');
}

static bool isIdentifierChar(QChar c)
{
    return isAsciiLetter(c) || (c >= u'0' && c <= u'9') || c == u'_';
}

int SymbolicNameValidator::validate(const QString &name) const
{
    if (name.isEmpty())
        return Empty;
    if (!isAsciiLetter(name.front()) || !std::ranges::all_of(name, isIdentifierChar))
        return NoIdentifier;
    return isReserved(name) ? ReservedWord : Valid;
}

QString SymbolicNameValidator::repalceInvalidChars(const QString &text) const
{
    QString name = text;
    if (name.startsWith(u'<') && name.endsWith(u'>'))
        name = name.mid(1, name.size() - 2);
    if (!name.isEmpty() && !name.front().isLetter())
        name.prepend(u'S');

    name = replaceNonWordChars(name);
    if (!std::ranges::all_of(name, isIdentifierChar)) { // each replace() takes time
        name.replace(u'Ä', "Ae"_L1).replace(u'Ö', "Oe"_L1).replace(u'Ü', "Ue"_L1);
        name.replace(u'ä', "ae"_L1).replace(u'ö', "oe"_L1).replace(u'ü', "ue"_L1);
        name.replace(u'ß', "ss"_L1);
        std::ranges::replace_if(name, std::not_fn(isIdentifierChar), u'_');
    }

    if (isReserved(text))
        name.front() = name.front().toUpper();
    return name;
}

QString SymbolicNameValidator::toIdentifier(const QString &text)
{
    const SymbolicNameValidator validator;
    if (text.startsWith(u'_') && std::ranges::all_of(text, isIdentifierChar))
        return text;
    QString name = validator.repalceInvalidChars(text);
    if (isReserved(name)) // it stood in angle brackets
        return validator.repalceInvalidChars(name);
    return name.isEmpty() ? u"Unnamed"_s : name;
}

QString SymbolicNameValidator::toStoredName(const QString &text)
{
    // The first repair may leave an underscore in front, or a word that stood in brackets.
    return repaired(repaired(text));
}

QString SymbolicNameValidator::distinctName(QString identifier, const QSet<QString> &taken,
                                            qsizetype position)
{
    while (taken.contains(identifier))
        identifier += u'_' + QString::number(position);
    return identifier;
}

QStringList SymbolicNameValidator::distinctNames(const QStringList &names,
                                                 QString (*repair)(const QString &),
                                                 QSet<QString> taken)
{
    QStringList repaired;
    for (const QString &name : names)
        repaired.append(repair(name));
    QStringList distinct = repaired;
    // Files and code may know the names that needed no repair.
    for (const bool isRepaired : { false, true }) {
        for (qsizetype i = 0; i < names.size(); ++i) {
            if (repaired.at(i).isEmpty() || (repaired.at(i) != names.at(i)) != isRepaired)
                continue;
            distinct[i] = distinctName(repaired.at(i), taken, i);
            taken.insert(distinct.at(i));
        }
    }
    return distinct;
}

bool SymbolicNameValidator::isMadeFrom(const QString &symbolicName, const QString &text)
{
    static const QRegularExpression positions(u"\\A(_[0-9]+)*\\z"_s);
    const QString derived = repaired(text);
    if (symbolicName == text || symbolicName == derived)
        return true;
    return derived != text && symbolicName.startsWith(derived)
        && positions.match(QStringView(symbolicName).sliced(derived.size())).hasMatch();
}

QString SymbolicNameValidator::replaceNonWordChars(QString text)
{
    for (QChar &c : text) {
        if (!c.isLetterOrNumber() && !c.isMark() && c != u'_')
            c = u'_';
    }
    return text;
}
