#pragma once

#include "widgets/choosers/dialogbrowsenode.h"

/// Lets the user pick a subtype of a root that is not abstract.
class DialogBrowseNodeNonAbstract final : public DialogBrowseNode
{
    Q_OBJECT

public:
    DialogBrowseNodeNonAbstract(ZuVideNode *root, quint16 maxNamespaceIndex,
                                QWidget *parent = nullptr);
};
