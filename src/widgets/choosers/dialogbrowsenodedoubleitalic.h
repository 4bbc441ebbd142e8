#pragma once

#include "widgets/choosers/dialogbrowsenodedoubleroot.h"

/// The dialog for two roots that shows abstract types in italics, and asks before it takes one.
class DialogBrowseNodeDoubleItalic final : public DialogBrowseNodeDoubleRoot
{
    Q_OBJECT

public:
    DialogBrowseNodeDoubleItalic(ZuVideNode *first, ZuVideNode *second, quint16 maxNamespaceIndex,
                                 QWidget *parent = nullptr);
};
