/*
 * Keeps the names of users and of groups in two separate lists, created on first use, and lets
 * access rights refer to them by position plus one. A deletion shifts the positions behind it, so
 * the list emits userDeleted and a slot, connected when the list was created, adapts the rights of
 * all nodes and tells ModelExtensions. A renaming leaves the ids alone and only reports the models
 * that name the entry as modified.
 */
#include "usermanagerment.h"

#include "core/quorvanesettings.h"
#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"
#include "services/models/modelextensions.h"
#include "services/models/modifiednamespaces.h"

#include <algorithm>

using namespace Qt::StringLiterals;

UserManagerment *UserManagerment::s_pUserInstance = nullptr;
UserManagerment *UserManagerment::s_pGroupInstance = nullptr;

namespace {

using Entries = QList<AssignedPermissions>;
using GetEntries = Entries (NodeAccessInfo::*)() const;
using SetEntries = void (NodeAccessInfo::*)(const Entries &);

bool namesId(const Entries &entries, quint16 id)
{
    return std::ranges::find(entries, id, &AssignedPermissions::user) != entries.end();
}

/// Lets the access rights of all nodes follow the deletion of a user or group.
void removeId(GetEntries get, SetEntries set, quint16 id)
{
    ModifiedNamespaceList modified;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (!node || node->nodeAccessInfo().isNull())
            continue;
        // Changes are made to a local object and reach the node only through setNodeAccessInfo,
        // which is skipped when removeId reports no change.
        NodeAccessInfo info = node->nodeAccessInfo();
        Entries entries = (info.*get)();
        // Asked before removeId: afterwards the same id could stand for the entry that has moved
        // down to it.
        if (namesId(entries, id))
            modified.addNamespace(node->nodeId().namespaceIndex());
        if (!AssignedPermissions::removeId(entries, id))
            continue;
        (info.*set)(entries);
        node->setNodeAccessInfo(info);
    }
    ModifiedNamespaces::createInstance()->namespacesModified(modified);
}

/// The ids that the nodes of a model name, ascending; the walk ends early when it has found all.
QList<quint16> idsInModel(GetEntries get, quint16 namespaceIndex, qsizetype knownIds)
{
    // The set drops duplicates and sorts, which gives the ascending result.
    std::set<quint16> ids;
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        const NodeAccessInfo info = node->nodeAccessInfo();
        if (info.isNull())
            continue;
        UserManagerment::addIds((info.*get)(), ids);
        // With three known ids, the node that brings the third different one is the last to be
        // looked at.
        if (qsizetype(ids.size()) == knownIds)
            break;
    }
    return QList<quint16>(ids.begin(), ids.end());
}

} // namespace

UserManagerment *UserManagerment::createUserInstace()
{
    if (!s_pUserInstance) {
        s_pUserInstance = new UserManagerment;
        // Both lists are of the same class; only the slot connected here makes this one work on
        // user rights rather than group rights.
        connect(s_pUserInstance, &UserManagerment::userDeleted, s_pUserInstance,
                &UserManagerment::sltUpdateNodeAccessInfoUsersAfterDeletingUser);
    }
    return s_pUserInstance;
}

UserManagerment *UserManagerment::createGroupInstace()
{
    if (!s_pGroupInstance) {
        s_pGroupInstance = new UserManagerment;
        connect(s_pGroupInstance, &UserManagerment::userDeleted, s_pGroupInstance,
                &UserManagerment::sltUpdateNodeAccessInfoUsersAfterDeletingGroup);
        if (QuorvaneSettingsAccess::NodeAccessInfo_AddDefaultScopes())
            s_pGroupInstance->addDefaultScopeNames();
    }
    return s_pGroupInstance;
}

void UserManagerment::deleteInstances()
{
    // The pointer is null before the deletion starts, and the next create call begins with a new
    // list.
    delete std::exchange(s_pUserInstance, nullptr);
    delete std::exchange(s_pGroupInstance, nullptr);
}

void UserManagerment::addDefaultScopes()
{
    createGroupInstace()->addDefaultScopeNames();
}

void UserManagerment::addDefaultScopeNames()
{
    // Repeating this adds nothing and keeps the ids, since addUser finds the names already listed.
    for (const QString &name : { u"Administrator"_s, u"SecurityAdmin"_s, u"ConfigurationAdmin"_s,
                                 u"Operator"_s, u"Observer"_s })
        addUser(name);
}

