#pragma once

#include "core/usermessage.h"

/// Tells what has been modified, and returns Save, Discard or Cancel.
[[nodiscard]] UserMessage::Answer askToSave(const QString &text);
