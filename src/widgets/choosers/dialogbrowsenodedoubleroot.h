#pragma once

#include "widgets/choosers/dialogbrowsenode.h"

/// Lets the user pick one of two root types, or one of their subtypes.
class DialogBrowseNodeDoubleRoot : public DialogBrowseNode
{
    Q_OBJECT

public:
    /// The second root may be null, or a node that is not registered.
    DialogBrowseNodeDoubleRoot(ZuVideNode *first, ZuVideNode *second, quint16 maxNamespaceIndex,
                               QWidget *parent = nullptr);

private:
    [[nodiscard]] static std::shared_ptr<BrowseTree> treeOf(ZuVideNode *first, ZuVideNode *second);
};
