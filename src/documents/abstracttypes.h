#pragma once

class QString;
class ZuVideNode;

/// What the documents say of abstract types, which have no instances of their own.
namespace AbstractTypes {

/// A warning that the user may ignore. False for Cancel, the harmless answer.
[[nodiscard]] bool isIgnored(const QString &title, const QString &text);

/// A node that could not be as it is if the type was abstract: an instance, a variable, or the
/// source of a reference. What a type declares does not count. Null when there is none.
[[nodiscard]] const ZuVideNode *findUser(const ZuVideNode *type);

} // namespace AbstractTypes
