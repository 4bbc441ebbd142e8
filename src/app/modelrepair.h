#pragma once

#include "services/unreferencednodes.h"

#include <QObject>

class NodeDocuments;
class ProjectLifeCycle;

/// Repairs the user's models after those below them have changed. Locked models stay as they are.
class ModelRepair : public QObject
{
    Q_OBJECT

public:
    ModelRepair(const ProjectLifeCycle *lifeCycle, NodeDocuments *documents, QObject *parent);

    /// Lists the nodes that cannot be reached from the root.
    void sltFindUnreferencedNodes();
    /// Deletes them, unless others need them.
    void sltRemoveUnreferencedNodes();
    /// Methods have no type.
    void sltRemoveHasTypeDefinitionMethod();
    /// Brings all instances up to date with their types.
    void sltUpdateInstances();

signals:
    /// Any nodes may have come, gone or changed.
    void repaired();
    /// Tells that a command found nothing to do, for a StatusTime.
    void statusChanged(const QString &text, int time);

private:
    /// Gives parts of instances the attributes of their declarations, and takes away the references
    /// that these lack, if the user wants that. Returns whether any references went.
    static bool resetParts();
    [[nodiscard]] static QList<ZuVideNode *> editableNodes();
    /// Says so when there are none.
    [[nodiscard]] UnreferencedNodes searchUnreferencedNodes();

    const ProjectLifeCycle *m_pLifeCycle;
    NodeDocuments *m_pDocuments;
};
