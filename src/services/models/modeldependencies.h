#pragma once

#include <QList>

class ModifiedNamespaceList;
class Renumbering;
class ZuVideNode;

/// Tells which loaded models build on which others: by types, data types, parents and reference
/// types of their nodes, and by the structures in values. Other references do not count.
class ModelDependencies
{
public:
    /// The namespaces that use a namespace, directly or through others. Each is followed by its own
    /// users. In a circle a namespace is among its own users.
    [[nodiscard]] static QList<quint16> usedByModels(quint16 index);
    /// The lower namespaces that a namespace uses or has any reference with, directly or through
    /// others, ascending.
    [[nodiscard]] static QList<quint16> requiredModels(quint16 index);
    /// The other models that name nodes of a namespace, be it only by plain references or in
    /// values, ascending.
    [[nodiscard]] static QList<quint16> referringModels(quint16 index);
    /// The nodes of other models whose BrowseNames are in a namespace.
    [[nodiscard]] static QList<ZuVideNode *> nodesWithNamesIn(quint16 index);
    /// Always false for the last namespace.
    [[nodiscard]] static bool isUsedByModelWithHigherNamespace(quint16 index);
    /// The higher models whose files name the node: references or links join theirs with it.
    static void addReferringModels(const ZuVideNode *node, ModifiedNamespaceList &models);
    /// The models with values that the renumbering is going to change.
    static void addModelsWithValues(const Renumbering &renumbering, ModifiedNamespaceList &models);
    /// Writes the nodes of higher namespaces that use a namespace to the log.
    static void printDependencies(quint16 index);
};
