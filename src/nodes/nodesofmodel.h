#pragma once

#include <QList>

class ZuVideNode;

/// The loaded nodes of one model in the order of their NodeIds.
[[nodiscard]] QList<ZuVideNode *> nodesOfModel(quint16 namespaceIndex);

[[nodiscard]] bool hasNodes(quint16 namespaceIndex);
