#pragma once

#include "widgets/choosers/dialogbrowsenode.h"

/// Lets the user pick a subtype of a root. It shows abstract types in italics, and asks before it
/// takes one.
class DialogBrowseNodeItalicAbstract final : public DialogBrowseNode
{
    Q_OBJECT

public:
    DialogBrowseNodeItalicAbstract(ZuVideNode *root, quint16 maxNamespaceIndex,
                                   QWidget *parent = nullptr);
};
