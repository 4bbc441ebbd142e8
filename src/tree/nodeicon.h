#pragma once

#include <QIcon>

class ZuVideNode;

/// The picture that stands for the class of a node; properties have one of their own.
[[nodiscard]] QIcon nodeIcon(const ZuVideNode *node);
