#pragma once

#include "core/trace.h"

class ZuVideNode;

/// Tells the log what a change reaches.
class TraceHelper
{
public:
    static void writeModifiedNode(const ZuVideNode *node, Trace::TraceLevel level);
    /// For an instance that changed with its type, or with a node in that.
    static void writeEffect(const ZuVideNode *instance, Trace::TraceLevel level);
};
