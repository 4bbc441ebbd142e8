#pragma once

#include "core/uanodeid.h"

#include <QList>
#include <QObject>

/// Replaces, removes and inserts models while a project is open. Everything that refers to the
/// other models still does afterwards.
///
/// The lists of NodeIds that it returns are the nodes of other models below which the model's nodes
/// stand or stood: views refresh these branches.
class ProjectUpdate : public QObject
{
    Q_OBJECT

public:
    static ProjectUpdate *createInstance();
    static void deleteInstance();

    /// Puts the content of the file in place of the model. A file that does not fit is refused with
    /// a message, and nothing changes.
    QList<UaNodeId> updateModel(quint16 index, const QString &fileName);
    /// Also loads the given namespaces again, which build on the model.
    QList<UaNodeId> updateModelAndReloadHigher(quint16 index, const QString &fileName,
                                               const QList<quint16> &higher);
    /// Deletes the model with its namespace; higher namespaces move down by one.
    QList<UaNodeId> removeModel(quint16 index);
    /// Makes room for a model; the namespaces from the index on move up by one. False for a URI
    /// that is already there and for an index beyond the end.
    bool insertNamespace(quint16 index, const QString &uri);

signals:
    /// All other nodes have moved.
    void modelRemoved(quint16 index);
    /// The namespace is there, no node has moved yet.
    void modelInserted(quint16 index);

private:
    ProjectUpdate() = default;

    static ProjectUpdate *s_pInstance;
};
