#pragma once

#include <QCoreApplication>
#include <QStringList>

#include <optional>

class UserManagerment;

/// The edited names of a list of users or groups, row by row as the list has them. An empty row
/// deletes its name; rows beyond the list are new.
class AccessNames
{
    Q_DECLARE_TR_FUNCTIONS(AccessNames)

public:
    struct Fault
    {
        int row;
        QString reason;
    };

    /// Blanks around the names are dropped.
    AccessNames(UserManagerment *list, const QStringList &rows);

    /// The first name that files could not hold, or tell from another, or that a locked model has.
    [[nodiscard]] std::optional<Fault> check() const;
    /// Access rights stay with their rows. Returns whether the list changed.
    bool apply() const;

private:
    UserManagerment *m_pList;
    QStringList m_lstOldNames;
    QStringList m_lstRows;
};
