#pragma once

#include <QObject>
#include <QStringList>

#include <set>

class AssignedPermissions;
class ModifiedNamespaceList;

/// A list of names that access rights refer to: one for users, one for groups. The id of a name is
/// its position plus one; 0 is nobody.
class UserManagerment : public QObject
{
    Q_OBJECT

public:
    [[nodiscard]] static UserManagerment *createUserInstace();
    /// The group list starts with the standard roles unless the settings say otherwise.
    [[nodiscard]] static UserManagerment *createGroupInstace();
    static void deleteInstances();
    /// Adds the standard roles to the groups.
    static void addDefaultScopes();
    void addDefaultScopeNames();

    /// The id of the name, which is added when it is new; 0 when it is empty.
    quint16 addUser(const QString &name);
    /// 0 for an unknown name.
    [[nodiscard]] quint16 user(const QString &name) const;
    /// Empty for an unknown id.
    [[nodiscard]] QString user(quint16 id) const;
    [[nodiscard]] QStringList users() const { return m_lstUsers; }
    [[nodiscard]] QStringList userNames(const QList<quint16> &ids) const;
    bool modifyUserName(const QString &oldName, const QString &newName);
    /// Another entry may have the same name.
    bool modifyUserName(quint16 id, const QString &newName);
    /// The ids behind it move down, also in all access rights.
    void deleteUser(const QString &name);
    void deleteUser(quint16 id);

    /// The models whose files name the entry, in access rights of nodes or in default ones.
    [[nodiscard]] ModifiedNamespaceList modelsNaming(quint16 id) const;
    /// The ids that the access rights of a model's nodes name, ascending.
    [[nodiscard]] static QList<quint16> usersInModel(quint16 namespaceIndex);
    [[nodiscard]] static QList<quint16> groupsInModel(quint16 namespaceIndex);
    [[nodiscard]] static QStringList userNamesInModel(quint16 namespaceIndex);
    [[nodiscard]] static QStringList groupNamesInModel(quint16 namespaceIndex);
    /// Adds the ids that the access rights of one node name, without nobody.
    static void addIds(const QList<AssignedPermissions> &rights, std::set<quint16> &ids);

signals:
    void userRenamedOrAdded();
    void userDeleted(quint16 id);

private:
    UserManagerment() = default;

    void sltUpdateNodeAccessInfoUsersAfterDeletingUser(quint16 id);
    void sltUpdateNodeAccessInfoUsersAfterDeletingGroup(quint16 id);

    QStringList m_lstUsers;

    static UserManagerment *s_pUserInstance;
    static UserManagerment *s_pGroupInstance;
};
