#pragma once

#include "core/uanodeid.h"

class QComboBox;

/// The identifier of a NodeId as users type it: UaNodeId::identifierString(), read back.
namespace IdentifierText {

/// Offers the identifier types; the row of each is its number. A layout takes the box over.
[[nodiscard]] QComboBox *newTypeBox();

/// The empty text is valid for every type.
[[nodiscard]] bool isValid(int type, const QString &text);
/// Makes what it can of a text that is not valid.
[[nodiscard]] UaNodeId toNodeId(int type, const QString &text, quint16 namespaceIndex);

} // namespace IdentifierText
