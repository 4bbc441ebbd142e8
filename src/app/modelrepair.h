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
    // For models that do not remember what was inherited: what differs from the declarations may be
    // outdated, or the user's own. Both return whether all is settled; else they ask again next
    // time.

    /// Gives parts of instances the attributes of their declarations, if the user wants that.
    static bool resetParts();
    /// Takes away the references that the declarations lack, if the user wants that.
    static bool resetReferences();
    /// Once all is settled: the models remember what is inherited from now on.
    static void beginRecords();
    [[nodiscard]] static QList<ZuVideNode *> editableNodes();
    /// Says so when there are none.
    [[nodiscard]] UnreferencedNodes searchUnreferencedNodes();

    const ProjectLifeCycle *m_pLifeCycle;
    NodeDocuments *m_pDocuments;
};