quint16 UserManagerment::addUser(const QString &name)
{
    // A known name returns its id without a signal, and an empty one is not added.
    if (const quint16 id = user(name); id != 0 || name.isEmpty())
        return id;
    m_lstUsers.append(name);
    emit userRenamedOrAdded();
    return user(name);
}

quint16 UserManagerment::user(const QString &name) const
{
    // An unknown name has index -1 and so gives 0, which is nobody. Of equal names the first one
    // counts.
    return quint16(m_lstUsers.indexOf(name) + 1);
}

QString UserManagerment::user(quint16 id) const
{
    // Id 0 asks for index -1, for which value() returns an empty string, as it does beyond the
    // end.
    return m_lstUsers.value(id - 1);
}

QStringList UserManagerment::userNames(const QList<quint16> &ids) const
{
    QStringList names;
    for (const quint16 id : ids) {
        // Unknown ids are left out, so the result may be shorter than the list of ids.
        if (id > 0 && id <= m_lstUsers.size())
            names.append(user(id));
    }
    return names;
}

bool UserManagerment::modifyUserName(const QString &oldName, const QString &newName)
{
    // An unknown old name becomes id 0, which the other overload refuses.
    return modifyUserName(user(oldName), newName);
}

bool UserManagerment::modifyUserName(quint16 id, const QString &newName)
{
    if (id == 0 || id > m_lstUsers.size())
        return false;
    m_lstUsers[id - 1] = newName;
    // No access right changes, as the id stays the same; but the files of these models name the
    // entry.
    ModifiedNamespaces::createInstance()->namespacesModified(modelsNaming(id));
    emit userRenamedOrAdded();
    return true;
}

ModifiedNamespaceList UserManagerment::modelsNaming(quint16 id) const
{
    ModifiedNamespaceList models;
    // The instance decides which rights are read: any list but that of the users looks at groups.
    const GetEntries entries
        = this == s_pUserInstance ? &NodeAccessInfo::users : &NodeAccessInfo::groups;
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
        const auto defaults = ModelExtensions::defaultNodeAccessInfo(quint16(index));
        // The default rights are checked first; a hit there saves the walk over the nodes of the
        // model.
        if (namesId((defaults.*entries)(), id)
            || idsInModel(entries, quint16(index), m_lstUsers.size()).contains(id))
            models.addNamespace(quint16(index));
    }
    return models;
}

void UserManagerment::deleteUser(const QString &name)
{
    deleteUser(user(name));
}

void UserManagerment::deleteUser(quint16 id)
{
    if (id == 0 || id > m_lstUsers.size())
        return;
    // The list shrinks before the signal. With A, B and C, deleting id 2 gives C the id 2, and the
    // slot then has to turn 3 into 2 in the access rights.
    m_lstUsers.removeAt(id - 1);
    emit userDeleted(id);
}

void UserManagerment::sltUpdateNodeAccessInfoUsersAfterDeletingUser(quint16 id)
{
    removeId(&NodeAccessInfo::users, &NodeAccessInfo::setUsers, id);
    ModelExtensions::userDeleted(id);
}

void UserManagerment::sltUpdateNodeAccessInfoUsersAfterDeletingGroup(quint16 id)
{
    removeId(&NodeAccessInfo::groups, &NodeAccessInfo::setGroups, id);
    ModelExtensions::groupDeleted(id);
}

QList<quint16> UserManagerment::usersInModel(quint16 namespaceIndex)
{
    return idsInModel(&NodeAccessInfo::users, namespaceIndex,
                      createUserInstace()->m_lstUsers.size());
}

QList<quint16> UserManagerment::groupsInModel(quint16 namespaceIndex)
{
    return idsInModel(&NodeAccessInfo::groups, namespaceIndex,
                      createGroupInstace()->m_lstUsers.size());
}

QStringList UserManagerment::userNamesInModel(quint16 namespaceIndex)
{
    // The ids ascend, so the names come in the order of the list, not of the alphabet.
    return createUserInstace()->userNames(usersInModel(namespaceIndex));
}

QStringList UserManagerment::groupNamesInModel(quint16 namespaceIndex)
{
    return createGroupInstace()->userNames(groupsInModel(namespaceIndex));
}

void UserManagerment::addIds(const QList<AssignedPermissions> &rights, std::set<quint16> &ids)
{
    // Adds to what the set already holds, so that a caller can collect from many nodes.
    for (const AssignedPermissions &entry : rights) {
        if (entry.user() != 0)
            ids.insert(entry.user());
    }
}

#include "moc_usermanagerment.cpp"
