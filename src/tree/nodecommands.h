#pragma once

#include "core/command.h"

#include <QList>

class ZuVideNode;

/// The commands that make sense for the node and that the locks of the models allow.
[[nodiscard]] QList<Command> commandsFor(ZuVideNode *node);
