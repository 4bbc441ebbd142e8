#pragma once

#include <QCoreApplication>

/// Gives a model that was read from a NodeSet file a model file beside that.
class NodeSetConversion
{
    Q_DECLARE_TR_FUNCTIONS(NodeSetConversion)

public:
    [[nodiscard]] static bool isNodeSet(const QString &fileName);
    /// Any other file stands for itself.
    [[nodiscard]] static QString modelFileBeside(const QString &nodeSet);

    /// Tells the user, and asks before it replaces a file. False when that was not written.
    [[nodiscard]] static bool convert(const QString &nodeSet, const QString &namespaceUri);
};
