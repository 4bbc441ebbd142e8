#pragma once

#include "generator/browseresult.h"
#include "nodes/nodeaccessinfo.h"

/// The properties of nodes that templates read.
namespace NodeProperties {

/// Nothing when there is no property of this name.
[[nodiscard]] std::optional<BrowseResult> read(ZuVideNode *node, const QString &key);

/// Whether the property is documentation or a member table.
[[nodiscard]] bool isComment(const QString &key);

/// An access right; nothing when the name is none.
[[nodiscard]] std::optional<QString> readAccess(const NodeAccessInfo &info, const QString &key);

} // namespace NodeProperties
