#pragma once

#include "core/uaqualifiedname.h"

class UaNodeId;
class ZuVideNode;

/// The declarations that stand for any number of parts. Their names stand in angle brackets, though
/// not in all official models.
namespace Placeholders {

[[nodiscard]] bool isRule(const UaNodeId &modellingRule);
/// Whether a new instance gets a part of that rule, placeholder or not.
[[nodiscard]] bool isMandatoryRule(const UaNodeId &modellingRule);

[[nodiscard]] bool isInBrackets(const QString &name);
/// A name that has one of the brackets, or no text, stays as it is.
[[nodiscard]] QString withBrackets(const QString &name);
[[nodiscard]] QString withoutBrackets(const QString &name);
/// For a node that gets another rule: with brackets for a placeholder, else without. Some official
/// nodes have them without being placeholders, and the other way round: a stored name comes back as
/// it was.
[[nodiscard]] QString nameForRule(const QString &name, const UaNodeId &modellingRule,
                                  const QString &storedName, const UaNodeId &storedRule);

/// The BrowseName for a new part that an instance gets of the declaration.
[[nodiscard]] UaQualifiedName partName(const ZuVideNode *declaration);
/// Gives that name to a part that is a copy of the declaration by now.
void setPartName(ZuVideNode *part, const ZuVideNode *declaration);
/// Whether a node that bears the old name of its declaration gets the new one, too. Brackets reach
/// only what stands inside a type.
[[nodiscard]] bool isRenamedWith(const ZuVideNode *declaration, const ZuVideNode *follower,
                                 const QString &oldName, const QString &newName);

} // namespace Placeholders
