#pragma once

#include "core/uanodeid.h"

#include <optional>

/// NodeIds in the settings, which serve all projects: a model has another index in each.
namespace StoredNodeId {

/// Names the model by its URI: "nsu=http://example.org/Pumps/;i=1001". "i=58" is one of the base.
[[nodiscard]] QString toText(const UaNodeId &id);
/// None for a text with the index of a model, and while the model is not loaded.
[[nodiscard]] std::optional<UaNodeId> fromText(const QString &text);
/// Whether the text names a model that is not loaded.
[[nodiscard]] bool isOfOtherProject(const QString &text);

} // namespace StoredNodeId
