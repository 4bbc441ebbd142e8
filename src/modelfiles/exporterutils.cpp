/*
 * Gathers the names of users and groups that a model's file has to hold: first those for the ids
 * on its nodes, then those in its default access rights. The variants without ids look these up
 * and pass them on.
 */
#include "exporterutils.h"

#include "nodes/usermanagerment.h"
#include "services/models/modelextensions.h"

static QStringList mergeStringLists(const QStringList &first, const QStringList &second)
{
    QStringList merged = first + second;
    // The first of equal names stays, so the nodes' names keep their order: A, B and B, C give A,
    // B, C. ModelContent numbers users and groups by these positions.
    merged.removeDuplicates();
    merged.removeAll(QString()); // whom a deleted user or group left behind
    return merged;
}

QStringList ExporterUtils::userNamesInModel(quint16 namespaceIndex)
{
    return userNamesInModel(namespaceIndex, UserManagerment::usersInModel(namespaceIndex));
}

QStringList ExporterUtils::groupNamesInModel(quint16 namespaceIndex)
{
    return groupNamesInModel(namespaceIndex, UserManagerment::groupsInModel(namespaceIndex));
}

QStringList ExporterUtils::userNamesInModel(quint16 namespaceIndex, const QList<quint16> &ids)
{
    return mergeStringLists(UserManagerment::createUserInstace()->userNames(ids),
                            ModelExtensions::defaultNodeAccessInfoUserNames(namespaceIndex));
}

QStringList ExporterUtils::groupNamesInModel(quint16 namespaceIndex, const QList<quint16> &ids)
{
    return mergeStringLists(UserManagerment::createGroupInstace()->userNames(ids),
                            ModelExtensions::defaultNodeAccessInfoGroupNames(namespaceIndex));
}
