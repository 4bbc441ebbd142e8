#pragma once

#include "nodes/uareference.h"

/// The model whose file holds a reference: the higher one of its two ends.
[[nodiscard]] inline quint16 storingModel(const UaNodeId &source, const UaNodeId &target)
{
    return qMax(source.namespaceIndex(), target.namespaceIndex());
}

[[nodiscard]] inline quint16 storingModel(const UaReference *reference)
{
    return storingModel(reference->sourceNodeId(), reference->targetNodeId());
}
