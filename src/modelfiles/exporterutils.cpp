#include "exporterutils.h"

#include "nodes/usermanagerment.h"
#include "services/modelextensions.h"

static QStringList mergeStringLists(const QStringList &first, const QStringList &second)
{
    QStringList merged = first + second;
    merged.removeDuplicates();
    merged.removeAll(QString()); // whom a deleted user or group left behind
    return merged;
}

QStringList ExporterUtils::userNamesInModel(quint16 namespaceIndex)
{
    return mergeStringLists(UserManagerment::userNamesInModel(namespaceIndex),
                            ModelExtensions::defaultNodeAccessInfoUserNames(namespaceIndex));
}

QStringList ExporterUtils::groupNamesInModel(quint16 namespaceIndex)
{
    return mergeStringLists(UserManagerment::groupNamesInModel(namespaceIndex),
                            ModelExtensions::defaultNodeAccessInfoGroupNames(namespaceIndex));
}
