#pragma once

#include "nodes/nodeaccessinfo.h"

#include <QDomNode>
#include <QMap>
#include <QStringList>

/// What a model file holds besides nodes: XML elements that the program only keeps, and the model's
/// default access rights, both by namespace index.
class ModelExtensions
{
public:
    [[nodiscard]] static QList<QDomNode> extensions(quint16 index);
    static void addExtension(quint16 index, const QDomNode &extension);
    static void addExtensions(quint16 index, const QList<QDomNode> &extensions);
    /// The default access rights stay.
    static void deleteExtensions(quint16 index);
    /// Forgets the extensions and the default access rights of all models.
    static void deleteExtensions();

    /// A null value when the model has none.
    [[nodiscard]] static NodeAccessInfo defaultNodeAccessInfo(quint16 index);
    static void addDefaultNodeAccessInfo(quint16 index, const NodeAccessInfo &info);
    /// For the user's edits: marks the model when the rights are other ones.
    static void changeDefaultNodeAccessInfo(quint16 index, const NodeAccessInfo &info);
    static void deleteNodeAccessInfo(quint16 index);

    /// The names behind the ids in the default access rights, each once.
    [[nodiscard]] static QStringList defaultNodeAccessInfoUserNames(quint16 index);
    [[nodiscard]] static QStringList defaultNodeAccessInfoGroupNames(quint16 index);

    /// After a user or group was deleted: gives the ids behind it to the default access rights of
    /// all models, and marks those that named it.
    static void userDeleted(quint16 id);
    static void groupDeleted(quint16 id);

    /// The namespace table reports its changes here, so that all this follows its namespaces.
    static void insertNamespace(quint16 index);
    static void removeNamespace(quint16 index);

private:
    static QMap<quint16, QList<QDomNode>> s_mapExtensions;
    static QMap<quint16, NodeAccessInfo> s_mapDefaultNodeAccessInfo;
};
