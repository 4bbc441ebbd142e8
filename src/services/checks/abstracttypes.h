#pragma once

class QString;
class ZuVideNode;

/// What the user is told of abstract types, which have no instances of their own.
namespace AbstractTypes {

/// A warning that the user may ignore. False for Cancel, the harmless answer.
[[nodiscard]] bool isIgnored(const QString &title, const QString &text);

/// For a type that is to become abstract: warns when something uses it.
[[nodiscard]] bool mayBecomeAbstract(const ZuVideNode *type);

} // namespace AbstractTypes
