#include "modelextensions.h"

#include "nodes/usermanagerment.h"
#include "services/models/modifiednamespaces.h"
#include "services/models/namespacekeys.h"

#include <algorithm>

QMap<quint16, QList<QDomNode>> ModelExtensions::s_mapExtensions;
QMap<quint16, NodeAccessInfo> ModelExtensions::s_mapDefaultNodeAccessInfo;

QList<QDomNode> ModelExtensions::extensions(quint16 index)
{
    return s_mapExtensions.value(index);
}

void ModelExtensions::addExtension(quint16 index, const QDomNode &extension)
{
    s_mapExtensions[index].append(extension);
}

void ModelExtensions::addExtensions(quint16 index, const QList<QDomNode> &extensions)
{
    s_mapExtensions[index].append(extensions);
}

void ModelExtensions::deleteExtensions(quint16 index)
{
    s_mapExtensions.remove(index);
}

void ModelExtensions::deleteExtensions()
{
    s_mapExtensions.clear();
    s_mapDefaultNodeAccessInfo.clear();
}

NodeAccessInfo ModelExtensions::defaultNodeAccessInfo(quint16 index)
{
    return s_mapDefaultNodeAccessInfo.value(index);
}

void ModelExtensions::addDefaultNodeAccessInfo(quint16 index, const NodeAccessInfo &info)
{
    s_mapDefaultNodeAccessInfo.insert(index, info);
}

void ModelExtensions::changeDefaultNodeAccessInfo(quint16 index, const NodeAccessInfo &info)
{
    if (info == defaultNodeAccessInfo(index))
        return;
    addDefaultNodeAccessInfo(index, info);
    ModifiedNamespaces::createInstance()->namespaceMofified(index);
}

void ModelExtensions::deleteNodeAccessInfo(quint16 index)
{
    s_mapDefaultNodeAccessInfo.remove(index);
}

static QStringList namesOf(const QList<AssignedPermissions> &entries, const UserManagerment *list)
{
    QStringList names;
    for (const AssignedPermissions &entry : entries)
        names.append(list->user(entry.user()));
    names.removeDuplicates();
    return names;
}

QStringList ModelExtensions::defaultNodeAccessInfoUserNames(quint16 index)
{
    return namesOf(defaultNodeAccessInfo(index).users(), UserManagerment::createUserInstace());
}

QStringList ModelExtensions::defaultNodeAccessInfoGroupNames(quint16 index)
{
    return namesOf(defaultNodeAccessInfo(index).groups(), UserManagerment::createGroupInstace());
}

using Entries = QList<AssignedPermissions>;

/// The files hold names: one that names others only stays as it is.
static void removeId(QMap<quint16, NodeAccessInfo> &infos, Entries (NodeAccessInfo::*get)() const,
                     void (NodeAccessInfo::*set)(const Entries &), quint16 id)
{
    for (auto it = infos.begin(); it != infos.end(); ++it) {
        Entries entries = (it.value().*get)();
        const bool isNamed
            = std::ranges::find(std::as_const(entries), id, &AssignedPermissions::user)
            != entries.cend();
        if (AssignedPermissions::removeId(entries, id))
            (it.value().*set)(entries);
        if (isNamed)
            ModifiedNamespaces::createInstance()->namespaceMofified(it.key());
    }
}

void ModelExtensions::userDeleted(quint16 id)
{
    removeId(s_mapDefaultNodeAccessInfo, &NodeAccessInfo::users, &NodeAccessInfo::setUsers, id);
}

void ModelExtensions::groupDeleted(quint16 id)
{
    removeId(s_mapDefaultNodeAccessInfo, &NodeAccessInfo::groups, &NodeAccessInfo::setGroups, id);
}

void ModelExtensions::insertNamespace(quint16 index)
{
    insertNamespaceKey(s_mapExtensions, index);
    insertNamespaceKey(s_mapDefaultNodeAccessInfo, index);
}

void ModelExtensions::removeNamespace(quint16 index)
{
    removeNamespaceKey(s_mapExtensions, index);
    removeNamespaceKey(s_mapDefaultNodeAccessInfo, index);
}
