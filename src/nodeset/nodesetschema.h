#pragma once

struct _xmlSchema;

/// The schemas that NodeSet files are checked against, compiled into the program.
class NodeSetSchema
{
public:
    /// Read when it is first asked for. Null, with a line in the log, when it can't be read.
    [[nodiscard]] static _xmlSchema *get();
};
