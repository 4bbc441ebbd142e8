#pragma once

#include "core/trace.h"

#include <QPointer>

class ZuVideNode;

/// Tells the log what a change reaches.
class TraceHelper
{
public:
    /// One line for the node and, when it is a type, one for each of its instances.
    static void writeModifiedNode(const QPointer<ZuVideNode> &node, Trace::TraceLevel level);
};
