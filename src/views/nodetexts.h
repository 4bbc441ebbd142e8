#pragma once

#include <QCoreApplication>

class ZuVideNode;

/// What the graphical view and the attributes panel say about a node.
class NodeTexts
{
    Q_DECLARE_TR_FUNCTIONS(NodeTexts)

public:
    /// "Object Type"
    [[nodiscard]] static QString nodeClass(const ZuVideNode *node);
    /// Stands for the name of a node that is not loaded.
    [[nodiscard]] static QString missingNode();
    /// Its references, declaration, parent and children. Also for a null node.
    [[nodiscard]] static QString toolTip(const ZuVideNode *node);
};
