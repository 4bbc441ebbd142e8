#pragma once

#include "widgets/fields/dialogaccesslevel.h"

/// The bits of a UserAccessLevel: only those of the node's AccessLevel can be changed.
class DialogUserAccessLevel final : public DialogAccessLevel
{
    Q_OBJECT

public:
    DialogUserAccessLevel(quint32 mask, quint32 accessLevel, QWidget *parent = nullptr);
};
