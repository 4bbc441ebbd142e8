#pragma once

class NodeAccessInfo;
class ZuVideNode;

/// How far access rights reach.
enum class ApplyNodeAccessInfo : int { ThisNode = 0, AllChildren = 1, AllHierarchically = 2 };

/// Gives the rights to the node and to those below it that lie in no locked model, and marks their
/// models as changed.
void setNodeAccessInfo(ZuVideNode *node, const NodeAccessInfo &info, ApplyNodeAccessInfo mode);
