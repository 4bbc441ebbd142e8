#pragma once

#include "dialogs/project/dialogbase.h"

class GrowingTable;
class UserManagerment;

/// Edits the names that access rights refer to: the roles, or the users and the groups.
class DialogNodeAccessInfoNames final : public DialogBase
{
    Q_OBJECT

public:
    explicit DialogNodeAccessInfoNames(QWidget *parent = nullptr);

    void accept() override;

private:
    struct Table
    {
        UserManagerment *list;
        GrowingTable *widget;
    };

    void createLayout(QBoxLayout *layout) override;
    GrowingTable *createTable(UserManagerment *list, const QString &name);

    QList<Table> m_lstTables;
};
