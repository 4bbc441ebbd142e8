#pragma once

#include <QString>
#include <QUuid>

/// The text forms that the program and its templates share.
namespace TextForms {

/// "true" or "false".
[[nodiscard]] QString fromBool(bool value);

/// The shortest text, of at least six significant digits, that reads back as the same number:
/// 0.1, 100, 1e+07, 2147483647; also "nan", "inf" and "-inf".
[[nodiscard]] QString fromNumber(double value);
[[nodiscard]] QString fromNumber(float value);

/// With or without braces; null for any other text.
[[nodiscard]] QUuid toGuid(const QString &text);

/// The text as it stands between the quotes of a string literal, in a form that C, C++, C# and
/// JavaScript share. Every kind of line end is "\n"; other control characters are left out.
[[nodiscard]] QString cStringLiteral(const QString &text);

/// The text as it stands inside a block comment, which it cannot end.
[[nodiscard]] QString blockComment(const QString &text);

/// The content of a text file: what its byte order mark says, else UTF-8, or Latin-1 as old files
/// have it.
[[nodiscard]] QString fromFileContent(const QByteArray &content);

} // namespace TextForms
