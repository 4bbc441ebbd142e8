#pragma once

#include <QtGlobal>

class NodeEdit;
class UaQualifiedName;
class ZuVideNode;

/// What the Object that says how a node's history is kept means for that node.
namespace HistoryConfiguration {

/// The bit of the access levels.
constexpr quint8 historyRead = 0x04;

/// The BrowseName that the standard gives the first configuration of a node.
[[nodiscard]] UaQualifiedName standardName();
[[nodiscard]] bool isConfigured(const ZuVideNode *node);
/// Sets or clears HistoryRead in both access levels of a Variable that is not locked.
void setHistoryRead(ZuVideNode *node, bool readable, NodeEdit &edit);
/// Sets it for the node that got the configuration, and for those that will get a copy.
void allowHistoryRead(const ZuVideNode *configuration, NodeEdit &edit);

} // namespace HistoryConfiguration
